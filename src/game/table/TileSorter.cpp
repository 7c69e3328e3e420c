#include "game/table/TileSorter.h"

#include <algorithm>
#include <array>
#include <bit>
#include <vector>

// The numbers are gone through from 1 to 13. All that matters of what was chosen before is how the runs stand that end
// here and how many okeys are left. So of all ways into the same such state only the best one is remembered.
namespace {

constexpr int32_t colors = 4;
constexpr int32_t numbers = Tile::NumberCount;
constexpr int32_t copies = 2;
constexpr int32_t mostOkeys = 2;
constexpr int32_t mostRuns = 3; // of a colour, side by side: a fourth would waste an okey

// A run that is being built. Three tiles with two okeys among them would be a group, so such a run must go on.
enum RunState : uint8_t { NoRun, One, Okey, Two, TwoWithOkey, TwoOkeys, ThreeWithTwoOkeys, Complete, Impossible };
enum Action : uint8_t { Pass, Extend, ExtendByOkey };

constexpr RunState Next(RunState run, Action action) {
    constexpr std::array<std::array<RunState, 3>, 8> table{{
        {NoRun, One, Okey},
        {Impossible, Two, TwoWithOkey},
        {Impossible, TwoWithOkey, TwoOkeys},
        {Impossible, Complete, Complete},
        {Impossible, Complete, ThreeWithTwoOkeys},
        {Impossible, ThreeWithTwoOkeys, Impossible},
        {Impossible, Complete, Impossible},
        {NoRun, Complete, Complete},
    }};
    return table[run][action];
}

using Counts = std::array<uint8_t, colors>;
using Runs = std::array<std::array<RunState, mostRuns>, colors>; // of each colour the furthest first
using Actions = std::array<std::array<Action, mostRuns>, colors>;

struct State {
    Runs runs{};
    uint8_t okeys = 0;
    uint8_t left = 0; // numbered tiles left over: 0, 1 or more

    uint64_t Key() const {
        uint64_t key = okeys * 4U + left;
        for (const auto& color : runs) {
            for (const RunState run : color)
                key = key * 8 + run;
        }
        return key;
    }
};

struct Step {
    State state;
    int64_t value = 0;
    int32_t previous = 0;
    Actions actions{};
    uint8_t groupTiles = 0;
    uint8_t groupOkeys = 0;
};

struct GroupShape {
    uint8_t colors; // as bits
    uint8_t okeys;
};

// Three or four tiles of different colours, okeys among them.
constexpr std::vector<GroupShape> ListGroupShapes() {
    std::vector<GroupShape> shapes;
    for (uint8_t set = 1; set < 16; ++set) {
        for (uint8_t okeys = 0; okeys <= mostOkeys; ++okeys) {
            const int size = std::popcount(set) + okeys;
            if (size == 3 || size == 4)
                shapes.push_back({set, okeys});
        }
    }
    return shapes;
}
constexpr auto groupShapes = [] {
    std::array<GroupShape, ListGroupShapes().size()> shapes{};
    std::ranges::copy(ListGroupShapes(), shapes.begin());
    return shapes;
}();

constexpr bool Take(Counts& tiles, uint8_t set) {
    for (int32_t color = 0; color < colors; ++color) {
        if (!(set >> color & 1))
            continue;
        if (tiles[color] == 0)
            return false;
        --tiles[color];
    }
    return true;
}

constexpr size_t IndexOf(const Counts& tiles) {
    return static_cast<size_t>(((tiles[0] * 3 + tiles[1]) * 3 + tiles[2]) * 3 + tiles[3]);
}

// For the tiles of one number and some okeys, all to be used: how many tiles may lie in groups, as bits.
class GroupTable {
public:
    static const GroupTable& Instance() {
        static const GroupTable table;
        return table;
    }
    uint16_t At(const Counts& tiles, int32_t okeys) const { return _possible[IndexOf(tiles)][okeys]; }

private:
    GroupTable() {
        for (uint8_t i = 0; i < 81; ++i) { // fewer tiles come first
            const Counts tiles{uint8_t(i / 27), uint8_t(i / 9 % 3), uint8_t(i / 3 % 3), uint8_t(i % 3)};
            for (int32_t okeys = 0; okeys <= mostOkeys; ++okeys) {
                uint16_t& possible = _possible[i][okeys];
                possible = okeys == 0;
                for (const GroupShape& shape : groupShapes) {
                    Counts rest = tiles;
                    if (shape.okeys <= okeys && Take(rest, shape.colors))
                        possible |= At(rest, okeys - shape.okeys) << std::popcount(shape.colors);
                }
            }
        }
    }

