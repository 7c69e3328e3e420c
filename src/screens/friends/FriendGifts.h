#pragma once

#include "game/Client.h"
#include "game/foundation/web/BonusRecords.h"
#include "game/social/SocialModels.h"

// The chips that friends give each other once a day. The web service counts them; a gift counts here only when the
// service has confirmed it.
class FriendGifts {
public:
    explicit FriendGifts(Client& client) : _client(client) {}

    Task<void> FetchStatus(); // needed again after the service has refused something

    FriendGiftState StateOf(const QString& userId) const;
    std::optional<int64_t> Amount() const; // of one gift; nothing until the service has answered
    bool CanSendOrCollect() const;         // true after a number of games that day

    // In the order of the friends, as many as the day still allows.
    std::vector<QString> AllToCollect() const;
    std::vector<QString> AllToSend() const;

    Task<std::optional<int64_t>> Collect(std::vector<QString> senders); // the sum; nothing after a failure
    Task<bool> Send(std::vector<QString> receivers);

private:
    Client& _client;
    std::optional<FriendGiftChipStatusResponse> _status;

public:
    Lifetime lifetime;
};
