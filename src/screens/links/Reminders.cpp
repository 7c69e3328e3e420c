#include "screens/links/Reminders.h"

#include "game/foundation/Logger.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "game/foundation/web/WebService.h"
#include "game/lobby/RoomsManager.h"
#include "game/lobby/TimeBonusHelper.h"
#include "game/lobby/TournamentManager.h"
#include "game/lobby/WatchAndPlayController.h"
#include "game/player/analytics/Analytics.h"
#include "game/social/SocialPackageManager.h"
#include "screens/doors/TableDoor.h"

namespace {

constexpr auto untilTurn = 16s;
constexpr auto untilGiftGame = 5s;
constexpr int32_t fewTiles = 3; // left to draw: the game will be over before the player is back
constexpr int firstWakingHour = 9;
constexpr int64_t secondsOfNotice = 2 * 60 * 60; // before a tournament begins or ends

struct OfferNotice {
    std::chrono::seconds MoreThan;
    std::chrono::seconds Before; // before the offer's end
};
constexpr std::array offerNotices{OfferNotice{12h, 12h}, OfferNotice{3h, 3h}, OfferNotice{15min, 15min}};

struct RemindingRoom {
    int64_t Id;
    Reminder Number;
    bool IsTeam;
    bool IsInc;
};
constexpr std::array tournamentRooms{RemindingRoom{28, Reminder::SoloAmateurTournament, false, false},
                                     RemindingRoom{29, Reminder::TeamAmateurTournament, true, true},
                                     RemindingRoom{32, Reminder::SoloProfTournament, false, false},
                                     RemindingRoom{33, Reminder::TeamProfTournament, true, true},
                                     RemindingRoom{36, Reminder::SoloAmateurTournament, false, true},
                                     RemindingRoom{37, Reminder::SoloProfTournament, false, true}};

const RemindingRoom* RoomOf(int64_t id) {
    const auto room = std::ranges::find(tournamentRooms, id, &RemindingRoom::Id);
    return room == tournamentRooms.end() ? nullptr : &*room;
}

std::chrono::seconds InSeconds(const Countdown& rest) { return std::chrono::floor<std::chrono::seconds>(rest.Rest()); }

// A reminder must not wake the player.
bool IsAwakeIn(std::chrono::seconds after) {
    return QDateTime::currentDateTime().addSecs(after.count()).time().hour() >= firstWakingHour;
}

QString Text(const QString& key, const QStringList& values = {}) {
    return Localization::Localized(key.toLatin1(), values);
}

DeviceReminder Say(const QString& name, std::chrono::seconds after) {
    return {Text(name + "_local_notification_title"), Text(name + "_local_notification_message"), after, ""};
}

} // namespace

Reminders::Reminders(Client& client) : _client(client) {
    _device.AddChannel("pellora", "Pellora", Localization::Localized("fixed_notification_channel"));
    _device.ClearAll();
    _rows = {
        {Reminder::Risky, [this] { return OfEvents(_client.rooms.RiskyEvents(), "risky", DeepLinkType::LocalRisky); }},
        {Reminder::Vorid51,
         [this] { return OfEvents(_client.rooms.Vorid51Events(), "vorid51", DeepLinkType::LocalVorid51); }},
        {Reminder::Game, [this] { return OfGame(); }},
        {Reminder::DailyBonus, [this] { return OfDailyBonus(); }},
        {Reminder::TimeBonus, [this] { return OfTimeBonus(); }},
        {Reminder::WatchAndPlay, [this] { return OfWatchAndPlay(); }},
        {Reminder::RewardVideo, [this] { return OfVideo(); }},
        {Reminder::AutoCampaign, [this] { return OfOffer(); }},
        {Reminder::SocialPackage, [this] { return OfPackage(); }}};
    for (const Reminder number : {Reminder::SoloAmateurTournament, Reminder::TeamAmateurTournament,
                                  Reminder::SoloProfTournament, Reminder::TeamProfTournament})
        _rows.push_back({number, [this, number] { return OfTournaments(number); }});

    client.loggedIn.Subscribe(lifetime, [this](const LoginResponse& login) { OnLogin(login); });
    client.paused.Subscribe(lifetime, [this](bool isPaused) { OnPaused(isPaused); });
    client.timeBonus.phaseChanged.Subscribe(lifetime, [this] { Update(Reminder::TimeBonus); });
    client.package.remind = [this](std::chrono::milliseconds after, const SocialPackageInfo&) {
        _packageEnd.emplace(after);
        Update(Reminder::SocialPackage);
    };
    client.package.OnReadyEvent.Subscribe(lifetime, [this] {
        if (_client.package.IsUserSocialPackageActive())
            return;
        _packageEnd.reset();
        Update(Reminder::SocialPackage);
    });
    ReminderFacts::Instance().changed.Subscribe(lifetime, [this](Reminder number) { Update(number); });
    _device.shown.Subscribe(lifetime, [this](int32_t number) {
        _pending.erase(static_cast<Reminder>(number));
        UpdateTournaments();
    });
}

