#pragma once

#include "game/player/FacebookService.h"

// The SDK with its one test account, whose player has not let anybody see the friends yet.
class TestFacebookSdk : public IFacebookSdk {
public:
    Task<bool> Init() override {
        co_await Answering();
        co_return isThere;
    }
    void ActivateApp() override {}
    Task<std::optional<FacebookAnswer>> LogIn(QStringList permissions) override {
        co_await Answering();
        if (!nextLogin)
            co_return std::nullopt;
        FacebookAnswer answer = *nextLogin;
        if (!answer.Error.isEmpty() || answer.IsCancelled)
            co_return answer;
        const bool isFirst = !_token;
        if (isFirst)
            _token = FacebookToken{"test", "4711", {"public_profile", "email"}};
        else
            _token->Permissions += permissions;
        co_return answer;
    }
    void LogOut() override { _token.reset(); }
    std::optional<FacebookToken> Token() const override { return _token; }
    Task<FacebookAnswer> Get(QString path) override {
        ++questions;
        co_await Answering();
        co_return path.startsWith("/me") ? profile : friends;
    }
    Task<FacebookRequestAnswer> SendAppRequest(QString, std::vector<int64_t>, QString) override {
        co_return invitation;
    }

    // What it says next.
    bool isThere = true;
    bool isSilent = false; // it never answers
    std::optional<FacebookAnswer> nextLogin = FacebookAnswer{.Raw = "{}"};
    FacebookAnswer profile{.Raw = R"({"id": "4711", "name": "Test Player"})"};
    FacebookAnswer friends{.Raw = R"({"data": []})"};
    FacebookRequestAnswer invitation{{}, "1", {"4712"}};
    int questions = 0; // to the graph

private:
    Task<void> Answering() const {
        if (isSilent)
            co_await _never.GetTask();
    }

    std::optional<FacebookToken> _token;
    TaskSource<void> _never;

public:
    Lifetime lifetime;
};

struct WithTestFacebookSdk { // before the service that refers to it
    TestFacebookSdk sdk;
};

// The social network as the game sees it, for playing without one.
class TestFacebook : public WithTestFacebookSdk, public FacebookService {
public:
    explicit TestFacebook(QString picture = {}) : FacebookService(sdk, {}), _picture(std::move(picture)) {}

    Task<std::optional<Error>> Login() override {
        if (refusal)
            co_return refusal;
        co_return co_await FacebookService::Login();
    }
    QString GetProfilePictureUrl(const QString&, int) const override { return _picture; }

    std::optional<Error> refusal; // of every sign-in

private:
    QString _picture;

public:
    Lifetime lifetime;
};
