#include "screens/risky/RiskyModes.h"

#include "game/foundation/localization/Localization.h"
#include "screens/doors/ModeCard.h"

RiskyModes::RiskyModes(Client& client) : _client(client) {
    client.loggedIn.Subscribe(lifetime, [this](const LoginResponse& login) { _info = login.RiskyInfo; });
    Add(RiskyLobbyMode::All()[0], _risky);
    Add(RiskyLobbyMode::All()[1], _vorid51);
}

template <class Entry> void RiskyModes::Add(const RiskyLobbyMode& mode, Entry& entry) {
    const auto time = [this, &mode] { return LiveEventController::First(EventsOf(mode)); };
    ModeCards::Instance().Add({.Type = mode.Card,
                               .Look = mode.Look,
                               .Title = mode.Title,
                               .Enter = [this, &mode, &entry] { Enter(mode, &entry); },
                               .IsThere = [time](const MenuItem&) { return time().has_value(); },
                               .Lock = [this, &mode] { return LockOf(mode); },
                               .LockTitle = mode.LockTitle,
                               .Time = time});
    // The server puts the player back into a running game. This lobby is the way back from it.
    entry.admitted.Subscribe(lifetime, [this, &mode] { RiskyLobbyController::ExpectBack(_client, mode); });
}

std::vector<LiveEventController> RiskyModes::EventsOf(const RiskyLobbyMode& mode) const {
    return (_client.rooms.*mode.Mode.Events)();
}

QString RiskyModes::LockOf(const RiskyLobbyMode& mode) const {
    const int32_t level = _info.*mode.Level;
    if (_client.user.Level < level)
        return Localization::Localized("open_at_x_level", {QString::number(level)});
    const auto event = LiveEventController::First(EventsOf(mode));
    return event && !event->CurrentlyActive() ? event->GetShortInfo() : QString();
}

template <class Entry> Task<void> RiskyModes::Enter(RiskyLobbyMode mode, Entry* entry) {
    Undo loading = LoadingController::Instance().Show();
    const auto answer = co_await entry->Ask({});
    loading = {};
    if (answer.Success())
        co_return co_await RiskyLobbyController::Enter(_client, mode);
    if (!_client.game.IsConnected())
        co_return; // `Reconnection` tells of it
    TableDoor::Instance().ExplainRefusal();
    if (answer.ErrorCode == static_cast<int32_t>(AskError::TimedOut))
        Leave(); // the server may have let the player in, but its answer was lost
}