    std::array<std::array<uint16_t, mostOkeys + 1>, 81> _possible{};
};

class SeriesSolver {
public:
    SeriesSolver(const std::vector<TilePtr>& tiles, int32_t indicator, bool isDiscarding)
        : _isDiscarding(isDiscarding) {
        for (const TilePtr& tile : tiles) {
            const Face face = tile->FaceIn(indicator);
            if (tile->IsEmpty() || face.Color >= TileColor::None) {
                _result.Rest.push_back(tile);
            } else if (tile->IsJoker) {
                (_okeys.size() < mostOkeys ? _okeys : _result.Rest).push_back(tile);
            } else {
                auto& there = _tiles[static_cast<size_t>(face.Color)][face.Number];
                (there.size() < copies ? there : _result.Rest).push_back(tile);
            }
        }
    }

    SortedHand Solve() {
        State start;
        start.okeys = static_cast<uint8_t>(_okeys.size());
        start.left = static_cast<uint8_t>(std::min<size_t>(_result.Rest.size(), 2));
        _steps[0].push_back({start});
        for (_number = 1; _number <= numbers; ++_number) {
            _places.assign(_places.size(), -1);
            for (int32_t i = 0; i < std::ssize(_steps[_number - 1]); ++i) {
                Step next = _steps[_number - 1][i];
                next.previous = i;
                Counts tiles;
                for (int32_t color = 0; color < colors; ++color)
                    tiles[color] = static_cast<uint8_t>(_tiles[color][_number].size());
                ChooseRuns(0, next, tiles);
            }
        }
        Build(FindBest());
        return std::move(_result);
    }

private:
    // What counts first stands highest: the score, then how many tiles are used, then how dear they are.
    static constexpr int64_t point = 1 << 24;
    static constexpr int64_t usedTile = 1 << 14;
    static constexpr int64_t okeyCost = 101;

    void UseTiles(Step& step, int32_t count) const { step.value += count * (_number * point + usedTile + _number); }
    void UseOkeys(Step& step, int32_t count) const {
        step.value += count * (_number * point + usedTile + okeyCost);
        step.state.okeys -= static_cast<uint8_t>(count);
    }

    bool Has(int32_t color, int32_t number) const { return number <= numbers && !_tiles[color][number].empty(); }

    // Whether a run that begins here can ever be one.
    bool MayBegin(int32_t color, Action action, int32_t okeys) const {
        if (_number + 2 > numbers)
            return false;
        const int32_t missing = !Has(color, _number + 1) + !Has(color, _number + 2) + (action == ExtendByOkey);
        return missing < 2 ? missing <= okeys : missing == 2 && okeys == 2 && Has(color, _number + 3);
    }

    void ChooseRuns(int32_t color, const Step& step, Counts& tiles) {
        if (color == colors)
            return ChooseGroups(step, tiles);
        ChooseRun(color, 0, step, tiles);
    }

    void ChooseRun(int32_t color, int32_t run, const Step& step, Counts& tiles) {
        if (run == mostRuns) {
            Step next = step;
            std::ranges::sort(next.state.runs[color], std::greater());
            return ChooseRuns(color + 1, next, tiles);
        }
        const auto& before = _steps[_number - 1][step.previous].state.runs[color];
        const auto& actions = step.actions[color];
        for (const Action action : {Pass, Extend, ExtendByOkey}) {
            if (run > 0 && before[run] == before[run - 1] && action > actions[run - 1])
                return; // the same the other way round
            const RunState after = Next(before[run], action);
            if (after == Impossible || (action == Extend && tiles[color] == 0)
                || (action == ExtendByOkey && step.state.okeys == 0)
                || (before[run] == NoRun && action != Pass && !MayBegin(color, action, step.state.okeys)))
                continue;
            Step next = step;
            next.state.runs[color][run] = after;
            next.actions[color][run] = action;
            UseTiles(next, action == Extend);
            UseOkeys(next, action == ExtendByOkey);
            tiles[color] -= action == Extend;
            ChooseRun(color, run + 1, next, tiles);
            tiles[color] += action == Extend;
        }
    }

