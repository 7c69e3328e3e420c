#pragma once

#include "screens/fortune/FortuneView.h"

// How far a visit has come, as far as the service does not know it.
struct FortuneStay {
    bool IsBusy = true;        // until he has arrived
    bool IsMeeting = false;    // he is here for the first time, and she greets him
    bool IsSettled = false;    // he sees more than her room
    bool IsHudKept = false;    // something flies there
    bool IsRetreating = false; // he has pressed "leave" once
    bool IsRetryPaid = false;  // just now
    bool HasFailed = false;    // so there is a way out
    bool IsCollecting = false; // his rewards fly away one by one
};

// What the guest sees and may press, from how his fortune stands.
class FortuneScenes {
public:
    static constexpr int32_t LastStep = 25;

    FortuneScenes(FortuneTellerDetailsModel details, const FortuneStay& stay, QString name)
        : _details(std::move(details)),
          _stay(stay),
          _name(std::move(name)) {}

    FortuneScene Describe() const; // but for the time that is left

    static bool IsInGame(const FortuneTellerDetailsModel& details); // at the cups, else in her lobby
    static bool IsPayable(const std::optional<EntryFeeModel>& fee); // here, and not in a store

private:
    using State = FortuneTellerUserState;

    void FillMeeting(FortuneScene& scene) const;
    void FillLobby(FortuneScene& scene) const;
    void FillRest(FortuneScene& scene) const;
    void FillGame(FortuneScene& scene) const;
    bool IsAsked() const; // whether to go on
    const char* WordsInLobby() const;
    const char* WordsInGame() const;
    QString Words() const;

    const FortuneTellerDetailsModel _details;
    const FortuneStay _stay;
    const QString _name;
};
