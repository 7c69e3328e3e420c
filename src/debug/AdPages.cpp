#include "debug/AdPages.h"

#include "sdk/core/Retire.h"
#include "sdk/core/Timer.h"

#include <QQuickWindow>

namespace {

constexpr double stripOrder = 108; // below the pages

} // namespace

void AdPageView::Show(const AdPage& page) {
    _title = page.Title;
    _answers = page.Answers;
    _length = static_cast<int>(page.Length.count());
    Q_EMIT changed();
}

void AdPageView::Show(const AdStrip& strip) {
    _title = strip.Title;
    const double scale = window()->effectiveDevicePixelRatio();
    _strip = mapRectFromScene(QRectF(QPointF(strip.Place.topLeft()) / scale, QSizeF(strip.Place.size()) / scale));
    Q_EMIT changed();
}

PanelRow AdPages::Row() {
    return {PanelName::SimulatedAd,
            QUrl("qrc:/qt/qml/Okey/Debug/AdPagePanel.qml"),
            {Layer::Transition, 110},
            [](PanelView& panel) { qobject_cast<AdPageView*>(&panel)->Show({"Test ad", 5000ms, {}}); }};
}

AdPages::AdPages(Panels& panels, std::shared_ptr<SimulatedAds> ads) : _panels(panels), _ads(std::move(ads)) {
    _ads->show = [this](AdPage page) { return Show(std::move(page)); };
    _ads->place = [this](AdStrip strip) { return Place(std::move(strip)); };
}

AdPages::~AdPages() {
    _ads->show = nullptr;
    _ads->place = nullptr;
}

bool AdPages::OnBack() {
    const auto page = _page; // kept alive, because the press resets `_page`
    if (page)
        Q_EMIT page->closePressed();
    return page != nullptr;
}

Task<int> AdPages::Show(AdPage page) {
    _page = std::dynamic_pointer_cast<AdPageView>(_panels.Create(PanelName::SimulatedAd));
    if (!_page)
        co_return -1;
    TaskSource<int> answer;
    _page->Show(page);
    _page->On(&AdPageView::answered, [&answer](int place) { answer.Set(place); });
    _page->On(&PanelView::closePressed, [&answer] { answer.Set(-1); });
    if (page.Length > 0ms)
        _end.Start(page.Length, [&answer] { answer.Set(0); });
    const Task<int> chosen = answer.GetTask();
    const int place = co_await chosen;
    _end.Cancel();
    Retire(std::exchange(_page, nullptr));
    co_return place;
}

Undo AdPages::Place(AdStrip strip) {
    const auto view = std::dynamic_pointer_cast<AdPageView>(
        _panels.Create(PanelName::SimulatedAd, PanelPlace{Layer::Transition, stripOrder}));
    if (!view)
        return {};
    view->Show(strip);
    view->On(&AdPageView::answered, [tapped = strip.tapped](int) { tapped(); });
    return Undo([view] { Retire(view); });
}

#include "moc_AdPages.cpp"
