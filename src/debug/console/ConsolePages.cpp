/*
 * Builds the testers' pages once, in the constructor, as lists of rows whose functions run later,
 * when a view reads a value or a tester presses a button. The functions act on the client and the
 * engine's services, and take their input from fields such as _linkType or _leagueEventId, which
 * other rows of the same page edit. Actions that need a clear screen raise closing first; the
 * console then goes away, while this object stays and finishes the work. Actions that have to wait
 * are coroutines.
 */
#include "debug/console/ConsolePages.h"

#include "debug/console/TestersPanel.h"
#include "engine/popups/InfoBar.h"
#include "engine/popups/LoadingController.h"
#include "engine/popups/Transition.h"
#include "engine/sound/AudioManager.h"
#include "game/events/LeaguesManager.h"
#include "game/foundation/Logger.h"
#include "game/foundation/ServerSettings.h"
#include "game/foundation/connectivity/ConnectivityService.h"
#include "game/foundation/localization/Localization.h"
#include "game/player/CurrentUser.h"
#include "game/player/FeedbackService.h"
#include "game/social/VoiceChat.h"
#include "screens/ads/AdManager.h"
#include "screens/doors/FeedbackVisit.h"
#include "screens/doors/VideoDoor.h"
#include "screens/hud/HudController.h"
#include "screens/links/DeepLinker.h"
#include "sdk/core/Retire.h"

#include <QUuid>

namespace {

constexpr int64_t testAmount = 10'000;

void Tell(const QString& text) { InfoBar::Instance().TriggerMessage(text); }

} // namespace

// The order of the builder calls is the order of the list and gives each page its number:
// Connection is 0, Links is 1 and Study is 14. Console remembers the last page by this number, and
// its first one is 0.
ConsolePages::ConsolePages(const ConsoleGround& ground)
    : _ground(ground),
      _client(ground.client),
      _statistics(ground.client, ground.panels),
      _walk(ground.panels, ground.texts),
      _promoToken(ground.servers.PromoToken),
      _pages{Connection(), Links(), ExpressEvent(), Feedback(), Haptic(),      Hud(),       Interstitial(), Rewarded(),
             AdsPage(),    Audio(), Leagues(),      QaTest(),   Maintenance(), VoiceChat(), Study()} {
    // The client raises this event for feedback in general, so the flag picks out the result that
    // belongs to the popup opened from here. The exchange clears it, so one opening is reported at
    // most once. SendFeedback leaves the flag alone because it reports its own result.
    _client.feedback.sent.Subscribe(lifetime, [this](bool hasArrived) {
        if (std::exchange(_tellsOfFeedback, false))
            Tell(hasArrived ? "Feedback Test Popup Success." : "Feedback Test Popup Error.");
    });
}

DebugPage ConsolePages::Connection() {
    return {"Connection",
            {DebugRow::Value("IsConnected", [this] { return _client.game.IsConnected() ? "True" : "False"; }),
             DebugRow::Button("Disconnect", [this] { _client.game.Disconnect(); }),
             DebugRow::Button("SetOffline", [this] { _ground.connectivity.SetState(false); }),
             DebugRow::Button("SetOnline", [this] { _ground.connectivity.SetState(true); }),
             DebugRow::Button("ClearFlags", [this] { _ground.connectivity.ClearFlag(); }),
             DebugRow::Button("ShowTileTransition", [] { TileTransition::Instance().Open(); }),
             DebugRow::Button("HideTileTransition", [] { TileTransition::Instance().Close(); }),
             DebugRow::Button("OpenFeedbackPopup", [this] { OpenFeedbackPopup(); })}};
}

