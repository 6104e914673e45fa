#include "tools/yaml_reader.h"

#include <fmt/format.h>
#include <yaml-cpp/yaml.h>

#include <charconv>
#include <memory>
#include <set>
#include <stdexcept>
#include <vector>

#include "schemas/fixed.pb.h"
#include "simulation/entities/any_utils.h"
#include "simulation/entities/type_cache.h"
#include "simulation/math/stored_fixed.h"

namespace game {
namespace {

using google::protobuf::Any;
using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

[[noreturn]] void Fail(const YAML::Node& node, const std::string& problem) {
  throw YAML::RepresentationException(node.Mark(), problem);
}

void Require(bool isMet, const YAML::Node& node, const std::string& problem) {
  if (!isMet) Fail(node, problem);
}

void ReadFields(const YAML::Node& node, Message* message);

/// The parser lets a name stand twice in one place.
void RequireUnique(const YAML::Node& map) {
  std::set<std::string> names;
  for (const auto& entry : map) {
    const std::string& name = entry.first.Scalar();
    Require(names.insert(name).second, entry.first, fmt::format("'{}' is here twice", name));
  }
}

/// An anchor may stand for something that it is in.
void RequireEnd(const YAML::Node& node, int depth = 0) {
  Require(depth < 100, node, "this contains itself");
  for (const auto& entry : node) RequireEnd(node.IsMap() ? entry.second : entry, depth + 1);
}

/// The message of a type of the simulation, such as "HealthComponent".
std::unique_ptr<Message> Create(const YAML::Node& name) {
  const Descriptor* type =
      google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName("game.core." + name.Scalar());
  if (!type) Fail(name, fmt::format("there is no '{}'", name.Scalar()));
  return std::unique_ptr<Message>(google::protobuf::MessageFactory::generated_factory()->GetPrototype(type)->New());
}

void ReadPacked(const YAML::Node& name, const YAML::Node& fields, Any* packed) {
  const std::unique_ptr<Message> message = Create(name);
  ReadFields(fields, message.get());
  AnyUtils::Set(packed, *message);
  Require(TypeCache::GetPacked(*packed), name, fmt::format("'{}' is no component", name.Scalar()));
}

core::SFixed ReadNumber(const YAML::Node& node) {
  const auto number = node.as<double>();
  const bool fits = number > -0x1p31 && number < 0x1p31;  // not so if it is no number at all
  if (!fits) throw YAML::BadConversion(node.Mark());
  return ToStored(Fixed(number));
}

/// The parser would take 010 for 8.
int32_t ReadWholeNumber(const YAML::Node& node) {
  const std::string& text = node.Scalar();
  int32_t number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size()) throw YAML::BadConversion(node.Mark());
  return number;
}

/// A vector, whose fields are its coordinates.
void ReadVector(const YAML::Node& node, Message* vector) {
  const Descriptor* type = vector->GetDescriptor();
  Require(node.IsSequence() && node.size() == static_cast<size_t>(type->field_count()), node,
          fmt::format("expected [{}]", type->field_count() == 2 ? "x, y" : "x, y, z"));
  for (int i = 0; i < type->field_count(); ++i) {
    vector->GetReflection()->MutableMessage(vector, type->field(i))->CopyFrom(ReadNumber(node[i]));
  }
}

void ReadMessage(const YAML::Node& node, Message* message) {
  const Descriptor* type = message->GetDescriptor();
  if (type == core::SFixed::descriptor()) {
    message->CopyFrom(ReadNumber(node));
  } else if (type == core::SFixed2::descriptor() || type == core::SFixed3::descriptor()) {
    ReadVector(node, message);
  } else if (type == Any::descriptor()) {
    Require(node.IsMap() && node.size() == 1, node, "expected one name with its fields");
    ReadPacked(node.begin()->first, node.begin()->second, static_cast<Any*>(message));
  } else {
    ReadFields(node, message);
  }
}

/// Sets the field, or adds an element to it if it is a list.
void ReadValue(const YAML::Node& node, const FieldDescriptor* field, Message* message) {
  const google::protobuf::Reflection* reflection = message->GetReflection();
  const auto set = [&](auto setter, auto adder, auto value) {
    (reflection->*(field->is_repeated() ? adder : setter))(message, field, value);
  };
  using Reflection = google::protobuf::Reflection;
  switch (field->cpp_type()) {
    case FieldDescriptor::CPPTYPE_MESSAGE:
      return ReadMessage(node, field->is_repeated() ? reflection->AddMessage(message, field)
                                                    : reflection->MutableMessage(message, field));
    case FieldDescriptor::CPPTYPE_STRING:
      return set(&Reflection::SetString, &Reflection::AddString, node.as<std::string>());
    case FieldDescriptor::CPPTYPE_BOOL:
      return set(&Reflection::SetBool, &Reflection::AddBool, node.as<bool>());
    case FieldDescriptor::CPPTYPE_INT32:
      return set(&Reflection::SetInt32, &Reflection::AddInt32, ReadWholeNumber(node));
    case FieldDescriptor::CPPTYPE_FLOAT:
      return set(&Reflection::SetFloat, &Reflection::AddFloat, node.as<float>());
    case FieldDescriptor::CPPTYPE_ENUM: {
      const auto* value = field->enum_type()->FindValueByName(node.as<std::string>());
      if (!value) Fail(node, fmt::format("'{}' is no {}", node.Scalar(), field->enum_type()->name()));
      return set(&Reflection::SetEnum, &Reflection::AddEnum, value);
    }
    default:
      Fail(node, fmt::format("'{}' can't be written here", field->name()));
  }
}

void ReadField(const YAML::Node& node, const FieldDescriptor* field, Message* message) {
  const bool isList = field->is_repeated();
  if (isList && node.IsSequence()) {
    for (const YAML::Node& element : node) ReadValue(element, field, message);
  } else if (isList && node.IsMap() && field->message_type() == Any::descriptor()) {
    RequireUnique(node);
    for (const auto& element : node) {
      Message* packed = message->GetReflection()->AddMessage(message, field);
      ReadPacked(element.first, element.second, static_cast<Any*>(packed));
    }
  } else {
    ReadValue(node, field, message);
  }
}

void ReadFields(const YAML::Node& node, Message* message) {
  const Descriptor* type = message->GetDescriptor();
  Require(node.IsMap() || node.IsNull(), node, fmt::format("expected the fields of {}", type->name()));
  RequireUnique(node);
  for (const auto& entry : node) {
    const FieldDescriptor* field = type->FindFieldByName(entry.first.as<std::string>());
    if (!field) Fail(entry.first, fmt::format("{} has no field '{}'", type->name(), entry.first.Scalar()));
    const bool mayBeEmpty = field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE && !field->is_repeated();
    if (entry.second.IsNull() && !mayBeEmpty) Fail(entry.first, fmt::format("'{}' is empty", field->name()));
    try {
      ReadField(entry.second, field, message);
    } catch (const YAML::BadConversion&) {
      Fail(entry.first, fmt::format("'{}' has no value that fits", field->name()));
    }
  }
}

}  // namespace

void ReadYaml(const std::filesystem::path& file, Message* message) {
  try {
    const std::vector<YAML::Node> documents = YAML::LoadAllFromFile(file.string());
    if (documents.empty()) return;
    Require(documents.size() == 1, documents.back(), "a file can't hold a second document");
    RequireEnd(documents[0]);
    ReadFields(documents[0], message);
  } catch (const YAML::Exception& error) {
    throw std::runtime_error(fmt::format("{}:{}: {}", file.string(), error.mark.line + 1, error.msg));
  }
}

}  // namespace game
