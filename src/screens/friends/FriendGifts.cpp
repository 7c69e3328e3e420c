#include "screens/friends/FriendGifts.h"

#include "game/foundation/Logger.h"
#include "game/foundation/preferences/Prefs.h"
#include "game/foundation/web/BonusCalls.h"
#include "game/foundation/web/WebService.h"
#include "game/lobby/PlayedGames.h"
#include "game/player/CurrentUser.h"
#include "game/social/FriendsManager.h"
#include "sdk/core/Saturated.h"

namespace {

bool Holds(const std::vector<int64_t>& ids, const QString& userId) {
    return std::ranges::find(ids, userId.toLongLong()) != ids.end();
}

QString Joined(const std::vector<QString>& ids) { return QStringList(ids.begin(), ids.end()).join(','); }

} // namespace

Task<void> FriendGifts::FetchStatus() {
    const auto status = co_await _client.web.Ask<FriendGiftChipStatusResponse>(WebCalls::FriendGiftStatus);
    if (status)
        _status = status;
    else // what the service has said before still holds, or the player could not even try again
        Logger::Error("FriendGiftChipStatusResponse Error!");
}

std::optional<int64_t> FriendGifts::Amount() const {
    return _status ? std::optional(_status->gift_chip_amount) : std::nullopt;
}

FriendGiftState FriendGifts::StateOf(const QString& userId) const {
    if (!_status || _status->gift_chip_amount < 1)
        return FriendGiftState::None;
    if (Holds(_status->collect_chip_from_list, userId))
        return _status->remaining_collect_count < 1 ? FriendGiftState::CollectLimit : FriendGiftState::Collect;
    if (_status->remaining_send_count < 1)
        return FriendGiftState::SendLimit;
    return Holds(_status->not_available_uid_list_to_send, userId) ? FriendGiftState::SendDisabled
                                                                  : FriendGiftState::Send;
}

bool FriendGifts::CanSendOrCollect() const {
    constexpr int32_t leastGames = 3;
    constexpr int64_t day = 24 * 60 * 60;
    const int64_t now = QDateTime::currentSecsSinceEpoch();
    const int64_t first = _client.prefs.GetLong(PlayedGames::firstTimeKey);
    return (first == 0 || now - first < day) && PlayedGames::Count(_client.prefs) >= leastGames;
}

std::vector<QString> FriendGifts::AllToCollect() const {
    std::vector<QString> senders;
    for (const int64_t id : _status ? _status->collect_chip_from_list : std::vector<int64_t>()) {
        if (std::ssize(senders) < _status->remaining_collect_count)
            senders.push_back(QString::number(id));
    }
    return senders;
}

std::vector<QString> FriendGifts::AllToSend() const {
    std::vector<QString> receivers;
    for (const Friend& each : _client.friends.FriendsList()) {
        if (_status && std::ssize(receivers) < _status->remaining_send_count
            && !Holds(_status->not_available_uid_list_to_send, each.UserId))
            receivers.push_back(each.UserId);
    }
    return receivers;
}

// Without an answer the status tells whether the gifts were collected: then their senders no longer wait.
Task<std::optional<int64_t>> FriendGifts::Collect(std::vector<QString> senders) {
    const int64_t before = _client.user.Unprocessed().Chips;
    const auto answer = co_await _client.web.Ask<FriendGiftChipCollectResponse>(
        WebCalls::FriendGiftCollect, {{"receive_from_list", Joined(senders)}});
    const bool isDone = answer && answer->status;
    if (isDone && _status) {
        std::erase_if(_status->collect_chip_from_list,
                      [&](int64_t id) { return std::ranges::find(senders, QString::number(id)) != senders.end(); });
        _status->remaining_collect_count -= static_cast<int32_t>(senders.size());
    }
    if (isDone)
        co_return answer->chip;
    co_await FetchStatus();
    const auto isWaiting = [this](const QString& id) { return Holds(_status->collect_chip_from_list, id); };
    if (answer || !_status || std::ranges::any_of(senders, isWaiting))
        co_return std::nullopt;
    co_return Saturated::Difference(_client.user.Unprocessed().Chips, before);
}

Task<bool> FriendGifts::Send(std::vector<QString> receivers) {
    const auto answer = co_await _client.web.Ask<FriendGiftChipSendResponse>(WebCalls::FriendGiftSend,
                                                                             {{"send_to_list", Joined(receivers)}});
    const bool isDone = answer && answer->status;
    if (isDone && _status) {
        for (const QString& id : receivers)
            _status->not_available_uid_list_to_send.push_back(id.toLongLong());
        _status->remaining_send_count -= static_cast<int32_t>(receivers.size());
    }
    if (isDone)
        co_return true;
    co_await FetchStatus();
    const auto isGiven = [this](const QString& id) { return Holds(_status->not_available_uid_list_to_send, id); };
    co_return !answer && _status && std::ranges::all_of(receivers, isGiven);
}
