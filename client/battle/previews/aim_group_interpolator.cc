/*
 * Shows an aim group from two sources: the local player's commands, which PreviewCommand applies
 * at once, and the component's values, which SetValue receives. After the first local
 * StartAimCommand the target no longer follows the component, and the firing state does so only
 * once the input delay after a release is over. SetValue also eases the cooldown, then hands the
 * state to the visualizer and to the listeners of Changed.
 */
#include "client/battle/previews/aim_group_interpolator.h"

#include <algorithm>
#include <limits>
#include <variant>

#include "client/battle/previews/zoziz_engine_interpolator.h"
#include "client/battle/runner/game_controller.h"
#include "client/battle/view/faction_interpolator.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/graphics_interpolator.h"
#include "client/battle/view/transform_interpolator.h"
#include "client/toolkit/fixed_conversions.h"
#include "engine/core/clock.h"
#include "simulation/configuration/game_config.h"
#include "simulation/math/stored_fixed.h"

namespace game {

AimGroupInterpolator::AimGroupInterpolator(GameView& view, GameViewItem& viewItem)
    : BaseInterpolator(view, viewItem),
      transformInterpolator_(viewItem.GetInterpolator<TransformInterpolator>()),
      factionInterpolator_(viewItem.GetInterpolator<FactionInterpolator>()) {
  // The visualizer sits on the graphic, so it is null until this signal comes, and SetValue has to
  // check for it.
  viewItem.GetInterpolator<GraphicsInterpolator>().GraphicLoaded.Subscribe<&AimGroupInterpolator::OnGraphicLoaded>(
      this);
}

void AimGroupInterpolator::OnGraphicLoaded(GraphicsInterpolator& graphics) {
  visualizer_ = graphics.Graphic()->GetComponent<IAimGroupVisualizer>();
}

int32_t AimGroupInterpolator::FactionID() const { return factionInterpolator_.FactionID(); }

std::vector<ZozizEngineInterpolator*> AimGroupInterpolator::Members() const {
  std::vector<ZozizEngineInterpolator*> members;
  if (!Component()) return members;
  for (const std::string& id : Component()->MemberIDs()) {
    // An id without an item in the view is skipped, so the list can be shorter than BatterySize().
    if (GameViewItem* item = View().GetViewItem(id))
      members.push_back(&item->GetInterpolator<ZozizEngineInterpolator>());
  }
  return members;
}

int AimGroupInterpolator::BatterySize() const {
  return Component() ? static_cast<int>(Component()->MemberIDs().size()) : 1;
}

bool AimGroupInterpolator::Selected() const { return View().SelectedItem() == &ViewItem(); }

Vector3 AimGroupInterpolator::Center() const { return transformInterpolator_.Position(); }

float AimGroupInterpolator::MinDistance() const {
  return Component() ? static_cast<float>(Component()->MinDistance()) : 0;
}

float AimGroupInterpolator::MaxDistance() const {
  return Component() ? static_cast<float>(Component()->MaxDistance()) : 0;
}

float AimGroupInterpolator::GetDistance(Vector3 worldPosition) const {
  // This is also the result for a group without members, which puts it out of reach of any
  // selection.
  float nearest = std::numeric_limits<float>::max();
  for (const ZozizEngineInterpolator* member : Members()) {
    const float toCenter = glm::distance(ToVector3(member->Position()), worldPosition);
    // Negative within the member's radius. An engine of radius 2 whose center is 5 away counts as
    // 3, and so is nearer than one of radius 0.5 at 4, which counts as 3.5.
    nearest = std::min(nearest, toCenter - static_cast<float>(member->Radius()));
  }
  return nearest;
}

void AimGroupInterpolator::SimulateShots() {
  if (simulatedFrame_ == Time().FrameCount() && simulatedTarget_ == aimTarget_) return;
  simulatedFrame_ = Time().FrameCount();
  simulatedTarget_ = aimTarget_;
  // Collected first, so that the model is held only for the shots themselves.
  const std::vector<ZozizEngineInterpolator*> members = Members();
  View().GameController().ExecuteOnModel([&](GameModel& model) {
    for (ZozizEngineInterpolator* member : members) member->SimulateShot(*this, model);
  });
}

void AimGroupInterpolator::RefreshWithMembers() {
  Refresh();
  for (ZozizEngineInterpolator* member : Members()) member->Refresh();
}

void AimGroupInterpolator::PreviewCommand(const GameCommand& command) {
  if (std::holds_alternative<core::StartAimCommand>(command)) {
    receivedLocalAim_ = previewAiming_ = true;
  } else if (const auto* aim = std::get_if<core::AimCommand>(&command)) {
    aimTarget_ = ToFixed(aim->starget());
    lastAimTime_ = View().Time();
  } else if (std::holds_alternative<core::StopAimCommand>(command)) {
    // Starts the wait in FollowAim. Until it is over, the group is shown as firing whatever the
    // component says.
    releaseTime_ = View().Time();
    previewAiming_ = false;
    firing_ = true;
  }
}

void AimGroupInterpolator::SetValue(const AimGroupComponent& value) {
  // With a frame of 0.05 the factor is 0.05 * 2 = 0.1, so going from 3 towards 2 shows 2.9. When a
  // volley lifts the value from 0 to 8, easing alone would show 0.8, and the maximum below takes 8
  // instead.
  const Fixed eased =
      Fixed::Lerp(remainingCooldown_, value.RemainingCooldown(), Fixed(Time().DeltaTime() * COOLDOWN_EASE_SPEED));
  remainingCooldown_ = Fixed::Max(value.RemainingCooldown(), eased);
  totalCooldown_ = value.Cooldown();
  // Must run before the two notifications below, which pass on the aim and the firing state that
  // it updates.
  FollowAim(value);

  if (visualizer_) {
    visualizer_->UpdateVisuals({Selected(), factionInterpolator_.LocalFaction(), aimTarget_, value.MemberIDs(),
                                value.MinDistance(), value.MaxDistance()});
  }
  Changed.Raise({transformInterpolator_.Transform(), firing_, previewAiming_, Selected(), FactionID(),
                 value.GroupDamageMultiplier(), &ViewItem()});
}

void AimGroupInterpolator::FollowAim(const AimGroupComponent& value) {
  if (receivedLocalAim_) {
    // The snapshots are older than the player's commands until the input's delay has passed.
    const Fixed delay = (View().Config().Stored().inputframedelay() + 2) * View().Config().FrameDuration();
    // For example, an input delay of 4 frames that last 0.05 each gives a wait of (4 + 2) * 0.05 =
    // 0.3. Reading the component earlier could switch the firing off for a moment just after the
    // release.
    if (!previewAiming_ && View().Time() > releaseTime_ + delay) firing_ = value.Fireing();
    return;
  }
  const std::optional<Fixed3>& desired = value.DesiredTarget();
  firing_ = desired && value.Fireing();
  // The first target is taken as it is, since there is nothing to ease from. Later ones are
  // approached by a share of the remaining way, a twentieth for a frame of 0.05. Without a desired
  // target the last one stays.
  if (desired) aimTarget_ = aimTarget_ ? Fixed3::Lerp(*aimTarget_, *desired, Fixed(Time().DeltaTime())) : *desired;
}

void AimGroupInterpolator::OnDeactivate() {
  firing_ = previewAiming_ = false;
  // A selected group that is gone would go on taking the drags that should turn the camera.
  if (Selected()) View().DeselectItem(true);
}

}  // namespace game
