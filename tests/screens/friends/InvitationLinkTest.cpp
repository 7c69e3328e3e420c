#include "app/Journey.h"
#include "engine/popups/InfoBar.h"
#include "screens/doors/FriendsVisit.h"
#include "screens/friends/ChipGiftsView.h"
#include "screens/friends/InvitationLinkPopup.h"

#include <QClipboard>
#include <QGuiApplication>

namespace {

using InvitationLinkJourney = Journey;

} // namespace

TEST_F(InvitationLinkJourney, NamesTheRewardAndLeavesTheLinkToBeSent) {
    Visits::Open(InvitationLinkVisit());
    WaitFor([this] { return Sees<InvitationLinkView>(); });
    Look();
    EXPECT_TRUE(
        Read(*Find<InvitationLinkView>(Root())).endsWith("Arkadaşını çağır; o oyuna katılınca 5.000 çip senin olsun."));
    Tap("ui_friends_invite");
    EXPECT_EQ(QGuiApplication::clipboard()->text(), "Okey masasında yerin hazır. Gel, bir el okey oynayalım! "
                                                    "https://example.com/invitation/"
                                                        + QString::number(application.client.user.Xid));
    Play(300ms);
    ASSERT_TRUE(Sees<InfoBarView>());
    EXPECT_TRUE(Read(*Find<InfoBarView>(Root())).endsWith(Localization::Localized("ui_invitation_copied")));
    TapButton(Symbol("close"));
    WaitFor([this] { return Sees<ChipGiftsView>() && !Sees<InvitationLinkView>(); });
}
