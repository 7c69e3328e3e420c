#pragma once

#include "game/Client.h"
#include "game/foundation/web/BonusCalls.h"
#include "game/foundation/web/BonusRecords.h"
#include "game/messages/TableRecords.h"
#include "game/player/VipService.h"
#include "screens/doors/Campaigns.h"
#include "sdk/core/Timer.h"

// The gift of the day. The server says when there is one, and what is in it.
class DailyBonus {
public:
    explicit DailyBonus(Client& client);

    bool HasMultiplier() const { return _answer && !_answer->daily_bonus_extra_chip_campaign.isEmpty(); }
    const std::optional<DailyBonusResponse>& Answer() const { return _answer; }
    const VipModel& Vip() const { return _vip; }

    bool IsWaiting() const { return _answer && _answer->status == DailyBonusStatus::ReadyToClaim; }

    // The service's answer to a claim; nothing if it has not paid. If the gift still waits, the player has been told.
    Task<std::optional<DailyBonusResponse>> Claim(ClaimType type);
    Question WhyNot() const; // why no gift waits

    Task<void> Check(); // asks the service anew

private:
    Task<std::optional<DailyBonusResponse>> Ask(ClaimType type, const WebCall& call = WebCalls::DailyBonus);
    Task<bool> IsStillThere(const WebCall* call);
    Task<void> Accept(DailyBonusResponse answer);
    Task<Campaign::Flight> Show();
    std::optional<OfferButton> Button() const;
    template <class Joined> void ListenForTables();
    void CheckAfterGame();

    Client& _client;
    const Campaign& _campaign;
    std::optional<DailyBonusResponse> _answer;
    VipModel _vip;
    std::optional<Countdown> _rest;
    bool _isReady = false;
    bool _isUnsure = false; // the answer to the last claim was lost: it may have been paid
    bool _isSeated = false; // at a table where a game counts for the gift
    Timer _next;

public:
    Lifetime lifetime;
};
