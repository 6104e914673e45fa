/*
 * Guards the wire format of messages and the text that logs show of them. Fixed tables compare
 * exact bytes, the tests of NetworkMessage cover the kind in front of the body and the errors for
 * unreadable input, and a random test damages payloads in many ways. MessageFiller supplies the
 * bodies for that test through reflection, so it works for any message type without knowing its
 * fields.
 */
#include <gmock/gmock.h>
#include <google/protobuf/stubs/logging.h>

#include <random>

#include "protocol/message_kinds.h"
#include "protocol/network_message.h"
#include "schemas/input.pb.h"
#include "schemas/protocol/account.pb.h"
#include "schemas/protocol/connection.pb.h"
#include "schemas/protocol/inventory.pb.h"
#include "schemas/protocol/match_relay.pb.h"
#include "simulation/entities/any_utils.h"

namespace game {
namespace {

using testing::HasSubstr;

std::string ToHex(const std::string& bytes) {
  std::string hex;
  for (const char byte : bytes) {
    // The cast matters for bytes from 80 up: where char is signed, shifting would give a negative
    // index. The low digit needs none, as the mask leaves 0 to 15.
    for (const int digit : {static_cast<uint8_t>(byte) >> 4, byte & 0xF}) hex += "0123456789ABCDEF"[digit];
  }
  return hex;
}

// The type must be the full name of a message linked into the program, as the lookup gives null
// for others. The caller owns the new message.
std::unique_ptr<google::protobuf::Message> NewMessage(const std::string& type) {
  const auto* descriptor = google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName(type);
  return std::unique_ptr<google::protobuf::Message>(
      google::protobuf::MessageFactory::generated_factory()->GetPrototype(descriptor)->New());
}

// The bytes follow field numbers, not the order in the JSON: in LoginRewarded, rewardIndex (30 02)
// comes before nextClaimable (38 03). An empty message that is set still takes a tag and a zero
// length, as in 1200, and a delta of -1 fills ten bytes. Odd spellings such as campaingId are the
// names the JSON is read by, so they can't be tidied here alone.
TEST(Messages, HaveTheBytesThatServersExpect) {
  const struct {
    const char* Type;
    const char* Json;
    const char* Bytes;
  } MESSAGES[] = {
      {"dtos.account.RegisterFailed", R"({"reason":"TOOOLDGAME"})", "0802"},
      {"dtos.account.LoginFailed", R"({"reason":"TOONEWGAME"})", "0802"},
      {"dtos.account.ClientDataSet", R"({"key":"a"})", "0A0161"},
      {"dtos.store.Purchase", R"({"id":"a","expectedPrice":5,"amount":2})", "0A016110053002"},
      {"dtos.inventory.Unit", R"({"id":"a","category":3,"name":"b"})", "0A01612803320162"},
      {"dtos.inventory.UnitRankedUp", R"({"unitsBalance":{},"unitName":"b"})", "3A00420162"},
      {"dtos.inventory.ProgressClaim", R"({"type":"Progress_PvP"})", "2001"},
      {"dtos.inventory.LoginRewarded", R"({"counter":12,"rewarded":true,"nextClaimable":3,"rewardIndex":2})",
       "080C280130023803"},
      {"dtos.inventory.GachaReward", R"({"KeyBalance":7})", "3007"},
      {"dtos.inventory.Campaign", R"({"Difficulties":{"0":{"zoziz":4}}})", "3206080012021804"},
      {"dtos.inventory.ResetCampaign", R"({"zozizId":"abc"})", "0A03616263"},
      {"dtos.inventory.DebugRenewUnitOffer", R"({"delayInSeconds":300})", "08AC02"},
      {"dtos.inventory.DebugEndCurrentEvent", R"({"startNext":true,"delayMinutes":5})", "08011005"},
      {"dtos.inventory.DebugAdvanceToCampaign", R"({"campaingId":1})", "0801"},
      {"dtos.alliance.AllianceCreated", R"({"cost":1,"info":{}})", "48015200"},
      {"dtos.alliance.AllianceInformInvited", R"({"invitation":{}})", "1200"},
      {"dtos.alliance.AllianceKickMember", R"({"targetPlayerID":"a"})", "220161"},
      {"dtos.alliance.AllianceInformRoleChanged", R"({"instigatorID":"a","targetPlayerID":"b","newRole":"ELDER"})",
       "0A01611801220162"},
      {"dtos.alliance.AllianceOps", R"({"links":{"a":"b"}})", "3A060A0161120162"},
      {"dtos.alliancemessaging.ChatMsg", R"({"sendID":"a"})", "2A0161"},
      {"dtos.alliancemessaging.CommsFeedMsg", R"({"chatData":{}})", "3200"},
      {"dtos.alliancemessaging.CommsFeedMsg",
       R"({"type":"ROLE_CHANGE","UTCEpoch":"100","ID":"7","roleChange":{"newRole":2}})", "080520643A0210024807"},
      {"dtos.validation.MatchRecord", R"({"input":{}})", "3200"},
      {"dtos.league.PlayerEloChanged", R"({"elo":1,"arena":2,"delta":-1})", "1001480250FFFFFFFFFFFFFFFFFF01"},
  };
  for (const auto& [type, json, bytes] : MESSAGES) {
    const auto written = NewMessage(type);
    ProtoUtils::ParseJson(json, written.get());
    EXPECT_EQ(ToHex(ProtoUtils::ToBytes(*written)), bytes) << type;
    // Reading into a fresh message shows that the bytes alone carry all that was written.
    const auto read = NewMessage(type);
    ProtoUtils::Parse(ProtoUtils::ToBytes(*written), read.get());
    EXPECT_EQ(ProtoUtils::ToJson(*read), ProtoUtils::ToJson(*written)) << type;
  }
}

TEST(NetworkMessage, HasItsKindInFront) {
  dtos::listener::Ping ping;
  ping.set_id(7);
  const NetworkMessage message(msgtypes::Ping, ping);
  // The kind takes two bytes, the low one first: 1 is 0100. The body 0807 follows, field 1 with
  // the value 7.
  EXPECT_EQ(ToHex(message.Serialize()), "01000807");
  // The outgoing form puts two more bytes in front, here the 3. The priority leaves no trace in
  // the bytes.
  EXPECT_EQ(ToHex(OutgoingNetworkMessage{3, NetworkMessage(msgtypes::Ping, ping), Priority::PRIMARY}.Serialize()),
            "030001000807");
  // Only the low 16 bits are written: 70000 - 65536 = 4464, which is 1170 in hex and 7011 with the
  // low byte first.
  EXPECT_EQ(ToHex(OutgoingNetworkMessage{70000, NetworkMessage(msgtypes::Ping, ping), Priority::PRIMARY}.Serialize()),
            "701101000807");
  // An empty body adds nothing, so two bytes are a complete message.
  EXPECT_EQ(ToHex(NetworkMessage(msgtypes::DebugRenewUnitOffer, dtos::listener::Ping()).Serialize()), "A217");

  // An hour past the default time, so that a receipt time that got lost would show.
  const UtcTime now = UtcTime() + std::chrono::hours(1);
  const NetworkMessage received = NetworkMessage::Deserialize(message.Serialize(), now);
  EXPECT_EQ(received.msgType, msgtypes::Ping);
  EXPECT_EQ(received.msgReceived, now);
  EXPECT_EQ(received.data->ShortDebugString(), "id: 7");
}

TEST(NetworkMessage, IsKnownByItsKind) {
  for (const MessageKind& kind : GetMessageKinds()) {
    // Comparing addresses proves that the lookup returns the entry of the table itself, and that
    // no type is listed twice, since only one of the two could be found.
    ASSERT_EQ(GetMessageKind(kind.Type), &kind) << ToText(kind.Type);
    if (!kind.IsReceived) continue;
    // With no fields set, only the kind in front can tell which type to create.
    const NetworkMessage empty(kind.Type, std::unique_ptr<google::protobuf::Message>(kind.Prototype->New()), {});
    EXPECT_EQ(NetworkMessage::Deserialize(empty.Serialize(), {}).data->GetDescriptor(),
              kind.Prototype->GetDescriptor());
  }
  // Wraps the call in a function without parameters, which ThrowsMessage needs to run it. The
  // payload is captured by copy, as the argument is gone by then.
  const auto read = [](std::string payload) { return [=] { NetworkMessage::Deserialize(payload, {}); }; };
  using testing::ThrowsMessage;
  // The length is given because the text holds a zero byte, where a plain literal would end. Two
  // of the five bytes are the kind, which leaves 3 as data.
  EXPECT_THAT(read({"\x07\0abc", 5}),
              ThrowsMessage<UnknownMessageError>("Unknown message type 'ServiceTimer' (7) received. Data lenght: 3"));
  // 270F in hex is 9999, a kind without a name, so the number stands in its place.
  EXPECT_THAT(read("\x0F\x27"),
              ThrowsMessage<UnknownMessageError>("Unknown message type '9999' (9999) received. Data lenght: 0"));
  // One byte is too short to hold a kind.
  EXPECT_THROW(read("\x64")(), std::runtime_error);
  // The body is a tag whose value is cut off.
  EXPECT_THAT(read({"\x01\0\x08", 3}),
              ThrowsMessage<std::runtime_error>("[ProtoUtils] The bytes are no dtos.listener.Ping"));
}

/// Fills a random selection of a message's fields with random values.
class MessageFiller {
 public:
  explicit MessageFiller(std::mt19937* random) : random_(random) {}

