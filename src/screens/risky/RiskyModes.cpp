#include "screens/risky/RiskyModes.h"

#include "game/foundation/localization/Localization.h"
#include "screens/doors/ModeCard.h"

RiskyModes::RiskyModes(Client& client) : _client(client) {
    client.loggedIn.Subscribe(lifetime, [this](const LoginResponse& login) { _info = login.RiskyInfo; });
    Add<RiskyEnterRequest, RiskyEnterResponse>(RiskyLobbyMode::All()[0]);
    Add<Vorid51EnterRequest, Vorid51EnterResponse>(RiskyLobbyMode::All()[1]);
}

template <class Request, class Answer> void RiskyModes::Add(const RiskyLobbyMode& mode) {
    const auto time = [this, &mode] { return LiveEventController::First(EventsOf(mode)); };
    ModeCards::Instance().Add({.Type = mode.Card,
                               .Look = mode.Look,
                               .Title = mode.Title,
                               .Enter = [this, &mode] { Enter<Request, Answer>(mode); },
                               .IsThere = [time](const MenuItem&) { return time().has_value(); },
                               .Lock = [this, &mode] { return LockOf(mode); },
                               .LockTitle = mode.LockTitle,
                               .Time = time});
    // It comes unasked before a table to which the player returns. Then the lobby is the way back from there.
    _client.game.On<Answer>(lifetime, [this, &mode](const Answer& answer) {
        if (answer.Success() && !_isEntering)
            RiskyLobbyController::ExpectBack(_client, mode);
    });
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

template <class Request, class Answer> Task<void> RiskyModes::Enter(RiskyLobbyMode mode) {
    Undo loading = LoadingController::Instance().Show();
    _isEntering = true;
    const Undo entered([this] { _isEntering = false; });
    const bool isAdmitted = (co_await _client.game.Ask<Answer>(Request())).Success();
    loading = {};
    if (isAdmitted)
        co_await RiskyLobbyController::Enter(_client, mode);
    else
        TableDoor::Instance().ExplainRefusal();
}
