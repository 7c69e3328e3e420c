/*
 * Keeps a sign on screen that opens and closes the testers' console, and connects the view with
 * the pages. Setting _view means that the console is open; dropping it closes the console, while
 * _pages and the last page number stay for the next opening.
 */
#include "debug/console/Console.h"

#include "debug/console/TestersPanel.h"

PanelRow Console::SignRow() {
    return {TestersPanel::ConsoleSign,
            QUrl("qrc:/qt/qml/Okey/Debug/console/ConsoleSignPanel.qml"),
            {Layer::Transition, 106}, // above the curtain, so that testers can also open one that they have closed here
            [](PanelView&) {}};
}

Console::Console(const ConsoleGround& ground)
    : _client(ground.client),
      _panels(ground.panels),
      _pages(ground),
      _sign(_panels.Create(TestersPanel::ConsoleSign)),
      _takeScreenshot(_client.takeScreenshot) {
    if (_sign)
        _sign->On(&PanelView::closePressed, [this] { _view ? Close() : Open(); });
    _pages.closing.Subscribe(lifetime, [this] { Close(); });
    _client.takeScreenshot = [this] { // so that the screenshot for support does not show this console
        // The picture is taken before this goes out of scope, so the sign reappears only
        // afterwards, also if taking it throws.
        const Undo shown([this] { _sign->setVisible(true); });
        _sign->setVisible(false);
        return _takeScreenshot();
    };
}

// The replacement captures this object, so the client must get its own function back before the
// console is gone.
Console::~Console() { _client.takeScreenshot = _takeScreenshot; }

void Console::Open() {
    _view = std::dynamic_pointer_cast<ConsoleView>(_panels.Create(TestersPanel::ConsolePanel));
    if (!_view)
        return;
    QStringList names;
    for (const DebugPage& page : _pages.All())
        names += page.Name;
    _view->ShowPages(names);
    _view->On(&ConsoleView::pageWanted, [this](int page) { Show(page); });
    _view->On(&PanelView::closePressed, [this] { Close(); });
    Show(_page);
}

void Console::Show(int page) {
    _page = page;
    _view->ShowPage(page, _pages.All().at(static_cast<size_t>(page)));
}
