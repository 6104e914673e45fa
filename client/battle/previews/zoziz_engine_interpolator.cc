/*
 * Turns each update of an engine's component into what its graphic shows, with aim and cooldown
 * read from its group. SetValue stores position and radius, finds the group, aims the shown engine
 * and then shows it. For a selected group it also has the group simulate its shots, while
 * SimulateShot aims again and runs the flight on the model it is given. The last cooldown is kept
 * between updates, since a rise in it marks a shot.
 */
#include "client/battle/previews/zoziz_engine_interpolator.h"

#include <algorithm>

#include "client/battle/previews/aim_group_interpolator.h"
#include "client/battle/view/faction_interpolator.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/graphics_interpolator.h"
#include "engine/math/scalars.h"
#include "simulation/abilities/status_effects.h"
#include "simulation/configuration/game_config.h"

namespace game {
namespace {

/// A stunned engine holds up its whole group, whose cooldown starts again without a shot.
bool IsHeldUp(const AimGroupInterpolator& group) {
  return std::ranges::any_of(group.Members(), [](const ZozizEngineInterpolator* member) {
    return member->ViewItem().HasComponent<StunnedComponent>();
  });
}

}  // namespace

ZozizEngineInterpolator::ZozizEngineInterpolator(GameView& view, GameViewItem& viewItem)
    : BaseInterpolator(view, viewItem), factionInterpolator_(viewItem.GetInterpolator<FactionInterpolator>()) {
  auto& graphics = viewItem.GetInterpolator<GraphicsInterpolator>();
  graphics.GraphicLoaded.Subscribe<&ZozizEngineInterpolator::OnGraphicLoaded>(this);
}

void ZozizEngineInterpolator::OnGraphicLoaded(GraphicsInterpolator& graphics) {
  shown_.FindVisualizers(*graphics.Graphic());
}

bool ZozizEngineInterpolator::IsWithinPairDistance(const Fixed3& position, Fixed radius) const {
  // The gap is measured between the rims: centres 10 apart with radii 2 and 3 leave 5. A gap equal
  // to the maximum still counts.
  return (position_ - position).Magnitude() - (radius_ + radius) <= View().Config().MaxPairDistance();
}

void ZozizEngineInterpolator::SimulateShot(const AimGroupInterpolator& group, GameModel& model) {
  const ZozizEngineComponent* value = LastKnownValue();
  if (!value || !group.AimTarget() || !factionInterpolator_.IsFactionKnown()) return;
  // This may come before its own update in the frame.
  shown_.Aim(*value, value->Position(), *group.AimTarget(), group);
  shown_.SimulateFlight(model, factionInterpolator_.FactionID());
}

void ZozizEngineInterpolator::SetValue(const ZozizEngineComponent& value) {
  position_ = value.Position();
  radius_ = value.Radius();
  // An engine that joins a group takes over its cooldown, and that is no shot.
  if (aimGroupID_ != value.AimGroupID()) lastRemainingCooldown_ = Fixed::MaxValue;
  // Assigned only after the comparison above, which needs the old ID.
  aimGroupID_ = value.AimGroupID();
  const GameViewItem* groupItem = View().GetViewItem(aimGroupID_);
  auto* group = groupItem ? groupItem->TryGetInterpolator<AimGroupInterpolator>() : nullptr;
  if (!group) return;

  shown_.SetTrajectoriesActive(group->Component() &&
                               std::ranges::count(group->Component()->MemberIDs(), ViewItem().ID) > 0);
  firing_ = group->Firing();
  const Fixed remaining = group->RemainingCooldown();
  // A cooldown that went up has started again: from 0.2 to 3 counts as a shot, from 3 to 2.9 does
  // not.
  const bool fired = remaining > lastRemainingCooldown_ && !IsHeldUp(*group);
  if (group->Component()) lastRemainingCooldown_ = remaining;  // a new group has none until it is shown
  // With 1 left of 4, the progress is 1 - 0.25 = 0.75. A total of zero can't be divided by, so the
  // previous progress stays.
  if (group->TotalCooldown() > 0) reloadProgress_ = 1 - Clamp01(static_cast<float>(remaining / group->TotalCooldown()));

  if (group->AimTarget() && factionInterpolator_.IsFactionKnown()) {
    shown_.Aim(value, position_, *group->AimTarget(), *group);
    if (group->Selected()) group->SimulateShots();
    // If the engine's last aim is older than its group's, its impact belongs to an earlier aim and
    // is withheld.
    const bool hasCaughtUp = value.LastAimTime() >= group->LastAimTime();
    impactPoint_ = firing_ && hasCaughtUp ? value.LastImpactPosition() : std::nullopt;
  }
  shown_.Show(View(), group->Selected(), group->BatterySize(), fired, reloadProgress_);
}

/// Its graphic may stay for a while, to fall apart.
void ZozizEngineInterpolator::OnDeactivate() {
  firing_ = false;
  impactPoint_.reset();
  shown_.SetTrajectoriesActive(false);
}

}  // namespace game