// Only one form at a time. Its result is known when it has closed.
Task<void> ConsolePages::OpenFeedbackPopup() {
    // Raised before the check below, so a second press closes the console too, even though it
    // opens no second form.
    closing.Raise();
    // The exchange sets the flag and returns its old value: false on the first press, which goes
    // on, and true while a form is open, which ends here.
    if (std::exchange(_isFeedbackOpen, true))
        co_return;
    // Lives in the coroutine's frame, so the flag falls when the visit has ended, also if it ends
    // with an exception. Without it no further form could be opened.
    const Undo closed([this] { _isFeedbackOpen = false; });
    // Must be set before the wait, because the result may arrive while the form is still open.
    _tellsOfFeedback = true;
    co_await Visits::Open(FeedbackVisit());
}

// --- Links

QString ConsolePages::Link() const {
    // Builds the link anew from the fields at each press, so edits in the rows above the buttons
    // count at once. Types without a case of their own get what DeepLink::To makes of the type
    // alone.
    switch (_linkType) {
    case DeepLinkType::BuyChips:
        return "halvard-pellora://buychips?";
    case DeepLinkType::Promo:
        // Each arg call fills the lowest marker that is left, so the number goes in first and the
        // free text last; a "%1" typed into the token is therefore not replaced. Event 1401 with
        // the token ABC gives "eventId=1401&token=ABC" after the question mark.
        return QString("halvard-pellora://gift_by_link?eventId=%1&token=%2").arg(_promoEventId).arg(_promoToken);
    case DeepLinkType::Pepsi:
        return "halvard-pellora://pepsi?code=ABCD";
    case DeepLinkType::LocalSocial:
        return DeepLink::To(_linkType, "&password=" + QString::number(_socialPassword));
    default:
        return DeepLink::To(_linkType);
    }
}

DebugPage ConsolePages::Links() {
    return {"Deep link",
            {DebugRow::Choice("DeepLinkType", _linkType), DebugRow::Number("SocialPassword", _socialPassword),
             DebugRow::Text("TokenForPromo", _promoToken), DebugRow::Number("EventIdForPromo", _promoEventId),
             DebugRow::Button("SetDeepLink", [this] { DeepLinker::Instance().Receive(Link(), false); }),
             DebugRow::Button("ProcessDeepLink",
                              [this] {
                                  // The console has to be gone before the link is received, so
                                  // that it does not cover what the link opens.
                                  closing.Raise();
                                  DeepLinker::Instance().Receive(Link());
                              }),
             DebugRow::Button("ClearDeepLink", [] { DeepLinker::Instance().Receive("", false); }),
             DebugRow::Value("HasLink", [] { return DeepLinker::Instance().HasLink() ? "True" : "False"; })}};
}

DebugPage ConsolePages::ExpressEvent() {
    return {"Express event",
            {DebugRow::Button("ShowPanel", [this] { _statistics.ShowPanel(); }),
             DebugRow::Button("HidePanel", [this] { _statistics.HidePanel(); }),
             DebugRow::Button("ResetData", [this] { _statistics.ResetData(); })}};
}

// --- Feedback

DebugPage ConsolePages::Feedback() {
    return {"Feedback",
            {DebugRow::Button("SendFeedback", [this] { SendFeedback(false); }),
             DebugRow::Button("SendFeedbackAnonymous", [this] { SendFeedback(true); })}};
}

// Closes the console first, so that the screenshot shows only the game.
Task<void> ConsolePages::SendFeedback(bool isAnonymous) {
    closing.Raise();
    // The random identifier at the end makes each message distinct, so that a tester's report can
    // be told from earlier ones with the same wording.
    const QString message =
        QString("This is automatic %1 feedback from the debug console. ").arg(isAnonymous ? "anonymous" : "user")
        + QUuid::createUuid().toString(QUuid::WithoutBraces);
    // Taken before the loading indicator is shown; the other way round, the indicator could be in
    // the picture.
    const QByteArray picture = _client.takeScreenshot();
    Undo loading = LoadingController::Instance().Show();
    const bool hasArrived =
        co_await _client.feedback.Send({_ground.servers.FeedbackAddress, message, picture, isAnonymous});
    // Ends the loading indicator now instead of at the end of the coroutine, so that it does not
    // accompany the message and the sound. If sending throws, the destructor of loading does the
    // same.
    loading = {};
    Tell(Localization::Localized(hasArrived ? "support_send_success" : "support_send_error"));
    AudioManager::PlaySfx(hasArrived ? SoundType::LevelUp : SoundType::MyTurn);
}

