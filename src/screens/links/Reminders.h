#pragma once

#include "game/Client.h"
#include "game/foundation/DeepLink.h"
#include "game/lobby/LiveEventController.h"
#include "screens/doors/ReminderFacts.h"
#include "sdk/platform/outside/IDeviceReminders.h"

#include <set>

// Calls the player back. Each reminder is a row: its number, and a function that plans it from the facts. It is planned
// anew whenever these or the language change. The start of the game clears what an earlier run has planned.
class Reminders {
public:
    explicit Reminders(Client& client);

    void PlanAnew(); // after a change of the language

private:
    using Plan = std::optional<DeviceReminder>;
    struct Row {
        Reminder Number;
        std::function<Plan()> Find;
    };
    struct Tournament {
        int64_t RoomId = 0;
        int64_t Award = 0;
        LiveEventController Event;
    };

    void Update(Reminder number);
    void OnLogin(const LoginResponse& login);
    void OnPaused(bool isPaused);
    void UpdateTournaments();

    Plan OfEvents(const std::vector<LiveEventController>& events, const char* mode, DeepLinkType link) const;
    Plan OfGame() const;
    Plan OfDailyBonus() const;
    Plan OfTimeBonus() const;
    Plan OfWatchAndPlay() const;
    Plan OfVideo() const;
    Plan OfOffer() const;
    Plan OfPackage() const;
    Plan OfTournaments(Reminder number) const;
    Plan OfTournament(const Tournament& tournament) const;
    QString LinkOfTournament() const;

    Client& _client;
    IDeviceReminders& _device = IDeviceReminders::Instance();
    std::vector<Row> _rows;
    std::set<Reminder> _pending;
    std::vector<Tournament> _tournaments;
    std::optional<Countdown> _packageEnd;
    bool _isAway = false;

public:
    Lifetime lifetime;
};
