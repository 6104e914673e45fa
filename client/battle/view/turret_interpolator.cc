#include "client/battle/view/turret_interpolator.h"

#include <utility>

#include "client/battle/view/game_view_item.h"
#include "engine/math/scalars.h"

namespace game {

namespace {

float ToTurretDegrees(Fixed radians) { return glm::degrees(static_cast<float>(radians)); }

}  // namespace

TurretInterpolator::TurretInterpolator(GameView& view, GameViewItem& viewItem)
    : BaseInterpolator(view, viewItem),
      visualizers_(*this, viewItem.GetInterpolator<GraphicsInterpolator>(), Inactive::Skip),
      progressVisualizers_(*this, viewItem.GetInterpolator<GraphicsInterpolator>(), Inactive::Skip) {}

void TurretInterpolator::SetValue(const TurretComponent& value) {
  const float yaw = ToTurretDegrees(value.Yaw());
  const float pitch = ToTurretDegrees(value.Pitch());
  visualizers_.ForEach([&](auto& shown) { shown.UpdateVisuals(yaw, pitch, false); });
  UpdateReloadProgress(static_cast<float>(value.RemainingCooldown()), value);
}

void TurretInterpolator::Interpolate(const TurretComponent& before, const TurretComponent& after, float delta) {
  const float yaw = LerpAngle(ToTurretDegrees(before.Yaw()), ToTurretDegrees(after.Yaw()), delta);
  const float pitch = LerpAngle(ToTurretDegrees(before.Pitch()), ToTurretDegrees(after.Pitch()), delta);

  const auto from = static_cast<float>(before.RemainingCooldown());
  const auto to = static_cast<float>(after.RemainingCooldown());
  const float remaining = to > from ? to : Lerp(from, to, delta);
  const bool fired = remaining > std::exchange(lastRemainingCooldown_, remaining);

  visualizers_.ForEach([&](auto& shown) { shown.UpdateVisuals(yaw, pitch, fired); });
  UpdateReloadProgress(remaining, after);
}

void TurretInterpolator::UpdateReloadProgress(float remaining, const TurretComponent& state) {
  const auto cooldown = static_cast<float>(state.Cooldown());
  const float progress = cooldown > 0 ? 1 - Clamp01(remaining / cooldown) : 1;
  progressVisualizers_.ForEach([&](auto& shown) {
    shown.SetIsAttacking(state.IsAttacking());
    shown.SetProgress(state.IsAttacking() ? progress : 0);
  });
}

}  // namespace game
