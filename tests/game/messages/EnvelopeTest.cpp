/*
 * Pins down how messages look on the wire and what is refused when reading them. An Envelope joins
 * a code and a packed record, a composite one carries further envelopes, and RecordCodec turns
 * single records into structs and back. Many tests pack a value or write the bytes by hand, then
 * check what comes out of reading. The last ones go through MessageKind, which finds a message
 * type by its code and turns its contents into text for the log.
 */
#include "game/messages/Envelope.h"

#include "game/messages/FriendMessages.h"
#include "game/messages/MessageCodes.h"
#include "game/messages/ProfileMessages.h"
#include "game/messages/ServiceMessages.h"
#include "game/messages/SocialTableMessages.h"
#include "game/messages/TableMessages.h"
#include "game/messages/TournamentMessages.h"
#include "support/Frames.h"

#include <gtest/gtest.h>

TEST(Envelope, HasTheBytesThatTheServerExpects) {
    const auto hex = [](const Envelope& message) { return message.Pack().toHex().toUpper().toStdString(); };
    const auto ping = Envelope::Of(PingRequest());
    const auto discard = Envelope::Of(ThrowTileRequest{37});
    EXPECT_EQ(hex(ping), "92A43139393890");
    EXPECT_EQ(hex(discard), "92A4343030319125");
    EXPECT_EQ(hex(Envelope::Of(DrawTileRequest{DrawFrom::GiveBack})), "92A43430303591FF");
    EXPECT_EQ(hex(Envelope::Of(JoinTileRequest{5, BoardRows::ToServer(40), 7})), "92A43430313393052907");
    // The second half is the same text as for discard above: an inner message is put in exactly as
    // it is packed alone.
    EXPECT_EQ(hex(Envelope::CompositeRequest({discard})), "92A4343939399191"
                                                          "92A4343030319125");
}

TEST(Envelope, HoldsSeveralButNeverItself) {
    const auto ping = Envelope::Of(PingRequest());
    const auto nested = Envelope::CompositeRequest({ping, Envelope::CompositeRequest({ping}), ping});
    // Of three inner messages the composite in the middle is dropped, and the two pings around it
    // survive.
    EXPECT_EQ(nested.Inner().size(), 2);
    EXPECT_EQ(Envelope::CompositeResponse(1, {ping}).Inner().size(), 1);
    // A damaged record gives an empty list instead of an error, so a caller may loop over Inner
    // without asking first.
    for (const char* record : {"90", "91c0", "9200c0", "930100c0", "9391c000", "91dfffffffff", "9192c0c0", "c0"})
        EXPECT_TRUE((Envelope{Envelope::CompositeCode, QByteArray::fromHex(record)}.Inner().empty())) << record;
    const std::vector many(1000, ping);
    EXPECT_EQ(Envelope::CompositeRequest(many).Inner().size(), 1000);
    // The log is emptied first, so that the single line expected below can come only from the list
    // that is too long. 1000 messages are still read; with 1001 none are, not even the first 1000.
    TakeLog();
    const std::vector tooMany(1001, ping);
    EXPECT_TRUE(Envelope::CompositeResponse(1, tooMany).Inner().empty());
    EXPECT_EQ(TakeLog().size(), 1);
}

TEST(Envelope, RefusesWhatIsNoMessage) {
    // The results are ignored, as this loop asks only that reading such bodies comes to an orderly
    // end.
    for (const char* body : {"", "c0", "90", "92a43139393890ff", "92a7", "92a3616263", "92a739393939393900"})
        (void)Envelope::Unpack(QByteArray::fromHex(body)); // must not break
    EXPECT_FALSE(Envelope::Unpack(QByteArray::fromHex("92a3616263"
                                                      "90")))
        << "no number";
    EXPECT_FALSE(Envelope::Unpack(QByteArray::fromHex("92a72d39393939393990"))) << "the client's own code";
    // A missing record is allowed, unlike a bad code: the message is still read and its record is
    // empty.
    EXPECT_EQ(Envelope::Unpack(QByteArray::fromHex("92a431393938c0"))->Record, "") << "no record";
    EXPECT_EQ(Envelope::Unpack(QByteArray::fromHex("92a431303033"
                                                   "95c3cb3ff8000000000000a3c3bc2293d0ffc001c4017f"))
                  ->Json(),
              "[\"1003\",[true,1.5,\"\xc3\xbc\\\"\",[-1,null,1],\"?\"]]");
}

