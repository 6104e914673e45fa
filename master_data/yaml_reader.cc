#include "master_data/yaml_reader.h"

#include <fmt/format.h>
#include <google/protobuf/wrappers.pb.h>

#include <memory>
#include <stdexcept>

#include "schemas/fixed.pb.h"
#include "simulation/entities/any_utils.h"
#include "simulation/math/stored_fixed.h"

namespace game {
namespace {

using google::protobuf::Any;
using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::Reflection;

core::SFixed ReadFixed(const YamlNode& node) {
  const auto number = node.AsNumber<double>();
  if (number <= -0x1p31 || number >= 0x1p31) node.FailExpecting("a number that fits");
  return ToStored(Fixed(number));
}

bool IsVector(const Descriptor* type) {
  return type == core::SFixed2::descriptor() || type == core::SFixed3::descriptor();
}

/// The elements of a list, with those of its inner lists in their place.
std::vector<const YamlNode*> GetElements(const YamlNode& list, const FieldDescriptor* field) {
  std::vector<const YamlNode*> elements;
  for (const YamlNode& child : list.Children) {
    if (child.IsList() && !IsVector(field->message_type())) {
      for (const YamlNode& inner : child.Children) elements.push_back(&inner);
    } else {
      elements.push_back(&child);
    }
  }
  return elements;
}

/// The fields of the message are the coordinates.
void ReadVector(const YamlNode& node, Message* vector) {
  const Descriptor* type = vector->GetDescriptor();
  if (!node.IsList() || std::ssize(node.Children) != type->field_count()) {
    node.FailExpecting(type->field_count() == 2 ? "[x, y]" : "[x, y, z]");
  }
  int index = 0;
  for (const YamlNode& coordinate : node.Children) {
    vector->GetReflection()->MutableMessage(vector, type->field(index++))->CopyFrom(ReadFixed(coordinate));
  }
}

std::string ReadBytes(const YamlNode& node) {
  google::protobuf::BytesValue bytes;  // its JSON form is a string in base64
  try {
    ProtoUtils::ParseJson('"' + node.AsText() + '"', &bytes);
  } catch (const std::runtime_error&) {
    node.FailExpecting("bytes in base64");
  }
  return bytes.value();
}

const google::protobuf::EnumValueDescriptor* ReadEnum(const YamlNode& node, const FieldDescriptor* field) {
  const auto* value = field->enum_type()->FindValueByName(node.AsText());
  if (!value) node.Fail(fmt::format("'{}' is no {}", node.Scalar, field->enum_type()->name()));
  return value;
}

/// A new message of the type that the entry's key names.
std::unique_ptr<Message> CreateMessage(const YamlNode& entry) {
  const auto* pool = google::protobuf::DescriptorPool::generated_pool();
  const Descriptor* type = pool->FindMessageTypeByName("game.core." + entry.Key);
  if (!type) type = pool->FindMessageTypeByName(entry.Key);
  if (!type) entry.Fail(fmt::format("there is no '{}'", entry.Key));
  return std::unique_ptr<Message>(google::protobuf::MessageFactory::generated_factory()->GetPrototype(type)->New());
}

const FieldDescriptor* FindField(const YamlNode& entry, const Message& message) {
  const Descriptor* type = message.GetDescriptor();
  const FieldDescriptor* field = type->FindFieldByName(entry.Key);
  if (!field) entry.Fail(fmt::format("{} has no field '{}'", type->name(), entry.Key));
  if (const auto* oneof = field->containing_oneof()) {
    const FieldDescriptor* other = message.GetReflection()->GetOneofFieldDescriptor(message, oneof);
    if (other && other != field) entry.Fail(fmt::format("'{}' can't be set beside '{}'", entry.Key, other->name()));
  }
  return field;
}

class MessageReader {
 public:
  /// The lines may be null.
  explicit MessageReader(SourceLines* lines) : lines_(lines) {}

  void ReadMessage(const YamlNode& node, Message* message, const std::string& place) {
    const Descriptor* type = message->GetDescriptor();
    if (type == core::SFixed::descriptor()) {
      message->CopyFrom(ReadFixed(node));
    } else if (IsVector(type)) {
      ReadVector(node, message);
    } else if (type == Any::descriptor()) {
      if (!node.IsMap() || node.Children.size() != 1) node.FailExpecting("one name with its fields");
      ReadPacked(node.Children[0], message, place);
    } else {
      if (!node.IsMap() && !node.IsNull()) node.FailExpecting("the fields of " + type->name());
      for (const YamlNode& entry : node.Children) {
        ReadField(entry, FindField(entry, *message), message, place + "." + entry.Key);
      }
    }
  }

