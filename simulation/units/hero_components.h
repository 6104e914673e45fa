// The powers of units.
#pragma once

#include <string>

#include "schemas/units.pb.h"
#include "simulation/entities/component.h"

namespace game {

/// Brings a power into battle.
class HeroComponent final : public ComponentOf<HeroComponent, core::HeroComponent>, public IViewComponent {
 public:
  /// The id of one power for each rank, empty where the rank has none.
  const google::protobuf::RepeatedPtrField<std::string>& Powers() const { return Stored().spowers(); }

  void Check(DataCheck* check) const override;
};

/// What players read about a power that always works.
class PassivePowerComponent final : public ComponentOf<PassivePowerComponent, core::PassivePowerComponent> {
 public:
  const std::string& Name() const { return Stored().sname(); }
  const std::string& Icon() const { return Stored().sicon(); }
  const std::string& Description() const { return Stored().sdescription(); }
};

}  // namespace game
