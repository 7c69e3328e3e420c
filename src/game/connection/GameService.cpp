#include "game/connection/GameService.h"

#include "game/foundation/Logger.h"
#include "game/messages/MessageCodes.h"
#include "sdk/core/Undo.h"

namespace {

constexpr auto slowConnectionThreshold = 5s;

} // namespace

GameService::GameService(TransportSettings settings) : _connection(settings) {
    _connection.connected.Subscribe(lifetime, [this] {
        _wasConnected = true;
        _maintenance.reset();
        OnConnected.Raise();
    });
    _connection.disconnected.Subscribe(lifetime, [this](DisconnectReason) { Lose(); });
    _connection.received.Subscribe(lifetime, [this](const Envelope& message) { Receive(message); });
    _connection.pingSent.Subscribe(lifetime, [this] {
        Logger::Info(">>> " + QString::fromUtf8(MessageKind::RequestText(Envelope::Of(PingRequest()))));
        if (_pingTime)
            return; // pings follow each other faster than a connection is called slow
        _pingTime = FrameClock::Instance().Now();
        _pingTimer.Start(slowConnectionThreshold, [this] {
            Logger::Warn("[GameService]::OnPingTimeOut");
            OnSlowConnection.Raise();
        });
    });
    On<GameNotificationResponse>(lifetime, [this](const GameNotificationResponse& notice) {
        Pause();
        _maintenance = notice;
        OnUnderMaintenance.Raise(notice);
    });
}

void GameService::Listen(int32_t code, const Lifetime& owner, int position, Handler handler) {
    if (owner.HasEnded())
        return;
    auto& all = _listeners[code];
    const auto listener = std::make_shared<Listener>(Listener{std::move(handler), ++_lastListener});
    const auto place = position < 0 ? all.end() : all.begin() + std::min<std::ptrdiff_t>(position, std::ssize(all));
    all.insert(place, listener);
    listener->tie = std::make_unique<Lifetime::Tie>(owner, [this, code, listener = listener.get()] {
        auto& all = _listeners[code];
        const auto ended = std::ranges::find(all, listener, &std::shared_ptr<Listener>::get);
        if (ended == all.end())
            return;
        const auto kept = *ended; // the handler may be running
        all.erase(ended);
    });
}

void GameService::SendEnvelope(const Envelope& request) {
    if (_maintenance)
        return OnUnderMaintenance.Raise(*_maintenance);
    const QString text = QString::fromUtf8(MessageKind::RequestText(request));
    if (_isReachable && _connection.Send(request)) {
        Logger::Info(">>> " + text);
        return;
    }
    Logger::Error("[SocketService]::Send Cannot send request: " + text);
    Logger::Info("<<< LocalErrorGameResponse " + QString::number(request.Code));
    LocalErrorGameResponse error;
    error.Time = QDateTime::currentMSecsSinceEpoch();
    error.FailedRequestCode = request.Code;
    TellAtOnce(error);
}

void GameService::Receive(const Envelope& message) {
    const bool isComposite = message.Code == Envelope::CompositeCode;
    QByteArray text = isComposite ? "CompositeResponse " : "";
    ++_lastFrame;
    for (const Envelope& each : isComposite ? message.Inner() : std::vector{message}) {
        const MessageKind* kind = MessageKind::Response(each.Code);
        if (!kind || each.Record.isEmpty()) {
            Logger::Warn("[MessageFormatter]::FormatResponse Could not find response formatter: " + each.Json());
            continue;
        }
        const auto record = kind->Read(each.Record);
        if (!record) { // what stands in it stays out of the log: it may be a password
            Logger::Error("[MessageFormatter]::FormatResponse Could not parse response: " + QString::number(each.Code));
            continue;
        }
        text += kind->Text(record.get());
        if (each.Code == PingResponse::Code)
            OnPing(); // a pause says nothing about the connection
        _messages.push_back(std::make_shared<Received>(Received{each.Code, record, _lastFrame, WasGivenUp(each.Code)}));
    }
    if (!text.isEmpty())
        Logger::Info("<<< " + QString::fromUtf8(text));
    TellAll();
}

// Answers come in the order of their questions.
bool GameService::WasGivenUp(int32_t code) {
    int& questions = _givenUp[code];
    if (questions == 0)
        return false;
    --questions;
    return true;
}

