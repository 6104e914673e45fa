// Components for the player's collection of units: rarity, house and upgrade requirements.
#pragma once

#include <string>

#include "schemas/units.pb.h"
#include "simulation/entities/component.h"

namespace game {

class RarityComponent final : public ComponentOf<RarityComponent, core::RarityComponent> {
 public:
  core::RarityType Rarity() const { return Stored().srarity(); }
};

class HouseMemberComponent final : public ComponentOf<HouseMemberComponent, core::HouseMemberComponent>,
                                   public IViewComponent {
 public:
  core::House House() const { return Stored().shouse(); }
};

/// The levels at which a unit ranks up. Those upgrades also cost catalysts.
class RankUpComponent final : public ComponentOf<RankUpComponent, core::RankUpComponent> {
 public:
  /// One for each rank, by ascending level.
  const google::protobuf::RepeatedPtrField<core::RankUpRequirement>& Requirements() const {
    return Stored().srequirements();
  }

  void Check(DataCheck* check) const override;
};

/// Marks a blueprint as a catalyst: an item that a unit needs for its next rank.
class CatalystComponent final : public ComponentOf<CatalystComponent, core::CatalystComponent> {
 public:
  const std::string& CatalystOwner() const { return Stored().scatalystowner(); }

  void Check(DataCheck* check) const override;
};

class WeightComponent final : public ComponentOf<WeightComponent, core::WeightComponent> {
 public:
  int32_t Weight() const { return Stored().weight(); }
};

}  // namespace game
