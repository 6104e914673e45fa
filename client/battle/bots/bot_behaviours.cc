/*
 * Picks a bot's next move from the state of the match. Each behaviour checks its timer first, then
 * looks for something to act with and for a target, and returns an action or null. The repeating
 * timers advance only when an action is returned, so a fruitless search can be repeated on the
 * next call. All behaviours of a bot draw from the one generator in `BotContext`, so an added,
 * dropped or moved draw changes the decisions after it.
 */
#include "client/battle/bots/bot_behaviours.h"

#include <algorithm>

#include "master_data/bot_generation.h"
#include "simulation/combat/aim_group_component.h"
#include "simulation/combat/area_targetter_component.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/type_cache.h"
#include "simulation/match/game_model.h"
#include "simulation/match/player_faction.h"

namespace game {
namespace {

using RNGUtils::RandomBetween;

// In seconds of match time.
constexpr Fixed MIN_AIM_INTERVAL = 3;
constexpr Fixed EASY_INITIAL_WAIT = 15;
constexpr Fixed HARD_INITIAL_WAIT = 2;

constexpr Fixed ONE_AND_A_HALF = Fixed::One + Fixed::Half;

/// The shortest wait, or up to half as long again.
Fixed DrawWait(BotContext* bot, Fixed shortest) {
  // A `shortest` of 2 gives a wait between 2 and 3.
  return shortest * RandomBetween(bot->Random, Fixed::One, ONE_AND_A_HALF);
}

/// Keeps the candidate with the highest weight. The last of equals wins, and a negative weight never does.
class HeaviestCandidate {
 public:
  void Offer(const Entity* candidate, Fixed weight) {
    if (weight < weight_) return;
    winner_ = candidate;
    weight_ = weight;
  }
  const Entity* Winner() const { return winner_; }

