#include "screens/table/TournamentFaces.h"

#include "game/messages/TurnMessages.h"
#include "game/social/FriendsManager.h"

namespace {

constexpr auto shownTime = 3500ms;
constexpr auto interval = 3s; // between two faces that the player sends

} // namespace

TournamentFaces::TournamentFaces(TableScene scene) : _scene(scene) {
    GameService& game = _scene.client.game;
    game.On<TournamentEmojiResponse>(lifetime, [this](const TournamentEmojiResponse& sent) { OnSent(sent); });
    game.On<ThrowTileResponse>(lifetime, [this](const ThrowTileResponse&) { ShowNext(); });
    _scene.view.On(&TableView::facePressed, [this](int face) { Send(face); });
}

void TournamentFaces::Send(int32_t face) {
    const auto now = FrameClock::Instance().Now();
    if (_lastSent && now - *_lastSent < interval)
        return;
    _lastSent = now;
    _scene.view.SetFacesOpen(false);
    _scene.client.game.Send(TournamentEmojiRequest{face});
}

void TournamentFaces::OnSent(const TournamentEmojiResponse& sent) {
    const QString sender = QString::number(sent.fromUserId);
    if (!sent.Success() || sent.EmojiId < 1 || sent.EmojiId > TableView::faceCount
        || _scene.client.friends.IsUserBlocked(sender))
        return;
    for (int32_t place = 0; place < std::min<int32_t>(_scene.table.GetPlayerCount(), std::ssize(_seats)); ++place) {
        if (_scene.table.GetRack(place).UserId() == sender)
            _seats.at(place).Waiting.push_back(sent.EmojiId);
    }
    ShowNext();
}

void TournamentFaces::ShowNext() {
    if (_scene.IsMyTurn())
        return;
    for (int32_t place = 0; place < std::ssize(_seats); ++place) {
        Seat& seat = _seats.at(place);
        if (seat.Waiting.empty() || std::exchange(seat.IsShown, true))
            continue;
        _scene.view.SetFace(place, seat.Waiting.front());
        seat.Waiting.pop_front();
        seat.Rest.Start(shownTime, [this, place] {
            _seats.at(place).IsShown = false;
            _scene.view.SetFace(place, 0);
            ShowNext();
        });
    }
}
