#pragma once

#include "game/foundation/web/FortuneTellerRecords.h"
#include "game/foundation/web/WebService.h"
#include "game/player/LoginEvents.h"

// The fortune teller's game, which the web service runs: it is sent what the player decides and tells how things stand.
// An action that has failed changes nothing here. When only the answer was lost, the details tell what the action has
// done. While these cannot be fetched either, all is in doubt, and the next action begins with `HasGoneOn`.
class FortuneTellerService {
public:
    FortuneTellerService(LoginEvents& login, WebService& web);

    const std::optional<FortuneTellerDetailsModel>& Details() const { return _details; }
    bool HasUnfinishedGame() const { return _hasUnfinishedGame; }
    bool IsInDoubt() const { return _isInDoubt; }
    bool HasSummary() const { return _hasSummary; } // else it is not known how long the fortune teller stays

    // A second call while one is under way gets the same answer.
    Task<std::optional<FortuneTellerSummaryModel>> GetSummary();
    Task<bool> GetDetails();
    Task<bool> HasGoneOn(); // whether the game has gone on at the service, though the answer was lost

    Task<bool> Join();
    Task<bool> Retry();
    Task<bool> ResetCooldown();
    Task<bool> Leave();
    Task<bool> LeaveToCollect();
    Task<bool> LeaveSpinWheel();
    Task<bool> Collect();
    Task<std::optional<FortuneTellerSelectCupResultModel>> SelectCup(int32_t index);

    void SetUserStateInternal(FortuneTellerUserState state);
    void KeepOnlyWheel(); // of what was collected: the rest is with the player

private:
    Task<std::optional<FortuneTellerSummaryModel>> FetchSummary();
    Task<bool> Send(const WebCall* call);
    Task<bool> Act(const WebCall* call);
    void Take(const FortuneTellerDetailsModel& details, int question);

    WebService& _web;
    std::optional<FortuneTellerDetailsModel> _details;
    bool _hasUnfinishedGame = false;
    bool _hasSummary = false;
    bool _isInDoubt = false;
    int _questions = 0; // that were put to the service
    int _answered = 0;  // the last of them whose answer counts
    std::optional<Task<std::optional<FortuneTellerSummaryModel>>> _summary;
    std::optional<Task<bool>> _refresh;

public:
    Lifetime lifetime;
};
