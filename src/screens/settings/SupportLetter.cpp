#include "screens/settings/SupportLetter.h"

#include "engine/popups/LoadingController.h"
#include "game/foundation/localization/Localization.h"
#include "game/player/CurrentUser.h"
#include "game/player/FeedbackService.h"
#include "screens/doors/Leisure.h"
#include "screens/doors/TableDoor.h"

SupportLetter::SupportLetter(Client& client) : _client(client) {
    client.loggedOut.Subscribe(lifetime, [this] { email = message = ""; });
}

// At a table no star covers the game meanwhile.
Task<void> SupportLetter::Send(QByteArray screenshot) {
    Undo loading;
    if (!TableDoor::Instance().hasTable())
        loading = LoadingController::Instance().Show();
    const QString sent = message;
    const bool hasArrived =
        co_await _client.feedback.Send({email, sent, std::move(screenshot), !_client.user.IsLoggedIn()});
    const bool isAwaited = !TableDoor::Instance().hasTable() && LoadingController::Instance().IsActive();
    loading = {};
    if (hasArrived && message == sent)
        message.clear();
    const Question news = hasArrived ? Question::Success(Localization::Localized("support_send_success"))
                                     : Question::Error(Localization::Localized("support_send_error"));
    if (isAwaited) // also over an offer from which the letter was written
        co_await MessagePopup::Ask(news);
    else
        co_await Leisure::Ask(*this, news);
}
