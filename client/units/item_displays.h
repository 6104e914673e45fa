// Panels for the things that belong to a hero.
#pragma once

#include <string>

#include "client/toolkit/unit_component_display.h"
#include "client/units/multiply_tint.h"
#include "simulation/units/collection_components.h"

namespace game {

class DynamicLocalize;
class EntityHouseStyleDisplay;
class Image;
class ResourceImageDisplay;

/// Each part is optional.
///
///     CatalystDisplay: {houseStyleDisplay: Frame, catalystIcon: Icon, catalystName: Name}
class CatalystDisplay final : public BaseUnitComponentDisplay<CatalystComponent> {
 public:
  void Describe(Fields& fields) override;

  Color Tint() const { return tint_.Get(); }
  void SetTint(Color tint) { tint_.Set(Owner(), tint); }

 private:
  bool TryDisplayData(const CatalystComponent& component) override;
  bool ShowIcon();
  bool ShowName();

  Ref<EntityHouseStyleDisplay> houseStyleDisplay_;
  Ref<Image> catalystIcon_;
  Ref<DynamicLocalize> catalystName_;
  MultiplyTint tint_;
};

/// Each part is optional.
///
///     PowerDisplay: {powerNameText: Name, powerDescriptionText: Description, powerIconDisplay: Icon}
class PowerDisplay final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  /// Two terms, and the UID of a sprite.
  void DisplayData(const std::string& inName, const std::string& inDescription, const std::string& inIcon);

 private:
  Ref<DynamicLocalize> powerNameText_;
  Ref<DynamicLocalize> powerDescriptionText_;
  Ref<ResourceImageDisplay> powerIconDisplay_;
};

}  // namespace game
