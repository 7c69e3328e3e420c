#include "standin/desks/WheelDesk.h"

#include "sdk/core/RecordCodec.h"
#include "sdk/core/json/Json.h"
#include "sdk/core/threading/TimeUtil.h"
#include "standin/desks/LeagueDesk.h"
#include "standin/game/GameServer.h"

namespace {

constexpr int64_t eventLength = 3 * oneDay;
constexpr int64_t restBetween = oneDay;
constexpr int32_t firstEvent = 8'000;
constexpr int32_t fortuneTellersEvent = 9'000;
constexpr int32_t trackPrice = 10;
constexpr int32_t leastBonus = 2;
constexpr auto untilBooked = 1s; // from the moment when the player hears that a step is paid

// The prizes of a step that multiplies nothing. The large ones come seldom.
constexpr std::array<int64_t, 10> prizes{25'000, 500, 2'500, 1'000, 10'000, 750, 1'500, 5'000, 2'000, 50'000};
constexpr std::array spinChances{2.0, 20.0, 12.0, 20.0, 3.0, 20.0, 16.0, 6.0, 14.0, 1.0};

struct StepPlan {
    int tickets; // 0 for a free step
    const char* theme;
    int32_t multiplier = 1;
};
constexpr std::array stepPlans{StepPlan{0, "EARTH"}, StepPlan{2, "WATER"}, StepPlan{0, "AIR", 3}, StepPlan{3, "FIRE"},
                               StepPlan{5, "EARTH"}};

std::vector<int64_t> PrizesOf(const SpinWheelStep& step) {
    std::vector<int64_t> multiplied(prizes.begin(), prizes.end());
    for (int64_t& prize : multiplied)
        prize *= step.multiplier;
    return multiplied;
}

// A payment that was never spun goes on to the next wheel.
WheelTrack After(const WheelTrack& last, int64_t start) {
    return {.EventId = std::max(firstEvent, last.EventId + 1),
            .Start = start,
            .End = start + eventLength,
            .IsPaid = last.IsPaid};
}

JsonObject RefusedSpin(const char* message) { return {{"status", false}, {"error_code", 1}, {"message", message}}; }

} // namespace

template struct RecordCodec<WheelBook>;
template struct RecordCodec<SpinWheelResponse>;

WheelDesk::WheelDesk(GameServer& server) : Desk(server) {
    Answer("event/spin_wheel", [this](Account& account, const HttpRequest& request) { return Look(account, request); });
    Answer("event/spin_wheel/spin",
           [this](Account& account, const HttpRequest& request) { return Spin(account, request); });
    Answer("event/spin_wheel/reset",
           [this](Account& account, const HttpRequest& request) { return Reset(account, request); });
}

std::vector<DeskWord> WheelDesk::Words() {
    return {{"event", "wheel:coming|ending|bought|used",
             "the wheel starts in a minute; ends in three; its second step costs money; or its track is used up"}};
}

void WheelDesk::OnWebLogin(Account& account, JsonObject&) {
    WheelBook book = Open(account);
    if (!std::exchange(_hasBegun, true)) {
        const int64_t now = TimeUtil::CurrentTimestamp();
        const QString said = Said("event", "wheel").value_or("");
        if (said == "coming")
            book.League = After(book.League, now + oneMinute);
        else if (said == "ending")
            book.League.End = now + 3 * oneMinute;
        else if (said == "used")
            book.League.IsUsedUp = true;
    }
    Keep(account, book);
}

// A wheel that was over long ago has rested, too, though nobody has looked at it.
WheelBook WheelDesk::Open(const Account& account) const {
    const int64_t now = TimeUtil::CurrentTimestamp();
    auto book = Load<WheelBook>(account);
    WheelTrack& wheel = book.League;
    const bool wasClockAhead = wheel.Start > now + restBetween;
    if (wheel.EventId == 0 || wasClockAhead)
        wheel = After(wheel, now - oneDay);
    while (wheel.End + restBetween <= now)
        wheel = After(wheel, wheel.End + restBetween);
    return book;
}

void WheelDesk::OpenFortuneTellers(const GameServer& server, Account& account, int32_t bonus) {
    WheelBook book = server.Get<WheelDesk>().Open(account);
    book.FortuneTeller = {.EventId = fortuneTellersEvent, .Bonus = bonus};
    server.Get<WheelDesk>().Keep(account, book);
}

void WheelDesk::CloseFortuneTellers(const GameServer& server, Account& account) {
    WheelBook book = server.Get<WheelDesk>().Open(account);
    book.FortuneTeller = {};
    server.Get<WheelDesk>().Keep(account, book);
}

void WheelDesk::Pay(const GameServer& server, Account& account, const QString& campaign) {
    WheelBook book = server.Get<WheelDesk>().Open(account);
    (campaign == "FORTUNE_TELLER" ? book.FortuneTeller : book.League).IsPaid = true;
    server.Get<WheelDesk>().Keep(account, book);
    server.Get<WheelDesk>()._booked[account.Id] = FrameClock::Instance().Now() + untilBooked;
}

bool WheelDesk::IsPaid(const Account& account, const WheelTrack& wheel) const {
    const auto booked = _booked.find(account.Id);
    return wheel.IsPaid && (booked == _booked.end() || booked->second <= FrameClock::Instance().Now());
}

WheelDesk::Track WheelDesk::TrackOf(const HttpRequest& request) {
    return request.Field("event_type") == "fortune_teller" ? &WheelBook::FortuneTeller : &WheelBook::League;
}

