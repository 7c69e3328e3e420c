/*
 * Checks how messages are packed into envelopes, unpacked, listed by code and turned into text for
 * the log. An Envelope holds a code and a packed record, and a composite one holds further
 * envelopes, which Inner gives back. RecordCodec packs and unpacks a single record, and
 * MessageKind knows the kinds of messages and writes their text. Broken input has to end in an
 * empty result, not in a crash.
 */
#include "game/protocol/Envelope.h"

#include "game/model/LoginMessages.h"
#include "game/protocol/MessageCodes.h"
#include "game/protocol/ServiceMessages.h"
#include "game/protocol/SocialTableMessages.h"
#include "game/protocol/TournamentMessages.h"

#include <gtest/gtest.h>

TEST(Envelope, HasTheBytesThatTheServerExpects) {
    const auto hex = [](const Envelope& message) { return message.Pack().toHex().toUpper().toStdString(); };
    const auto ping = Envelope::Of(PingRequest());
    const auto discard = Envelope::Of(ThrowTileRequest{37});
    EXPECT_EQ(hex(ping), "92A43139393890");
    // The last byte shows the field: 25 in hex is the 37 of the tile.
    EXPECT_EQ(hex(discard), "92A4343030319125");
    EXPECT_EQ(hex(Envelope::Of(DrawTileRequest{DrawFrom::GiveBack})), "92A43430303591FF");
    // The last three bytes are the fields 5, 40 and 7, with 40 going out as 41 (29 in hex) because
    // BoardRows::ToServer shifts it.
    EXPECT_EQ(hex(Envelope::Of(JoinTileRequest{5, BoardRows::ToServer(40), 7})), "92A43430313393052907");
    // The inner message appears with exactly the bytes that it has alone, so packing it into a
    // composite does not change it.
    EXPECT_EQ(hex(Envelope::CompositeRequest({discard})), "92A4343939399191"
                                                          "92A4343030319125");
}

TEST(Envelope, HoldsSeveralButNeverItself) {
    const auto ping = Envelope::Of(PingRequest());
    // The composite in the middle is left out and its two neighbours stay, hence 2 and not 3.
    const auto nested = Envelope::CompositeRequest({ping, Envelope::CompositeRequest({ping}), ping});
    EXPECT_EQ(nested.Inner().size(), 2);
    EXPECT_EQ(Envelope::CompositeResponse(1, {ping}).Inner().size(), 1);
    // Each of these records is broken or holds something other than messages, and Inner gives
    // nothing for it. The second pair of parentheses keeps the macro from splitting the braces at
    // their comma.
    for (const char* record : {"90", "91c0", "9200c0", "930100c0", "9391c000", "91dfffffffff", "9192c0c0", "c0"})
        EXPECT_TRUE((Envelope{Envelope::CompositeCode, QByteArray::fromHex(record)}.Inner().empty())) << record;
}

TEST(Envelope, RefusesWhatIsNoMessage) {
    // Nothing is asked of the result here, only that Unpack returns for empty, cut off and
    // overlong input. The three cases after the loop have to be refused.
    for (const char* body : {"", "c0", "90", "92a43139393890ff", "92a7", "92a3616263", "92a739393939393900"})
        (void)Envelope::Unpack(QByteArray::fromHex(body)); // must not break
    EXPECT_FALSE(Envelope::Unpack(QByteArray::fromHex("92a3616263"
                                                      "90")))
        << "no number";
    EXPECT_FALSE(Envelope::Unpack(QByteArray::fromHex("92a72d39393939393990"))) << "the client's own code";
    EXPECT_FALSE(Envelope::Unpack(QByteArray::fromHex("92a431393938c0"))) << "no record";
}

// The start of a tournament game has no multiplier, so all after it stands one place earlier.
TEST(Messages, KeepTheirOwnFieldOrder) {
    GameStartResponse start;
    start.Multiplier = 2;
    start.TurnCount = 9;
    const auto read = RecordCodec<TournamentGameStartResponse>::Unpack(RecordCodec<GameStartResponse>::Pack(start));
    EXPECT_FALSE(read) << "a number where the bid should stand";
    EXPECT_FALSE(start.IsReconnect());
    // IsReconnect hangs on whether there are penalties at all: an empty value is enough to turn it
    // from false to true, and it has to survive packing.
    start.Penalties.emplace();
    const auto resumed = RecordCodec<GameStartResponse>::Unpack(RecordCodec<GameStartResponse>::Pack(start));
    ASSERT_TRUE(resumed);
    EXPECT_TRUE(resumed->IsReconnect());
    EXPECT_EQ(resumed->TurnCount, 9);

    // The second rule is one that the client does not know. It must stay in the list, marked as
    // unknown, and must not make the whole room unreadable.
    const Room room{{.RejectRules = {{"2", {{}, {}, 5000, {}}}, {"9"}}}};
    const auto copy = RecordCodec<Room>::Unpack(RecordCodec<Room>::Pack(room));
    ASSERT_TRUE(copy && copy->RejectRules.size() == 2);
    EXPECT_EQ(copy->RejectRules[0].Limits.MinChips, 5000);
    EXPECT_FALSE(copy->RejectRules[1].IsKnown());
}

// All but the composite ones and the client's own.
TEST(Messages, AreNamedByTheirCodes) {
    for (const auto& [kinds, count] :
         {std::pair(MessageKind::Requests(), 90), std::pair(MessageKind::Responses(), 108)}) {
        EXPECT_EQ(kinds.size(), count);
        // Finds two neighbours whose codes do not rise, so this catches a wrong order, such as 7
        // before 5, as well as a code used twice. The name is read only when the check fails, and
        // then twice is not the end.
        const auto twice = std::ranges::adjacent_find(kinds, std::greater_equal(), &MessageKind::Code);
        EXPECT_TRUE(twice == kinds.end()) << twice->Name;
        for (const MessageKind& kind : kinds)
            EXPECT_TRUE(kind.Text("\x90").value_or("").startsWith('{')) << kind.Name;
    }
}

// The log goes out with feedback.
TEST(Messages, KeepSecretsOutOfTheLog) {
    // The same digits are in the password, the hash and the device id, so one search finds
    // whichever leaks. The names of the messages are checked as well, since an empty text would
    // hide the digits too. Both messages are inside a composite, so hiding has to work at that
    // depth.
    const auto password = Envelope::Of(JoinSocialTableRequest{4711});
    LoginRequest login;
    login.Hash = "4711abc";
    login.DeviceId = "4711device";
    const QByteArray text = MessageKind::RequestText(Envelope::CompositeRequest({password, Envelope::Of(login)}));
    EXPECT_TRUE(text.contains("JoinSocialTableRequest") && text.contains("LoginRequest")) << text.constData();
    EXPECT_FALSE(text.contains("4711")) << text.constData();
    JoinSocialTableResponse answer;
    answer.GameData.Password = 4711;
    EXPECT_FALSE(MessageKind::ResponseText(Envelope::Of(answer)).contains("4711"));
    EXPECT_FALSE(MessageKind::ResponseText(Envelope::Of(CreateSocialTableResponse{{}, 4711})).contains("4711"));
}
