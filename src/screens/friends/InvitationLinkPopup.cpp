#include "screens/friends/InvitationLinkPopup.h"

#include "game/foundation/localization/Localization.h"
#include "game/foundation/util/Formats.h"
#include "game/player/analytics/MarketingService.h"
#include "screens/doors/FriendsVisit.h"
#include "screens/friends/InvitationLink.h"

void InvitationLinkView::Show(int64_t chips) {
    _message = Localization::Localized("invite_by_link_message", {Formats::ChipFormat(chips)});
    Q_EMIT changed();
}

PanelRow InvitationLinkPopup::Row() {
    return {PanelName::InviteByLinkPopupView,
            QUrl("qrc:/qt/qml/Okey/Friends/InvitationLinkPanel.qml"),
            {Layer::UI, 8},
            [](PanelView& panel) { qobject_cast<InvitationLinkView*>(&panel)->Show(125'000); }};
}

void InvitationLinkPopup::OnViewLoaded() {
    On(&InvitationLinkView::invitePressed, [this] { InvitationLink::Share(_client); });
    RefreshLocalizedItemsOnView();
}

void InvitationLinkPopup::RefreshLocalizedItemsOnView() { view->Show(_client.marketing.InviteChipAmount()); }

bool InvitationLinkPopup::OnBack() {
    GiveWayTo(ChipGiftsVisit());
    return true;
}

#include "moc_InvitationLinkPopup.cpp"