    void ChooseGroups(const Step& step, const Counts& tiles) {
        const int32_t count = tiles[0] + tiles[1] + tiles[2] + tiles[3];
        for (int32_t okeys = 0; okeys <= step.state.okeys; ++okeys) {
            const uint16_t possible = GroupTable::Instance().At(tiles, okeys);
            bool isEnough = false;
            for (int32_t used = count; used >= 0 && !isEnough; --used) {
                if (!(possible >> used & 1))
                    continue;
                Step next = step;
                next.groupTiles = static_cast<uint8_t>(used);
                next.groupOkeys = static_cast<uint8_t>(okeys);
                UseTiles(next, used);
                UseOkeys(next, okeys);
                const int32_t left = next.state.left + count - used;
                next.state.left = _isDiscarding ? static_cast<uint8_t>(std::min(left, 2)) : 0;
                Remember(next);
                isEnough = !_isDiscarding || left >= 2;
            }
        }
    }

    void Remember(const Step& step) {
        auto& steps = _steps[_number];
        if (steps.size() * 2 >= _places.size()) {
            _places.assign(_places.size() * 2, -1);
            for (int32_t i = 0; i < std::ssize(steps); ++i)
                PlaceOf(steps[i].state) = i;
        }
        int32_t& place = PlaceOf(step.state);
        if (place < 0) {
            place = static_cast<int32_t>(steps.size());
            steps.push_back(step);
        } else if (step.value > steps[place].value) {
            steps[place] = step;
        }
    }

    int32_t& PlaceOf(const State& state) {
        const uint64_t key = state.Key();
        size_t place = key * 0x9E3779B97F4A7C15U >> 32;
        for (;; ++place) {
            int32_t& found = _places[place & (_places.size() - 1)];
            if (found < 0 || _steps[_number][found].state.Key() == key)
                return found;
        }
    }

    int32_t FindBest() const {
        const auto rank = [this](const Step& step) {
            const int32_t left = step.state.left + step.state.okeys;
            return std::pair(!_isDiscarding ? 0 : left == 1 ? 2 : left > 1, step.value);
        };
        int32_t best = 0; // nothing but left-over tiles is always possible
        bool isFound = false;
        for (int32_t i = 0; i < std::ssize(_steps[numbers]); ++i) {
            const Step& step = _steps[numbers][i];
            const bool isWhole = std::ranges::all_of(step.state.runs, [](const auto& runs) {
                return std::ranges::all_of(runs, [](RunState run) { return Next(run, Pass) != Impossible; });
            });
            if (isWhole && (!isFound || rank(step) > rank(_steps[numbers][best]))) {
                best = i;
                isFound = true;
            }
        }
        return best;
    }

    // Goes the best way again and lays the tiles down.
    void Build(int32_t last) {
        std::array<const Step*, numbers + 1> way{};
        for (int32_t number = numbers; number > 0; --number) {
            way[number] = &_steps[number][last];
            last = way[number]->previous;
        }
        struct Run {
            RunState state = NoRun;
            std::vector<TilePtr> tiles;
        };
        std::array<std::array<Run, mostRuns>, colors> runs;
        std::vector<std::vector<TilePtr>> groups;
        std::array<std::vector<std::vector<TilePtr>>, colors> finished;
        for (int32_t number = 1; number <= numbers; ++number) {
            const Step& step = *way[number];
            for (int32_t color = 0; color < colors; ++color) {
                for (int32_t i = 0; i < mostRuns; ++i) {
                    const Action action = step.actions[color][i];
                    Run& run = runs[color][i];
                    if (action == Pass && !run.tiles.empty())
                        finished[color].push_back(std::exchange(run.tiles, {}));
                    else if (action != Pass)
                        run.tiles.push_back(TakeLast(action == Extend ? _tiles[color][number] : _okeys));
                    run.state = Next(run.state, action);
                }
                std::ranges::sort(runs[color], std::greater(), &Run::state);
            }
            BuildGroups(number, step.groupTiles, step.groupOkeys, groups);
        }
        for (int32_t color = 0; color < colors; ++color) {
            for (Run& run : runs[color]) {
                if (!run.tiles.empty())
                    finished[color].push_back(std::move(run.tiles));
            }
            std::ranges::move(finished[color], std::back_inserter(_result.Sets));
        }
        std::ranges::move(groups, std::back_inserter(_result.Sets));
        for (int32_t number = 1; number <= numbers; ++number) {
            for (auto& color : _tiles)
                std::ranges::move(color[number], std::back_inserter(_result.Rest));
        }
        std::ranges::move(_okeys, std::back_inserter(_result.Rest));
    }