  // Each field is left out one time in three. Messages nest until depth 5, which is what ends the
  // recursion for types that contain themselves. In a oneof the last field drawn stays, because
  // setting one clears the others.
  void Fill(google::protobuf::Message* message, int depth = 0) {
    using google::protobuf::FieldDescriptor;
    const google::protobuf::Reflection* reflection = message->GetReflection();
    for (int i = 0; i < message->GetDescriptor()->field_count(); ++i) {
      const FieldDescriptor* field = message->GetDescriptor()->field(i);
      if (Draw(3) == 0) continue;
      if (field->is_repeated() && field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) {
        // Adds up to three elements, or none once the depth is used up.
        for (uint32_t n = Draw(4); n > 0 && depth < 5; --n) Fill(reflection->AddMessage(message, field), depth + 1);
      } else if (field->is_repeated()) {
        // Of the repeated plain fields only strings get a value, and just one; the others stay
        // empty.
        if (field->cpp_type() == FieldDescriptor::CPPTYPE_STRING) reflection->AddString(message, field, DrawText());
      } else {
        switch (field->cpp_type()) {
          case FieldDescriptor::CPPTYPE_MESSAGE:
            if (depth < 5) Fill(reflection->MutableMessage(message, field), depth + 1);
            break;
          case FieldDescriptor::CPPTYPE_STRING:
            reflection->SetString(message, field, DrawText());
            break;
          case FieldDescriptor::CPPTYPE_INT32:
            reflection->SetInt32(message, field, static_cast<int32_t>((*random_)()));
            break;
          case FieldDescriptor::CPPTYPE_INT64:
            // Widened before the minus, since negating a uint32_t would wrap around. Gives 0 to
            // -999.
            reflection->SetInt64(message, field, -int64_t{Draw(1000)});
            break;
          case FieldDescriptor::CPPTYPE_BOOL:
            reflection->SetBool(message, field, true);
            break;
          case FieldDescriptor::CPPTYPE_ENUM:
            // Draws 0 to 8 without asking the enum, so numbers it doesn't declare can turn up too.
            reflection->SetEnumValue(message, field, static_cast<int>(Draw(9)));
            break;
          // Unsigned and floating-point fields stay unset.
          default:
            break;
        }
      }
    }
  }

