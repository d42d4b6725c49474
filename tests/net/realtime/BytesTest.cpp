/*
 * Holds the wire formats of the realtime connection to fixed bytes. Records and frames are packed
 * and compared with hand-written hex, then read back, cut short and damaged to see how the readers
 * respond. Frames carry a payload between a header and a stop mark, and the payload is in turn
 * read as a reply, a push or a heartbeat. The cipher numbers and signs such payloads, and the
 * battle packets at the end bring their own rules for counters and floating point values.
 */
#include "base/Codec.h"
#include "battle/sync/DecoyCommandPacket.h"
#include "battle/sync/EnemyBadStatusPacket.h"
#include "battle/sync/EnemyPackets.h"
#include "battle/sync/PlayerBadStatusPacket.h"
#include "battle/sync/ShotCommandPacket.h"
#include "battle/sync/SkillCommandPacket.h"
#include "battle/sync/UnitPackets.h"
#include "net/realtime/relay/Crypto.h"
#include "net/realtime/relay/Messages.h"
#include "net/realtime/relay/Packet.h"
#include "net/realtime/relay/Proto.h"
#include "net/realtime/relay/Util.h"
#include "net/realtime/sync/HeaderContainer.h"
#include <gmock/gmock.h>

using namespace Vell::Library;
using base::Bytes;
using RTC::Protocol::packed;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// "07 D1 'u1'": text in quotes counts as its bytes.
std::string hex(base::ByteView bytes) { return base::toHex(bytes); }

// Turns the readable form into the lowercase hex it is compared with: "02 'u1'" becomes 027531.
// Spaces are dropped outside quotes but kept inside them, where they count as padding bytes. A
// quote must be closed, since the inner loop looks for nothing else.
std::string spelled(std::string_view words) {
    std::string out;
    for (size_t i = 0; i < words.size(); ++i) {
        if (words[i] == '\'')
            for (++i; words[i] != '\''; ++i) out += hex(Bytes{uint8_t(words[i])});
        else if (words[i] != ' ')
            out += char(std::tolower(words[i]));
    }
    return out;
}

// Lets a record be default-constructed and filled within one table row, so members the row doesn't
// mention keep their defaults.
template <class R>
R filled(auto fill) {
    R record;
    fill(record);
    return record;
}

