/*
 * Turns the functions of a page's rows into plain values that QML can show. ShowPage stores the
 * page and starts a repeating Read, which compares the new values with the shown ones and passes
 * on just the differences. A press comes in through set, which runs the row's function and reads
 * again at once.
 */
#include "debug/console/ConsoleView.h"

#include "debug/console/TestersPanel.h"
namespace {

constexpr auto readAgain = 500ms;

} // namespace

PanelRow ConsoleView::Row() {
    return {TestersPanel::ConsolePanel,
            QUrl("qrc:/qt/qml/Okey/Debug/console/ConsolePanel.qml"),
            {Layer::Transition, 107},
            [](PanelView& panel) {
                auto& view = *qobject_cast<ConsoleView*>(&panel);
                const auto nothing = [] {};
                // Static, because the rows keep working with these values after the function has
                // returned.
                static QString token = "0123456789abcdef0123456789abcdef";
                static int32_t eventId = 1401;
                static Layer layer = Layer::GamePopup;
                view.ShowPages({"Connection", "Deep link", "Express event", "Feedback", "Haptic", "HUD", "Interstitial",
                                "Leagues", "QA test", "Maintenance", "Voice chat"});
                view.ShowPage(1, {"Deep link",
                                  {DebugRow::Choice("DeepLinkType", layer), DebugRow::Text("TokenForPromo", token),
                                   DebugRow::Number("EventIdForPromo", eventId),
                                   DebugRow::Switch(
                                       "HasInitialized", [] { return true; }, [](bool) {}),
                                   DebugRow::Value("ConnectionState", [] { return "Connected"; }),
                                   DebugRow::Button("SetDeepLink", nothing),
                                   DebugRow::Button("SendLeagueChampionsUserListRequest", nothing),
                                   DebugRow::Button("ClearDeepLink", nothing)}});
            }};
}

void ConsoleView::ShowPage(int number, DebugPage page) {
    // Has to be worked out before the fields are overwritten. The name counts too, since a menu
    // can put another page under the same number. The same page shown again does not send testers
    // back to its top.
    const bool isAnother = number != _page || page.Name != _shown.Name;
    _page = number;
    _shown = std::move(page);
    Read();
    if (isAnother)
        Q_EMIT pageChanged();
    _reading.Repeat(readAgain, [this] { Read(); });
}

void ConsoleView::ShowTools(const QStringList& names) {
    // The exchange stores the new list and returns the old one, so an unchanged list raises no
    // signal.
    if (std::exchange(_tools, names) != names)
        Q_EMIT toolsChanged();
}

void ConsoleView::Tell(const QString& toast, const QString& dialog, bool canCloseDialog) {
    _toast = toast;
    _dialog = dialog;
    _canCloseDialog = canCloseDialog;
    Q_EMIT told();
}

void ConsoleView::set(int row, const QString& value) {
    const auto set = _shown.Rows.at(static_cast<size_t>(row)).Set; // a copy, because the press may open another page
    Guarded("A tester's button has failed", [&] { set(value); });
    Read();
}

void ConsoleView::Read() {
    if (lifetime.HasEnded()) // what the rows read may already be gone, too
        return;
    std::vector<ShownDebugRow> rows;
    for (const DebugRow& row : _shown.Rows)
        rows.push_back({row.Name, row.Control, row.Get(), row.Choices, row.Share, row.IsEnabled});
    // Without this comparison the list would be set again twice a second, even when nothing has
    // changed.
    if (rows != _rows.Rows())
        _rows.Set(std::move(rows));
    const QString aside = _shown.StandsAside();
    if (std::exchange(_aside, aside) != aside)
        Q_EMIT asideChanged();
}

#include "moc_ConsoleView.cpp"
