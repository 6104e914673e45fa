#include "protocol/network_message.h"

#include <fmt/format.h>

#include "protocol/message_kinds.h"
#include "schemas/protocol/secrets.pb.h"
#include "simulation/entities/any_utils.h"

namespace game {
namespace {

void AppendUint16(uint32_t value, std::string* bytes) {
  bytes->push_back(static_cast<char>(value & 0xFF));
  bytes->push_back(static_cast<char>(value >> 8 & 0xFF));
}

uint32_t ReadUint16(std::string_view bytes) {
  return static_cast<uint8_t>(bytes[0]) | uint32_t{static_cast<uint8_t>(bytes[1])} << 8;
}

void AppendPayload(const NetworkMessage& message, std::string* bytes) {
  AppendUint16(static_cast<uint32_t>(message.msgType), bytes);
  ProtoUtils::AppendTo(bytes, *message.data);
}

void RemoveSecrets(google::protobuf::Message* message) {
  const google::protobuf::Reflection* reflection = message->GetReflection();
  std::vector<const google::protobuf::FieldDescriptor*> fields;
  reflection->ListFields(*message, &fields);
  for (const google::protobuf::FieldDescriptor* field : fields) {
    if (field->options().GetExtension(dtos::secret)) {
      reflection->ClearField(message, field);
    } else if (field->cpp_type() != google::protobuf::FieldDescriptor::CPPTYPE_MESSAGE) {
      continue;
    } else if (field->is_repeated()) {
      for (int i = 0; i < reflection->FieldSize(*message, field); ++i) {
        RemoveSecrets(reflection->MutableRepeatedMessage(message, field, i));
      }
    } else {
      RemoveSecrets(reflection->MutableMessage(message, field));
    }
  }
}

}  // namespace

std::string NetworkMessage::Serialize() const {
  std::string bytes;
  AppendPayload(*this, &bytes);
  return bytes;
}

std::string OutgoingNetworkMessage::Serialize() const {
  std::string bytes;
  AppendUint16(static_cast<uint32_t>(msgId), &bytes);
  AppendPayload(msg, &bytes);
  return bytes;
}

NetworkMessage NetworkMessage::Deserialize(std::string_view payload, UtcTime received) {
  if (payload.size() < 2) throw std::runtime_error("[NetworkMessage] The payload is too short to have a kind");
  const auto type = static_cast<msgtypes::MsgType>(ReadUint16(payload));
  return {type, BuildProtoMessage(type, payload.substr(2)), received};
}

std::unique_ptr<google::protobuf::Message> NetworkMessage::BuildProtoMessage(msgtypes::MsgType type,
                                                                             std::string_view body) {
  const MessageKind* kind = GetMessageKind(type);
  if (!kind || !kind->IsReceived) {
    throw UnknownMessageError(fmt::format("Unknown message type '{}' ({}) received. Data lenght: {}", ToText(type),
                                          static_cast<uint16_t>(type), body.size()));
  }
  std::unique_ptr<google::protobuf::Message> message(kind->Prototype->New());
  ProtoUtils::Parse(body, message.get());
  return message;
}

std::string MakePayload(msgtypes::MsgType type, std::string_view body) {
  std::string bytes;
  AppendUint16(static_cast<uint32_t>(type), &bytes);
  return bytes.append(body);
}

std::optional<ClientMessage> ClientMessage::Deserialize(std::string payload) {
  if (payload.size() < 4) return std::nullopt;
  const auto id = static_cast<uint16_t>(ReadUint16(payload));
  const auto type = static_cast<msgtypes::MsgType>(ReadUint16(std::string_view(payload).substr(2)));
  payload.erase(0, 4);
  return ClientMessage{id, type, std::move(payload)};
}

std::string ToLogText(const google::protobuf::Message& message) {
  const std::unique_ptr<google::protobuf::Message> shown(message.New());
  shown->CopyFrom(message);
  RemoveSecrets(shown.get());
  try {
    return ProtoUtils::ToJson(*shown);
  } catch (const std::runtime_error&) {
    return shown->ShortDebugString();  // JSON fails for an Any of an unknown type
  }
}

}  // namespace game
