// The powers of units.
#pragma once

#include <string>

#include "schemas/units.pb.h"
#include "simulation/entities/component.h"

namespace game {

/// Marks a hero: a unit that gives its player a power.
class HeroComponent final : public ComponentOf<HeroComponent, core::HeroComponent>, public IViewComponent {
 public:
  /// The id of the power for each rank. An empty id means that the rank has no power.
  const google::protobuf::RepeatedPtrField<std::string>& Powers() const { return Stored().spowers(); }

  void Check(DataCheck* check) const override;
};

/// The name, icon and description of a passive power, for the UI.
class PassivePowerComponent final : public ComponentOf<PassivePowerComponent, core::PassivePowerComponent> {
 public:
  const std::string& Name() const { return Stored().sname(); }
  const std::string& Icon() const { return Stored().sicon(); }
  const std::string& Description() const { return Stored().sdescription(); }
};

}  // namespace game