// What all versions of the game and the relay agree on, to the last byte.
TEST(RealtimeBytes, AreTheSameForEverybody) {
    using namespace Vell::Protocol;
    using namespace Common::Network;
    const std::string stop = "5C 72 4C 6E", zeros12(24, '0');
    const auto unit = engine::Vector3(1, 0, 0);
    BossStatusPacket boss;
    boss.uid = ObjId("g_3_1");
    boss.isHost = true;
    boss.hps = {1, 0, 1};
    // The text takes eight bytes on the wire, so these five characters are followed by three
    // spaces, which reading takes off again.
    boss.tgt = "p_1_0";
    boss.act = 2;
    boss.inc = 3;
    EnemyStatusPacket enemy;
    enemy.uid = ObjId("g_3_1");
    enemy.hp = 1;
    enemy.targetUid = ObjId("");
    enemy.data1 = {4, 5};

    // Numbers go out with the high byte first: 911 is 03 8F, and 1.0f is 3F 80 00 00. In the
    // batch, 0x14 = 20 counts the bytes after the number of commands: two headers of 8 plus 3 and
    // 1 bytes of data. Texts have a length of one byte in the Proto rows but of two bytes in the
    // room messages and battle packets.
    const std::pair<Bytes, std::string> cases[] = {
        {Packet::Create(10, 0, Bytes{1, 2}), "00 00 00 02 00 0A 00 00 01 02" + stop},
        {Packet::CreateBatch({}, nullptr), "63 00 00 00 00" + stop},
        {Packet::CreateBatch(std::vector<BatchCommand>{{911, 0, {1, 2, 3}}, {200, 0, {4}}}, nullptr),
         "63 00 00 14 02  00 00 00 03 03 8F 00 00 01 02 03  00 00 00 01 00 C8 00 00 04" + stop},
        {Proto::PackRegister("u1", "h", 258, "", 0), "02 'u1' 01 'h' 01 02 00 00 00"},
        {Proto::PackUidAndRoomId("u1", "r9", Bytes{7}), "02 'u1' 02 'r9' 07"},
        {Proto::PackArray({{1}, {}}), "02 00 01 01 00 00"},

        {filled<CreateRoom>([](auto& r) { r.CallerId = 1, r.Uid = "u1", r.RoomId = "r9", r.MaxMembers = 4; }).Pack(),
         "07 D1 00 01 00 02 'u1' 00 02 'r9' 04"},
        {filled<RelayPacket>([](auto& r) { r.Uid = "u1", r.RoomKey = "k", r.Type = 7, r.Data = {1, 2}; }).Pack(),
         "07 D0 00 00 00 02 'u1' 00 01 'k' 00 00 00 07 00 00 00 02 01 02"},
        {filled<JoinRoomRes>([](auto& r) {
             r.CallerId = 3, r.Uid = "u1", r.RoomId = "r9", r.RoomKey = "k", r.SlotNumber = 2;
             // Members and slots are two separate lists, each with its own count in two bytes.
             r.Members = {"u0", "u1"}, r.Slots = {1, 2};
         }).Pack(),
         "0B BA 00 03 00 02 'u1' 00 02 'r9' 00 01 'k' 02 00 02 00 02 'u0' 00 02 'u1' 00 02 01 02"},
        {SendChatRes().Pack(), "0B BC 00 00 00"},

        {*packed(ObjId("p_2_0")), "00 05 'p_2_0'"},
        {*packed(ShotCommandPacket{ObjId("p_0_0"), 1, 2, unit, 3, 4}),
         "00 05 'p_0_0' 01 02 3F 80 00 00 00 00 00 00 00 00 00 00 00 00 00 03 00 04"},
        {*packed(DecoyCommandPacket{5, 6, unit}), "05 06 3F 80 00 00 00 00 00 00 00 00 00 00"},
        {*packed(DeleteSceneObjectPacket{ObjId("g_1_2"), 2}), "00 05 'g_1_2' 00 00 00 02"},
        {*packed(EnemyBadStatusPacket{{0x01020304}, ObjId("g_1_2")}), "01 02 03 04 00 05 'g_1_2'"},
        {*packed(EnemyDamagePacket{ObjId("g_1_2"), 1}), "00 05 'g_1_2' 3F 80 00 00 00 00 00 00"},
        {*packed(boss),
         "00 05 'g_3_1' 83 3F 80 00 00 00 00 00 00 3F 80 00 00 00 08 'p_1_0   ' 00 00 00 02 00 00 00 03 00"},
        {*packed(enemy), "00 05 'g_3_1' 00 02 00 02 3F 80 00 00 00 00 00 00 00 04 00 00 00 05"},
    };
    // Comparing as hex makes a failure show the differing bytes next to the expected ones.
    for (const auto& [bytes, words] : cases) EXPECT_EQ(hex(bytes), spelled(words));

    EXPECT_EQ(RTC::Protocol::sizeOf(TransformSceneObjectPacket()), 56 + 2 + 2);
    EXPECT_EQ(RTC::Protocol::sizeOf(PlayerBadStatusPacket()), 20 + 2 + 2);
    EXPECT_EQ(RTC::Protocol::sizeOf(SkillCommandPacket()), 6 + 6 * 2);
    // Reading into a fresh packet shows that the padding of tgt is gone again and that the number
    // of hps comes from the bytes.
    BossStatusPacket read;
    RTC::Protocol::Packer packer(packed(boss));
    read.unpack(packer);
    EXPECT_EQ(read.tgt, "p_1_0");
    EXPECT_THAT(read.hps, ElementsAre(1, 0, 1));
}

TEST(RealtimeBytes, ComeBackAsTheyWere) {
    using namespace Vell::Protocol;
    // The first name is one character but three bytes in UTF-8, so lengths have to count bytes.
    // The empty name must survive as an entry of its own.
    const auto join = filled<JoinRoomRes>([](auto& r) { r.Members = {"\u3042", ""}, r.Slots = {2, 1}, r.Uid = "u"; });
    Bytes bytes = join.Pack();
    EXPECT_EQ(int(bytes.size()), join.GetByteLength());
    bytes.push_back(9); // what follows belongs to somebody else
    const auto back = std::get<JoinRoomRes>(Processor::Unpack(bytes));
    EXPECT_EQ(back.Members, join.Members);
    EXPECT_EQ(back.Slots, join.Slots);
    // An unknown message number yields the empty alternative and doesn't throw.
    EXPECT_EQ(std::get<std::monostate>(Processor::Unpack(Bytes{0, 9})), std::monostate());
    EXPECT_EQ(filled<CreateRoom>([](auto& r) { r.Uid = "u", r.MaxMembers = 4; }).ToString(),
              "Uid: u\nRoomId: \nMaxMembers: 4\n");
    // The last byte is the foreign 9, so the message proper has size() - 1 bytes. The loop stops
    // just short of that, and every shorter piece must throw instead of returning a half-filled
    // record.
    for (size_t size = 0; size + 1 < bytes.size(); ++size)
        EXPECT_THROW(JoinRoomRes::unpack(base::ByteView(bytes).first(size)), std::out_of_range) << size;
}

