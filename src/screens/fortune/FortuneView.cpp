#include "screens/fortune/FortuneView.h"

#include "engine/sound/AudioManager.h"
#include "game/foundation/Logger.h"
#include "game/foundation/util/Formats.h"
#include "sdk/core/Saturated.h"
#include "sdk/core/Timer.h"

namespace {

constexpr auto fogTime = 1200ms;
constexpr auto cupsTime = 350ms;
constexpr auto liftTime = 900ms;
constexpr auto multiplyTime = 900ms;
constexpr auto flightTime = 1750ms;
constexpr auto revealTime = 1100ms;
constexpr auto closeTime = 350ms;
constexpr auto keysTime = 1000ms;
constexpr auto keyCountTime = 600ms;
constexpr size_t grandPlace = 5; // after the other kinds of rewards

constexpr std::array metals{"silver", "gold", "emerald"};

} // namespace

QString FortuneView::ArtOf(FortuneTellerRewardType type) {
    constexpr std::array arts{"chips", "wheel", "social", "gold-key", "silver-key", "joker", "grand"};
    return arts.at(static_cast<size_t>(type));
}

// --- The rewards

// Without a running game they show the prizes that can be won. The grand prize has a place of its own.
void FortuneView::SetRewards(const FortuneTellerDetailsModel& details) {
    const bool hasActiveGame = details.HasActiveGame();
    std::vector<FortuneRewardRow> rows(grandPlace + 1);
    for (size_t type = 0; !hasActiveGame && type < grandPlace; ++type)
        rows.at(type).Prize = ArtOf(static_cast<FortuneTellerRewardType>(type));
    if (!hasActiveGame)
        rows.back() = {ArtOf(FortuneTellerRewardType::GrandPrize), Formats::ChipFormat(details.BigChipRewardAmount)};
    size_t place = 0;
    for (const auto& reward : details.UserInventory.value_or(FortuneTellerRewards())) {
        if (!hasActiveGame || !reward || reward->RewardType == FortuneTellerRewardType::FakeJoker)
            continue;
        const bool isGrand = reward->RewardType == FortuneTellerRewardType::GrandPrize;
        if (isGrand || place < grandPlace)
            rows.at(isGrand ? grandPlace : place++) = {ArtOf(reward->RewardType), reward->ToString()};
    }
    _rewards.Set(std::move(rows));
}

int FortuneView::PlaceOf(FortuneTellerRewardType type) const {
    const auto& rows = _rewards.Rows();
    auto place = std::ranges::find(rows, ArtOf(type), &FortuneRewardRow::Prize);
    if (place == rows.end())
        place = std::ranges::find(rows, QString(), &FortuneRewardRow::Prize);
    return static_cast<int>(std::min(place, rows.end() - 1) - rows.begin());
}

Task<void> FortuneView::FlyReward(FortuneTellerRewardModel reward, QPointF goal) {
    const bool isKey = reward.RewardType == FortuneTellerRewardType::GoldenKey
                       || reward.RewardType == FortuneTellerRewardType::SilverKey;
    co_await ShowKeys(isKey);
    AudioManager::PlaySfx(isKey ? SoundType::FortuneTellerCollectKeySpawnTurn
                                : SoundType::FortuneTellerCollectSingleItem);
    const int place = PlaceOf(reward.RewardType);
    Q_EMIT collected(place, ArtOf(reward.RewardType), reward.ToString(), goal);
    auto rows = _rewards.Rows();
    rows.at(static_cast<size_t>(place)) = {};
    _rewards.Set(std::move(rows));
    co_await Delay(flightTime);
    AudioManager::PlaySfx(SoundType::FortuneTellerCollectSingleCompleted);
}

void FortuneView::SetKeys(const QString& gold, const QString& silver) {
    _goldKeys = gold;
    _silverKeys = silver;
    Q_EMIT keysChanged();
}

Task<void> FortuneView::ShowKeys(bool areShown) {
    if ((_keys > 0) == areShown)
        co_return;
    if (!areShown)
        co_await Delay(keyCountTime); // time to read the last number
    AudioManager::PlaySfx(SoundType::FortuneTellerTournamentCardsSwoosh);
    co_await Animate(_keys, areShown ? 1 : 0, keysTime, areShown ? QEasingCurve::OutBack : QEasingCurve::InBack,
                     [this](double share) {
                         _keys = share;
                         Q_EMIT moved();
                     });
}

// --- The cups

template <class Edit> void FortuneView::EditCups(Edit edit) {
    auto rows = _cups.Rows();
    for (FortuneCupRow& row : rows)
        edit(row);
    _cups.Set(std::move(rows));
}

