#include "screens/fortune/FortuneView.h"

#include "engine/sound/AudioManager.h"
#include "game/foundation/Logger.h"
#include "game/foundation/util/Formats.h"
#include "sdk/core/Timer.h"

namespace {

constexpr auto fogTime = 1200ms;
constexpr auto liftTime = 900ms;
constexpr auto multiplyTime = 900ms;
constexpr auto flightTime = 1750ms;
constexpr auto revealTime = 900ms;
constexpr auto closeTime = 350ms;
constexpr auto keysTime = 1000ms;
constexpr size_t places = 5;

constexpr std::array metals{"silver", "gold", "emerald", "copper", "ruby"};

} // namespace

QString FortuneView::ArtOf(FortuneTellerRewardType type) {
    constexpr std::array arts{"chips", "wheel", "social", "gold-key", "silver-key", "joker", "grand"};
    return arts.at(static_cast<size_t>(type));
}

// Before a fortune they show what can be won.
void FortuneView::SetRewards(const FortuneTellerDetailsModel& details) {
    std::vector<FortuneRewardRow> rows;
    if (!details.HasActiveGame()) {
        for (size_t type = 0; type < places; ++type)
            rows.push_back({ArtOf(static_cast<FortuneTellerRewardType>(type)), ""});
        rows.push_back({ArtOf(FortuneTellerRewardType::GrandPrize), Formats::ChipFormat(details.BigChipRewardAmount)});
        return _rewards.Set(std::move(rows));
    }
    for (const auto& reward : details.UserInventory.value_or(FortuneTellerRewards())) {
        if (reward && reward->RewardType != FortuneTellerRewardType::FakeJoker && rows.size() <= places)
            rows.push_back({ArtOf(reward->RewardType), reward->ToString()});
    }
    _rewards.Set(std::move(rows));
}

void FortuneView::SetKeys(int64_t gold, int64_t silver) {
    _goldKeys = QString::number(gold);
    _silverKeys = QString::number(silver);
    Q_EMIT keysChanged();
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
    for (size_t cup = 0; cup < 3; ++cup)
        rows.push_back({metals.at(cup)});
    _cups.Set(std::move(rows));
    EditCup(fakeOkey, [](FortuneCupRow& row) { row.Standing = "joker"; });
}

void FortuneView::LetPress(bool canPress) {
    auto rows = _cups.Rows();
    for (FortuneCupRow& row : rows)
        row.CanPress = canPress && row.Standing == "closed";
    _cups.Set(std::move(rows));
}

void FortuneView::UseUp(int cup) {
    EditCup(cup, [](FortuneCupRow& row) { row.Standing = "used"; });
}

Task<void> FortuneView::ShowFakeOkey(int cup) {
    LetPress(false);
    AudioManager::PlaySfx(SoundType::FortuneTellerSingleCupOpen);
    EditCup(cup, [](FortuneCupRow& row) { row.Standing = "joker"; });
    co_await Delay(liftTime);
}

Task<void> FortuneView::ShowReward(int cup, FortuneTellerSelectCupResultModel result) {
    const FortuneTellerRewardModel reward = *result.Reward;
    const int32_t multiplier = result.Details->CurrentStepMultiplier();
    LetPress(false);
    AudioManager::PlaySfx(SoundType::FortuneTellerSingleCupOpen);
    EditCup(cup, [&](FortuneCupRow& row) {
        row.Standing = "lifted";
        row.Prize = ArtOf(reward.RewardType);
        row.Amount = reward.ToString();
        row.Multiplier = multiplier;
    });
    co_await Delay(liftTime);
    const QString product = reward.ToStringWith(reward.Amount * multiplier);
    if (multiplier > 1) {
        AudioManager::PlaySfx(SoundType::FortuneTellerMultiplier);
        EditCup(cup, [&](FortuneCupRow& row) { row.Amount = product; });
        co_await Delay(multiplyTime);
    }
    AudioManager::PlaySfx(SoundType::FortuneTellerFlyRewardItem);
    Q_EMIT won(cup, PlaceOf(reward.RewardType), ArtOf(reward.RewardType), product);
    co_await Delay(flightTime);
    SetRewards(*result.Details);
    auto rows = _cups.Rows();
    auto missed = result.MissedRewards.begin();
    for (size_t other = 0; other < rows.size(); ++other) {
        FortuneCupRow& row = rows.at(other);
        if (static_cast<int>(other) == cup) {
            row = {metals.at(other)};
        } else if (row.Standing == "closed" && missed != result.MissedRewards.end()) {
            if (const auto& held = *missed++) {
                const bool isFake = held->RewardType == FortuneTellerRewardType::FakeJoker;
                row.Standing = "lifted";
                row.Prize = ArtOf(held->RewardType);
                row.Amount = isFake ? "" : held->ToString();
            }
        } else if (row.Standing == "closed") {
            Logger::Warn("[FortuneView] nothing was said of what another cup held");
        }
    }
    AudioManager::PlaySfx(SoundType::FortuneTellerAllCupsOpens);
    _cups.Set(std::move(rows));
    co_await Delay(revealTime);
    AudioManager::PlaySfx(SoundType::FortuneTellerAllCupsHides);
    CloseCups(-1);
    co_await Delay(closeTime);
}

Task<void> FortuneView::LiftFog() {
    return Animate(1, 0, fogTime, QEasingCurve::InOutQuad, [this](double share) {
        _fog = share;
        Q_EMIT moved();
    });
}

Task<void> FortuneView::ShowKeys(bool areShown) {
    if ((_keys > 0) == areShown)
        co_return;
    AudioManager::PlaySfx(SoundType::FortuneTellerTournamentCardsSwoosh);
    co_await Animate(_keys, areShown ? 1 : 0, keysTime, areShown ? QEasingCurve::OutBack : QEasingCurve::InBack,
                     [this](double share) {
                         _keys = share;
                         Q_EMIT moved();
                     });
}

int FortuneView::PlaceOf(FortuneTellerRewardType type) const {
    const auto& rows = _rewards.Rows();
    return static_cast<int>(std::ranges::find(rows, ArtOf(type), &FortuneRewardRow::Prize) - rows.begin());
}

Task<void> FortuneView::FlyReward(FortuneTellerRewardModel reward) {
    const bool isKey = reward.RewardType == FortuneTellerRewardType::GoldenKey
                       || reward.RewardType == FortuneTellerRewardType::SilverKey;
    co_await ShowKeys(isKey);
    AudioManager::PlaySfx(isKey ? SoundType::FortuneTellerCollectKeySpawnTurn
                                : SoundType::FortuneTellerCollectSingleItem);
    Q_EMIT collected(PlaceOf(reward.RewardType), ArtOf(reward.RewardType), reward.ToString());
    co_await Delay(flightTime);
    AudioManager::PlaySfx(SoundType::FortuneTellerCollectSingleCompleted);
}

#include "moc_FortuneView.cpp"