// --- Sound and touch

DebugPage ConsolePages::Haptic() {
    // The chosen preset applies to the first button alone. The two clip buttons play a sound
    // together with the Pattern preset, whatever is chosen above.
    return {"Haptic",
            {DebugRow::Choice("HapticPresetType", _haptic),
             DebugRow::Button("VibratePresetType", [this] { AudioManager::PlayHaptic(_haptic); }),
             DebugRow::Button("VibrateSpinWheelClip",
                              [] { AudioManager::PlaySfx(SoundType::SpinWheelSpinning, HapticPresetType::Pattern); }),
             DebugRow::Button("VibrateRewardChestClip",
                              [] {
                                  AudioManager::PlaySfx(SoundType::LeagueRewardPopupChestAndCoinCounter,
                                                        HapticPresetType::Pattern);
                              }),
             DebugRow::Button("EnableTestBeepSfx", [] { AudioManager::Instance().SetTestBeepSfx(true); }),
             DebugRow::Button("DisableTestBeepSfx", [] { AudioManager::Instance().SetTestBeepSfx(false); })}};
}

DebugPage ConsolePages::Audio() {
    return {"Audio",
            {DebugRow::Button("PauseListener", [this] { _muted = AudioManager::Instance().MuteAudio(); }),
             DebugRow::Button("ResumeListener", [this] { _muted = {}; })}};
}

// --- Balances

DebugPage ConsolePages::Hud() {
    // Makes a button that plays a balance change between two fixed figures, independent of what
    // the user owns: EarnChipOnly runs from 0 to 10,000 and LoseChipOnly from 10,000 to 0.
    const auto row = [this](const char* name, CurrencyType type, int64_t before, int64_t after) {
        // Captures copies, because the parameters of row are gone by the time a tester presses.
        // The name is copied as a pointer, so it has to be a string literal or something that
        // lives as long.
        return DebugRow::Button(name, [=, this] { TryBalance(type, before, after, name); });
    };
    return {"HUD",
            {row("EarnChipOnly", CurrencyType::Chip, 0, testAmount),
             row("EarnTicketOnly", CurrencyType::Ticket, 0, testAmount),
             row("LoseChipOnly", CurrencyType::Chip, testAmount, 0),
             row("LoseTicketOnly", CurrencyType::Ticket, testAmount, 0)}};
}

// The name is taken by value so that the coroutine's frame owns it; a reference could dangle once
// the animation suspends the coroutine.
Task<void> ConsolePages::TryBalance(CurrencyType type, int64_t before, int64_t after, QString name) {
    co_await HudController::Instance()->PlayAnimation({{type, before, after, CurrencyUpdateChangeReason::Test}});
    // The counter is shared by the four buttons and rises after the animation, so the ids follow
    // the order of completion. The first to finish says, for example, "EarnChipOnly completed. id:
    // 1".
    const QString message = QString("%1 completed. id: %2").arg(name).arg(++_balanceTests);
    Logger::Warn(message);
    Tell(message);
}

// --- Ads

DebugPage ConsolePages::Interstitial() {
    return {"Interstitial",
            {DebugRow::Button("ClearInterstitialPrefs", [this] { ClearInterstitialPrefs(); }),
             DebugRow::Button("ClearAdFreePref", [this] { ClearAdFreePref(); }),
             DebugRow::Button("ShowInterstitial", [this] { ShowInterstitial(); })}};
}

DebugPage ConsolePages::Rewarded() {
    return {"Rewarded", {DebugRow::Button("ShowRewarded", [this] { ShowRewarded(); })}};
}

