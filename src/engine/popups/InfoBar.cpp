#include "engine/popups/InfoBar.h"

namespace {

constexpr auto shownTime = 2500ms;
constexpr auto leavingTime = 180ms;
constexpr size_t mostWaiting = 3; // older news are none

} // namespace

void InfoBarView::Show(const QString& text) {
    _text = text;
    _isShown = true;
    Q_EMIT changed();
}

void InfoBarView::Hide() {
    _isShown = false;
    Q_EMIT changed();
}

PanelRow InfoBar::Row() {
    return {"InfoBar", QUrl("qrc:/qt/qml/Okey/Engine/popups/InfoBarPanel.qml"), Layer::Transition, 99,
            [](PanelView& view) { qobject_cast<InfoBarView*>(&view)->Show("Sıra sende."); }};
}

void InfoBar::TriggerMessage(const QString& text) {
    if (text.isEmpty() || text == _shown || std::ranges::find(_waiting, text) != _waiting.end())
        return;
    _waiting.push_back(text);
    if (_waiting.size() > mostWaiting)
        _waiting.pop_front();
    if (_shown.isEmpty())
        ShowNext();
}

void InfoBar::ShowNext() {
    if (!_panel)
        _panel = _panels.Create("InfoBar");
    auto* view = qobject_cast<InfoBarView*>(_panel.get());
    if (!view)
        return _waiting.clear();
    if (_waiting.empty()) {
        _shown.clear();
        return;
    }
    _shown = _waiting.front();
    _waiting.pop_front();
    view->Show(_shown);
    _timer.Start(shownTime, [this, view] {
        view->Hide();
        _timer.Start(leavingTime, [this] { ShowNext(); });
    });
}

#include "moc_InfoBar.cpp"
