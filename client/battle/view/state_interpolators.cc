#include "client/battle/view/state_interpolators.h"

#include <utility>

#include "client/battle/view/game_view.h"
#include "client/toolkit/fixed_conversions.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/camera_shaker.h"
#include "engine/math/scalars.h"
#include "simulation/entities/entity_set.h"

namespace game {

void DamageInterpolator::SetValue(const DamageComponent& value) {
  if (std::exchange(shaked_, true) || value.CameraShakeIntensity() == 0 || View().IsCatchingUp()) return;
  const Ref<Camera> camera = Camera::Main();
  const Ref<CameraShaker> shaker = camera ? camera->GetComponentInParents<CameraShaker>() : nullptr;
  if (shaker) shaker->Shake(static_cast<float>(value.CameraShakeIntensity()));
}

DoorInterpolator::DoorInterpolator(GameView& view, GameViewItem& viewItem)
    : BaseInterpolator(view, viewItem),
      progressVisualizers_(*this, viewItem.GetInterpolator<GraphicsInterpolator>(), Inactive::Skip) {}

void DoorInterpolator::SetValue(const DoorComponent& value) {
  const float progress =
      Clamp01(static_cast<float>(CurrentTime() - value.CreateTime()) / static_cast<float>(value.OpenTime()));
  progressVisualizers_.ForEach([&](auto& shown) { shown.SetProgress(progress); });
}

void ObjectiveTimeInterpolator::SetValue(const ObjectiveTime& value) {
  if (!Changed.HasSubscribers() || std::exchange(previousTime_, value.Time()) == value.Time()) return;
  Changed.Raise(static_cast<float>(value.TargetTime() - value.Time()));
}

void ObjectiveDestroyGatesInterpolator::SetValue(const ObjectiveDestroyGates& value) {
  const Fixed percentage = value.PercentageCompleted();
  if (!Changed.HasSubscribers() || std::exchange(previousPercentage_, percentage) == percentage) return;
  Changed.Raise(static_cast<float>(percentage));
}

PreviewInfoInterpolator::PreviewInfoInterpolator(GameView& view, GameViewItem& viewItem)
    : BaseInterpolator(view, viewItem), graphicsInterpolator_(viewItem.GetInterpolator<GraphicsInterpolator>()) {}

void PreviewInfoInterpolator::SetValue(const PreviewInfoComponent& value) {
  inventoryEntity_ = View().Entities().Get(value.IsPreviewFor());
  factionID_ = value.FactionID();
  if (!inventoryEntity_) return;

  for (const Ref<IPreviewVisualizer>& visualizer : FindVisualizers()) {
    if (!visualizer) continue;
    visualizer->SetInventoryEntity(inventoryEntity_);
    visualizer->SetLevel(value.Level());
    visualizer->SetFactionID(factionID_);
    visualizer->SetViewItem(&ViewItem());
  }
}

void PreviewInfoInterpolator::SignalDeployStarted() {
  for (const Ref<IPreviewVisualizer>& visualizer : FindVisualizers()) {
    if (visualizer) visualizer->DeployStarted();
  }
  DeployStarted.Raise();
  deployHasStarted_ = true;
}

std::vector<Ref<IPreviewVisualizer>> PreviewInfoInterpolator::FindVisualizers() const {
  const Ref<SceneObject>& graphic = graphicsInterpolator_.Graphic();
  return graphic ? graphic->GetComponents<IPreviewVisualizer>() : std::vector<Ref<IPreviewVisualizer>>();
}

ProjectileAbsorberInterpolator::ProjectileAbsorberInterpolator(GameView& view, GameViewItem& viewItem)
    : BaseInterpolator(view, viewItem),
      hitVisualizers_(*this, viewItem.GetInterpolator<GraphicsInterpolator>(), Inactive::Include) {
  ShowOnlyChanges();
}

void ProjectileAbsorberInterpolator::SetValue(const ProjectileAbsorberComponent& value) {
  const Fixed shownUntil = std::exchange(lastTimestamp_, value.LastHitTimestamp());
  if (shownUntil == lastTimestamp_) return;
  const auto show = [this](const ProjectileAbsorberComponent& state) {
    for (const ProjectileHitData& hit : state.Hits()) {
      hitVisualizers_.ForEach([&](auto& shown) {
        shown.OnProjectileHit(ToVector3(hit.Position), ToVector3(hit.SurfaceNormal), ToVector3(hit.ImpactNormal));
      });
    }
  };
  // Each snapshot has only its own hits, and a volley leaves several between two displayed frames.
  for (const ComponentSnapshot& each : CurrentItem()->Snapshots(ShownType())) {
    const auto& earlier = *each.Get<ProjectileAbsorberComponent>();
    if (earlier.LastHitTimestamp() > shownUntil && earlier.LastHitTimestamp() < lastTimestamp_) show(earlier);
  }
  show(value);
}

}  // namespace game