DebugPage ConsolePages::AdsPage() {
    return {"Ads menu", {DebugRow::Button("ShowMenu", [this] { OpenAdsMenu(); })}};
}

// Looks for the ad manager at each press, since it may not exist on every screen. The check comes
// before closing, so without ads the console stays open and the tester just gets the message.
void ConsolePages::OpenAdsMenu() {
    AdManager* ads = AdManager::Find();
    if (!ads)
        return Tell("There are no ads here.");
    closing.Raise();
    _ads = Make<AdsMenu>(AdsGround{ads->ads, _ground.panels, AdsPlatform::Instance()});
    _ads->closed.Subscribe(lifetime, [this] { _ads = nullptr; });
}

// The new values take effect with the next login.
void ConsolePages::ClearInterstitialPrefs() {
    _client.prefs.SetInt("GuestLastInterstitialShownCounter", 0);
    _client.prefs.SetInt("UserInterstitialDailyShownCounterKey", 0);
}

void ConsolePages::ClearAdFreePref() {
    // The keys start with the user's id, so this resets the current user alone. For the id 42 the
    // second key is "42_Daily_Ad_Free_Show_Count".
    const QString& user = _client.user.UserId;
    _client.prefs.SetLong(user + "_Daily_Ad_Free_Last_Show_Timestamp", 0);
    _client.prefs.SetInt(user + "_Daily_Ad_Free_Show_Count", 0);
}

Task<void> ConsolePages::ShowInterstitial() {
    AdManager* ads = AdManager::Find();
    // The co_await is reached only with an ad manager; without one the result is NotLoaded
    // straight away, so the tester gets a message in both cases.
    Tell("ShowInterstitial: " + NameOf(ads ? co_await ads->TestShowInterstitial() : RewardedAdResult::NotLoaded));
}

// Asks the door for a video only if it has one and otherwise reports NotLoaded. The reward is
// collected for the result Rewarded and for no other, before the result is told.
Task<void> ConsolePages::ShowRewarded() {
    VideoDoor& door = VideoDoor::Instance();
    const RewardedAdResult result =
        door.HasVideos() ? co_await door.show(RewardedVideoType::MainView) : RewardedAdResult::NotLoaded;
    if (result == RewardedAdResult::Rewarded)
        door.collect();
    Tell("ShowRewarded: " + NameOf(result));
}

// --- Leagues

DebugPage ConsolePages::Leagues() {
    // The lambdas below capture this reference by reference, which leads them to the client's
    // manager and not to a local object. They read the event id and type when pressed, so the two
    // rows on top apply to the requests under them.
    LeaguesManager& leagues = _client.leagues;
    return {"Leagues",
            {DebugRow::Number("EventId", _leagueEventId), DebugRow::Choice("EventType", _leagueEventType),
             DebugRow::Button("SendFetchLeaguesDataRequest", [&] { leagues.SendFetchLeaguesDataRequest(); }),
             DebugRow::Button("SendLeagueClaimableBonusRequest",
                              [&] { leagues.FetchLeagueRewardPopupModel(_leagueEventId, _leagueEventType); }),
             DebugRow::Button("SendLeagueClaimBonusRequest",
                              [&] { leagues.SendLeagueClaimBonusRequest(_leagueEventId, _leagueEventType); }),
             DebugRow::Button("SendLeagueDetailRequest",
                              [&] { leagues.SendLeagueDetailRequest(_leagueEventId, _leagueEventType); }),
             DebugRow::Button("SendLeagueChampionsUserListRequest",
                              [&] { leagues.GetChampsListModel(_leagueEventId, _leagueEventType); }),
             DebugRow::Button("OpenExpressLeague", [this] { OpenExpressLeague(); })}};
}

