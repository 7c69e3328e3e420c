#pragma once

#include "game/foundation/web/EventRecords.h"
#include "game/messages/ProfileMessages.h"
#include "game/social/SocialModels.h"

struct Catalogues;
class UserProfilePreferencesManager;

// The rows in the sections of a profile.

struct ModeStatisticsRow {
    QString Title;
    QString Color;
    QString Rate;
    double Share = 0;
    QString Played;
    QString Won;
    bool IsOwn = false; // the mode from which the player came

    FIELDS(Title, Color, Rate, Share, Played, Won, IsOwn)
};

struct TrophyRow {
    QString Kind; // for example "amateur"
    QString Cup;  // for example "gold"; empty if it is still to be won
    QString Won;

    FIELDS(Kind, Cup, Won)
};

struct GiftRow {
    int32_t Id = 0;
    int32_t Kind = 0; // its tab
    QString Title;
    QString Picture;
    QString Price;
    bool CanBeSent = false;

    FIELDS(Id, Kind, Title, Picture, Price, CanBeSent)
};

struct AchievementRow {
    int32_t Kind = 0; // its tab
    QString Title;
    QString Description;
    QString Picture;
    QString Reward;
    QString Status;
    double Share = 0;
    bool IsDone = false;

    FIELDS(Kind, Title, Description, Picture, Reward, Status, Share, IsDone)
};

struct FrameRow {
    int32_t Id = 0;
    QString Picture; // for the `portrait` of a PlayerPortrait
    QString Banner;
    bool IsChosen = false;
    bool IsOwned = false;

    FIELDS(Id, Picture, Banner, IsChosen, IsOwned)
};

struct AvatarRow {
    int32_t Id = 0;
    QString Address;
    bool IsChosen = false;

    FIELDS(Id, Address, IsChosen)
};

struct SeasonRow {
    QString Season;
    bool IsActive = false;
    QString Name;
    QString Emblem;
    QString Rank;
    bool HasReward = false;

    FIELDS(Season, IsActive, Name, Emblem, Rank, HasReward)
};

// The gift that lies at a player's seat.
struct PlayerGift {
    bool Permanent = false;
    int64_t Price = 0;
};

struct ProfileRows {
    static std::vector<ModeStatisticsRow> Statistics(const UserProfile& user, StatisticsSection from);
    static std::vector<TrophyRow> Trophies(const UserProfile& user);
    static std::vector<GiftRow> Gifts(const Catalogues& catalogues, int64_t chips, const PlayerGift& held);
    static std::vector<AchievementRow> Achievements(const Catalogues& catalogues, const UserAchievement& reached);
    static QStringList AchievementTitles(const std::vector<AchievementRow>& rows); // for example "Bronze 3/10"
    static std::vector<FrameRow> Frames(const Catalogues& catalogues, const UserProfilePreferencesManager& profiles);
    static std::vector<AvatarRow> Avatars(const UserProfilePreferencesManager& profiles, const QString& userId);
    static std::vector<SeasonRow> Seasons(const LeagueHistoryData& history, int league); // of one league

    static QString Percent(int64_t number); // in the player's language
};