std::vector<SpinWheelStep> WheelDesk::StepsOf(Track track, int32_t bonus) const {
    const bool isHers = track == &WheelBook::FortuneTeller;
    std::vector<SpinWheelStep> steps;
    for (const StepPlan& plan : stepPlans) {
        SpinWheelStep& step = steps.emplace_back();
        step.type = plan.tickets > 0 ? "TICKET" : "FREE";
        step.amount = static_cast<float>(plan.tickets);
        step.theme = isHers ? "FORTUNE_TELLER" : plan.theme;
        step.multiplier = plan.multiplier;
    }
    if (isHers)
        steps.front().multiplier = leastBonus + bonus;
    if (!isHers && Said("event", "wheel") == "bought")
        steps.at(1) = {"IAP", 0, "WATER", "spin_wheel_1", 1};
    return steps;
}

SpinWheelData WheelDesk::Tell(const Account& account, const WheelBook& book, Track track) const {
    const WheelTrack& wheel = book.*track;
    const int64_t now = TimeUtil::CurrentTimestamp();
    const bool isHers = track == &WheelBook::FortuneTeller;
    SpinWheelData data{.id = wheel.EventId,
                       .name = isHers ? "fortune_teller" : "spin_wheel",
                       .step = wheel.Step,
                       .is_depleted = wheel.IsUsedUp,
                       .segment = 1,
                       .funnel = wheel.Funnel,
                       .total_reward = wheel.Won,
                       .until_start_in_seconds = static_cast<int32_t>(isHers ? 0 : wheel.Start - now),
                       .until_end_in_seconds = static_cast<int32_t>(isHers ? oneDay : wheel.End - now),
                       .is_open = wheel.EventId > 0 && (isHers || now < wheel.End),
                       .reset_info = {"ticket", trackPrice}};
    data.steps = StepsOf(track, wheel.Bonus);
    data.next_funnel_steps = data.steps;
    const SpinWheelStep& step = data.steps.at(static_cast<size_t>(wheel.Step - 1));
    data.last_purchase_not_consumed = IsPaid(account, wheel) && step.type == "IAP";
    data.rewards = PrizesOf(step);
    data.next_funnel_rewards = PrizesOf(data.steps.front());
    return data;
}

JsonObject WheelDesk::Look(Account& account, const HttpRequest& request) {
    WheelBook book = Open(account);
    const Track track = TrackOf(request);
    const SpinWheelData data = Tell(account, book, track);
    (book.*track).IsOverdue = data.last_purchase_not_consumed;
    Keep(account, book);
    return AsJson(SpinWheelResponse{data});
}

JsonObject WheelDesk::Spin(Account& account, const HttpRequest& request) {
    WheelBook book = Open(account);
    const Track track = TrackOf(request);
    WheelTrack& wheel = book.*track;
    const SpinWheelData before = Tell(account, book, track);
    const SpinWheelStep& step = before.steps.at(static_cast<size_t>(wheel.Step - 1));
    const auto price = static_cast<int64_t>(step.amount);
    const bool isBought = step.type == "IAP"; // with money, and then spun also after the end
    const bool isRunning = before.is_open && before.until_start_in_seconds <= 0;
    if (wheel.IsUsedUp || (!isRunning && !isBought))
        return RefusedSpin("The wheel stands still");
    if (request.Field("event_id").toInt() != wheel.EventId)
        return RefusedSpin("That is another wheel");
    if ((request.Field("retry") == "1") != wheel.IsOverdue || (isBought && !IsPaid(account, wheel))
        || account.Tickets < price)
        return RefusedSpin("The step is not paid");
    if (price > 0)
        _server.GiveTickets(account, -price, CurrencyUpdateChangeReason::SpinWheelSpinByTicket, "ManuallyHandled");
    const int64_t prize =
        before.rewards.at(std::discrete_distribution<size_t>(spinChances.begin(), spinChances.end())(_random));
    wheel.IsPaid = wheel.IsPaid && !isBought;
    wheel.Won += prize;
    wheel.IsUsedUp = wheel.Step == std::ssize(before.steps);
    wheel.Step += wheel.IsUsedUp ? 0 : 1;
    const SpinWheelData after = Tell(account, book, track);
    wheel.IsOverdue = after.last_purchase_not_consumed;
    Keep(account, book);
    const bool isHers = track == &WheelBook::FortuneTeller;
    _server.Give(account, prize,
                 isHers ? CurrencyUpdateChangeReason::FortuneTellerSpinWheelReward
                        : CurrencyUpdateChangeReason::SpinWheelReward,
                 "Claimable");
    if (!isHers)
        LeagueDesk::Count(_server, account, "spin_wheel", prize);
    return AsJson(SpinWheelResponse{after, static_cast<int32_t>(prize)});
}

JsonObject WheelDesk::Reset(Account& account, const HttpRequest& request) {
    WheelBook book = Open(account);
    const Track track = TrackOf(request);
    WheelTrack& wheel = book.*track;
    if (!Tell(account, book, track).is_open || !wheel.IsUsedUp || account.Tickets < trackPrice)
        return RefusedSpin("There is no other track");
    wheel.IsUsedUp = false;
    wheel.Step = 1;
    ++wheel.Funnel;
    Keep(account, book);
    _server.GiveTickets(account, -trackPrice, CurrencyUpdateChangeReason::SpinWheelResetStepsByTicket,
                        "ManuallyHandled");
    return {{"status", true}};
}
