#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "client/toolkit/profabs/profab_setting.h"

namespace game {

/// A setting under the id by which a template offers it. For an exposed setting, that isn't its own id.
struct ProfabSettingReference {
  std::string ID;
  Ref<IProfabSetting> Setting;
};

/// Marks the root of a template whose settings a `ProfabHolder` can set.
///
///     Profab: {}
class Profab final : public SceneComponent {
 public:
  /// Returns the data for a setting, or null if there is none.
  using GetData = std::function<std::unique_ptr<google::protobuf::Message>(const std::string& id,
                                                                           const google::protobuf::Descriptor* type)>;

  /// Depth first. What a nested holder exposes comes before the settings on and below its object.
  std::vector<ProfabSettingReference> GetSettingReferences() const;

  /// Gives each setting its data or its default. What is below a nested holder is left to that holder.
  void ApplySettingData(const GetData& getData) const;

  /// The first setting of that class with that id, or none. An empty id matches all.
  template <class T>
  Ref<T> Get(std::string_view id = {}) const {
    Ref<T> found;
    VisitSettings([&](const std::string& settingId, const Ref<IProfabSetting>& setting) {
      if (id.empty() || id == settingId) found = setting.As<T>();
      return !found;
    });
    return found;
  }

 private:
  /// Returns whether the visit goes on.
  using Visitor = std::function<bool(const std::string& id, const Ref<IProfabSetting>& setting)>;

  void VisitSettings(const Visitor& visit) const { VisitSettings(Owner(), visit); }
  static bool VisitSettings(const SceneObject& object, const Visitor& visit);
};

}  // namespace game
