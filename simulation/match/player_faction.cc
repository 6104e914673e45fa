/*
 * Tracks what a player can still deploy and from what time. LoadArmy fills two tables, one with
 * the units and one with the powers that those units bring. Deploy uses units up, while a power
 * stays in its table and gets a later time. CanDeploy decides on availability, and both Deploy and
 * Preview test it again through RequireDeployable, so a caller that hasn't asked first gets an
 * exception. Previews are scene entities, listed here by blueprint id until a deployment or a
 * cancellation disposes them.
 */
#include "simulation/match/player_faction.h"

#include <fmt/format.h>

#include <algorithm>

#include "simulation/entities/data_check.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/deployment.h"
#include "simulation/match/preview_components.h"
#include "simulation/navigation/navigation_system.h"
#include "simulation/units/deployment_components.h"

namespace game {
namespace {

// Next moves the cursor on and returns null at the end, so the ids come in the table's own order.
template <class Value>
std::vector<std::string> GetKeys(const OrderedTable<std::string, Value>& table) {
  std::vector<std::string> keys;
  size_t position = 0;
  while (const auto* entry = table.Next(&position)) keys.push_back(entry->first);
  return keys;
}

}  // namespace

PlayerFaction::PlayerFaction(int32_t identifier, EntitySet* entityLibrary, game::NavigationSystem* navigation,
                             const game::DeploymentArea& deployArea, const Entity* objectiveSet, Scene* scene,
                             const IGameTimeProvider* timer, const core::ZozizPlayer& player)
    : Faction(identifier, player.isdebuguser()),
      DeployArea(deployArea),
      PlayerData(player),
      navigation_(navigation),
      entityLookup_(entityLibrary),
      scene_(scene),
      timer_(timer) {
  if (objectiveSet) AddObjectives(entityLibrary, scene, *objectiveSet);
  LoadArmy(player.army());
}

// The size is tested before the tables are cleared, so an army with 33 entries throws and leaves
// the previous one in place. Loading also makes the powers ready again, because AddUnit gives them
// a new entry.
void PlayerFaction::LoadArmy(const core::PlayableArmy& army) {
  if (army.units_size() > MAX_ARMY_SIZE) {
    throw std::runtime_error(fmt::format("[PlayerFaction] Army contains more than {} units", MAX_ARMY_SIZE));
  }
  deployableUnits_.Clear();
  deployablePowers_.Clear();
  for (const core::PlayableUnit& unit : army.units()) {
    // Entries without an id are skipped here, yet they count towards the size limit.
    if (!unit.id().empty()) AddUnit(unit);
  }
}

// The tables change only after the checks have passed, so a rejected unit leaves no entry behind.
void PlayerFaction::AddUnit(const core::PlayableUnit& unit) {
  if (deployableUnits_.Find(unit.id())) {
    throw std::runtime_error(fmt::format("[PlayerFaction] Army contains duplicate unit ({0}) in army", unit.id()));
  }
  const Entity* blueprint = entityLookup_->Get(unit.id());
  if (!blueprint || IsPower(blueprint)) {
    // An unknown id can have any length, so this message shows at most 64 characters of it. The
    // other messages print ids that are known to be in the library.
    throw std::runtime_error(fmt::format("[PlayerFaction] Army contains '{:.64}', which is no known unit", unit.id()));
  }
  if (!blueprint->HasComponent<InventoryUnitComponent>()) {
    throw std::runtime_error(fmt::format("[PlayerFaction] Army contains '{}', which no player can own", unit.id()));
  }
  if (unit.level() < 0 || unit.level() > MAX_UNIT_LEVEL) {
    throw std::runtime_error(fmt::format("[PlayerFaction] Army contains '{}' at level {}", unit.id(), unit.level()));
  }
  // Armies come from players, and the library may contain incomplete blueprints that only serve as bases for others.
  DataCheck check("army", entityLookup_);
  check.CheckSpawned(*blueprint);
  check.ThrowErrors("[PlayerFaction]");

  deployableUnits_.Insert(unit.id(), {GetDeployAmount(blueprint), unit.level()});
  // The power depends on the rank, and the rank on the level, so the same unit may bring another
  // power, or none, at a different level. Time 0 means that the power has no cooldown to wait for
  // at the start.
  const std::optional<std::string> power = GetPower(blueprint, GetRank(blueprint, unit.level()));
  if (power && !power->empty()) deployablePowers_.Insert(*power, {unit.level(), 0});
}

std::vector<std::string> PlayerFaction::DeployableUnits() const { return GetKeys(deployableUnits_); }

std::vector<std::string> PlayerFaction::DeployablePowers() const { return GetKeys(deployablePowers_); }

// An id that is no power of this army gets the shared unit time, even if the army doesn't contain
// it. That is why CanDeploy tests ManagesDeploymentFor first.
Fixed PlayerFaction::GetNextDeploymentTime(const std::string& entityId) const {
  const PowerInfo* power = deployablePowers_.Find(entityId);
  return power ? power->NextDeploymentTime : nextUnitDeploymentTime_;
}

// Changes the time that is left, not the absolute end time. At time 50 with an end time of 60, a
// change that halves the cooldown turns 10 into 5, and the new end time is 55.
template <class Change>
void PlayerFaction::ChangeRemainingCooldown(Change change) {
  // MinValue marks that no unit was deployed yet. It is no real end time, and subtracting the
  // current time from it would leave the range of Fixed.
  if (nextUnitDeploymentTime_ == Fixed::MinValue) return;
  const Fixed now = timer_->CurrentTime();
  nextUnitDeploymentTime_ = now + change(nextUnitDeploymentTime_ - now);
}

// Adjusts the running cooldown now and stores the modifier for later ones. The pointer isn't
// owned, so the modifier must stay alive until it is unregistered.
void PlayerFaction::RegisterCooldownModifier(const ICooldownModifier* modifier) {
  ChangeRemainingCooldown([&](Fixed cooldown) { return modifier->AddModifier(cooldown); });
  cooldownModifiers_.push_back(modifier);
}

void PlayerFaction::UnRegisterCooldownModifier(const ICooldownModifier* modifier) {
  const auto found = std::find(cooldownModifiers_.begin(), cooldownModifiers_.end(), modifier);
  // A modifier that isn't registered must not be removed from the cooldown, because it was never
  // added to it.
  if (found == cooldownModifiers_.end()) return;
  cooldownModifiers_.erase(found);
  ChangeRemainingCooldown([&](Fixed cooldown) { return modifier->RemoveModifier(cooldown); });
}

// Applies the modifiers in the order of their registration, which can affect the result: 10
// doubled and then raised by 3 is 23, but the other way round it is 26.
Fixed PlayerFaction::AddAllModifiers(Fixed cooldown) const {
  for (const ICooldownModifier* modifier : cooldownModifiers_) cooldown = modifier->AddModifier(cooldown);
  return cooldown;
}

int32_t PlayerFaction::GetLevel(const Entity* blueprint) const {
  const std::string& id = blueprint->UID();
  if (!ManagesDeploymentFor(id)) throw std::out_of_range("[PlayerFaction] Not in the army: " + id);
  const PowerInfo* power = deployablePowers_.Find(id);
  // What isn't a power must be a unit after the test above, so this Find can't return null.
  return power ? power->Level : deployableUnits_.Find(id)->Level;
}

bool PlayerFaction::ManagesDeploymentFor(const std::string& entityId) const {
  return deployableUnits_.Find(entityId) || deployablePowers_.Find(entityId);
}

bool PlayerFaction::CanDeploy(const std::string& entityId, Fixed time) const {
  // The end time itself counts as ready. Before the first unit deployment that time is MinValue,
  // so units in the army pass at once.
  return ManagesDeploymentFor(entityId) && GetNextDeploymentTime(entityId) <= time;
}

const Entity* PlayerFaction::RequireDeployable(const std::string& entityId, const char* action) const {
  const Fixed now = timer_->CurrentTime();
  if (CanDeploy(entityId, now)) return entityLookup_->Get(entityId);
  throw std::runtime_error(fmt::format(
      "[PlayerFaction] Unable to {} entity: '{}' at time '{}', either still cooling down or not in the army", action,
      entityId, now.ToString("0.00")));
}

bool PlayerFaction::HasRoomFor(const std::string& entityId, const Fixed3& position) {
  const Entity* blueprint = entityLookup_->Get(entityId);
  if (IsPower(blueprint)) return true;
  const Fixed radius = GetDeployRadius(blueprint);
  const int64_t gridVersion = navigation_->Grid().Version();
  // A search that fails has tried every cell, so it would fail from any other position and for anything larger too.
  if (failedSearch_ && failedSearch_->GridVersion == gridVersion && failedSearch_->Radius <= radius) return false;
  try {
    DeployArea.GetSpawnPoint(position.XZ(), blueprint, navigation_);
    return true;
  } catch (const NoDeploySpaceError&) {
    failedSearch_ = {radius, gridVersion};
    return false;
  }
}

void PlayerFaction::Deploy(const std::string& entityId, const Fixed3& position) {
  const Entity* blueprint = RequireDeployable(entityId, "deploy");
  // Read before the tables change: deploying the last of a unit removes its entry, and GetLevel
  // would throw after that.
  const int32_t level = GetLevel(blueprint);
  const Fixed cooldown = GetDeployCooldown(blueprint, level);
  // This search may throw, so it comes before the spawn and before the army and the cooldowns
  // change.
  const Fixed2 point = DeployArea.GetSpawnPoint(position.XZ(), blueprint, navigation_);
  SpawnGroup(scene_, blueprint, point, [&](Entity* entity) {
    SetRuntimeLevel(entity, level);
    SetFaction(entity, this);
  });

  const Fixed now = timer_->CurrentTime();
  // A power keeps its entry and starts its own cooldown, to which no modifiers apply.
  if (PowerInfo* power = deployablePowers_.Find(entityId)) {
    power->NextDeploymentTime = now + cooldown;
    RemovePreview(entityId);
  } else {
    UnitInfo* unit = deployableUnits_.Find(entityId);
    // An amount of 3 goes to 2, then to 1, and the third deployment removes the entry.
    if (unit->Amount > 1) {
      --unit->Amount;
    } else {
      deployableUnits_.Remove(entityId);
    }
    nextUnitDeploymentTime_ = now + AddAllModifiers(cooldown);
    // The cooldown that just started holds for the other units too, so their previews go as well.
    RemoveAllUnitPreviews();
  }
  EntityDeployed.Raise(entityId, position);
}

// An existing preview can still be moved once the limit is reached. Preview itself doesn't test
// the limit, so ask here first.
bool PlayerFaction::CanPreview(const std::string& entityId) const {
  if (HasPreview(entityId)) return true;
  return previewsCreated_ < MAX_PREVIEWS_PER_MATCH && GetPreviewGraphic(entityLookup_->Get(entityId));
}

void PlayerFaction::Preview(const std::string& entityId, const Fixed3& position) {
  const Entity* blueprint = RequireDeployable(entityId, "preview-deploy");
  Entity* preview = RequirePreviewForEntity(entityId, GetLevel(blueprint));
  // Only clamps the point, without the search for free space that Deploy does, so the unit may end
  // up elsewhere.
  const Fixed2 point = DeployArea.Clamp(position.XZ(), blueprint);
  // Turns the preview about the vertical axis, by the angle between Fixed2::Down and the direction
  // from the origin to its point.
  SetTransform(preview, point.X0Y(), {0, Fixed2::SignedAngle(Fixed2::Down, point.Normalized()), 0});
}

// Returns the existing preview if there is one, and then ignores `level`: that is set only on
// creation.
Entity* PlayerFaction::RequirePreviewForEntity(const std::string& entityId, int32_t level) {
  for (const auto& [id, preview] : previewEntities_) {
    if (id == entityId) return preview;
  }
  const std::optional<std::string> graphic = GetPreviewGraphic(entityLookup_->Get(entityId));
  if (!graphic) throw std::invalid_argument("[PlayerFaction] No 'PreviewGraphicComponent' on entity: " + entityId);
  Entity* preview = scene_->SpawnEmpty([&](Entity* entity) {
    auto* info = entity->AddComponent<PreviewInfoComponent>();
    info->SetIsPreviewFor(entityId);
    info->SetLevel(level);
    info->SetFactionID(Identifier());
    SetGraphic(entity, *graphic);
  });
  previewEntities_.emplace_back(entityId, preview);
  // Counts creations and isn't lowered by a removal: preview, cancel and preview again uses up
  // two.
  ++previewsCreated_;
  return preview;
}

bool PlayerFaction::HasPreview(const std::string& entityId) const {
  return std::any_of(previewEntities_.begin(), previewEntities_.end(),
                     [&](const auto& preview) { return preview.first == entityId; });
}

template <class Predicate>
void PlayerFaction::RemovePreviews(Predicate isMeant) {
  // Goes backwards, so that erasing an entry doesn't shift those still to be visited. With an
  // empty list the loop ends before the unsigned index is used.
  for (size_t i = previewEntities_.size(); i-- > 0;) {
    const auto [id, preview] = previewEntities_[i];
    if (!isMeant(id)) continue;
    preview->Dispose();
    previewEntities_.erase(previewEntities_.begin() + static_cast<std::ptrdiff_t>(i));
  }
}

void PlayerFaction::RemovePreview(const std::string& entityId) {
  RemovePreviews([&](const std::string& id) { return id == entityId; });
}

void PlayerFaction::RemoveAllUnitPreviews() {
  // Previews of powers stay, because a unit's deployment doesn't affect their cooldowns.
  RemovePreviews([this](const std::string& id) { return IsUnit(entityLookup_->Get(id)); });
}

}  // namespace game
