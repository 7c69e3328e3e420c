#include "game/table/Tiles.h"
#include "standin/desks/ProfilesDesk.h"
#include "standin/game/ComputerPlayer.h"
#include "standin/game/GameServer.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

namespace {

size_t CountTiles(const Round& round) {
    std::set<TilePtr> tiles;
    for (int32_t seat = 0; seat < round.Settings().PlayerCount; ++seat) {
        tiles.insert(round.At(seat).Hand.begin(), round.At(seat).Hand.end());
        tiles.insert(round.At(seat).Discards.begin(), round.At(seat).Discards.end());
    }
    for (const TileSetPtr& set : round.Grid().GetSets())
        tiles.insert(set->GetTiles().begin(), set->GetTiles().end());
    return tiles.size() + round.PoolCount();
}

// The moves of somebody who cheats: a number in them is another one.
std::vector<Envelope> Forge(std::vector<Envelope> moves, std::mt19937& random) {
    Envelope& move = moves[random() % moves.size()];
    move.Record[static_cast<qsizetype>(random() % move.Record.size())] ^= static_cast<char>(1 << random() % 7);
    return moves;
}

// A round for two with known hands. What nobody has named lies below in the pool.
class KnownRound {
public:
    KnownRound(const QString& starter, const QString& other, GameType mode = GameType::Basic)
        : _named(Tiles(starter + ' ' + other)) {
        std::vector<int32_t> ids{testIndicator};
        std::ranges::transform(_named, std::back_inserter(ids), &Tile::Id);
        EXPECT_EQ(ids.size(), 1 + 22 + 21);
        for (int32_t id = 0; id < Tile::TileCount; ++id) {
            if (std::ranges::find(ids, id) == ids.end())
                ids.push_back(id);
        }
        round.emplace(RoundSettings{.Mode = mode, .PlayerCount = 2}, ids);
    }

    // Sets of the hand's tiles, by their places in it.
    KnownRound& Open(int32_t row, int32_t column, int32_t first, int32_t count) {
        Line line{0, column};
        line.SetRow(row);
        for (int32_t i = first; i < first + count; ++i)
            line.TileIDs.push_back(_named.at(i)->Id);
        _moves.push_back(Envelope::Of(OpenSetRequest{{line}}));
        return *this;
    }
    KnownRound& Join(int32_t tile, int32_t row, int32_t column) {
        _moves.push_back(Envelope::Of(JoinTileRequest{_named.at(tile)->Id, BoardRows::ToServer(row), column}));
        return *this;
    }
    KnownRound& Cut(int32_t column, int32_t newRow, int32_t first) { // the run in the first row, into pieces of three
        const std::vector ids{_named.at(first)->Id, _named.at(first + 1)->Id, _named.at(first + 2)->Id};
        _moves.push_back(Envelope::Of(SplitTileSetRequest{0, column, newRow, ids}));
        return *this;
    }
    bool Throw(int32_t tile) {
        _moves.push_back(Envelope::Of(ThrowTileRequest{_named.at(tile)->Id}));
        return round->EndTurn(std::exchange(_moves, {}));
    }

    std::string Penalties() {
        std::string text;
        for (const Penalty& penalty : round->TakePenalties())
            text += std::to_string(penalty.Seat) + ':' + NameOf(penalty.Reason).toStdString() + '='
                    + std::to_string(penalty.Amount) + ' ';
        return text;
    }
    std::vector<int32_t> Scores() const {
        std::vector<int32_t> scores;
        for (const PlayerScore& score : round->Scores())
            scores.push_back(score.Score);
        return scores;
    }

    std::optional<Round> round;

private:
    std::vector<TilePtr> _named;
    std::vector<Envelope> _moves;
};

const QString runs = "r1 r2 r3 r4 r5 r9 r10 r11 r12 r13 b1 b2 b3 b4 b5 b9 b10 b11 b12 b13 ";
const QString rubbish = "k1 k3 k5 k8 k10 k12 y1 y3 y5 y9 y11 y13 k1 k3 k5 k8 k10 k12 y1 y3 y5";

KnownRound& OpenRuns(KnownRound& known) {
    return known.Open(0, 0, 0, 5).Open(1, 8, 5, 5).Open(2, 0, 10, 5).Open(3, 8, 15, 5);
}

} // namespace

