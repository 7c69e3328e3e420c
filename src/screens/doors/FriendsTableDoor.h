#pragma once

#include "game/Client.h"
#include "game/messages/SocialTableMessages.h"
#include "sdk/core/Single.h"

// The way to a table among friends, by the code that its owner has given out. Codes never get into logs or reports.
class FriendsTableDoor : public Single<FriendsTableDoor> {
public:
    explicit FriendsTableDoor(Client& client) : _client(client) {}

    static std::optional<int32_t> CodeOf(const QString& text); // one to six digits, or nothing

    // For a player who types the code: explains every refusal except a wrong code, which may be typed again.
    Task<JoinSocialTableRejectReason> Try(int32_t code);
    Task<void> Follow(int32_t code); // for a link: explains a wrong code, too
    void ExplainLevel() const;

private:
    void Explain(JoinSocialTableRejectReason reason) const;
    void Report(JoinSocialTableRejectReason reason) const;

    Client& _client;

public:
    Lifetime lifetime;
};
