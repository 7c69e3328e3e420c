#include "screens/table/FriendRequestPopup.h"

#include "engine/kit/Portraits.h"
#include "game/foundation/util/Formats.h"

void FriendRequestView::PopulateView(const FriendRequestIncomingResponse& request) {
    _name = Faces::NameOf(request.UserId, request.Name);
    _userId = request.UserId;
    _chips = Formats::ChipFormat(request.Chips);
    _level = request.Level;
    _joinDate = Formats::DateFormat(request.CreateDate);
    Q_EMIT changed();
}

PanelRow FriendRequestPopup::Row() {
    return {PanelName::FriendRequestIncoming,
            QUrl("qrc:/qt/qml/Okey/Table/FriendRequestPanel.qml"),
            {Layer::UI, 5},
            [](PanelView& panel) {
                FriendRequestIncomingResponse request;
                request.UserId = "-21";
                request.Name = "Elif Yıldırım";
                request.Chips = 310'500;
                request.Level = 27;
                request.CreateDate = 1'700'000'000'000;
                qobject_cast<FriendRequestView*>(&panel)->PopulateView(request);
            }};
}

void FriendRequestPopup::OnViewLoaded() {
    view->PopulateView(_request);
    On(&FriendRequestView::answered, [this](bool isAccepted) {
        _answer.Set(isAccepted);
        Close();
    });
}

#include "moc_FriendRequestPopup.cpp"
