#pragma once

#include "game/Client.h"

// How the player brings friends along, and how many chips each of them is worth to him.
class InvitationLink {
public:
    explicit InvitationLink(Client& client);

    int64_t ChipAmount() const { return _chips; }
    void Share() const;

private:
    Client& _client;
    int64_t _chips = 0;

public:
    Lifetime lifetime;
};
