#pragma once

#include "sdk/core/Countdown.h"
#include "sdk/core/NamedEnum.h"
#include "sdk/core/Single.h"

// What the device reminds an absent player of; the numbers are those of the notifications.
NAMED_ENUM(Reminder, Risky = 900000, Game, DailyBonus, TimeBonus, WatchAndPlay, RewardVideo, SoloAmateurTournament,
           TeamAmateurTournament, SoloProfTournament, TeamProfTournament, Vorid51 = 900012, AutoCampaign = 9000010,
           SocialPackage)

// What the reminders cannot find out themselves. Whoever knows it tells:
//
//     ReminderFacts::Instance().TellDailyBonus(1s * answer.count_down);
class ReminderFacts : public Single<ReminderFacts> {
public:
    struct Video {
        Countdown Next;
        bool BringsChips = true; // else tickets
        int64_t Amount = 0;
    };

    // The next daily bonus. Its time is known only after a claim.
    void TellDailyBonus(std::chrono::seconds rest) { Set(dailyBonus, Countdown(rest), Reminder::DailyBonus); }
    // The end of the offer that the player has seen; nothing once it is bought.
    void TellOffer(std::optional<std::chrono::seconds> rest) {
        Set(offer, rest ? std::optional(Countdown(*rest)) : std::nullopt, Reminder::AutoCampaign);
    }
    // A video that will be ready soon is not worth a reminder.
    void TellVideo(std::chrono::seconds rest, bool bringsChips, int64_t amount) {
        if (rest > 10min)
            Set(video, Video{Countdown(rest), bringsChips, amount}, Reminder::RewardVideo);
    }

    std::optional<Countdown> dailyBonus;
    std::optional<Countdown> offer;
    std::optional<Video> video;
    std::function<int32_t()> tilesLeft = [] { return 0; }; // tiles still to be drawn in the running game

    Event<Reminder> changed;

private:
    template <class T>
    void Set(std::optional<T>& fact, std::optional<std::type_identity_t<T>> value, Reminder reminder) {
        fact = std::move(value);
        changed.Raise(reminder);
    }
};
