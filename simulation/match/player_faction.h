#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "schemas/players.pb.h"
#include "simulation/entities/ordered_table.h"
#include "simulation/match/capabilities.h"
#include "simulation/match/faction.h"
#include "simulation/match/recordable.h"
#include "simulation/match/scene.h"
#include "simulation/sieges/deployment_area.h"

namespace game {

class NavigationSystem;

/// A player's faction: the rest of the army, the deploy cooldowns and the deployment previews. All units share one
/// cooldown; each power has its own.
///
/// Entity ids in this class are blueprint ids.
class PlayerFaction final : public Faction {
 public:
  // Far above any real army. Whether the player owns the units at these levels is for the server to check.
  static constexpr int32_t MAX_ARMY_SIZE = 32;
  static constexpr int32_t MAX_UNIT_LEVEL = 1000;
  /// How many previews a player's commands may create in one match; moving one doesn't count. Removed previews can't be
  /// freed before the match ends, because units may have targeted them and the view keeps an item for each.
  static constexpr int32_t MAX_PREVIEWS_PER_MATCH = 5000;

  /// Raised after every deployment, with the blueprint id and the position that the player requested.
  Event<const std::string&, const Fixed3&> EntityDeployed;

  const game::DeploymentArea DeployArea;
  const core::ZozizPlayer PlayerData;

  /// `objectiveSet` may be null. Throws if the army is invalid.
  PlayerFaction(int32_t identifier, EntitySet* entityLibrary, game::NavigationSystem* navigation,
                const game::DeploymentArea& deployArea, const Entity* objectiveSet, Scene* scene,
                const IGameTimeProvider* timer, const core::ZozizPlayer& player);

  game::NavigationSystem* NavigationSystem() const { return navigation_; }

  /// Replaces the remaining army with this one. A running unit cooldown continues.
  void LoadArmy(const core::PlayableArmy& army);

  std::vector<std::string> DeployableUnits() const;
  std::vector<std::string> DeployablePowers() const;
  bool HasPower(const std::string& entityId) const { return deployablePowers_.Find(entityId); }
  bool HasUnitsToDeploy() const { return deployableUnits_.Size() > 0; }
  bool OutOfUnits() const { return !HasUnitsInScene() && !HasUnitsToDeploy(); }

  // Cooldowns. Modifiers apply only to the unit cooldown, including one that is already running.

  Fixed NextUnitDeploymentTime() const { return nextUnitDeploymentTime_; }
  Fixed GetNextDeploymentTime(const std::string& entityId) const;
  void RegisterCooldownModifier(const ICooldownModifier* modifier);
  void UnRegisterCooldownModifier(const ICooldownModifier* modifier);
  Fixed AddAllModifiers(Fixed cooldown) const;

  // Deployment, always at the current time. Deploying something that is unavailable or cooling down throws.

  /// The army's level for a unit or power. Throws if it is no longer in the army.
  int32_t GetLevel(const Entity* blueprint) const;
  bool ManagesDeploymentFor(const std::string& entityId) const;
  bool CanDeployUnit(Fixed time) const { return nextUnitDeploymentTime_ <= time; }
  bool CanDeploy(const std::string& entityId, Fixed time) const;
  /// Whether `Deploy` would find a place. A search that failed isn't repeated until the obstacles change.
  bool HasRoomFor(const std::string& entityId, const Fixed3& position);
  /// Throws NoDeploySpaceError, without changing anything, if the player's deployment area has no room.
  void Deploy(const std::string& entityId, const Fixed3& position);

  // Previews show all players where this player is about to deploy. Each unit or power has at most one.

  /// False if it has no preview graphic, or if it needs a new preview and the player has used them up.
  bool CanPreview(const std::string& entityId) const;
  void Preview(const std::string& entityId, const Fixed3& position);
  Entity* RequirePreviewForEntity(const std::string& entityId, int32_t level);
  bool HasPreview(const std::string& entityId) const;
  void RemovePreview(const std::string& entityId);
  void RemoveAllUnitPreviews();

 private:
  struct UnitInfo {
    int32_t Amount;  // remaining deployments; 0 counts as 1
    int32_t Level;
  };
  struct PowerInfo {
    int32_t Level;
    Fixed NextDeploymentTime;
  };
  struct FailedSearch {
    Fixed Radius;
    int64_t GridVersion;
  };

  void AddUnit(const core::PlayableUnit& unit);
  const Entity* RequireDeployable(const std::string& entityId, const char* action) const;
  template <class Change>
  void ChangeRemainingCooldown(Change change);
  template <class Predicate>
  void RemovePreviews(Predicate isMeant);

  game::NavigationSystem* navigation_;
  const IReadOnlyEntitySet* entityLookup_;
  Scene* scene_;
  const IGameTimeProvider* timer_;
  OrderedTable<std::string, UnitInfo> deployableUnits_;
  OrderedTable<std::string, PowerInfo> deployablePowers_;
  std::vector<std::pair<std::string, Entity*>> previewEntities_;
  int32_t previewsCreated_ = 0;
  std::optional<FailedSearch> failedSearch_;
  Fixed nextUnitDeploymentTime_ = Fixed::MinValue;  // MinValue until the first unit is deployed
  std::vector<const ICooldownModifier*> cooldownModifiers_;
};

}  // namespace game