TEST(Round, ChargesWhatIsLeftAndWhatWasThrownAway) {
    KnownRound okey(runs + "* k7", rubbish);
    ASSERT_TRUE(OpenRuns(okey).Throw(20));
    EXPECT_EQ(okey.Penalties(), "0:OkeyTileThrown=101 ");
    EXPECT_EQ(okey.Scores(), std::vector({7, 202})) << "one has opened, the other not";

    KnownRound joinable(runs + "b6 k7", rubbish);
    ASSERT_TRUE(OpenRuns(joinable).Throw(20));
    EXPECT_EQ(joinable.Penalties(), "0:JoinableTileThrown=101 ");

    KnownRound pairs("r1 r1 r2 r2 r3 r3 r4 r4 r5 r5 k7 k9 k2 b1 b3 b5 b7 b9 b11 b13 r9 r11", rubbish);
    for (int32_t pair = 0; pair < 5; ++pair)
        pairs.Open(BoardRows::RunRows + pair, 0, 2 * pair, 2);
    ASSERT_TRUE(pairs.Throw(10));
    EXPECT_EQ(pairs.Scores().at(0), 2 * (9 + 2 + 1 + 3 + 5 + 7 + 9 + 11 + 13 + 9 + 11));
}

TEST(Round, AFinishCountsMoreTheHarderItWas) {
    KnownRound plain(runs + "b6 k7", rubbish);
    ASSERT_TRUE(OpenRuns(plain).Join(20, 2, 5).Throw(21));
    EXPECT_TRUE(plain.round->IsOver());
    EXPECT_EQ(plain.Scores(), std::vector({-202, 404})) << "in the turn of the opening";
    EXPECT_EQ(plain.Penalties(), "");

    KnownRound withOkey(runs + "b6 *", rubbish);
    ASSERT_TRUE(OpenRuns(withOkey).Join(20, 2, 5).Throw(21));
    EXPECT_EQ(withOkey.Scores(), std::vector({-404, 808})) << "and with an okey";
    EXPECT_EQ(withOkey.Penalties(), "");
}

TEST(Round, AFinishThatIsHardBringsAchievements) {
    const FrameClock clock;
    AccountStore accounts;
    GameServer server{accounts, {}};
    const auto achievementsOf = [&](const KnownRound& known, bool isWinner) {
        Account player;
        server.Get<ProfilesDesk>().CountFeats(player, *known.round, 0, isWinner);
        const auto kept = RecordCodec<KeptProfile>::Unpack(player.KeptBy("ProfilesDesk")).value_or(KeptProfile());
        QStringList ids;
        for (const UserAchievementProcess& each : kept.OnGoing)
            ids += QString::number(each.Id);
        return ids.join(' ');
    };
    KnownRound plain(runs + "b6 k7", rubbish);
    ASSERT_TRUE(OpenRuns(plain).Join(20, 2, 5).Throw(21));
    EXPECT_EQ(achievementsOf(plain, true), "");

    KnownRound withOkey(runs + "b6 *", rubbish);
    ASSERT_TRUE(OpenRuns(withOkey).Join(20, 2, 5).Throw(21));
    EXPECT_EQ(achievementsOf(withOkey, false), "11 18") << "with an okey, though the game is lost";

    KnownRound pairs("r1 r1 r2 r2 r3 r3 r4 r4 r5 r5 k7 k9 k2 b1 b3 b5 b7 b9 b11 b13 r9 r11", rubbish);
    for (int32_t pair = 0; pair < 5; ++pair)
        pairs.Open(BoardRows::RunRows + pair, 0, 2 * pair, 2);
    ASSERT_TRUE(pairs.Throw(10));
    EXPECT_EQ(achievementsOf(pairs, false), "");
    EXPECT_EQ(achievementsOf(pairs, true), "12");
}

