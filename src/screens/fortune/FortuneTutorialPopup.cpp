#include "screens/fortune/FortuneTutorialPopup.h"

#include "game/events/LeaguesManager.h"
#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"

void FortuneTutorialView::Show(std::chrono::milliseconds rest) {
    const auto seconds = std::max(0s, std::chrono::floor<std::chrono::seconds>(rest));
    _timeLeft = Localization::Localized("fortune_teller_hud_logo_finish_to_text",
                                        {Formats::FormatTime(seconds.count(), false, "", "{0}:{1}:{2}")});
    Q_EMIT changed();
}

PanelRow FortuneTutorialPopup::Row() {
    return {PanelName::FortuneTellerTutorialPopupView,
            QUrl("qrc:/qt/qml/Okey/Fortune/FortuneTutorialPanel.qml"),
            {Layer::UI, 8},
            [](PanelView& panel) { qobject_cast<FortuneTutorialView*>(&panel)->Show(62h + 35min); }};
}

void FortuneTutorialPopup::OnViewLoaded() {
    const auto show = [this] {
        const int32_t eventId = _client.leagues.GetCurrentEventId(ELeagueEvent::FORTUNE_TELLER);
        view->Show(_client.leagues.TimeLeft(eventId));
    };
    show();
    _second.EachSecond(show);
    On(&FortuneTutorialView::fortunePressed, [this] {
        _isFortuneWanted = true;
        Close();
    });
}

#include "moc_FortuneTutorialPopup.cpp"