    void BuildGroups(int32_t number, int32_t used, int32_t okeys, std::vector<std::vector<TilePtr>>& groups) {
        while (used + okeys > 0) {
            for (const GroupShape& shape : groupShapes) {
                Counts rest;
                for (int32_t color = 0; color < colors; ++color)
                    rest[color] = static_cast<uint8_t>(_tiles[color][number].size());
                const int32_t size = std::popcount(shape.colors);
                if (shape.okeys > okeys || size > used || !Take(rest, shape.colors)
                    || !(GroupTable::Instance().At(rest, okeys - shape.okeys) >> (used - size) & 1))
                    continue;
                auto& group = groups.emplace_back();
                for (int32_t color = 0; color < colors; ++color) {
                    if (shape.colors >> color & 1)
                        group.push_back(TakeLast(_tiles[color][number]));
                }
                for (int32_t i = 0; i < shape.okeys; ++i)
                    group.push_back(TakeLast(_okeys));
                used -= size;
                okeys -= shape.okeys;
                break;
            }
        }
    }

    static TilePtr TakeLast(std::vector<TilePtr>& tiles) {
        TilePtr tile = std::move(tiles.back());
        tiles.pop_back();
        return tile;
    }

    bool _isDiscarding;
    int32_t _number = 0;
    std::array<std::array<std::vector<TilePtr>, numbers + 1>, colors> _tiles;
    std::vector<TilePtr> _okeys;
    std::array<std::vector<Step>, numbers + 1> _steps;
    std::vector<int32_t> _places = std::vector<int32_t>(1024, -1);
    SortedHand _result;
};

} // namespace

SortedHand TileSorter::SortSeries(const std::vector<TilePtr>& tiles, int32_t indicator, bool isDiscarding) {
    return SeriesSolver(tiles, indicator, isDiscarding).Solve();
}

SortedHand TileSorter::SortPairs(const std::vector<TilePtr>& tiles, int32_t indicator) {
    const auto byFace = [&](const TilePtr& tile) {
        const Face face = tile->FaceIn(indicator);
        return std::tuple(face.Color, face.Number, tile->Id);
    };
    const auto byNumber = [&](const TilePtr& tile) {
        const Face face = tile->FaceIn(indicator);
        return std::tuple(face.Number, face.Color, tile->Id);
    };
    std::vector<TilePtr> others;
    std::vector<TilePtr> rest;
    std::ranges::partition_copy(tiles, std::back_inserter(others), std::back_inserter(rest),
                                [](const TilePtr& tile) { return !tile->IsJoker && !tile->IsEmpty(); });
    std::ranges::sort(others, {}, byFace);

    SortedHand hand;
    std::vector<TilePtr> singles;
    for (size_t i = 0; i < others.size(); ++i) {
        if (i + 1 < others.size() && others[i]->FaceIn(indicator) == others[i + 1]->FaceIn(indicator)) {
            hand.Sets.push_back({others[i], others[i + 1]});
            ++i;
        } else {
            singles.push_back(others[i]);
        }
    }
    std::ranges::sort(singles, {}, byNumber);
    std::erase_if(rest, [&](const TilePtr& okey) {
        if (!okey->IsJoker || singles.empty())
            return false;
        hand.Sets.push_back({singles.back(), okey}); // the dearest one
        singles.pop_back();
        return true;
    });
    hand.Rest = std::move(singles);
    std::ranges::move(rest, std::back_inserter(hand.Rest));
    return hand;
}