void Reminders::Update(Reminder number) {
    const auto row = std::ranges::find(_rows, number, &Row::Number);
    const Plan plan = row->Find();
    if (_pending.erase(number) > 0 && !plan)
        _device.Clear(static_cast<int32_t>(number));
    if (!plan)
        return;
    _pending.insert(number);
    _device.Schedule(static_cast<int32_t>(number), *plan);
}

void Reminders::PlanAnew() {
    for (const Reminder number : std::set(_pending))
        Update(number);
}

void Reminders::OnLogin(const LoginResponse& login) {
    _tournaments.clear();
    for (const TournamentTimelyRoom& timely : login.LiveEvents.TournamentEvent.Rooms) {
        if (const RemindingRoom* room = RoomOf(timely.RoomId))
            _tournaments.push_back({room->Id,
                                    timely.MaxChipsAward,
                                    {timely.TimeInfo, room->IsTeam, room->IsInc, ServerGameType::Tournament, -1, -1}});
    }
    Update(Reminder::Risky);
    Update(Reminder::Vorid51);
}

void Reminders::OnPaused(bool isPaused) {
    _isAway = isPaused;
    Update(Reminder::Game);
    Update(Reminder::WatchAndPlay);
    UpdateTournaments();
}

void Reminders::UpdateTournaments() {
    for (const Row& row : _rows) {
        if (row.Number >= Reminder::SoloAmateurTournament && row.Number <= Reminder::TeamProfTournament)
            Update(row.Number);
    }
}

// --- Modes that are not always open

// The next event that is played alone; team events get no reminder.
Reminders::Plan Reminders::OfEvents(const std::vector<LiveEventController>& events, const char* mode,
                                    DeepLinkType link) const {
    std::vector<LiveEventController> coming = events;
    std::erase_if(coming, [](const LiveEventController& event) { return event.IsTeam() || !event.WaitingToStart(); });
    const auto next = std::ranges::min_element(coming, {}, &LiveEventController::SecondsToStart);
    if (next == coming.end())
        return std::nullopt;
    const QString kind = Text(next->IsInc() ? "incremental_game_lower" : "non_incremental_game_lower");
    return DeviceReminder{Text(QString(mode) + "_local_notification_title", {kind}),
                          Text(QString(mode) + "_local_notification_message"),
                          std::chrono::seconds(next->SecondsToStart()), DeepLink::To(link)};
}

// Two rooms may share a reminder: the earlier notice counts.
Reminders::Plan Reminders::OfTournaments(Reminder number) const {
    Plan first;
    for (const Tournament& tournament : _tournaments) {
        const Plan plan = RoomOf(tournament.RoomId)->Number == number ? OfTournament(tournament) : std::nullopt;
        if (plan && (!first || plan->After < first->After))
            first = plan;
    }
    return first;
}

Reminders::Plan Reminders::OfTournament(const Tournament& tournament) const {
    const RemindingRoom& room = *RoomOf(tournament.RoomId);
    const RemindingRoom* played = RoomOf(_client.tournaments.ActiveRoomId());
    const int64_t toEnd = tournament.Event.SecondsToEnd();
    const int64_t toStart = tournament.Event.SecondsToStart();
    const bool isOpen = tournament.Event.CurrentlyActive();
    QString notice;
    int64_t after = 0;
    if (isOpen && toEnd >= 1 && toEnd < secondsOfNotice && played && played->Number == room.Number) {
        notice = "end";
        after = toEnd;
    } else if (isOpen && toEnd > secondsOfNotice) {
        notice = "will_end";
        after = toEnd - secondsOfNotice;
    } else if (toStart >= 1 && toStart <= secondsOfNotice) {
        notice = "start";
        after = toStart;
    } else {
        return std::nullopt;
    }
    const bool isAmateur =
        room.Number == Reminder::SoloAmateurTournament || room.Number == Reminder::TeamAmateurTournament;
    const QString text = (isAmateur ? "amatTournament_" : "profTournament_") + notice + "_local_notification_";
    return DeviceReminder{Text(text + "title", {Formats::DecimalFormat(tournament.Award)}),
                          Text(text + "message", {Text(room.IsTeam ? "tournament_team" : "tournament_solo")}),
                          std::chrono::seconds(after), LinkOfTournament()};
}

