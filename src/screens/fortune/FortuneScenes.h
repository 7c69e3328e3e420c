#pragma once

#include "screens/fortune/FortuneView.h"

// The state of a visit, as far as the service does not know it.
struct FortuneStay {
    bool IsBusy = true;        // something is under way; at first the arrival
    bool IsMeeting = false;    // on the first visit the fortune teller greets the player
    bool IsSettled = false;    // rewards and buttons are there, not only the room
    bool IsHudKept = false;    // the balances are shown because something flies there
    bool IsRetreating = false; // the player has pressed "leave" once
    bool IsRetryPaid = false;  // the last step was a paid retry
    bool HasFailed = false;    // something has failed, so the player may leave
    bool IsCollecting = false; // the rewards fly away one by one
    bool IsEnding = false;     // the fortune teller leaves before another fortune could begin
};

// Derives what the player sees and may press from the details of the game.
class FortuneScenes {
public:
    static constexpr int32_t LastStep = 25;

    FortuneScenes(FortuneTellerDetailsModel details, const FortuneStay& stay, QString name)
        : _details(std::move(details)),
          _stay(stay),
          _name(std::move(name)) {}

    FortuneScene Describe() const; // without the time that is left

    static bool IsInGame(const FortuneTellerDetailsModel& details); // at the cups, not in the lobby
    static bool IsPayable(const std::optional<EntryFeeModel>& fee); // not in the platform's store

private:
    using State = FortuneTellerUserState;

    void FillMeeting(FortuneScene& scene) const;
    void FillLobby(FortuneScene& scene) const;
    void FillRest(FortuneScene& scene) const;
    void FillGame(FortuneScene& scene) const;
    bool IsAsked() const; // whether the player wants to go on
    const char* WordsInLobby() const;
    const char* WordsInGame() const;
    QString Words() const;

    const FortuneTellerDetailsModel _details;
    const FortuneStay _stay;
    const QString _name;
};