 private:
  void ReadPacked(const YamlNode& entry, Message* packed, const std::string& place) {
    const std::unique_ptr<Message> message = CreateMessage(entry);
    ReadMessage(entry, message.get(), place);
    AnyUtils::Set(static_cast<Any*>(packed), *message);
  }

  void ReadField(const YamlNode& node, const FieldDescriptor* field, Message* message, const std::string& place) {
    Record(place, node);
    const bool mayBeEmpty = field->message_type() && !field->is_repeated();
    if (node.IsNull() && !mayBeEmpty) node.Fail(fmt::format("'{}' is empty", node.Key));
    if (!field->is_repeated()) return ReadValue(node, field, message, place);

    const Reflection* reflection = message->GetReflection();
    const auto beginElement = [&](const YamlNode& element) {
      std::string elementPlace = fmt::format("{}[{}]", place, reflection->FieldSize(*message, field));
      Record(elementPlace, element);
      return elementPlace;
    };
    if (field->is_map() || (node.IsMap() && field->message_type() == Any::descriptor())) {
      const auto readEntry = field->is_map() ? &MessageReader::ReadMapEntry : &MessageReader::ReadPacked;
      for (const YamlNode& entry : node.AsMap()) {
        const std::string entryPlace = beginElement(entry);
        (this->*readEntry)(entry, reflection->AddMessage(message, field), entryPlace);
      }
    } else if (node.IsList()) {
      for (const YamlNode* element : GetElements(node, field)) {
        ReadValue(*element, field, message, beginElement(*element));
      }
    } else {
      ReadValue(node, field, message, beginElement(node));
    }
  }

  void ReadMapEntry(const YamlNode& entry, Message* pair, const std::string& place) {
    YamlNode key;
    key.Type = YamlNode::Kind::Scalar;
    key.Scalar = entry.Key;
    key.Source = entry.Source;
    ReadValue(key, pair->GetDescriptor()->map_key(), pair, place);
    ReadValue(entry, pair->GetDescriptor()->map_value(), pair, place + ".value");
  }

  /// Sets the field, or adds an element to it if it is a list.
  void ReadValue(const YamlNode& node, const FieldDescriptor* field, Message* message, const std::string& place) {
    const Reflection* reflection = message->GetReflection();
    const auto set = [&](auto setter, auto adder, auto value) {
      (reflection->*(field->is_repeated() ? adder : setter))(message, field, value);
    };
    switch (field->cpp_type()) {
      case FieldDescriptor::CPPTYPE_MESSAGE:
        return ReadMessage(
            node,
            field->is_repeated() ? reflection->AddMessage(message, field) : reflection->MutableMessage(message, field),
            place);
      case FieldDescriptor::CPPTYPE_STRING:
        return set(&Reflection::SetString, &Reflection::AddString,
                   field->type() == FieldDescriptor::TYPE_BYTES ? ReadBytes(node) : node.AsText());
      case FieldDescriptor::CPPTYPE_BOOL:
        return set(&Reflection::SetBool, &Reflection::AddBool, node.AsBool());
      case FieldDescriptor::CPPTYPE_INT32:
        return set(&Reflection::SetInt32, &Reflection::AddInt32, node.AsNumber<int32_t>());
      case FieldDescriptor::CPPTYPE_INT64:
        return set(&Reflection::SetInt64, &Reflection::AddInt64, node.AsNumber<int64_t>());
      case FieldDescriptor::CPPTYPE_UINT32:
        return set(&Reflection::SetUInt32, &Reflection::AddUInt32, node.AsNumber<uint32_t>());
      case FieldDescriptor::CPPTYPE_UINT64:
        return set(&Reflection::SetUInt64, &Reflection::AddUInt64, node.AsNumber<uint64_t>());
      case FieldDescriptor::CPPTYPE_FLOAT:
        return set(&Reflection::SetFloat, &Reflection::AddFloat, node.AsNumber<float>());
      case FieldDescriptor::CPPTYPE_DOUBLE:
        return set(&Reflection::SetDouble, &Reflection::AddDouble, node.AsNumber<double>());
      case FieldDescriptor::CPPTYPE_ENUM:
        return set(&Reflection::SetEnum, &Reflection::AddEnum, ReadEnum(node, field));
    }
  }

  void Record(const std::string& place, const YamlNode& node) {
    if (lines_) lines_->Set(place, node.Source);
  }

  SourceLines* lines_;
};

}  // namespace

void ReadYaml(const std::filesystem::path& file, Message* message) { ReadYaml(LoadYaml(file), message); }

void ReadYaml(const YamlNode& node, Message* message) { ReadYaml(node, message, "", nullptr); }

void ReadYaml(const YamlNode& node, Message* message, const std::string& place, SourceLines* lines) {
  MessageReader(lines).ReadMessage(node, message, place);
}

}  // namespace game
