#include "server/messages.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/stubs/logging.h>
#include <google/protobuf/wire_format_lite.h>

#include "protocol/frames.h"
#include "protocol/network_message.h"
#include "simulation/entities/any_utils.h"

namespace game::server {
namespace {

using google::protobuf::internal::WireFormatLite;

// A field of two bytes can take a hundred in memory. Even the densest honest record has 7 bytes for each field.
constexpr size_t FREE_FIELDS = 20'000;
constexpr size_t MIN_BYTES_PER_FIELD = 7;

/// Counts the fields at all levels against `budget`. Returns false if it runs out, or the bytes are malformed.
bool CountFields(google::protobuf::io::CodedInputStream& input, const google::protobuf::Descriptor& type,
                 size_t* budget) {
  while (const uint32_t tag = input.ReadTag()) {
    const auto wireType = WireFormatLite::GetTagWireType(tag);
    if (*budget == 0 || wireType == WireFormatLite::WIRETYPE_START_GROUP) return false;
    --*budget;
    const auto* field = type.FindFieldByNumber(WireFormatLite::GetTagFieldNumber(tag));
    if (field && field->message_type() && wireType == WireFormatLite::WIRETYPE_LENGTH_DELIMITED) {
      int size = 0;
      if (!input.ReadVarintSizeAsInt(&size) || !input.IncrementRecursionDepth()) return false;
      const auto limit = input.PushLimit(size);
      if (!CountFields(input, *field->message_type(), budget)) return false;
      input.PopLimit(limit);
      input.DecrementRecursionDepth();
    } else if (!WireFormatLite::SkipField(&input, tag)) {
      return false;
    }
  }
  return true;
}

}  // namespace

void ParseUntrusted(std::string_view bytes, google::protobuf::Message* message) {
  google::protobuf::io::CodedInputStream input(reinterpret_cast<const uint8_t*>(bytes.data()),
                                               static_cast<int>(bytes.size()));
  size_t budget = FREE_FIELDS + bytes.size() / MIN_BYTES_PER_FIELD;
  const google::protobuf::LogSilencer silencer;  // the parser would print a line for every text that isn't UTF-8
  Require(CountFields(input, *message->GetDescriptor(), &budget) &&
              message->ParseFromArray(bytes.data(), static_cast<int>(bytes.size())),
          "The message is malformed");
  message->DiscardUnknownFields();
}

std::string ToFrame(msgtypes::MsgType type, const google::protobuf::Message& body) {
  return MakeFrame(MakePayload(type, ProtoUtils::ToBytes(body)));
}

bool AreEqual(const google::protobuf::Message& a, const google::protobuf::Message& b) {
  return ProtoUtils::ToBytes(a) == ProtoUtils::ToBytes(b);
}

}  // namespace game::server