  // A number from 0 to count - 1. The count must not be zero, as it is the divisor.
  uint32_t Draw(size_t count) { return static_cast<uint32_t>((*random_)() % count); }

 private:
  // Up to 19 times the same small letter, and sometimes an empty text.
  std::string DrawText() { return std::string(Draw(20), static_cast<char>('a' + Draw(26))); }

  // Not owned. The test draws from the same generator, so one seed settles the whole run.
  std::mt19937* random_;
};

// Fills a random message, damages its bytes up to three times and reads them. A payload must
// either be read or fail with one of the two caught errors; any other exception fails the test.
// The fixed seed makes a failure repeatable.
TEST(NetworkMessage, SurvivesAnyPayload) {
  const google::protobuf::LogSilencer silencer;  // silences warnings about invalid UTF-8
  std::mt19937 random(1);
  MessageFiller filler(&random);
  std::vector<const MessageKind*> kinds;
  for (const MessageKind& kind : GetMessageKinds()) {
    if (kind.IsReceived) kinds.push_back(&kind);
  }
  int32_t readCount = 0;
  int32_t unknownCount = 0;
  int32_t brokenCount = 0;
  for (int32_t i = 0; i < 100'000; ++i) {
    const MessageKind& kind = *kinds[filler.Draw(kinds.size())];
    std::unique_ptr<google::protobuf::Message> body(kind.Prototype->New());
    filler.Fill(body.get());
    std::string payload = NetworkMessage(kind.Type, std::move(body), {}).Serialize();
    // Stops once a cut has left nothing, because Draw(0) would divide by zero.
    for (uint32_t changes = filler.Draw(4); changes > 0 && !payload.empty(); --changes) {
      const size_t place = filler.Draw(payload.size());
      switch (filler.Draw(5)) {
        case 0:
          payload.resize(place);
          break;
        case 1:
          payload[place] = static_cast<char>(random());
          break;
        case 2:
          payload.insert(place, filler.Draw(9), static_cast<char>(random()));
          break;
        case 3:
          // Repeats the tail: "abcd" at place 2 becomes "abcdcd".
          payload.insert(place, payload.substr(place));
          break;
        case 4:
          // Flips a single bit; the shift binds tighter than the ^.
          payload[place] = static_cast<char>(payload[place] ^ 1 << filler.Draw(8));
          break;
      }
    }
    try {
      const NetworkMessage message = NetworkMessage::Deserialize(payload, {});
      const NetworkMessage again = NetworkMessage::Deserialize(message.Serialize(), {});
      // Compares two written forms, not the payload, because damaged bytes may be readable without
      // being the form that Serialize would choose.
      ASSERT_EQ(message.Serialize(), again.Serialize());
      ToLogText(*message.data);
      ++readCount;
    } catch (const UnknownMessageError&) {
      ++unknownCount;
    } catch (const std::runtime_error&) {
      ++brokenCount;
    }
  }
  // Proves that the damage is neither too weak nor too strong: each outcome has to occur more than
  // 1000 times in the 100,000 rounds.
  for (const int32_t count : {readCount, unknownCount, brokenCount}) EXPECT_GT(count, 1000);
}

TEST(LogText, HasNoSecrets) {
  dtos::account::Login login;
  login.set_authtoken("hidden");
  login.set_country("FI");
  EXPECT_EQ(ToLogText(login), R"({"country":"FI"})");
  // The token is missing from the text only; the message itself must keep it, as it may still be
  // sent.
  EXPECT_EQ(login.authtoken(), "hidden");

  dtos::account::ConnectToExistingGame request;
  request.mutable_googleaccount()->set_authcode("hidden");
  request.mutable_googleaccount()->set_playername("Ada");
  // Hidden fields are left out of nested messages too, while their neighbours stay.
  EXPECT_EQ(ToLogText(request), R"({"googleAccount":{"playerName":"Ada"}})");

  dtos::multiplayer::MultiplayerStatusChange change;
  change.set_online(true);
  change.set_sessionid("hidden");
  EXPECT_EQ(ToLogText(change), R"({"online":true})");

  core::PlayerInputFrame input;
  // No message of this type exists here, so the Any can't be written as ordinary JSON. The log
  // text must still name the type instead of failing.
  input.add_scommands()->set_type_url("type.googleapis.com/nobody.Knows");
  EXPECT_THAT(ToLogText(input), HasSubstr("nobody.Knows"));
}

}  // namespace
}  // namespace game