void ConsolePages::OpenExpressLeague() {
    const int32_t eventId = _client.leagues.GetCurrentEventId(ELeagueEvent::EXPRESS101);
    // A negative id stands for no running event; 0 would pass as a valid one. The console closes
    // only after this check, so the message does not cost the tester the open page.
    if (eventId < 0)
        return Tell("There is no express league now.");
    closing.Raise();
    _client.leagues.OnLeagueRedirection.Raise(eventId, ELeagueEvent::EXPRESS101, ELeagueDirectory::Lobby);
}

// --- Everything else

DebugPage ConsolePages::QaTest() {
    DebugPage page{"QA test",
                   {DebugRow::Button("ShowPreviousCampaign", [this] { _walk.Step(-1); }),
                    DebugRow::Button("ShowNextCampaign", [this] { _walk.Step(1); }),
                    DebugRow::Button("SetPreviousLang", [this] { _walk.StepLanguage(-1); }),
                    DebugRow::Button("SetNextLang", [this] { _walk.StepLanguage(1); }),
                    DebugRow::Button("Close", [this] { _walk.Close(); })}};
    // While the walk is open this gives its name and language, separated by two spaces, as the
    // title to keep in sight. An empty text means that nothing stands aside. The view asks again
    // at each reading, so the title follows the buttons.
    page.StandsAside = [this] { return _walk.IsOpen() ? _walk.Name() + "  " + _walk.Language() : QString(); };
    return page;
}

DebugPage ConsolePages::Maintenance() {
    return {"Maintenance", {DebugRow::Button("SetUnderMaintenance", [this] { _client.game.SetMaintenanceActive(); })}};
}

// This method has the same name as the class and hides it in here, hence the alias with the
// leading colons.
DebugPage ConsolePages::VoiceChat() {
    using Chat = ::VoiceChat;
    // The condition is a plain function pointer, so the lambdas passed in must capture nothing. It
    // gets the chat afresh at each reading instead of keeping a reference to it.
    const auto truth = [](const char* name, bool (*isTrue)(const Chat& chat)) {
        return DebugRow::Value(name, [isTrue] { return isTrue(Chat::Instance()) ? "True" : "False"; });
    };
    return {"Voice chat",
            {truth("HasInitialized", [](const Chat& chat) { return chat.State() != VoiceState::Off; }),
             DebugRow::Value("LoginState", [] { return NameOf(Chat::Instance().State()); }),
             DebugRow::Value("ConnectionRecoveryState",
                             [] {
                                 // Relies on the order of VoiceState: Connecting and the states
                                 // declared after it count as logged in. Where a new state is
                                 // inserted therefore decides what this row says.
                                 const bool isLoggedIn = Chat::Instance().State() >= VoiceState::Connecting;
                                 return isLoggedIn ? "Connected" : "Disconnected"; // only a login recovers it
                             }),
             truth("MicrophonePermissionStatus", [](const Chat& chat) { return chat.Engine().MayUseMicrophone(); }),
             truth("IsConnectedToChannel", [](const Chat& chat) { return chat.State() == VoiceState::Connected; }),
             DebugRow::Button("UnInitializeSDK", [] { Chat::Instance().Leave(); })}};
}

PanelRow ConsolePages::StudyRow() {
    // Its 105 comes before the 106 of the console's sign and the 107 of the console itself in the
    // same layer.
    return {TestersPanel::RankingStudy,
            QUrl("qrc:/qt/qml/Okey/Debug/console/RankingStudyPanel.qml"),
            {Layer::Transition, 105},
            [](PanelView&) {}};
}

DebugPage ConsolePages::Study() {
    return {"Study", {DebugRow::Button("ShowRankingStudy", [this] {
                closing.Raise();
                // The panel lives as long as _study holds it, and the handler below lets go of it.
                // Create may return nothing, and then there is nothing to connect.
                _study = _ground.panels.Create(TestersPanel::RankingStudy);
                if (_study)
                    _study->On(&PanelView::closePressed, [this] { _study = nullptr; });
            })}};
}
