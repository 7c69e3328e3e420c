#pragma once

#include "game/player/FacebookManager.h"

// How the player brings friends along: with whatever the device can share by, or through the social network.
//
//     client.share.Share(text, link);
class NativeShareComposer {
public:
    using Sheet = std::function<void(const QString& text, const QString& url)>;

    NativeShareComposer(FacebookManager& facebook, Sheet sheet) : _facebook(facebook), _sheet(std::move(sheet)) {}

    void Share(const QString& text, const QString& url) const { _sheet(text, url); }

    bool HasFriendPermission() const { return _facebook.HasPermission(FacebookManager::FriendsPermission); }
    Task<bool> FacebookInvite(); // asks for the permission first; a listener loads the friends anew

private:
    FacebookManager& _facebook;
    Sheet _sheet;

public:
    Lifetime lifetime;
};
