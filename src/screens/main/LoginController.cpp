#include "screens/main/LoginController.h"

#include "engine/navigation/Navigation.h"
#include "engine/popups/LoadingController.h"
#include "engine/popups/MessagePopup.h"
#include "engine/sound/AudioManager.h"
#include "game/foundation/Logger.h"
#include "screens/main/LegalPopup.h"
#include "sdk/core/Retire.h"
#include "sdk/core/tasks/TaskUtil.h"

#include <QDesktopServices>

namespace {

constexpr auto tutorialShownKey = "basicTutorialShown";
constexpr auto longestWaitForTable = 20s;

} // namespace

LoginController::LoginController(LoginParts parts, Transition& transition, std::shared_ptr<MainController> menu,
                                 GameCreator& tables)
    : _parts(std::move(parts)),
      _transition(transition),
      _menu(std::move(menu)),
      _tables(tables) {}

PanelRow LoginController::Row() {
    return {PanelName::LoginPanel,
            QUrl("qrc:/qt/qml/Okey/Screens/Main/LoginPanel.qml"),
            {Layer::UI, 0},
            [](PanelView& view) { qobject_cast<LoginView*>(&view)->SetButtonsVisibility(true); }};
}

void LoginController::OnViewLoaded() {
    AudioManager::PlayMusic(SoundType::LobbyBackground);
    _parts.prefs.SetBool(tutorialShownKey, true); // the first game by hand is not built yet
    view->guestPressed.Subscribe(view->lifetime, [this] { LogIn(LoginType::Guest); });
    view->facebookPressed.Subscribe(view->lifetime, [this] { LogIn(LoginType::Facebook); });
    view->SetButtonsVisibility(!_flow);
}

Task<void> LoginController::LogIn(LoginType type) {
    if (_flow)
        co_return;
    _flow = std::make_shared<LoginFlow>(_parts, type);
    const Undo ended([this] { Retire(std::exchange(_flow, nullptr)); });
    if (view)
        view->StartProgress();
    _flow->progress.Subscribe(lifetime, [this](int percentage) {
        if (view)
            view->UpdateProgress(percentage);
    });
    const LoginOutcome outcome = co_await _flow->Run();
    if (!outcome.Update.app_version.isEmpty() && !co_await OfferUpdate(outcome.Update))
        co_return;
    if (outcome.Error) {
        co_await Fail(*outcome.Error);
        co_return;
    }
    const UserConfig& config = _parts.user.Config;
    AudioManager::Instance().SetSettings(config.Sound, config.Vibration, config.Music);
    AudioManager::Instance().CheckInitialMusicSetting();
    if (outcome.Login.UserLegal.LegalStatus() == LegalStatus::Mandatory && outcome.Login.UserLegal.Text)
        co_await AcceptTerms(outcome.Login.UserLegal);
    _menu->OnLogin(outcome.Login);
    if (view) {
        TaskSource<void> full;
        view->progressFinished.Subscribe(view->lifetime, [&] { full.Set(); });
        const Task<void> finished = full.GetTask();
        view->UpdateProgress(100);
        co_await finished;
        view->StopProgress();
    }
    co_await Enter(outcome.Login.Location);
}

// The server knows whether the player still sits at a table. Its message about it has been held until now.
Task<void> LoginController::Enter(UserLocation location) {
    if (!_transition.IsActive())
        co_await _transition.Open();
    Close();
    bool isAtTable = false;
    if (location == UserLocation::Table) {
        TaskRace<void> end;
        end.Add(_tables.NextTable(), 0);
        end.Expire(longestWaitForTable);
        _parts.game.Resume();
        isAtTable = (co_await end.Winner()).has_value();
    }
    if (!isAtTable) {
        Navigation::Instance().Open(_menu);
        co_await _menu->Opened();
        _parts.game.Resume();
    }
    co_await _transition.Close();
}

Task<void> LoginController::Fail(Error error) {
    Logger::Error("Login failed with error: " + error.ErrorMessage());
    _parts.game.Resume();
    co_await ShowButtons();
    switch (error.Type) {
    case ErrorType::FacebookProfileRequestFailed:
    case ErrorType::FacebookLoginCancelled:
    case ErrorType::SiwaCancelled:
        co_return; // he knows it himself
    case ErrorType::Ban: {
        const QString message = error.ErrorMessage();
        co_await MessagePopup::Ask({Localization::Localized("ui_ban_title"),
                                    message.isEmpty() ? Localization::Localized("ui_ban_text") : message,
                                    Localization::Localized("ui_popup_ok"), "", "red"});
        co_return;
    }
    default:
        co_await MessagePopup::ShowError(error.ErrorMessage());
    }
}

Task<void> LoginController::ShowButtons() {
    if (!IsActive()) {
        Navigation::Instance().Open(std::static_pointer_cast<Controller>(shared_from_this()));
        co_await Opened();
    }
    if (_transition.IsActive())
        co_await _transition.Close();
    if (view) {
        view->StopProgress();
        view->SetButtonsVisibility(true);
    }
}

// An optional one is offered once for each version.
Task<bool> LoginController::OfferUpdate(ForceUpdate update) {
    const QString shownKey = update.app_version + "ForceUpdateVersionControlKey";
    if (!update.force_update && _parts.prefs.GetBool(shownKey))
        co_return true;
    if (!update.force_update)
        _parts.prefs.SetBool(shownKey, true);
    if (update.force_update) {
        _parts.game.SilentDisconnect();
        _parts.cache.ClearCache();
        co_await ShowButtons();
    }
    Question question{Localization::Localized("ui_update_title"),
                      Localization::Localized("forced_update_popup_message"),
                      Localization::Localized("ui_update_button")};
    question.canBeClosed = !update.force_update;
    if (co_await MessagePopup::Ask(question) == Answer::Main)
        QDesktopServices::openUrl(QUrl(update.store_url));
    co_return !update.force_update;
}

Task<void> LoginController::AcceptTerms(UserLegal legal) {
    _parts.game.Resume(); // the answer must be heard
    co_await Navigation::Instance().Open(std::make_shared<LegalPopup>(_parts.game, legal));
    _parts.game.Pause();
}

Task<void> LoginController::Reconnect() {
    _parts.game.Resume();
    if (_parts.user.IsGuestUser())
        co_await LogIn(LoginType::Guest);
    else if (_parts.user.IsFacebookUser())
        co_await LogIn(LoginType::Facebook);
    else
        co_await ShowButtons();
}

Task<void> LoginController::Logout() {
    _parts.cache.ClearCache();
    _parts.user.Logout();
    _parts.game.Resume();
    co_await ShowButtons();
}
