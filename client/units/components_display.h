// The stats of an entity, as its components describe themselves.
#pragma once

#include <span>
#include <vector>

#include "client/units/component_stat_display.h"
#include "client/units/upgradeable_unit_display.h"

namespace game {

class Entity;

/// Finds a component that can describe itself. Null if the entity has none.
using StatSource = const IComponentDescription* (*)(const Entity&);

/// Lists the stats of a blueprint, at the level that the player's unit has.
///
///     UnitComponentsDisplay:
///       collectionDisplay: Stats
///       effectsDisplay: Effects       # for the effects that it has on others; otherwise they are among the stats
class ComponentsDisplay : public UpgradeableUnitDisplay {
 public:
  void Describe(Fields& fields) override;

  /// In the order in which they are shown. What a unit spawns and what it gives to others is included.
  std::vector<ComponentStat> GetStatsForEntity(const Entity& entity) const;

 protected:
  /// The components to describe, in the order of their stats.
  virtual std::span<const StatSource> StatsToDisplay() const = 0;
  /// Whose stats are shown in place of the datum's.
  virtual const Entity* GetDescribedEntity(const Entity& entity) const { return &entity; }
  virtual bool ShowsNextLevelStats(const Entity&) const { return false; }

  void OnDataChanged() override;

 private:
  void AddStats(const Entity& entity, int32_t level, int depth, std::vector<ComponentStat>* stats) const;

  Ref<ComponentStatCollectionDisplay> collectionDisplay_;
  Ref<ComponentStatCollectionDisplay> effectsDisplay_;
};

/// All that a unit can do. While an upgrade is within reach, the rows show what it would add.
class UnitInspectComponentsDisplay final : public ComponentsDisplay {
  std::span<const StatSource> StatsToDisplay() const override;
  bool ShowsNextLevelStats(const Entity& entity) const override;
};

/// A unit in battle.
class UnitComponentsDisplay final : public ComponentsDisplay {
  std::span<const StatSource> StatsToDisplay() const override;
};

/// Gets a hero, and lists the stats of the power that the hero has now.
class PowerComponentsDisplay final : public ComponentsDisplay {
  std::span<const StatSource> StatsToDisplay() const override;
  const Entity* GetDescribedEntity(const Entity& entity) const override;
};

class FortressComponentsDisplay final : public ComponentsDisplay {
  std::span<const StatSource> StatsToDisplay() const override;
};

}  // namespace game