 private:
  const Entity* winner_ = nullptr;
  // Starts at zero, which is what bars negative weights.
  Fixed weight_;
};

template <class Visitor>
void VisitOpponents(const Faction& faction, Visitor visit) {
  for (const Faction* opposing : faction.OpposingFactions()) {
    for (const Entity* member : *opposing) visit(member);
  }
}

bool IsWorthAttacking(const Entity* entity) { return IsUnit(entity) || IsQuantumGate(entity); }

const Entity* GetNearestTarget(const Faction& faction, const Fixed3& position) {
  const Entity* nearest = nullptr;
  Fixed nearestDistance = Fixed::MaxValue;
  VisitOpponents(faction, [&](const Entity* opponent) {
    if (!IsWorthAttacking(opponent)) return;
    // Squared distances sort like real ones, so no root is needed.
    const Fixed distance = (GetPosition(opponent) - position).SqrMagnitude();
    // Of equally near opponents the first one stays, unlike in `HeaviestCandidate`.
    if (distance >= nearestDistance) return;
    nearest = opponent;
    nearestDistance = distance;
  });
  return nearest;
}

}  // namespace

std::unique_ptr<IBotAction> AimZozizEnginesBotBehaviour::Execute(const GameModel& model) {
  const Fixed now = model.CurrentTime();
  if (now - lastAimTime_ < MIN_AIM_INTERVAL) return nullptr;
  const PlayerFaction& faction = *model.GetPlayerFaction(bot_->FactionIdentifier);
  for (const Entity* member : faction) {
    const auto* group = member->TryGetComponent<AimGroupComponent>();
    if (!group || group->IsDamaging()) continue;
    const Entity* target = GetNearestTarget(faction, GetPosition(member));
    if (!target) continue;
    lastAimTime_ = now;
    return std::make_unique<AimBotAction>(bot_->Recorder, bot_->Random, member->UID(), GetAimTarget(target));
  }
  return nullptr;
}

// The wait is drawn once, on construction. At difficulty 0 it is 15 to 22.5 seconds, at 0.5 it is
// 8.5 to 12.75, and at 1 it is 2 to 3.
UsePowersBotBehaviour::UsePowersBotBehaviour(BotContext* bot)
    : bot_(bot),
      initialDeployTime_(DrawWait(bot, Fixed::Lerp(EASY_INITIAL_WAIT, HARD_INITIAL_WAIT, bot->Difficulty))) {}

std::unique_ptr<IBotAction> UsePowersBotBehaviour::Execute(const GameModel& model) {
  const Fixed now = model.CurrentTime();
  const PlayerFaction& faction = *model.GetPlayerFaction(bot_->FactionIdentifier);
  // One opposing faction with units in the scene is enough to go on.
  if (now < initialDeployTime_ || std::ranges::none_of(faction.OpposingFactions(), &Faction::HasUnitsInScene)) {
    return nullptr;
  }
  for (const std::string& id : faction.DeployablePowers()) {
    if (!faction.CanDeploy(id, now)) continue;
    const Entity* target = GetTarget(faction, *model.EntityLibrary().Get(id));
    // A power without a target doesn't hold up those after it in the list.
    if (!target) continue;
    return std::make_unique<DeployBotAction>(bot_->Recorder, bot_->Random, id, GetPosition(target), faction.DeployArea,
                                             bot_->ShowsPreviews);
  }
  return nullptr;
}

const Entity* UsePowersBotBehaviour::GetTarget(const PlayerFaction& faction, const Entity& power) {
  const auto* area = power.TryGetComponent<AreaTargetterComponent>();
  if (!area) return nullptr;
  const std::string& filterName = area->Stored().scomponentfilter();
  const ComponentType* filter = TypeCache::Get(filterName);
  HeaviestCandidate best;
  const auto offer = [&](const Entity* candidate) {
    // An empty filter name lets everyone through. Weights are drawn only for candidates that pass,
    // so the filter also affects how many draws are taken.
    if (filterName.empty() || candidate->HasComponent(filter)) best.Offer(candidate, DrawWeight(candidate));
  };
  if (area->Stored().faction() == core::Opponent) {
    VisitOpponents(faction, offer);
  } else {
    for (const Entity* member : faction) offer(member);
  }
  return best.Winner();
}

// The weights form bands that don't overlap: 1.5 to 3 for heroes, 1 for melee and ranged units, 0
// for the rest, and -1 for fortress pieces, which `HeaviestCandidate` refuses. So a hero beats all
// others, and chance decides only between heroes. A fortress piece returns before any draw.
Fixed UsePowersBotBehaviour::DrawWeight(const Entity* candidate) {
  if (IsFortressPiece(candidate)) return -1;
  if (IsHero(candidate)) return RandomBetween(bot_->Random, ONE_AND_A_HALF, Fixed(3));
  bot_->Random.Value();  // every other candidate takes a draw too, though its weight is fixed
  return IsMeleeUnit(candidate) || IsRangedUnit(candidate) ? 1 : 0;
}

std::unique_ptr<IBotAction> DeployUnitBotBehaviour::Execute(const GameModel& model) {
  const Fixed now = model.CurrentTime();
  if (now < nextDeployTime_) return nullptr;
  const PlayerFaction& faction = *model.GetPlayerFaction(bot_->FactionIdentifier);
  const Entity* unit = DrawUnit(faction, model);
  const Entity* target = unit ? DrawTarget(faction) : nullptr;
  // The timer is still untouched here, though `DrawUnit` may already have used up random draws.
  if (!target) return nullptr;
  // The draws run in a fixed order: unit, target, wait, point, and then the preview time inside
  // the action.
  nextDeployTime_ = now + DrawWait(bot_, GetDeployInterval(bot_->Difficulty));
  const Fixed3 point = GetDeployPoint(faction.DeployArea, unit, target);
  return std::make_unique<DeployBotAction>(bot_->Recorder, bot_->Random, unit->UID(), point, faction.DeployArea,
                                           bot_->ShowsPreviews);
}

const Entity* DeployUnitBotBehaviour::DrawUnit(const PlayerFaction& faction, const GameModel& model) {
  HeaviestCandidate best;
  for (const std::string& id : faction.DeployableUnits()) {
    if (!faction.CanDeploy(id, model.CurrentTime())) continue;
    const Entity* unit = model.EntityLibrary().Get(id);
    // Heroes draw from 0.25 to 1 and the others from 0 to 1, so a hero is favoured but not
    // certain.
    best.Offer(unit, RandomBetween(bot_->Random, IsHero(unit) ? Fixed::One / 4 : Fixed(0), Fixed::One));
  }
  return best.Winner();
}

const Entity* DeployUnitBotBehaviour::DrawTarget(const PlayerFaction& faction) {
  HeaviestCandidate best;
  VisitOpponents(faction, [&](const Entity* opponent) {
    // All draw from the same range, so no target is preferred.
    if (IsWorthAttacking(opponent)) best.Offer(opponent, bot_->Random.Value());
  });
  return best.Winner();
}

Fixed3 DeployUnitBotBehaviour::GetDeployPoint(const DeploymentArea& area, const Entity* unit, const Entity* target) {
  RNG& random = bot_->Random;
  if (IsRangedUnit(unit)) {
    // Two statements fix which value is drawn first. C++ leaves the order open for the arguments
    // of a call.
    const Fixed distFrac = random.Value();
    const Fixed angleFrac = random.Value();
    return GetDeployPoint(area, distFrac, angleFrac);
  }
  if (IsZozizEngine(unit)) {  // far back and to the side, out of the way of the fighting
    // Fraction 0 is the outer edge: with radii from 4 to 10, a third gives 8, so the engine lands
    // between 8 and 10.
    const Fixed distFrac = RandomBetween(random, Fixed(0), Fixed::One / 3);
    const Fixed angleFrac = RandomBetween(random, Fixed::Half + Fixed::One / 3, 1 - Fixed::One / 10);
    return GetDeployPoint(area, distFrac, angleFrac);
  }
  const Fixed x = RandomBetween(random, Fixed(-1), Fixed::One);
  const Fixed y = RandomBetween(random, Fixed(-1), Fixed::One);
  // Clamping comes last, because the target or the random offset may put the point outside the
  // area.
  return area.Clamp(GetPosition(target).XZ() + Fixed2(x, y), unit).X0Y();
}

Fixed3 DeployUnitBotBehaviour::GetDeployPoint(const DeploymentArea& area, Fixed distFrac, Fixed angleFrac) {
  const Fixed radius = Fixed::Lerp(area.MaxRadius, area.MinRadius, distFrac);
  // With a `MaxAngle` of 60, an `Angle` of 40 and a fraction of 0.9, the spread is 100 * 0.5 * 0.9
  // = 45.
  const Fixed spread = (area.MaxAngle + area.Angle) * Fixed::Half * angleFrac;
  // The side takes a draw of its own: 0.2 gives -1, and 0.8 gives 1.
  const Fixed side = Fixed::Sign(bot_->Random.Value() - Fixed::Half);
  return (Fixed2::Down.Rotate(area.OffsetAngle + spread * side) * radius).X0Y();
}

}  // namespace game
