#pragma once

#include "game/connection/GameService.h"
#include "game/foundation/preferences/Prefs.h"
#include "game/foundation/web/ContentRecords.h"
#include "game/foundation/web/WebService.h"
#include "game/player/LoginEvents.h"

// A list that the web service publishes. It stays on the device until the web login names another version of it.
template <class Item, class Answer, std::vector<Item> Answer::* List> class Catalogue {
public:
    const std::vector<Item>& All() const { return _items; }

    // The web login names the current version; without one the list is fetched.
    void SetHash(const std::optional<QString>& version) { _wanted = version; }

    // The list of this device, or a new one. If that does not come, the old one stays, and the next login tries again.
    Task<void> Refresh() {
        if (_wanted == _prefs.template GetData<QString>(_versionKey)) {
            _items = _prefs.template GetData<std::vector<Item>>(_listKey);
            if (!_items.empty())
                co_return;
        }
        const auto answer = co_await _web.Ask<Answer>(_call);
        if (!answer)
            co_return;
        _items = (*answer).*List;
        _prefs.SetData(_versionKey, answer->hash);
        _prefs.SetData(_listKey, _items);
    }

protected:
    Catalogue(Prefs& prefs, WebService& web, const WebCall& call, const char* versionKey, const char* listKey)
        : _prefs(prefs),
          _web(web),
          _call(call),
          _versionKey(versionKey),
          _listKey(listKey) {}

    const Item* Find(int32_t id) const {
        const auto found = std::ranges::find(_items, id, &Item::id);
        return found == _items.end() ? nullptr : &*found;
    }

private:
    Prefs& _prefs;
    WebService& _web;
    const WebCall& _call;
    const QString _versionKey;
    const QString _listKey;
    std::vector<Item> _items;
    std::optional<QString> _wanted;

public:
    Lifetime lifetime;
};

class FramesManager : public Catalogue<struct Frame, FetchFramesResponse, &FetchFramesResponse::frames> {
public:
    FramesManager(Prefs& prefs, WebService& web);

    const struct Frame* GetFrame(int32_t id) const { return Find(id); }
};

// A permanent gift stays with its holder until a dearer one comes.
NAMED_ENUM(GiftType, Drink = 1, Food, Smoking, Fun, Flirt, Permanent, Emotion)

// What players give each other.
class GiftsManager : public Catalogue<Gift, FetchGiftsResponse, &FetchGiftsResponse::gifts> {
public:
    GiftsManager(Prefs& prefs, WebService& web);

    const Gift* GetGift(int32_t id) const { return Find(id); }
};

class AchievementsManager
    : public Catalogue<Achievement, FetchAchievementsResponse, &FetchAchievementsResponse::achievements> {
public:
    AchievementsManager(GameService& game, Prefs& prefs, WebService& web);

    const Achievement* GetAchievement(int32_t id) const { return Find(id); }

    Event<Achievement> OnAchievementCompleted;
};

// The three lists of things that players own, give and reach.
struct Catalogues {
    Catalogues(LoginEvents& login, GameService& game, Prefs& prefs, WebService& web);

    GiftsManager gifts;
    AchievementsManager achievements;
    FramesManager frames;

    Lifetime lifetime;
};