TEST(Round, WhoseOkeysAreTakenPaysForBoth) {
    KnownRound known("r1 r2 * r4 r5 r9 r10 r11 r12 r13 b1 b2 * b4 b5 b9 b10 b11 b12 b13 k7 k9",
                     "r3 b3 r11 r12 r13 b11 b12 b13 k11 k12 k13 k1 k3 k5 k8 k10 y1 y3 y5 y9 y11");
    ASSERT_TRUE(OpenRuns(known).Throw(20));
    EXPECT_EQ(known.Penalties(), "");
    ASSERT_TRUE(known.round->Draw(DrawFrom::Pool));
    EXPECT_FALSE(known.Open(4, 10, 24, 3).Open(5, 10, 27, 3).Join(22, 0, 2).Throw(33)) << "not enough to join yet";
    const auto open = [&]() -> KnownRound& { return known.Open(4, 10, 24, 3).Open(5, 10, 27, 3).Open(6, 10, 30, 3); };
    EXPECT_TRUE(open().Join(22, 0, 2).Join(23, 2, 2).Throw(33));
    EXPECT_EQ(known.Penalties(), "0:DoubleOkeyTileCaptured=202 ");
}

TEST(Round, ALongRunIsCutAsTheRequestsSay) {
    KnownRound known("r1 r2 r3 r4 r5 r6 r7 r8 r9 b10 b11 b12 b13 y10 y11 y12 y13 k2 k4 k6 k8 k10",
                     "k1 k3 k5 k7 k9 k11 k13 y1 y3 y5 y7 y9 k1 k3 k5 k7 k9 k11 k13 y1 y3");
    const auto open = [&]() -> KnownRound& { return known.Open(0, 0, 0, 9).Open(1, 9, 9, 4).Open(2, 9, 13, 4); };
    EXPECT_FALSE(open().Cut(3, 4, 3).Throw(17)) << "the next free row is another one";
    EXPECT_FALSE(open().Cut(3, 3, 4).Throw(17)) << "other tiles lie there";
    EXPECT_FALSE(open().Cut(3, 3, 3).Cut(3, 4, 3).Throw(17)) << "it has been cut there";
    EXPECT_TRUE(open().Cut(3, 3, 3).Cut(6, 4, 6).Throw(17));
    EXPECT_EQ(known.round->Lines().size(), 5);
    EXPECT_EQ(known.round->At(0).OpenNumber, 45 + 46 + 46) << "the whole run counts";
}

// What the rules of the hand let pass, the judge accepts, in all modes; and whatever else it is told, no tile is lost,
// doubled or invented.
TEST(Round, ComputerPlayersPlayToTheEnd) {
    const FrameClock clock;
    std::mt19937 random(1);
    int finished = 0;
    for (int game = 0; game < 60; ++game) {
        const GameType mode =
            std::array{GameType::Basic, GameType::Risky, GameType::Vorid51, GameType::Tournament}[game % 4];
        const int32_t players = mode == GameType::Vorid51 && game % 8 > 3 ? 2 : 4;
        Round round({mode, players, game % 2, game % 3 == 0}, random);
        const size_t tiles = CountTiles(round);
        for (int turn = 0; !round.IsOver(); ++turn) {
            ASSERT_LT(turn, 100);
            if (turn > 0)
                ASSERT_TRUE(round.Draw(ComputerPlayer(round).WantsFromLeft() ? DrawFrom::LeftPile : DrawFrom::Pool));
            const auto moves = ComputerPlayer(round).PlayTurn();
            ASSERT_FALSE(moves.empty()) << "took a tile that it could not use";
            bool isOver = false;
            for (int i = 0; i < 5 && !isOver; ++i) {
                isOver = round.EndTurn(Forge(moves, random));
                ASSERT_EQ(CountTiles(round), tiles) << "game " << game << ", turn " << turn;
            }
            ASSERT_TRUE(isOver || round.EndTurn(moves)) << "game " << game << ", turn " << turn;
            ASSERT_EQ(CountTiles(round), tiles);
        }
        finished += round.Finisher() >= 0;
    }
    EXPECT_GT(finished, 10);
}
