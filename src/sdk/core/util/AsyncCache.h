#pragma once

#include "sdk/core/Task.h"

#include <list>
#include <map>
#include <set>

// Keeps what was used last, up to a number of values, and fetches the rest. A derived class says where the values come
// from and which of two is newer; its owner ends the `lifetime` before deleting it. No build uses it yet: it is there
// for lists that are fetched piece by piece.
template <class Key, class Value> class AsyncCacheBase {
public:
    using Values = std::map<Key, Value>;

    explicit AsyncCacheBase(size_t max = 1024) : _max(max) {}
    AsyncCacheBase(const AsyncCacheBase&) = delete;
    AsyncCacheBase& operator=(const AsyncCacheBase&) = delete;
    virtual ~AsyncCacheBase() = default;

    size_t Count() const { return _cache.size(); }

    Task<std::optional<Value>> Get(Key key) {
        if (const auto held = GetDirect(key))
            co_return held;
        const std::optional<Value> fetched = co_await Fetch(key);
        if (!fetched)
            co_return std::nullopt;
        Update(key, *fetched);
        co_return GetDirect(key);
    }

    // Without the keys that the source does not know.
    Task<Values> GetAll(std::set<Key> keys) {
        Values found;
        for (const Key& key : keys) {
            if (const auto held = GetDirect(key))
                found.emplace(key, *held);
        }
        std::erase_if(keys, [&](const Key& key) { return found.contains(key); });
        if (keys.empty())
            co_return found;
        const Values fetched = co_await FetchAll(keys);
        UpdateAll(fetched);
        for (const auto& [key, value] : fetched)
            found.emplace(key, GetDirect(key).value_or(value));
        co_return found;
    }

    // What is held, without fetching.
    std::optional<Value> GetDirect(const Key& key) {
        const auto entry = _cache.find(key);
        if (entry == _cache.end())
            return std::nullopt;
        _latest.splice(_latest.begin(), _latest, entry->second.place);
        return entry->second.value;
    }

    // False if the value that is held is as new.
    bool Update(const Key& key, const Value& updated) {
        if (const auto held = GetDirect(key)) {
            const bool isNewer = IsNewer(*held, updated);
            if (isNewer)
                _cache.at(key).value = updated;
            return isNewer;
        }
        if (!_cache.empty() && _cache.size() >= _max)
            Evict(Key(_latest.back()));
        _latest.push_front(key);
        _cache.emplace(key, Entry{updated, _latest.begin()});
        return true;
    }

    // The keys whose values changed.
    std::set<Key> UpdateAll(const Values& updates) {
        std::set<Key> changed;
        std::set<Key> held; // come first: pushed out by the others, a newer value would give way to an older one
        for (const auto& [key, value] : updates) {
            if (_cache.contains(key) && held.insert(key).second && Update(key, value))
                changed.insert(key);
        }
        for (const auto& [key, value] : updates) {
            if (!held.contains(key) && Update(key, value))
                changed.insert(key);
        }
        return changed;
    }

    void Evict(const Key& key) {
        const auto entry = _cache.find(key);
        if (entry == _cache.end())
            return;
        _latest.erase(entry->second.place);
        _cache.erase(entry);
    }

    void EvictAll() {
        _cache.clear();
        _latest.clear();
    }

protected:
    virtual Task<std::optional<Value>> Fetch(Key key) = 0;
    virtual Task<Values> FetchAll(std::set<Key> keys) = 0;
    virtual bool IsNewer(const Value& held, const Value& candidate) const = 0;

private:
    struct Entry {
        Value value;
        typename std::list<Key>::iterator place;
    };

    size_t _max;
    std::map<Key, Entry> _cache;
    std::list<Key> _latest; // used last comes first

public:
    Lifetime lifetime;
};
