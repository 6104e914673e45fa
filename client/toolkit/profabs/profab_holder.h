// Puts a template below its object, and sets that instance's settings:
//
//     ProfabHolder:
//       template: kit/button_profab.yaml
//       overrides:
//         - {id: Text, data: {TextProfabSettingData: {sText: army_fight}}}
//         - {id: Glow, data: {ColorProfabSettingData: {color: "#FFC83A"}}}
//       exposes: [{settingID: Button, exposeID: FightButton}]    # the holder above may set it, under that id
//
// The messages are in schemas/client/profab_settings.proto. An id that the template lacks, and a message that doesn't
// fit its setting, are mistakes of the file. Where nothing is set while the game runs, `use:` is shorter.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "client/flow/screen_parts.h"
#include "client/toolkit/profabs/profab.h"

namespace game {

class ProfabHolderEventChannel;

/// It spawns its instance when it is first enabled, and then disables itself.
class ProfabHolder final : public SceneComponent {
 public:
  struct SettingOverride {
    std::string ID;
    /// An encoded message without its type. The setting that gets it says what it is.
    std::string Data;
  };

  struct SettingExpose {
    void Describe(Fields& fields);

    std::string SettingID;
    std::string ExposeID;
  };

  void Describe(Fields& fields) override;
  void Read(const YamlNode& map, AssetReader& reader) override;

  const Ref<SceneObject>& Template() const { return template_; }
  /// It takes effect at the next `SpawnInstance`.
  void SetTemplate(Ref<SceneObject> profabTemplate) { template_ = std::move(profabTemplate); }

  /// None until it has spawned one.
  const Ref<Profab>& Instance();
  /// Replaces the instance, and with it all that code has written into it.
  void SpawnInstance();

  /// See `Profab::Get`. None without an instance, as when its object has never been active: it doesn't spawn one.
  template <class T>
  Ref<T> Get(std::string_view id = {}) {
    return Instance() ? instance_->Get<T>(id) : nullptr;
  }

  /// Its own override, or else that of the holders above it, as far as each exposes the setting. Null if there is none.
  std::unique_ptr<google::protobuf::Message> GetData(std::string_view id,
                                                     const google::protobuf::Descriptor* type) const;
  /// Null if it has none. Bytes that aren't such a message are logged, and count as none.
  std::unique_ptr<google::protobuf::Message> GetSettingOverride(std::string_view id,
                                                                const google::protobuf::Descriptor* type) const;
  // These two apply all settings again. Unlike what is written through `Get`, an override outlasts the instance.
  void OverrideSetting(std::string_view id, const google::protobuf::Message& message);
  void ClearOverride(std::string_view id);

  /// The settings of its template, not those of its instance.
  std::vector<ProfabSettingReference> GetSettingReferences() const;
  /// In a scene, these are settings of its instance, so that code never writes into a template.
  std::vector<ProfabSettingReference> GetExposedSettings();
  /// Empty if the setting isn't exposed.
  std::string GetSettingExpose(std::string_view settingID) const;
  void ExposeSetting(std::string_view settingID, std::string exposeAs);
  void ClearExpose(std::string_view settingID);

 private:
  void OnEnabled() override { SpawnInstance(); }
  void MarkSettingsDirty();
  void ApplyToInstance();

  Ref<SceneObject> template_;
  std::vector<SettingOverride> overrides_;
  std::vector<SettingExpose> exposes_;
  Ref<Profab> instance_;
};

template <>
struct Codec<ProfabHolder::SettingOverride> {
  static void Read(const YamlNode& node, ProfabHolder::SettingOverride& value, AssetReader& reader);
};

/// Beside a holder that spawns after its screen was set up: passes the flow's event channel on to the instance.
///
///     ProfabHolderEventChannel: {}
class ProfabHolderEventChannel final : public SceneComponent, public IEventSender {
 public:
  void RegisterEventChannelToChildren() const;
};

}  // namespace game
