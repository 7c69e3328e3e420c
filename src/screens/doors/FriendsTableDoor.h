#pragma once

#include "game/Client.h"
#include "game/messages/SocialTableMessages.h"
#include "sdk/core/Single.h"

// The way to a table among friends, by the code that its owner has given out. No code is in a log or a report.
class FriendsTableDoor : public Single<FriendsTableDoor> {
public:
    explicit FriendsTableDoor(Client& client) : _client(client) {}

    static std::optional<int32_t> CodeOf(const QString& text); // one to six digits, or nothing

    // For who can type another one: every refusal is explained but that there is no such table.
    Task<JoinSocialTableRejectReason> Try(int32_t code);
    Task<void> Follow(int32_t code); // from a link: that one, too
    void ExplainLevel() const;

private:
    void Explain(JoinSocialTableRejectReason reason) const;
    void Report(JoinSocialTableRejectReason reason) const;

    Client& _client;

public:
    Lifetime lifetime;
};
