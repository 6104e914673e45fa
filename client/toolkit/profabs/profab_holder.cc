#include "client/toolkit/profabs/profab_holder.h"

#include <algorithm>

#include "base/log.h"
#include "client/toolkit/profabs/override_reader.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/rect_transform.h"
#include "engine/scene/instantiate.h"

namespace game {
namespace {

Ref<Profab> InstantiateProfab(const SceneObject& profabTemplate, SceneObject* parent) {
  const Ref<Profab> original = profabTemplate.GetComponent<Profab>();
  if (!original) {
    Log::Error("[ProfabInstantiator] Profab template ({0}) is missing a 'Profab' component!", profabTemplate.Name());
    return nullptr;
  }
  const Ref<Profab> instance = Instantiate(*original, parent);
  if (!instance) return nullptr;
  // A rectangle keeps the template's anchors and offsets.
  if (!FindRectTransform(*instance)) instance->GetTransform().SetLocalPosition(Vector3(0));
  instance->GetTransform().SetLocalRotation(NO_ROTATION);
  return instance;
}

}  // namespace

void Codec<ProfabHolder::SettingOverride>::Read(const YamlNode& node, ProfabHolder::SettingOverride& value,
                                                AssetReader&) {
  value = ReadSettingOverride(node);
}

void ProfabHolder::SettingExpose::Describe(Fields& fields) {
  fields.Add("settingID", SettingID);
  fields.Add("exposeID", ExposeID);
}

void ProfabHolder::Describe(Fields& fields) {
  fields.Add("template", template_);
  fields.Add("overrides", overrides_);
  fields.Add("exposes", exposes_);
  fields.Add("instance", instance_);  // so that the copy of a live holder knows its own
  fields.Add("SpawnInstance", &ProfabHolder::SpawnInstance);
}

void ProfabHolder::Read(const YamlNode& map, AssetReader& reader) {
  SceneComponent::Read(map, reader);
  if (!template_) return;
  if (!template_->GetComponent<Profab>()) map.Fail("the root of its template has no Profab");
  if (Owner().IsInside(*template_)) map.Fail("its template can't contain the holder itself");
  CheckSettingIds(map, GetSettingReferences(), reader);
}

const Ref<Profab>& ProfabHolder::Instance() {
  if (instance_) return instance_;
  for (const SceneObject* child : Owner().Children()) {
    if (const Ref<Profab> lost = child->GetComponent<Profab>()) {
      instance_ = lost;
      Log::Warning("Fixed instance in holder: {}", Owner().Name());
    }
  }
  return instance_;
}

void ProfabHolder::SpawnInstance() {
  // At once: if it lived to the end of the frame, `Instance` could find it again.
  if (Instance()) instance_->Owner().DestroyImmediate();
  if (!template_) return;
  instance_ = InstantiateProfab(*template_, &Owner());
  MarkSettingsDirty();
  if (const Ref<ProfabHolderEventChannel> companion = GetComponent<ProfabHolderEventChannel>()) {
    companion->RegisterEventChannelToChildren();
  }
}

std::unique_ptr<google::protobuf::Message> ProfabHolder::GetData(std::string_view id,
                                                                 const google::protobuf::Descriptor* type) const {
  if (auto own = GetSettingOverride(id, type)) return own;
  const std::string exposeID = GetSettingExpose(id);
  if (exposeID.empty() || !Owner().Parent()) return nullptr;
  const Ref<ProfabHolder> enclosing = Owner().Parent()->GetComponentInParents<ProfabHolder>();
  return enclosing ? enclosing->GetData(exposeID, type) : nullptr;
}

std::unique_ptr<google::protobuf::Message> ProfabHolder::GetSettingOverride(
    std::string_view id, const google::protobuf::Descriptor* type) const {
  const auto entry = std::ranges::find(overrides_, id, &SettingOverride::ID);
  if (entry == overrides_.end()) return nullptr;
  std::unique_ptr<google::protobuf::Message> data = NewSettingData(type);
  if (data->ParseFromString(entry->Data)) return data;
  Log::Error("[ProfabHolder] The override '{}' of '{}' is no {}.", id, Owner().Path(), type->name());
  return nullptr;
}

void ProfabHolder::OverrideSetting(std::string_view id, const google::protobuf::Message& message) {
  auto entry = std::ranges::find(overrides_, id, &SettingOverride::ID);
  if (entry == overrides_.end()) entry = overrides_.insert(entry, {std::string(id), {}});
  entry->Data = message.SerializeAsString();
  MarkSettingsDirty();
}

void ProfabHolder::ClearOverride(std::string_view id) {
  const auto entry = std::ranges::find(overrides_, id, &SettingOverride::ID);
  if (entry != overrides_.end()) overrides_.erase(entry);
  MarkSettingsDirty();
}

std::vector<ProfabSettingReference> ProfabHolder::GetSettingReferences() const {
  const Ref<Profab> profab = template_ ? template_->GetComponent<Profab>() : nullptr;
  return profab ? profab->GetSettingReferences() : std::vector<ProfabSettingReference>();
}

std::vector<ProfabSettingReference> ProfabHolder::GetExposedSettings() {
  std::vector<ProfabSettingReference> settings;
  if (exposes_.empty()) return settings;
  if (Owner().IsTemplate()) {
    settings = GetSettingReferences();
  } else if (Instance()) {
    settings = instance_->GetSettingReferences();
  }
  for (ProfabSettingReference& setting : settings) setting.ID = GetSettingExpose(setting.ID);
  std::erase_if(settings, [](const ProfabSettingReference& setting) { return setting.ID.empty(); });
  return settings;
}

std::string ProfabHolder::GetSettingExpose(std::string_view settingID) const {
  const auto entry = std::ranges::find(exposes_, settingID, &SettingExpose::SettingID);
  return entry == exposes_.end() ? "" : entry->ExposeID;
}

void ProfabHolder::ExposeSetting(std::string_view settingID, std::string exposeAs) {
  auto entry = std::ranges::find(exposes_, settingID, &SettingExpose::SettingID);
  if (entry == exposes_.end()) entry = exposes_.insert(entry, {std::string(settingID), {}});
  entry->ExposeID = std::move(exposeAs);
}

void ProfabHolder::ClearExpose(std::string_view settingID) {
  const auto entry = std::ranges::find(exposes_, settingID, &SettingExpose::SettingID);
  if (entry != exposes_.end()) exposes_.erase(entry);
}

/// Nested holders follow this one, because it may have data for what they expose.
void ProfabHolder::MarkSettingsDirty() {
  for (const Ref<ProfabHolder>& holder : GetComponentsInChildren<ProfabHolder>(Inactive::Include)) {
    if (holder) holder->ApplyToInstance();
  }
}

void ProfabHolder::ApplyToInstance() {
  if (!Instance()) return;
  instance_->ApplySettingData(
      [this](const std::string& id, const google::protobuf::Descriptor* type) { return GetData(id, type); });
  SetEnabled(false);
}

void ProfabHolderEventChannel::RegisterEventChannelToChildren() const {
  const Ref<ProfabHolder> holder = GetComponent<ProfabHolder>();
  if (!eventChannel_ || !holder || !holder->Instance()) return;
  for (const Ref<IEventSender>& sender : holder->Instance()->GetComponentsInChildren<IEventSender>(Inactive::Include)) {
    if (sender) sender->RegisterEventChannel(eventChannel_);
  }
}

}  // namespace game