// The start of a tournament game has no multiplier, so all after it stands one place earlier.
TEST(Messages, KeepTheirOwnFieldOrder) {
    GameStartResponse start;
    start.Multiplier = 2;
    start.TurnCount = 9;
    const auto read = RecordCodec<TournamentGameStartResponse>::Unpack(RecordCodec<GameStartResponse>::Pack(start));
    EXPECT_FALSE(read) << "a number where the bid should stand";
    EXPECT_FALSE(start.IsReconnect());
    // Having penalties, even empty ones, is what marks a start as a reconnect, and this mark must
    // survive packing and reading.
    start.Penalties.emplace();
    const auto resumed = RecordCodec<GameStartResponse>::Unpack(RecordCodec<GameStartResponse>::Pack(start));
    ASSERT_TRUE(resumed);
    EXPECT_TRUE(resumed->IsReconnect());
    EXPECT_EQ(resumed->TurnCount, 9);
}

// A rule travels behind its kind, which is a text.
TEST(Messages, TellRulesByTheirKind) {
    const BaseRoom room{.RejectRules = {{RejectRuleKind::HighChips, {{}, {}, 5000, {}}}, {}}};
    const QByteArray packed = RecordCodec<BaseRoom>::Pack(room);
    const QByteArray rule = QByteArray::fromHex("92a132"
                                                "94c0c0cd1388c0");
    // Replacing bytes that are not found would quietly change nothing, and the reads below would
    // then test the untouched room. So the rule must first be shown to be there.
    ASSERT_TRUE(packed.contains("\x92" + rule + "\xc0")) << packed.toHex().constData();
    const auto read = [&](const char* hex) {
        return RecordCodec<BaseRoom>::Unpack(QByteArray(packed).replace(rule, QByteArray::fromHex(hex)));
    };
    EXPECT_EQ(read("92a13294c0c0cd1388c0")->RejectRules[0].Limits.MinChips, 5000);
    // A rule of an unknown kind becomes None and keeps its place, so the list still has two
    // entries. The malformed ones further down make the whole record fail instead.
    for (const char* unknown : {"c0", "92a1379101", "92c090"}) {
        const auto copy = read(unknown);
        ASSERT_TRUE(copy && copy->RejectRules.size() == 2) << unknown;
        EXPECT_EQ(copy->RejectRules[0].Kind, RejectRuleKind::None) << unknown;
    }
    for (const char* wrong : {"91a132", "93a13294c0c0c0c0c0", "92a17894c0c0c0c0", "920294c0c0c0c0"})
        EXPECT_FALSE(read(wrong)) << wrong;
}

// In both messages the list may be absent as a whole, but an entry missing inside it makes the
// record unreadable, and so does a missing text.
TEST(Messages, CannotMissASetOrAText) {
    const auto opened = [](const char* hex) { return RecordCodec<OpenSetResponse>::Unpack(QByteArray::fromHex(hex)); };
    EXPECT_TRUE(opened("940000a137c0")) << "no list at all";
    EXPECT_EQ(opened("940000a13791920102")->Lines.at(0).Column, 2);
    EXPECT_FALSE(opened("940000a13792920102c0"));
    const auto message = [](const char* hex) {
        return RecordCodec<MobileMessageResponse>::Unpack(QByteArray::fromHex(hex));
    };
    EXPECT_TRUE(message("93000092a141c0"));
    EXPECT_FALSE(message("930000c0"));
    EXPECT_FALSE(message("93000092a14191c0"));
}

