/*
 * Gives entities a floating health bar and sorts the bars by distance. `HudHealthVisualizer`
 * watches each `HealthInterpolator` until its data has a transform and a type of bar, then makes a
 * bar and connects it directly to the interpolator. From then on `SetHealth` updates the bar's
 * look and `OnLateFrame` its place. A bar destroys itself, and the visualizer drops the dead
 * reference when it next sorts.
 */
#include "client/battle/hud/displays/health_bars.h"

#include <algorithm>

#include "client/battle/input/world_marker.h"
#include "client/battle/runner/game_facade.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/graphic_parts.h"
#include "client/toolkit/buttons/haptic_feedback.h"
#include "engine/animation/animator.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "engine/canvas/layout_element.h"
#include "engine/canvas/rect_transform.h"
#include "engine/graphics/camera.h"
#include "engine/scene/instantiate.h"
#include "engine/text/label.h"

namespace game {
namespace {

/// A soldier who is nearly dead doesn't show an empty bar.
constexpr float MIN_FILL = 0.08f;

}  // namespace

void HealthBarSettings::Describe(Fields& fields) {
  fields.Add("barSize", BarSize);
  fields.Add("lift", Lift);
  fields.Add("levelTextSize", LevelTextSize);
  fields.Add("levelBackgroundLocal", LevelBackgroundLocal);
  fields.Add("levelBackgroundOpponent", LevelBackgroundOpponent);
  fields.Add("healthFillLocal", HealthFillLocal);
  fields.Add("healthFillOpponent", HealthFillOpponent);
}

void HudUnitHealthBar::Describe(Fields& fields) {
  fields.Add("healthBarRoot", healthBarRoot_);
  fields.Add("healthbarSizer", healthbarSizer_);
  fields.Add("healthBarFill", healthBarFill_);
  fields.Add("levelBackground", levelBackground_);
  fields.Add("levelText", levelText_);
  fields.Add("critical", critical_);
  fields.Add("critAnimator", critAnimator_);
  fields.Add("settingsUnit", settingsUnit_);
  fields.Add("settingsConstruct", settingsConstruct_);
  fields.Add("settingsChosen", settingsChosen_);
  fields.Add("settingsGate", settingsGate_);
}

void HudUnitHealthBar::SetHealth(const HealthVisualizationData& data) {
  if (data.Health <= 0) {
    // The two enumerations list the same kinds, but the stored one begins with "Nothing".
    if (data.HapticFeedbackType != core::HealthComponent::Nothing) {
      HapticFeedback::Impact(static_cast<HapticFeedbackKind>(data.HapticFeedbackType - 1));
    }
    // The bar is gone after this, so nothing below may run.
    return Owner().DestroyImmediate();
  }
  // Compares with the previous data, so it has to come before the assignment below. The parts only
  // hear of a view item when it changes.
  if (data.ViewItem != data_.ViewItem) {
    for (const auto& part : GetComponentsInChildren<IViewItemInteractor>(Inactive::Include)) {
      part->SetViewItem(data.ViewItem);
    }
  }
  // Has to be stored before `GetSettings` and `Apply`, which read the type and the faction from
  // it.
  data_ = data;

  const bool hasBar = data.Type != core::HealthComponent::None;
  healthBarRoot_->SetActive(hasBar);
  critical_->SetActive(hasBar);
  if (!hasBar) return;
  healthbarSizer_->Owner().SetActive(data.Health < 1 || data.Type == core::HealthComponent::QuantumGate);
  Apply(GetSettings());
  levelText_->SetText(std::to_string(data.Level));
  // A health of 0.03 is drawn as 0.08, while 0.5 stays as it is.
  healthBarFill_->SetFillAmount(std::max(data.Health, MIN_FILL));
  if (data.Critical && Owner().IsActive()) critAnimator_->SetTrigger("Critical");
}

// `OnLateFrame` asks in each frame, even when the type is `None`, so every type without a case of
// its own gets the settings for units.
const HealthBarSettings& HudUnitHealthBar::GetSettings() const {
  switch (data_.Type) {
    case core::HealthComponent::Hero:
      return settingsChosen_;
    case core::HealthComponent::QuantumGate:
      return settingsGate_;
    case core::HealthComponent::Construct:
      return settingsConstruct_;
    default:
      return settingsUnit_;
  }
}

void HudUnitHealthBar::Apply(const HealthBarSettings& settings) {
  healthbarSizer_->SetPreferred(settings.BarSize);
  healthBarFill_->SetSprite(data_.LocalFaction ? settings.HealthFillLocal : settings.HealthFillOpponent);
  levelText_->SetFontSize(settings.LevelTextSize);
  const Ref<Sprite>& badge = data_.LocalFaction ? settings.LevelBackgroundLocal : settings.LevelBackgroundOpponent;
  levelBackground_->SetSprite(badge);
  levelBackground_->Owner().SetActive(static_cast<bool>(badge));
  // Borders of 12 on the left and 14 on the right make a badge 26 wide.
  if (badge) GetRectTransform(*levelBackground_).SetSizeWithCurrentAnchors(HORIZONTAL, badge->Border().Sum().x);
}

void HudUnitHealthBar::OnLateFrame() {
  // Covers an entity that goes away without its health reaching 0.
  if (!data_.Transform) return Owner().DestroyImmediate();
  // Over what is seen. In a crowd, the entities shiver and their graphics don't; see `SoftFollow`.
  const auto* graphics = data_.ViewItem ? data_.ViewItem->TryGetInterpolator<GraphicsInterpolator>() : nullptr;
  // Without a graphic, the bar follows the entity's own transform.
  const bool isSeen = graphics && graphics->Graphic();
  const Vector3 foot = isSeen ? graphics->Graphic()->GetTransform().Position() : data_.Transform->Position();
  if (const Ref<Camera> camera = Camera::Main()) {
    PlaceOverWorldPoint(GetRectTransform(*this), *camera, foot + WORLD_UP * (data_.Offset + GetSettings().Lift));
  }
}

void HudHealthVisualizer::Describe(Fields& fields) {
  fields.Add("healthBarTemplate", healthBarTemplate_);
  fields.Add("container", container_);
}

void HudHealthVisualizer::OnMatchFound() {
  game_->View().OnInterpolatorsAdded<HealthInterpolator>(
      this, [this](HealthInterpolator& interpolator) { TrackHealthInterpolator(interpolator); });
}

// Tries with the present data first. If that lacks a transform or a type of bar, each later change
// tries again until a bar is made.
void HudHealthVisualizer::TrackHealthInterpolator(HealthInterpolator& interpolator) {
  // Each entity gets at most one bar, which then listens for itself until it is destroyed.
  const auto createBar = [this, source = Ref(&interpolator)](const HealthVisualizationData& data) {
    if (!data.Transform || data.Type == core::HealthComponent::None) return;
    // Without this, each further change would make one more bar for the same entity.
    source->Changed.UnsubscribeAll(this);
    const Ref<HudUnitHealthBar> bar = CreateBar();
    for (const auto& part : bar->GetComponentsInChildren<IViewItemInteractor>(Inactive::Include)) {
      part->SetViewItem(data.ViewItem);
    }
    source->Changed.Subscribe<&HudUnitHealthBar::SetHealth>(bar.Get());
    // A mine that goes off still has health, and its remains keep the anchor for seconds.
    source->Deactivated.Subscribe(bar.Get(), [bar](IGameItemInterpolator&) { bar->Owner().DestroyImmediate(); });
    // Gives the bar the data that led to it. If the health is already 0, the bar destroys itself
    // right here.
    bar->SetHealth(data);
  };
  // Subscribes before the direct call, because a successful call removes the subscription. In the
  // other order it would remain, and the next change would make a second bar.
  interpolator.Changed.Subscribe(this, createBar);
  createBar(interpolator.Data());
}

Ref<HudUnitHealthBar> HudHealthVisualizer::CreateBar() {
  const Ref<SceneObject> object = Instantiate(*healthBarTemplate_, container_.Get());
  object->GetTransform().SetLocalPosition({-99999, -99999, 0});  // until it has placed itself
  return bars_.emplace_back(object->GetComponent<HudUnitHealthBar>());
}

void HudHealthVisualizer::OnFrame() {
  // Sorting at 10.0 seconds puts the next one at 10.2, so the frames between them cost only this
  // comparison.
  if (Time().GameTime() < nextSortTime_) return;
  nextSortTime_ = Time().GameTime() + SORT_INTERVAL;
  SortHealthBars();
}

void HudHealthVisualizer::SortHealthBars() {
  // Has to come before the sort, which reads the transform of each bar without a check.
  std::erase_if(bars_, [](const Ref<HudUnitHealthBar>& bar) { return !bar || !bar->Data().Transform; });
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  const auto distance = [eye = camera->GetTransform().Position()](const Ref<HudUnitHealthBar>& bar) {
    return glm::distance(bar->Data().Transform->Position(), eye);
  };
  // The farthest comes first, since later siblings are drawn over earlier ones. Distances of 10,
  // 30 and 20 become 30, 20, 10, and the nearest ends on top.
  std::sort(bars_.begin(), bars_.end(), [&](const auto& a, const auto& b) { return distance(a) > distance(b); });
  for (size_t i = 0; i < bars_.size(); ++i) {
    // Leaves bars alone that are already in place, so an unchanged order doesn't touch the scene.
    if (bars_[i]->Owner().SiblingIndex() != i) bars_[i]->Owner().SetSiblingIndex(i);
  }
}

}  // namespace game
