#include "standin/desks/VideoDesk.h"

#include "standin/game/GameServer.h"

std::vector<DeskWord> VideoDesk::Words() {
    return {{"ads", "rewarded", "each video is seen to its end"},
            {"ads", "cancelled", "each is broken off"},
            {"ads", "failed", "each fails"},
            {"ads", "notloaded", "there is never one"},
            {"ads", "slow", "the first one needs ten seconds to come"}};
}

void VideoDesk::OnLogin(Account&, LoginResponse& answer) {
    for (const DeskWord& word : Words()) {
        if (Said("ads", word.Word.toLatin1()))
            return answer.MenuItems.push_back(GameServer::MenuItemOf("TRAINING", "İzle ve oyna", {}));
    }
}
