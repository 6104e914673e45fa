#include "client/toolkit/profabs/override_reader.h"

#include <fmt/format.h>

#include <algorithm>

#include "client/toolkit/stored_values.h"
#include "engine/assets/codecs.h"
#include "master_data/yaml_reader.h"
#include "schemas/client/profab_settings.pb.h"

namespace game {
namespace {

/// The entry whose key names the override's message, and whose value has its fields.
const YamlNode& GetOverrideMessage(const YamlNode& entry) {
  const YamlNode* data = entry.Find("data");
  if (entry.AsMap().size() != 2 || !entry.Find("id") || !data || data->AsMap().size() != 1) {
    entry.Fail("an override is written as {id: Name, data: {Message: {...}}}");
  }
  return data->Children[0];
}

std::vector<ProfabSettingReference> RequireSettings(const YamlNode& id, std::vector<ProfabSettingReference> settings) {
  std::erase_if(settings, [&](const ProfabSettingReference& setting) { return setting.ID != id.AsText(); });
  if (settings.empty()) id.Fail(fmt::format("the template has no setting '{}'", id.Scalar));
  return settings;
}

void CheckOverride(const YamlNode& entry, const std::vector<ProfabSettingReference>& all, AssetReader& reader) {
  const YamlNode& message = GetOverrideMessage(entry);
  const std::vector<ProfabSettingReference> settings = RequireSettings(*entry.Find("id"), all);
  const auto fitting = std::ranges::find(
      settings, message.Key, [](const ProfabSettingReference& setting) { return setting.Setting->DataType()->name(); });
  if (fitting == settings.end()) {
    message.Fail(fmt::format("the setting '{}' takes a {}", settings[0].ID, settings[0].Setting->DataType()->name()));
  }
  fitting->Setting->CheckData(message, reader);
}

}  // namespace

std::unique_ptr<google::protobuf::Message> NewSettingData(const google::protobuf::Descriptor* type) {
  return std::unique_ptr<google::protobuf::Message>(
      google::protobuf::MessageFactory::generated_factory()->GetPrototype(type)->New());
}

ProfabHolder::SettingOverride ReadSettingOverride(const YamlNode& node) {
  const YamlNode& fields = GetOverrideMessage(node);
  const google::protobuf::Descriptor* type =
      client::TextProfabSettingData::descriptor()->file()->FindMessageTypeByName(fields.Key);
  if (!type) fields.Fail(fmt::format("there is no setting that takes a '{}'", fields.Key));

  const std::unique_ptr<google::protobuf::Message> data = NewSettingData(type);
  auto* colorData = dynamic_cast<client::ColorProfabSettingData*>(data.get());
  if (colorData && fields.AsMap().size() == 1 && fields.Find("color")) {
    // Written like any other colour in a template, instead of as a packed number.
    *colorData->mutable_color() = ToStored(ReadColor(fields.Children[0]));
  } else {
    ReadYaml(fields, data.get());
  }
  return {node.Find("id")->AsText(), data->SerializeAsString()};
}

void CheckSettingIds(const YamlNode& holder, const std::vector<ProfabSettingReference>& settings, AssetReader& reader) {
  if (const YamlNode* overrides = holder.Find("overrides")) {
    for (const YamlNode& entry : overrides->AsList()) reader.Try([&] { CheckOverride(entry, settings, reader); });
  }
  if (const YamlNode* exposes = holder.Find("exposes")) {
    for (const YamlNode& entry : exposes->AsList()) {
      if (const YamlNode* id = entry.Find("settingID")) reader.Try([&] { RequireSettings(*id, settings); });
    }
  }
}

}  // namespace game
