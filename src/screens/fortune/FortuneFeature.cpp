#include "screens/fortune/FortuneFeature.h"

#include "engine/popups/MessagePopup.h"
#include "game/foundation/localization/Localization.h"

// After a login nobody is told that she could not be found: he is in the menu then.
Task<void> FortuneFeature::Enter(EEventDirectory from) {
    FortuneReports(_client).OnButtonClicked(from);
    Undo loading = LoadingController::Instance().Show();
    const bool isThere = co_await _client.fortune.GetDetails();
    loading = {};
    if (isThere)
        co_await Foyer::Instance().EnterLobby(Make<FortuneController>(_client, from), [] { return false; });
    else if (from != EEventDirectory::AutoOpen)
        co_await MessagePopup::ShowError(Localization::Localized("default_error_message_2"));
}