// A message of the client's own is heard before the call ends, unless telling is paused.
template <class Message> void GameService::TellAtOnce(const Message& message) {
    const auto own = std::make_shared<Received>(Received{Message::Code, std::make_shared<const Message>(message)});
    if (_isPaused)
        _messages.push_back(own);
    else if (!Tell(*own))
        _messages.push_front(own);
}

void GameService::TellAll() {
    if (std::exchange(_isTelling, true))
        return; // the one below goes on with it
    while (!_isPaused && !_messages.empty()) {
        const auto message = _messages.front();
        // Of a connection that is gone nothing more is begun; what came together is told together.
        const bool isLate = message->frame > _lastFrameTold && !IsConnected();
        if (!isLate)
            _lastFrameTold = std::max(_lastFrameTold, message->frame);
        if (!isLate && !Tell(*message))
            continue;
        // The message is still the first one, or near it: a handler may have queued some before it, or cleared them
        // all.
        if (const auto told = std::ranges::find(_messages, message); told != _messages.end())
            _messages.erase(told);
    }
    _isTelling = false;
}

// False if a pause came between: the others hear it later, and so do those who register meanwhile.
bool GameService::Tell(Received& message) {
    const bool wasTellingLate = std::exchange(_isTellingLate, message.isLate);
    const Undo told([this, wasTellingLate] { _isTellingLate = wasTellingLate; });
    while (!_isPaused) {
        const auto listener = NextListener(message);
        if (!listener)
            return true;
        message.toldTo.push_back(listener->number);
        Guarded("Message", [&] { listener->handler(message.message.get()); });
    }
    if (message.toldSince < 0)
        message.toldSince = _lastListener;
    return false;
}

// Listeners that were there when telling was interrupted come first, in their places; then those that came since, in
// the order in which they came.
std::shared_ptr<GameService::Listener> GameService::NextListener(const Received& message) {
    std::shared_ptr<Listener> later;
    for (const auto& listener : _listeners[message.code]) {
        if (std::ranges::find(message.toldTo, listener->number) != message.toldTo.end())
            continue;
        if (message.toldSince < 0 || listener->number <= message.toldSince)
            return listener;
        if (!later || listener->number < later->number)
            later = listener;
    }
    return later;
}

void GameService::Pause() {
    Logger::Info("[GameService]::Pause");
    _isPaused = true;
}

void GameService::Resume() {
    Logger::Info("[GameService]::Resume");
    _isPaused = false;
    TellAll();
}

void GameService::Clear() {
    _maintenance.reset();
    _isPaused = false;
    _messages.clear();
}

void GameService::Connect(const std::vector<GameServerAddress>& servers) {
    ForgetPing();
    _wasConnected = _isLoggedIn = false;
    _connection.Connect(servers);
}

void GameService::Disconnect() {
    if (IsConnected()) // an attempt to connect ends by itself
        _connection.Disconnect();
}

void GameService::SilentDisconnect() {
    _isLoggedIn = false;
    _connection.Disconnect(); // an attempt to connect, too: nobody waits for it any more
}

void GameService::OnLoggedIn() {
    _isLoggedIn = true;
    if (!IsConnected())
        Lose(); // the connection went while the login was still busy elsewhere
}

void GameService::Lose() {
    ForgetPing();
    _givenUp.clear();
    OnLost.Raise();
    if (!std::exchange(_wasConnected, false) && !_isLoggedIn)
        OnConnectionFailed.Raise();
    else if (std::exchange(_isLoggedIn, false))
        OnDisconnected.Raise();
}

void GameService::SetMaintenanceActive() {
    TellAtOnce(GameNotificationResponse{
        {}, "There will be a 1 minutes break in our servers to provide you a better experience."});
}

void GameService::OnApplicationPause(bool isPaused) {
    Logger::Info(QString("[GameService]::OnApplicationPause ") + (isPaused ? "True" : "False"));
    ForgetPing();
    _connection.OnApplicationPause(isPaused);
}

void GameService::ForgetPing() {
    _pingTimer.Cancel();
    _pingTime.reset();
}

void GameService::OnPing() {
    const auto now = FrameClock::Instance().Now();
    const auto length = now - _pingTime.value_or(now);
    ForgetPing();
    if (length < slowConnectionThreshold)
        return;
    Logger::Warn(QString("[GameService]::OnPingReceived - exceeded slow connection threshold: %1").arg(length.count()));
    OnSlowConnection.Raise();
}
