#include "standin/platform/SimulatedVoice.h"

#include "game/foundation/Logger.h"
#include "standin/game/GameServer.h"

#include <algorithm>

namespace {

constexpr auto askingTime = 300ms;
constexpr auto startTime = 600ms;
constexpr auto stopTime = 200ms;
constexpr int secondsOfLateSound = 2;
constexpr int secondsOfSpeech = 3;
constexpr int secondsBetweenSwitches = 12;

} // namespace

// The second refusal is the one for good.
Task<MicrophonePermission> SimulatedVoice::AskForMicrophone() {
    co_await Delay(askingTime);
    if (_games.Settings().Said("fault", "microphone"))
        co_return _refusals++ == 0 ? MicrophonePermission::Denied : MicrophonePermission::DeniedForGood;
    _isAllowed = true;
    co_return MicrophonePermission::Granted;
}

void SimulatedVoice::OpenSettings() { Logger::Info("[SimulatedVoice]::OpenSettings here a phone shows its settings"); }

Task<bool> SimulatedVoice::Start(QString name) {
    if (_isStarted) {
        Logger::Error("[SimulatedVoice]::Start it has started already");
        co_return false;
    }
    _isStarted = true;
    co_await Delay(startTime);
    _isStarted = !_games.Settings().Said("fault", "voice");
    _name = name;
    co_return _isStarted;
}

void SimulatedVoice::Join(const QString& channel) {
    _channel = channel;
    _seconds = 0;
    _second.Repeat(1s, [this] { Follow(); });
}

Task<void> SimulatedVoice::Stop() {
    _second.Cancel();
    _people.clear();
    _speaker.clear();
    _channel.clear();
    co_await Delay(stopTime);
    _isStarted = false;
}

bool SimulatedVoice::MuteSound(const QString& name, bool isMuted) {
    const auto person = std::ranges::find(_people, name, &Person::Name);
    if (person == _people.end() || !person->HasSound)
        return false;
    person->IsMuted = isMuted;
    return true;
}

std::vector<QString> SimulatedVoice::NamesAtTable() const {
    std::vector<QString> names{_name};
    const ServerTable* table = _games.FindTable(_channel.toLongLong());
    for (const SeatPlayerInfo& seat : table ? table->Status().Users : std::vector<SeatPlayerInfo>()) {
        const Account* account = seat.UserId ? _games.Accounts().Find(seat.UserId->toLongLong()) : nullptr;
        if (account && QString::number(account->Xid()) != _name)
            names.push_back(QString::number(account->Xid()));
    }
    return names;
}

void SimulatedVoice::Follow() {
    if (_seconds++ == 0)
        joined.Raise();
    Admit(NamesAtTable());
    LetSpeak();
}

void SimulatedVoice::Admit(const std::vector<QString>& names) {
    const auto isThere = [&](const Person& person) { return std::ranges::find(names, person.Name) != names.end(); };
    for (const Person& person : std::vector(_people)) {
        if (!isThere(person)) {
            std::erase_if(_people, [&](const Person& each) { return each.Name == person.Name; });
            left.Raise(person.Name);
        }
    }
    for (const QString& name : names) {
        if (std::ranges::find(_people, name, &Person::Name) == _people.end()) {
            _people.push_back({name});
            entered.Raise(name);
            break; // the next one in the next second
        }
    }
    for (size_t place = 0; place < _people.size(); ++place) {
        Person& person = _people[place];
        const bool isLate = place == 1;
        if (person.HasSound || person.Seconds++ < (isLate ? secondsOfLateSound : 0))
            continue;
        person.HasSound = true;
        heard.Raise(QString(person.Name));
    }
}

// The companions speak one after the other. Now and then one of them switches the microphone, and is silent while it is
// off.
void SimulatedVoice::LetSpeak() {
    std::vector<Person*> companions;
    for (Person& person : _people) {
        if (person.HasSound && person.Name != _name)
            companions.push_back(&person);
    }
    if (companions.empty() || _seconds % secondsOfSpeech != 0)
        return;
    ServerTable* table = _games.FindTable(_channel.toLongLong());
    if (table && _seconds % secondsBetweenSwitches == 0) {
        Person& person = *companions.front();
        person.IsSilent = !person.IsSilent;
        table->TellAll(PlayerMicrophoneStateChangedResponse{{}, person.Name.toLongLong(), person.IsSilent});
    }
    std::erase_if(companions, [](const Person* each) { return each->IsSilent; });
    const size_t turn = static_cast<size_t>(_seconds / secondsOfSpeech);
    const QString next = companions.empty() ? "" : companions[turn % companions.size()]->Name;
    if (const QString former = std::exchange(_speaker, next); !former.isEmpty())
        spoke.Raise(former, false);
    if (!next.isEmpty())
        spoke.Raise(next, true);
}
