#include "sdk/analytics/PlaySession.h"

#include "sdk/core/logging/Log.h"

#include <QUuid>

#include <cmath>

class AnalyticsService; // the name of the log

namespace {

QDateTime TimeOf(int64_t milliseconds) {
    return milliseconds == 0 ? QDateTime() : QDateTime::fromMSecsSinceEpoch(milliseconds, Qt::UTC);
}

} // namespace

bool PlaySession::Begin() {
    const int64_t now = _state.Now();
    const Noted last = TakeNote();
    const int64_t away = now - last.End; // below 0 if the clock of the device was set back
    const bool isKnown = last.End != 0 && !last.Id.isEmpty();
    const bool goesOn = isKnown && last.Start != 0 && last.Start < last.End && last.Start <= now
                        && std::abs(away) < _state.Settings.NewSessionAfterInactivity.count();
    _inSightSince = now;
    _start = goesOn ? last.Start : now;
    _activeSince = goesOn ? last.ActiveSince : 0;
    if (goesOn) {
        _state.SessionId = last.Id;
    } else {
        if (isKnown)
            Tell(false, last);
        Start("cold_start");
    }
    SaveSoon();
    return !goesOn;
}

void PlaySession::Pause() {
    Save();
    _pausedAt = _state.Now();
    Count((_pausedAt - _inSightSince) / 1000, "backgrounded", "background", _state.SessionId);
}

void PlaySession::Resume() {
    const int64_t now = _state.Now();
    _inSightSince = now;
    Count((now - _pausedAt) / 1000, "foregrounded", "warm_start", _state.SessionId);
    if (_pausedAt + _state.Settings.NewSessionAfterInactivity.count() <= now) {
        Tell(false, {_start, _activeSince, _pausedAt, _state.SessionId});
        _start = now;
        Start("warm_start");
    }
    SaveSoon();
}

void PlaySession::Renew(bool isOffline) {
    const int64_t now = _state.Now();
    Tell(true, {_start, _activeSince, now, _state.SessionId}); // still as it was
    _start = _activeSince = now;
    _state.IsOffline = isOffline;
    Start("warm_start");
    SaveSoon();
}

void PlaySession::End() {
    Tell(true, {_start, _activeSince, _state.Now(), _state.SessionId});
    TakeNote();
    _state.Preferences.Save();
}

// It is written at the next occasion: to wait for the disk in the middle of a turn would be seen.
void PlaySession::OnHeartBeat() {
    if (_state.Now() >= _nextNote)
        Note();
}

void PlaySession::Save() {
    Note();
    _state.Preferences.Save();
}

void PlaySession::SaveSoon() {
    Note();
    _state.Preferences.SaveSoon();
}

void PlaySession::Note() {
    _state.Store("previous_start_utc_timestamp", _start);
    _state.Store("previous_active_utc_timestamp", _activeSince);
    _state.Store("previous_end_utc_timestamp", _state.Now());
    _state.Preferences.Set(_state.KeyOf("previous_session_id"), _state.SessionId);
    _nextNote = _state.Now() + _state.Settings.AutoSaveEndSessionAfter.count();
}

PlaySession::Noted PlaySession::TakeNote() {
    const Noted noted{_state.Stored("previous_start_utc_timestamp"), _state.Stored("previous_active_utc_timestamp"),
                      _state.Stored("previous_end_utc_timestamp"),
                      _state.Preferences.GetString(_state.KeyOf("previous_session_id"))};
    for (const char* name : {"previous_start_utc_timestamp", "previous_active_utc_timestamp",
                             "previous_end_utc_timestamp", "previous_session_id"})
        _state.Preferences.DeleteKey(_state.KeyOf(name));
    return noted;
}

void PlaySession::Start(const char* how) {
    _state.SessionId = QUuid::createUuid().toString(QUuid::WithoutBraces);
    Count(1, "started", how, _state.SessionId);
}

void PlaySession::Tell(bool isNormal, const Noted& ended) const {
    if (ended.Start == 0 || ended.End == 0 || ended.Start > ended.End || ended.ActiveSince > ended.End)
        return Log<AnalyticsService>::Info("A session without a beginning or end is not reported");
    Count((ended.End - ended.Start) / 1000, "ended", isNormal ? "cold_close" : "background", ended.Id, ended.End);
    _state.Track.Log(TrackSession{.StartTs = TimeOf(ended.Start),
                                  .EndTs = TimeOf(ended.End),
                                  .ActiveTime = TimeOf(ended.ActiveSince),
                                  .Taxonomy = {.Kingdom = _state.IsOffline ? "offline" : "online"},
                                  .Attribute1 = ended.Id});
}

void PlaySession::Count(int64_t value, const char* kingdom, const char* phylum, const QString& id, int64_t time) const {
    _state.Track.Log(TrackCount{.Counter = "session",
                                .Value = value,
                                .Taxonomy = {.Kingdom = kingdom, .Phylum = phylum},
                                .Attribute = id,
                                .OverrideFromTime = TimeOf(time)});
}
