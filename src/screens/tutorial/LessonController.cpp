#include "screens/tutorial/LessonController.h"

#include "engine/popups/WebPage.h"
#include "engine/sound/AudioManager.h"
#include "game/foundation/preferences/Prefs.h"
#include "game/foundation/web/WebService.h"
#include "game/player/analytics/AnalyticsFpsTracker.h"
#include "screens/tutorial/FirstGame.h"
#include "screens/tutorial/LessonEndPopup.h"
#include "screens/tutorial/RiskyLesson.h"
#include "screens/tutorial/TournamentLesson.h"

PanelName LessonController::Panel() const {
    return _visit.Lesson == LessonKind::Risky        ? PanelName::RiskyTutorialView
           : _visit.Lesson == LessonKind::Tournament ? PanelName::TournamentTutorialView
                                                     : PanelName::TutorialView;
}

std::vector<PanelRow> LessonController::Rows() {
    std::vector<PanelRow> rows;
    for (const PanelName name :
         {PanelName::TutorialView, PanelName::RiskyTutorialView, PanelName::TournamentTutorialView}) {
        rows.push_back({name, QUrl("qrc:/qt/qml/Okey/Tutorial/LessonPanel.qml"), {Layer::UI, 6}, [](PanelView& panel) {
                            auto& guide = *panel.findChild<LessonGuide*>();
                            guide.SetDark(true);
                            guide.Say(Localization::Localized("tutorial_page_9"), HostessPosition::CenterMidLeft,
                                      HostessState::Sad, Localization::Localized("continue"));
                        }});
    }
    return rows;
}

std::unique_ptr<Lesson> LessonController::MakeLesson(LessonGuide& guide) const {
    const bool isFirstTime = !_client.prefs.GetBool(LessonVisit::KeyOf(_visit.Lesson));
    switch (_visit.Lesson) {
    case LessonKind::Risky:
        return std::make_unique<RiskyLesson>(_client, *view, guide, isFirstTime);
    case LessonKind::Tournament:
        return std::make_unique<TournamentLesson>(_client, *view, guide, isFirstTime);
    default:
        return std::make_unique<FirstGame>(_client, *view, guide, _visit.IsBeforeLogin);
    }
}

void LessonController::OnViewLoaded() {
    AudioManager::StopMusic();
    if (_visit.Lesson == LessonKind::FirstGame)
        AnalyticsFpsTracker::OnStartInteractive();
    _guide = view->findChild<LessonGuide*>();
    _lesson = MakeLesson(*_guide);
    QObject::connect(_guide, &LessonGuide::leavePressed, view, [this] { AskToLeave(); });
    QObject::connect(_guide, &LessonGuide::linkSelected, view, [this](const QString& name) { OpenPage(name); });
    Teach();
}

Task<void> LessonController::Teach() {
    co_await _lesson->Teach();
    while (_isAskingToLeave) // the player first answers the question whether to leave
        co_await NextFrame();
    if (IsClosing())
        co_return;
    _client.prefs.SetBool(LessonVisit::KeyOf(_visit.Lesson), true);
    const bool mayPlayOn = _visit.Lesson == LessonKind::FirstGame && !_visit.IsBeforeLogin;
    const auto end = Make<LessonEndPopup>(_visit.Lesson, mayPlayOn);
    OpenAsSub(end);
    End(co_await end->Chosen());
}

// Gives the screen behind its music back.
void LessonController::OnClosed() {
    _lesson.reset();
    _guide = nullptr;
    AudioManager::Instance().CheckInitialMusicSetting();
}

// Any lesson can be left, except the very first one: there is no other screen yet.
bool LessonController::OnBack() {
    if (_visit.IsBeforeLogin)
        return HomeScreen::OnBack();
    if (_guide && _guide->MayLeave())
        AskToLeave();
    return true;
}

Task<void> LessonController::AskToLeave() {
    if (std::exchange(_isAskingToLeave, true))
        co_return;
    const Undo asked([this] { _isAskingToLeave = false; });
    const Question question{"", Localization::Localized("ui_tutorial_exit_text"),
                            Localization::Localized("ui_popup_stay"), Localization::Localized("ui_tutorial_leave")};
    if (co_await Ask(question) != Answer::Other)
        co_return;
    _client.prefs.SetBool(LessonVisit::KeyOf(_visit.Lesson), true);
    End(LessonEnd::Left);
}

void LessonController::End(LessonEnd end) {
    _end = end;
    Close();
}

void LessonController::OpenPage(const QString& name) const {
    const QString language = LanguagesExtension::GetLanguageCode(Localization::CurrentLanguage());
    if (name == "pp")
        WebPage::Open(_client.web.WebSite() + "privacy/" + language + '/');
    else if (name == "tos")
        WebPage::Open(_client.web.WebSite() + "legal/" + language);
}
