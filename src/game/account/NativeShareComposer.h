#pragma once

#include "game/account/FacebookManager.h"

// How the player brings friends along: with whatever his device can share by, or through the social network.
class NativeShareComposer {
public:
    explicit NativeShareComposer(FacebookManager& facebook) : _facebook(facebook) {}

    std::function<void(const QString& text, const QString& url)> Share = [](const QString&, const QString&) {};

    bool HasFriendPermission() const { return _facebook.HasPermission(FacebookManager::FriendsPermission); }
    Task<bool> FacebookInvite(); // asks for the permission first; who listens to it loads the friends anew

private:
    FacebookManager& _facebook;

public:
    Lifetime lifetime;
};