// The server tells how long ago something was; the client counts from the moment at which it read that.
TEST(Messages, TurnAgesIntoDates) {
    constexpr int64_t endless = std::numeric_limits<int64_t>::min();
    Friend player{.UserId = "7", .Name = "Elif", .LastSeenInSeconds = 70};
    // The largest possible time must not overflow into a date in the past, so this feature still
    // counts as running.
    player.GameFeatures = {{"social_package", 100}, {"over", 0}, {"endless", std::numeric_limits<int64_t>::max()}};
    const auto copy = RecordCodec<Friend>::Unpack(RecordCodec<Friend>::Pack(player));
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->LastSeenDateTime().secsTo(copy->InitialDate), 70);
    EXPECT_FALSE(copy->GameFeatures[0].HasFeatureExpired());
    EXPECT_TRUE(copy->GameFeatures[1].HasFeatureExpired());
    EXPECT_FALSE(copy->GameFeatures[2].HasFeatureExpired());
    EXPECT_TRUE(Friend{.LastSeenInSeconds = endless}.LastSeenDateTime().isValid());
    // Friends are equal when their ids are, whatever the name. Ids are compared as text, so "07"
    // is not "7".
    EXPECT_EQ(*copy, (Friend{.UserId = "7", .Name = "Selin"}));
    EXPECT_NE(*copy, Friend{.UserId = "07"});
}

TEST(Messages, TellWhoSitsAtATableAndWhoOwnsIt) {
    // A position of -1 marks a spectator. That leaves two at the table, "5" and "7", in their
    // given order.
    const std::vector<Player> players{{.Position = 0, .UserId = "5"},
                                      {.Position = -1, .UserId = "42", .IsOwner = true},
                                      {.Position = 2, .UserId = "7", .IsOwner = true}};
    EXPECT_EQ(TablePlayers(players).size(), 2);
    EXPECT_EQ(TablePlayers(players)[1].UserId, "7");
    EXPECT_EQ(SpectatorPlayers(players).at(0).UserId, "42");
    JoinTableResponse joined;
    EXPECT_FALSE(joined.TableOwner());
    joined.Players = players;
    EXPECT_EQ(joined.TableOwner()->UserId, "42") << "the first player, even one who only watches";
    JoinSocialTableResponse social;
    social.Players = players;
    // A social table ignores the owner marks of its players and goes by OwnerId, a number that is
    // matched with the text id "7".
    EXPECT_FALSE(social.TableOwner());
    social.GameData.OwnerId = 7;
    EXPECT_EQ(social.TableOwner()->UserId, "7");
}

TEST(Messages, AreNamedByTheirCodes) {
    for (const auto kinds : {MessageKind::Requests(), MessageKind::Responses()}) {
        for (const MessageKind& kind : kinds)
            EXPECT_TRUE(kind.Text(kind.Read("\x90").get()).startsWith(std::string(kind.Name).c_str())) << kind.Name;
    }
}

TEST(Messages, OfATextWithoutEndOnlyTheBeginningIsRead) {
    const auto endless = Envelope::Of(GameNotificationResponse{{}, QString(1'000'000, 'i')});
    // The long text does not make the message fail: of a million characters the first 20'000 come
    // through.
    const auto read = MessageKind::Response(endless.Code)->Read(endless.Record);
    EXPECT_EQ(static_cast<const GameNotificationResponse*>(read.get())->Message, QString(20'000, 'i'));
}

// The log goes out with feedback.
TEST(Messages, KeepSecretsOutOfTheLog) {
    // All secrets here begin with 4711, so one search finds any of them. The requests are wrapped
    // in a composite, so the text of inner messages is covered as well.
    const auto password = Envelope::Of(JoinSocialTableRequest{4711});
    LoginRequest login;
    login.Hash = "4711abc";
    login.DeviceId = "4711device";
    const QByteArray text = MessageKind::RequestText(Envelope::CompositeRequest({password, Envelope::Of(login)}));
    // The names must appear first, since an empty text would also be free of secrets.
    EXPECT_TRUE(text.contains("JoinSocialTableRequest") && text.contains("LoginRequest")) << text.constData();
    EXPECT_FALSE(text.contains("4711")) << text.constData();
    JoinSocialTableResponse answer;
    answer.GameData.Password = 4711;
    // Passwords travel in answers, too, so the text of these responses is held to the same rule.
    for (const Envelope& message : {Envelope::Of(answer), Envelope::Of(CreateSocialTableResponse{{}, 4711})}) {
        const MessageKind& kind = *MessageKind::Response(message.Code);
        EXPECT_FALSE(kind.Text(kind.Read(message.Record).get()).contains("4711")) << kind.Name;
    }
    const auto request = Envelope::Of(ChatMessageRequest{1, "see you at the bridge"});
    EXPECT_FALSE(MessageKind::RequestText(request).contains("bridge")) << "what players say is theirs";
}