template <class Edit> void FortuneView::EditCup(int cup, Edit edit) {
    auto rows = _cups.Rows();
    if (cup < 0 || cup >= std::ssize(rows))
        return;
    edit(rows.at(static_cast<size_t>(cup)));
    _cups.Set(std::move(rows));
}

void FortuneView::CloseCups(int fakeOkey) {
    std::vector<FortuneCupRow> rows;
    for (const char* metal : metals)
        rows.push_back({metal});
    _cups.Set(std::move(rows));
    EditCup(fakeOkey, [](FortuneCupRow& row) { row.Standing = "joker"; });
}

void FortuneView::LetPress(bool canPress) {
    EditCups([canPress](FortuneCupRow& row) { row.CanPress = canPress && row.Standing == "closed"; });
}

void FortuneView::UseUp(int cup) {
    EditCup(cup, [](FortuneCupRow& row) { row.Standing = "used"; });
}

Task<void> FortuneView::ShowCups(bool areThere) {
    if (std::exchange(_areCupsThere, areThere) == areThere)
        co_return;
    if (!areThere)
        AudioManager::PlaySfx(SoundType::FortuneTellerAllCupsHides);
    Q_EMIT cupsMoved();
    co_await Delay(cupsTime);
}

Task<void> FortuneView::ShowFakeOkey(int cup) {
    LetPress(false);
    AudioManager::PlaySfx(SoundType::FortuneTellerSingleCupOpen);
    EditCup(cup, [](FortuneCupRow& row) {
        row.Standing = "lifted";
        row.Prize = ArtOf(FortuneTellerRewardType::FakeJoker);
    });
    co_await Delay(liftTime);
    AudioManager::PlaySfx(SoundType::FortuneTellerSingleCupClose);
    EditCup(cup, [](FortuneCupRow& row) { row.Standing = "joker"; });
    co_await Delay(closeTime);
}

Task<void> FortuneView::ShowReward(int cup, FortuneTellerSelectCupResultModel result) {
    const FortuneTellerRewardModel reward = *result.Reward;
    const int32_t multiplier = result.Details->CurrentStepMultiplier();
    const QString product = reward.ToStringWith(Saturated::Product<int64_t>(reward.Amount, multiplier));
    LetPress(false);
    AudioManager::PlaySfx(SoundType::FortuneTellerSingleCupOpen);
    EditCup(cup, [&](FortuneCupRow& row) {
        row.Standing = "lifted";
        row.Prize = ArtOf(reward.RewardType);
        row.Amount = reward.ToString();
        row.IsChosen = true;
    });
    AudioManager::PlaySfx(SoundType::FortuneTellerRewardShown);
    co_await Delay(liftTime);
    if (multiplier > 1) {
        AudioManager::PlaySfx(SoundType::FortuneTellerMultiplier);
        EditCup(cup, [&](FortuneCupRow& row) { row.Multiplier = multiplier; });
        co_await Delay(multiplyTime);
        EditCup(cup, [&](FortuneCupRow& row) { row.Amount = product; });
        co_await Delay(multiplyTime);
    }
    AudioManager::PlaySfx(SoundType::FortuneTellerFlyRewardItem);
    Q_EMIT won(cup, PlaceOf(reward.RewardType), ArtOf(reward.RewardType), product);
    EditCup(cup, [](FortuneCupRow& row) { row.Prize.clear(); });
    co_await Delay(flightTime);
    SetRewards(*result.Details);
    AudioManager::PlaySfx(SoundType::FortuneTellerSingleCupClose);
    EditCup(cup, [](FortuneCupRow& row) { row = {row.Metal, "empty"}; });
    co_await ShowMissed(std::move(result.MissedRewards));
    EditCups([](FortuneCupRow& row) { row = {row.Metal}; });
    co_await Delay(closeTime);
}

// Shows what the other cups held, from left to right, without the cup that is out of play.
Task<void> FortuneView::ShowMissed(FortuneTellerRewards rewards) {
    auto missed = rewards.begin();
    EditCups([&](FortuneCupRow& row) {
        if (row.Standing != "closed")
            return;
        if (missed == rewards.end())
            return Logger::Warn("[FortuneView] nothing was said of what another cup held");
        if (const auto& held = *missed++) {
            const bool isFake = held->RewardType == FortuneTellerRewardType::FakeJoker;
            row.Standing = "lifted";
            row.Prize = ArtOf(held->RewardType);
            row.Amount = isFake ? "" : held->ToString();
        }
    });
    AudioManager::PlaySfx(SoundType::FortuneTellerAllCupsOpens);
    co_await Delay(revealTime);
}

// --- The fortune teller's room

Task<void> FortuneView::LiftFog() {
    return Animate(1, 0, fogTime, QEasingCurve::InOutQuad, [this](double share) {
        _fog = share;
        Q_EMIT moved();
    });
}

#include "moc_FortuneView.cpp"