// --- frames

Bytes frameOf(Bytes payload, uint8_t version = 0, uint8_t last = 0x6E) {
    // Builds a received frame: version, length in three bytes, reply flag, status, and the
    // sequence number in two bytes. Just the lowest length byte is filled in, so payloads must
    // stay below 256 bytes.
    Bytes frame{version, 0, 0, uint8_t(payload.size()), 1, 5, 0, 9};
    frame.insert(frame.end(), payload.begin(), payload.end());
    for (const uint8_t byte : {uint8_t(0x5C), uint8_t(0x72), uint8_t(0x4C), last}) frame.push_back(byte);
    return frame;
}

TEST(RelayFrames, AreTakenWholeOrNotAtAll) {
    const ParsedPacketData good = Packet::Parse(frameOf({7, 8}));
    EXPECT_FALSE(good.Invalid);
    EXPECT_TRUE(good.IsReply);
    EXPECT_EQ(good.Status, 5u);
    EXPECT_EQ(good.Seq, 9u);
    // 8 bytes of header, 2 of payload and 4 of stop mark; a reader moves on by this much to the
    // next frame.
    EXPECT_EQ(good.ConsumedLength, 14);
    EXPECT_THAT(good.Payload, ElementsAre(7, 8));
    EXPECT_TRUE(Packet::Parse(frameOf({7}, 99)).Invalid);
    EXPECT_TRUE(Packet::Parse(frameOf({7}, 0, 0)).Invalid);
    const Bytes whole = frameOf({7, 8, 9, 10});
    // A frame that hasn't arrived completely is reported as invalid and doesn't throw, whichever
    // byte it ends at.
    for (size_t size = 0; size < whole.size(); ++size)
        EXPECT_TRUE(Packet::Parse(base::ByteView(whole).first(size)).Invalid) << size;
    Bytes pong = frameOf({0xDE, 0xAD, 0xBE, 0xEF});
    // Keeps the 8 header bytes and the 4 payload bytes, and cuts off the stop mark.
    pong.resize(12); // it needs no stop
    EXPECT_TRUE(Packet::Parse(pong).IsPing);
}

TEST(RelayFrames, TellWhatHasHappened) {
    // The byte after the four marker bytes tells the state: 1 is online, 0 is offline and 0xFF
    // means disconnected.
    const auto marker = [](uint8_t last) { return Proto::ParseServerPush(0, Bytes{0xDE, 0xAD, 0xBE, 0xEF, last}); };
    EXPECT_TRUE(marker(1).Heartbeat && marker(1).Online);
    EXPECT_TRUE(marker(0).Heartbeat && !marker(0).Online);
    EXPECT_TRUE(marker(0xFF).Disconnected);
    // With 3 as the first argument the same marker counts as an error, so that argument has to be
    // looked at too.
    EXPECT_TRUE(Proto::ParseServerPush(3, Bytes{0xDE, 0xAD, 0xBE, 0xEF, 0}).Error);

    // 0x012C is command 300, followed by the success flag and a text length in two bytes. The 9
    // behind the text isn't part of the message.
    const ParsedPush reply = Proto::ParseServerPush(1, Bytes{1, 0x01, 0x2C, 1, 0, 2, 'o', 'k', 9});
    EXPECT_TRUE(reply.Response && reply.Success);
    EXPECT_EQ(reply.Command, 300u);
    EXPECT_EQ(base::textOf(reply.Message), "ok");
    // The room comes after the message, with a length of one byte: 2, then r9.
    const ParsedPush push = Proto::ParseServerPush(0, Bytes{0, 0, 200, 0, 1, 7, 2, 'r', '9'});
    EXPECT_FALSE(push.Response);
    EXPECT_EQ(push.RoomId, "r9");
    // The length promises 9 bytes and one is there, so the message stays empty; nothing is read
    // past the end.
    EXPECT_EQ(Proto::ParseServerPush(0, Bytes{0, 0, 200, 0, 9, 7}).Message.size(), 0u) << "cut off";

    // After the four marker bytes come the port, 0x1F90 = 8080, and the address up to the end.
    // With half a port there is no result at all.
    const auto swap = Proto::ParseUdpSwap(Bytes{0xFE, 0xED, 0xDE, 0xAD, 0x1F, 0x90, 'h'});
    ASSERT_TRUE(swap);
    EXPECT_EQ(swap->Port, 8080);
    EXPECT_EQ(swap->Address, "h");
    EXPECT_FALSE(Proto::ParseUdpSwap(Bytes{0xFE, 0xED, 0xDE, 0xAD, 0x1F}));
    EXPECT_EQ(Proto::ParseMassMessage(Bytes{0xAB, 0xCD, 0xEF, 3, 'h', 'i'}).Message, "hi");
}

