/*
 * Converts messages to and from bytes and JSON, and packs them into `Any` values. Packing stores a
 * type URL next to the serialised bytes. Unpacking goes the other way: the URL yields a name, the
 * name a descriptor, and the descriptor a new message that parses the bytes. An unset `Any` comes
 * back as null, while malformed URLs, unknown types and bad bytes throw.
 */
#include "simulation/entities/any_utils.h"

#include <google/protobuf/empty.pb.h>
#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>
#include <google/protobuf/util/json_util.h>

#include <stdexcept>

namespace game {

namespace {

constexpr std::string_view EMPTY_NAME = "google.protobuf.Empty";

// Folds only ASCII letters, so the result doesn't depend on the locale. Texts of different lengths
// are unequal.
bool EqualIgnoringCase(std::string_view a, std::string_view b) {
  return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](char x, char y) {
    const auto lower = [](char c) { return 'A' <= c && c <= 'Z' ? c - 'A' + 'a' : c; };
    return lower(x) == lower(y);
  });
}

}  // namespace

namespace ProtoUtils {

void Parse(std::string_view bytes, google::protobuf::Message* message) {
  if (!message->ParseFromArray(bytes.data(), static_cast<int>(bytes.size()))) {
    throw std::runtime_error("[ProtoUtils] The bytes are no " + message->GetTypeName());
  }
  // Unknown fields would otherwise stay in the message and be written out again with it.
  message->DiscardUnknownFields();
}

std::string ToBytes(const google::protobuf::Message& message) {
  std::string bytes;
  AppendTo(&bytes, message);
  return bytes;
}

void AppendTo(std::string* bytes, const google::protobuf::Message& message) {
  google::protobuf::io::StringOutputStream stream(bytes);
  // Writes after whatever the string already holds. This stream is destroyed before the one below
  // it and then gives back unused buffer space, so the string has its final length only on return.
  google::protobuf::io::CodedOutputStream output(&stream);
  output.SetSerializationDeterministic(true);  // otherwise the order of map entries is unspecified
  message.SerializeToCodedStream(&output);
}

void ParseJson(std::string_view json, google::protobuf::Message* message) {
  message->Clear();
  const auto status = google::protobuf::util::JsonStringToMessage({json.data(), json.size()}, message);
  if (!status.ok()) throw std::runtime_error("[ProtoUtils] " + std::string(status.message()));
}

std::string ToJson(const google::protobuf::Message& message) {
  std::string json;
  const auto status = google::protobuf::util::MessageToJsonString(message, &json);
  if (!status.ok()) throw std::runtime_error("[ProtoUtils] " + std::string(status.message()));
  return json;
}

}  // namespace ProtoUtils

namespace AnyUtils {

std::string GetTypeUrl(const google::protobuf::Descriptor& type) {
  return std::string(URL_PREFIX) + '/' + type.full_name();
}

// The result points into the argument or at a constant, so the argument must outlive it. An empty
// URL counts as Empty, and "type.googleapis.com/" gives an empty name. A missing slash, another
// prefix or a second slash throws.
std::string_view GetTypeName(std::string_view typeUrl) {
  if (typeUrl.empty()) return EMPTY_NAME;
  const size_t slash = typeUrl.find('/');
  if (slash == typeUrl.npos || typeUrl.substr(0, slash) != URL_PREFIX || typeUrl.find('/', slash + 1) != typeUrl.npos) {
    throw std::runtime_error("Invalid type url: " + std::string(typeUrl));
  }
  return typeUrl.substr(slash + 1);
}

// Looks only at the type name, never at the packed bytes.
bool IsSet(const google::protobuf::Any& packed) {
  const std::string_view name = GetTypeName(packed.type_url());
  return !name.empty() && !EqualIgnoringCase(name, EMPTY_NAME);
}

const google::protobuf::Descriptor* GetType(const google::protobuf::Any& packed) {
  if (!IsSet(packed)) return nullptr;
  const std::string name(GetTypeName(packed.type_url()));
  // This lookup is case-sensitive, unlike the test for Empty, and finds only message types
  // compiled into the program.
  const auto* type = google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName(name);
  if (!type) throw std::runtime_error("[AnyUtils] No descriptor found for: " + name);
  return type;
}

std::unique_ptr<google::protobuf::Message> Get(const google::protobuf::Any& packed) {
  const google::protobuf::Descriptor* type = GetType(packed);
  if (!type) return nullptr;
  std::unique_ptr<google::protobuf::Message> message(
      google::protobuf::MessageFactory::generated_factory()->GetPrototype(type)->New());
  ProtoUtils::Parse(packed.value(), message.get());
  return message;
}

void Set(google::protobuf::Any* packed, const google::protobuf::Message& message) {
  packed->set_type_url(GetTypeUrl(*message.GetDescriptor()));
  packed->set_value(ProtoUtils::ToBytes(message));
}

google::protobuf::Any Create(const google::protobuf::Message& message) {
  google::protobuf::Any packed;
  Set(&packed, message);
  return packed;
}

// The result has a type URL, unlike a default `Any`, yet both count as unset.
google::protobuf::Any CreateEmpty() { return Create(google::protobuf::Empty()); }

}  // namespace AnyUtils

}  // namespace game