// Leads to the tournament in which the player is, not to the one of the reminder.
QString Reminders::LinkOfTournament() const {
    const TournamentRoomPtr room = _client.tournaments.ActiveRoomDetail();
    if (!room || room->Selection() == TournamentSelectionType::Team)
        return "";
    return DeepLink::To(room->Selection() == TournamentSelectionType::SoloInc ? DeepLinkType::LocalTournamentSoloInc
                                                                              : DeepLinkType::LocalTournamentSoloNoInc);
}

// --- While the player is away

Reminders::Plan Reminders::OfGame() const {
    if (!_isAway || ReminderFacts::Instance().tilesLeft() <= fewTiles)
        return std::nullopt;
    return DeviceReminder{Text("your_turn_notification_message_sub_title"), Text("your_turn_notification_message_body"),
                          untilTurn, ""};
}

Reminders::Plan Reminders::OfWatchAndPlay() const {
    const TableDoor& door = TableDoor::Instance();
    if (!_isAway || door.hasTable() || door.IsAsking() || !_client.giftGames.IsWatchAndPlayActive())
        return std::nullopt;
    const DeviceReminder reminder = Say("watch_and_play", untilGiftGame);
    Analytics::Track({.Counter = "mobile_notification",
                      .Attribute = "mobile_notification_watch_and_play",
                      .Kingdom = "client_auto",
                      .Phylum = "send",
                      .Class = "watch_and_play",
                      .Family = reminder.Text,
                      .Genus = Analytics::GetUserInfo()});
    return reminder;
}

// --- Bonuses and offers

Reminders::Plan Reminders::OfDailyBonus() const {
    const auto& bonus = ReminderFacts::Instance().dailyBonus;
    const auto after = bonus ? InSeconds(*bonus) : 0s;
    return after >= 1s && IsAwakeIn(after) ? Plan(Say("daily_bonus", after)) : std::nullopt;
}

Reminders::Plan Reminders::OfTimeBonus() const {
    const auto& phase = _client.timeBonus.Phase();
    const auto after =
        phase && phase->NextPhase ? std::chrono::floor<std::chrono::seconds>(phase->RemainingTime()) : 0s;
    return after >= 1s && IsAwakeIn(after) ? Plan(Say("time_bonus", after)) : std::nullopt;
}

Reminders::Plan Reminders::OfVideo() const {
    const auto& video = ReminderFacts::Instance().video;
    const auto after = video ? InSeconds(video->Next) : 0s;
    if (after < 1s)
        return std::nullopt;
    const QString text = QString("reward_video_%1_local_notification_").arg(video->BringsChips ? "chip" : "ticket");
    return DeviceReminder{Text(text + "title"), Text(text + "message", {Formats::ChipFormat(video->Amount)}), after,
                          ""};
}

Reminders::Plan Reminders::OfOffer() const {
    const auto& offer = ReminderFacts::Instance().offer;
    const auto rest = offer ? InSeconds(*offer) : 0s;
    const auto notice =
        std::ranges::find_if(offerNotices, [&](const OfferNotice& each) { return rest > each.MoreThan; });
    if (notice == offerNotices.end() || !IsAwakeIn(rest - notice->Before))
        return std::nullopt;
    const auto number = notice - offerNotices.begin() + 1;
    return DeviceReminder{Text(QString("auto_campaign_local_notification_title%1").arg(number)),
                          Text(QString("auto_campaign_local_notification_message%1").arg(number)),
                          rest - notice->Before, ""};
}

Reminders::Plan Reminders::OfPackage() const {
    const auto after = _packageEnd ? InSeconds(*_packageEnd) : 0s;
    if (after < 1s || !IsAwakeIn(after))
        return std::nullopt;
    const SocialPackageInfo package = _client.package.PackageInfo();
    const SocialPackageConvertType gift = package.GiftType();
    DeviceReminder reminder = Say("social_package_time_exceeded", after);
    reminder.Text =
        gift == SocialPackageConvertType::unknown
            ? reminder.Title
            : Text("social_package_time_exceeded_local_notification_message",
                   {Formats::ChipFormat(package.gift_amount), Text("iap_social_package_buy_with_" + NameOf(gift))});
    reminder.Link = DeepLink::Shared(_client.web.HttpHost(), {{"navigate", "buy_social"}});
    return reminder;
}