TEST(RelayCipher, NumbersAndSignsEachPayload) {
    const Bytes key(32, 1), nonce(16, 2), mac(32, 3),
        session = Util::GuidToUUIDBytes("00112233-4455-6677-8899-aabbccddeeff");
    EXPECT_EQ(hex(session), "00112233445566778899aabbccddeeff");
    // The first text is one digit short. The second has the right length, but a digit where the
    // first hyphen belongs.
    EXPECT_THROW(Util::GuidToUUIDBytes("00112233-4455-6677-8899-aabbccddeef"), std::invalid_argument);
    EXPECT_THROW(Util::GuidToUUIDBytes("0011223304455-6677-8899-aabbccddeeff"), std::invalid_argument);
    Crypto crypto(session, key, nonce, mac);
    const Bytes plain(16, 9), one = crypto.Encrypt(plain), two = crypto.Encrypt(plain);
    // The 16 plain bytes take 32 once encrypted. The other 56 are 16 in front, two numbers of 4
    // bytes each and a signature of 32.
    EXPECT_EQ(one.size(), 32u + 56);
    EXPECT_EQ(hex(base::ByteView(one).subspan(16, 8)), "0000000100000001");
    EXPECT_EQ(hex(base::ByteView(two).subspan(16, 8)), "0000000200000002");
    // Key and nonce stay the same, so equal payloads encrypt to equal bytes. The numbers differ,
    // and with them the signature at the end.
    EXPECT_EQ(hex(base::ByteView(one).subspan(24, 32)), hex(base::ByteView(two).subspan(24, 32)));
    EXPECT_NE(hex(base::ByteView(one).last(32)), hex(base::ByteView(two).last(32)));

    // What the relay sends has one number, and is signed from there on.
    Bytes answer(one.begin() + 20, one.end());
    EXPECT_EQ(crypto.Decrypt(answer), plain);
    // Byte 5 lies behind the 4-byte number, inside the encrypted part, so the signature no longer
    // matches.
    answer[5] ^= 1;
    // The second input, 20 bytes, is shorter than a signature. It must end in the same error as
    // the altered one, not in a read outside the buffer.
    for (const base::ByteView damaged : {base::ByteView(answer), base::ByteView(answer).first(20)}) {
        // Written out by hand because the text of the exception is checked as well as its type.
        try {
            crypto.Decrypt(damaged);
            ADD_FAILURE();
        } catch (const std::invalid_argument& error) {
            EXPECT_STREQ(error.what(), "Bad Signature");
        }
    }
    // Passes the 16-byte nonce as the key, which has to be 32 bytes long.
    EXPECT_THROW(Crypto(session, nonce, nonce, mac), std::invalid_argument);
}

// --- the battle's buffers

TEST(SendCounter, GoesOnAfterItsLastNumber) {
    using Common::Network::SendCounter;
    const auto isNewer = [](int received, int last) {
        return SendCounter(uint16_t(received)) > SendCounter(uint16_t(last));
    };
    // Numbers wrap after 65535, so 0 follows it. 3 is newer than 65000 because it lies 539 steps
    // ahead, counted through the wrap. An equal number isn't newer, so a repeated packet doesn't
    // pass as a new one.
    EXPECT_TRUE(isNewer(1, 0) && isNewer(0, 65535) && isNewer(3, 65000));
    EXPECT_FALSE(isNewer(5, 5) || isNewer(4, 5) || isNewer(32767, 32767));
    EXPECT_TRUE(isNewer(32767, 32768)) << "at the half it can't tell";
}

TEST(RealtimeBytes, WithNumbersThatArentFiniteDontCount) {
    // Packing lets the infinity through and reading refuses it, with the same exception as for a
    // message that is cut short.
    Common::Network::DecoyCommandPacket decoy{1, 2, {0, std::numeric_limits<float>::infinity(), 0}};
    RTC::Protocol::Packer packer(packed(decoy));
    EXPECT_THROW(RTC::Protocol::read(packer, decoy), std::out_of_range);
}

}
