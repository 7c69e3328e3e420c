#pragma once

#include "game/player/FacebookManager.h"

// The social network with its one test account.
class TestFacebook : public IFacebookService {
public:
    explicit TestFacebook(QString picture = {}) : _picture(std::move(picture)) {}

    Task<std::optional<Error>> Init() override { co_return std::nullopt; }
    Task<std::optional<Error>> Login() override {
        if (refusal)
            co_return refusal;
        _token = "test";
        co_return std::nullopt;
    }
    void Logout() override { _token.clear(); }
    Task<FacebookProfile> FetchUserProfile() override { co_return FacebookProfile{{}, {4711, "Test Player"}}; }
    Task<bool> FetchUserFriends() override { co_return true; }
    Task<bool> GetReadPermission(QString permission) override {
        _permissions += permission;
        co_return true;
    }
    Task<bool> SendAppRequest(QString, std::vector<int64_t>, QString) override { co_return true; }

    QString GetAccessToken() const override { return _token; }
    std::vector<int64_t> GetRoster() const override { return {}; }
    bool HasPermission(const QString& permission) const override { return _permissions.contains(permission); }
    QString GetProfilePictureUrl(const QString&, int) const override { return _picture; }

    std::optional<Error> refusal; // of every sign-in

private:
    QString _picture;
    QString _token;
    QStringList _permissions;

public:
    Lifetime lifetime;
};
