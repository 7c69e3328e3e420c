#include "sdk/analytics/AnalyticsService.h"
#include "sdk/core/threading/TimeUtil.h"
#include "standin/platform/SessionBook.h"
#include "support/Frames.h"
#include "support/TrackRecorder.h"

#include <gtest/gtest.h>

#include <random>

namespace {

constexpr int64_t firstDay = 1'700'000'000;
constexpr int64_t longAbsence = 15 * 60; // ends a session

// A device on which the game begins and ends, is left and killed. It knows itself how long each session should be, in
// seconds of its clock.
class BusyDevice {
public:
    ~BusyDevice() {
        _engine.reset();
        TimeUtil::Override({});
    }

    void Start() {
        TimeUtil::Override(TimeUtil::TimestampToDateTime(Now()));
        _engine = std::make_unique<AnalyticsService>(AnalyticsSettings{.AppId = "7"}, track, _preferences, _device);
        _engine->OnAppStarted();
        if (_killed && (_mark == _begin || Now() - _mark >= longAbsence))
            ended.emplace_back(_begin, _mark);
        if (!_killed || _mark == _begin || Now() - _mark >= longAbsence)
            _begin = Now();
        _killed = false;
        Mark();
    }
    void Wait(int seconds) {
        for (; seconds > 0; --seconds) {
            _clock.Advance(1s);
            if (_engine)
                _engine->OnHeartBeat();
        }
    }
    void Leave(int seconds) {
        _engine->OnAppPaused();
        Mark();
        Wait(seconds);
        _engine->OnAppResumed();
        if (Now() - _mark >= longAbsence) {
            ended.emplace_back(_begin, _mark);
            _begin = Now();
        }
        Mark();
    }
    void LookElsewhere() {
        _engine->OnFocusLost();
        Mark();
    }
    void Close() {
        _engine->OnAppShutdown();
        _engine.reset();
        ended.emplace_back(_begin, Now());
    }
    void Kill() {
        _engine.reset();
        _preferences = _saved;
        _killed = true;
    }

    TrackRecorder track;
    std::vector<std::pair<int64_t, int64_t>> ended;

private:
    int64_t Now() const { return firstDay + _clock.Now() / 1s; }
    void Mark() { // where the engine writes to the disk
        EXPECT_FALSE(_preferences.IsChanged());
        _saved = _preferences;
        _mark = Now();
    }

    FrameClock _clock;
    Preferences _preferences;
    Preferences _saved; // what survives a kill
    DeviceInfo _device{_preferences, "okey", "1.0.0"};
    std::unique_ptr<AnalyticsService> _engine;
    int64_t _begin = 0;
    int64_t _mark = 0;
    bool _killed = false;
};

} // namespace

// OKEY_LIVES=1000 for the long run.
TEST(SessionLives, LeaveWholeSessionsOfTheRightLength) {
    const int lives = std::max(qEnvironmentVariableIntValue("OKEY_LIVES"), 50);
    std::mt19937 random(5);
    const auto chance = [&](int most) { return std::uniform_int_distribution(0, most - 1)(random); };
    BusyDevice device;
    for (int life = 0; life < lives; ++life) {
        device.Start();
        for (int i = chance(4); i > 0; --i) {
            device.Wait(chance(300));
            chance(2) == 0 ? device.LookElsewhere() : device.Leave(chance(1800));
        }
        device.Wait(chance(300));
        chance(2) == 0 ? device.Kill() : device.Close();
        device.Wait(chance(1800));
    }
    SessionBook book;
    int32_t index = 0;
    std::vector<std::pair<int64_t, int64_t>> told;
    for (const TrackRecord& record : device.track.records) {
        JsonObject members = record.Members();
        members["telvoEvent"] = record.EventName;
        book.Note(SessionBook::LineOf(members), "all", index++);
        if (record.EventName == "session")
            told.emplace_back(members.GetLong("startTs") / 1000, members.GetLong("endTs") / 1000);
    }
    EXPECT_EQ(book.Faults(), QStringList());
    EXPECT_EQ(told, device.ended);
    EXPECT_GT(told.size(), static_cast<size_t>(lives) / 2);
}

TEST(SessionBook, FindsWhatCannotBe) {
    const auto faults = [](const std::vector<std::pair<const char*, const char*>>& lines) {
        SessionBook book;
        int32_t index = 0;
        for (const auto& [line, group] : lines)
            book.Note(line, group, index++);
        return book.Faults();
    };
    EXPECT_EQ(faults({{"started a", "g"}, {"ended a", "g"}, {"1000 9000", "h"}, {"8500 9900", "h"}}), QStringList());
    EXPECT_EQ(faults({{"ended a", "h"}, {"started a", "g"}}), QStringList()) << "groups may overtake each other";
    for (const auto& wrong : std::vector<std::vector<std::pair<const char*, const char*>>>{
             {{"ended a", "g"}},
             {{"started a", "g"}, {"started a", "h"}},
             {{"started a", "g"}, {"ended a", "h"}, {"ended a", "i"}},
             {{"started a", "g"}, {"ended a", "g"}, {"foregrounded a", "g"}},
             {{"backgrounded a", "g"}, {"started a", "g"}},
             {{"9000 1000", "h"}},
             {{"1000 9000", "h"}, {"7000 9900", "h"}}})
        EXPECT_EQ(faults(wrong).size(), 1) << wrong.back().first;
}
