#include "standin/platform/OutsideRecorder.h"

#include "game/foundation/DeepLink.h"
#include "game/foundation/Logger.h"
#include "sdk/core/util/StringUtil.h"

namespace {

QString TextOf(const IAttributionService::Fields& fields) {
    QStringList texts;
    for (const auto& [name, value] : fields)
        texts += name + '=' + value;
    return texts.join(' ');
}

} // namespace

void OutsideCalls::Note(const QString& call, const QString& more) {
    all += more.isEmpty() ? call : call + ' ' + more;
    Logger::Info("[OutsideServices] " + all.back());
}

qsizetype OutsideCalls::CountOf(const QString& call) const {
    return std::ranges::count_if(all, [&](const QString& each) { return each == call || each.startsWith(call + ' '); });
}

// --- Reminders

void RecordedReminders::AddChannel(const QString& id, const QString&, const QString&) {
    _calls.Note("Reminders AddChannel", id);
}

void RecordedReminders::Schedule(int32_t number, const DeviceReminder& reminder) {
    pending[number] = reminder;
    _due[number].Start(reminder.After, [this, number] { OnDue(number); });
    _calls.Note("Reminders Schedule", QString("%1 in %2 s: %3 %4")
                                          .arg(QString::number(number), QString::number(reminder.After / 1s),
                                               reminder.Title, DeepLink::Loggable(reminder.Link)));
}

void RecordedReminders::Clear(int32_t number) {
    _due.erase(number);
    pending.erase(number);
    _calls.Note("Reminders Clear", QString::number(number));
}

void RecordedReminders::ClearAll() {
    _due.clear();
    pending.clear();
    _calls.Note("Reminders ClearAll");
}

void RecordedReminders::OnDue(int32_t number) {
    const DeviceReminder reminder = pending.extract(number).mapped();
    _calls.Note("Reminders Show", QString::number(number));
    show(reminder);
    shown.Raise(number);
}

// --- Push

Task<bool> RecordedPush::AskForPermission() {
    _calls.Note("Push AskForPermission");
    if (std::exchange(permission, 2) != 2)
        granted();
    co_return true;
}

void RecordedPush::SetTags(const std::map<QString, QString>& tags) {
    _calls.Note("Push SetTags", TextOf({tags.begin(), tags.end()}));
}

// --- Attribution and product analytics

void RecordedAttribution::Start() {
    _calls.Note("Attribution Start");
    if (_isInvited)
        opened.Raise({{"deep_link_sub1", OutsideRecorder::Friend}});
}

void RecordedAttribution::SetPlayer(const QString& id, const Fields& more) {
    _calls.Note("Attribution SetPlayer", id + ' ' + TextOf(more));
}

void RecordedAttribution::Send(const QString& event, const Fields& fields) {
    _calls.Note("Attribution Send", event + (fields.empty() ? "" : ' ' + TextOf(fields)));
}

Task<QString> RecordedAttribution::MakeInvitation(Fields fields) {
    _calls.Note("Attribution MakeInvitation", TextOf(fields));
    const auto player = std::ranges::find(fields, "deep_link_sub1", &std::pair<QString, QString>::first);
    co_return "https://example.com/invitation/" + (player == fields.end() ? "" : player->second);
}

void RecordedAnalytics::Log(const QString& event, const Fields& fields) {
    IAttributionService::Fields texts;
    for (const auto& [name, value] : fields)
        texts.emplace_back(name,
                           std::visit([](const auto& each) { return StringUtil::ToStringInvariant(each); }, value));
    _calls.Note("Analytics Log", event + (texts.empty() ? "" : ' ' + TextOf(texts)));
}

OutsideRecorder::OutsideRecorder(const StandinSettings& settings)
    : attribution(calls, settings.Said("player", "invited").has_value()) {}
