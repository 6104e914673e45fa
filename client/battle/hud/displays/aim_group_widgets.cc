/*
 * Keeps a widget over each aim group of the human player's faction. `HudAimGroupVisualizer`
 * listens to the interpolators of the game view; when a group changes, it finds or makes the
 * widget for the group's transform and hands it the height and the data. `HudAimGroupUI` gathers
 * time and aiming in `SetData`, and moves itself in `OnLateFrame` until the transform is gone. The
 * health interpolators only supply the height.
 */
#include "client/battle/hud/displays/aim_group_widgets.h"

#include <fmt/format.h>

#include <algorithm>

#include "client/battle/input/button_input_module.h"
#include "client/battle/input/world_input_module.h"
#include "client/battle/input/world_marker.h"
#include "client/battle/runner/game_facade.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/health_interpolator.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/rect_transform.h"
#include "engine/graphics/camera.h"
#include "engine/math/rotations.h"
#include "engine/scene/instantiate.h"
#include "engine/text/label.h"

namespace game {

void HudAimGroupUI::Describe(Fields& fields) {
  fields.Add("easeSpeed", easeSpeed_);
  fields.Add("bonusContentParent", bonusContentParent_);
  fields.Add("bonusLabels", bonusLabels_);
  fields.Add("selectGroupButton", selectGroupButton_);
  fields.Add("defaultContentParent", defaultContentParent_);
  fields.Add("attentionContentParent", attentionContentParent_);
  fields.Add("defaultContentBonusParent", defaultContentBonusParent_);
  fields.Add("attentionContentBonusParent", attentionContentBonusParent_);
  fields.Add("notAimedTimeThreshold", notAimedTimeThreshold_);
  fields.Add("helpContainer", helpContainer_);
}

void HudAimGroupUI::OnCreated() {
  selectGroupButton_->Owner().SetActive(false);
  selectGroupButton_->OnClick.Subscribe<&HudAimGroupUI::SelectAimGroup>(this);
}

void HudAimGroupUI::SelectAimGroup() {
  // A click after the group's item has gone does nothing.
  if (data_.ViewItem) data_.ViewItem->View().SelectItem(data_.ViewItem.Get());
}

void HudAimGroupUI::SetData(const AimGroupInterpolator::Data& data) {
  data_ = data;
  const auto multiplier = static_cast<float>(data.GroupDamageMultiplier);
  // The stored multiplier starts at -1, so the first data also writes the labels, even for a
  // multiplier of 1. After that they are only written when it changes.
  if (std::exchange(currentMultiplier_, multiplier) != multiplier) ShowBonus(multiplier);
  // Adds a whole frame on each call, so a second call within a frame would count the time twice.
  activeTime_ += Time().DeltaTime();
  // Stays true once the group has aimed or fired, so the widget doesn't call for attention again.
  aimed_ = aimed_ || data.IsAiming || data.IsFiring;
  selectGroupButton_->Owner().SetActive(!data.Selected);
  ShowAttentionContent(!aimed_ && activeTime_ > notAimedTimeThreshold_, multiplier > 1);
}

void HudAimGroupUI::SetHelpActive(bool active) {
  if (helpContainer_) helpContainer_->SetActive(active);
}

void HudAimGroupUI::ShowBonus(float multiplier) {
  if (bonusContentParent_) bonusContentParent_->SetActive(multiplier > 1);
  // A multiplier of 1.25 gives "+25%", and 1.05 gives "+05%" because the number is padded to two
  // digits.
  for (const Ref<Label>& label : bonusLabels_) label->SetText(fmt::format("+{0:02.0f}%", (multiplier - 1) * 100));
}

void HudAimGroupUI::ShowAttentionContent(bool show, bool bonus) {
  // The two flags have four combinations, and each line matches one of them, so exactly one parent
  // is active.
  defaultContentParent_->SetActive(!show && !bonus);
  attentionContentParent_->SetActive(show && !bonus);
  defaultContentBonusParent_->SetActive(!show && bonus);
  attentionContentBonusParent_->SetActive(show && bonus);
}

void HudAimGroupUI::OnLateFrame() {
  if (!data_.Transform) return Owner().DestroyImmediate();
  // The first frame takes the full share, so the widget starts at its group instead of gliding in
  // from the origin. Later, a speed of 10 and a frame of 0.02 s cover 0.2 of the remaining way.
  // The limit of 1 keeps a long frame from overshooting.
  const float share = std::exchange(initialized_, true) ? std::min(easeSpeed_ * Time().DeltaTime(), 1.0f) : 1;
  groupPosition_ = glm::mix(groupPosition_, data_.Transform->Position(), share);
  groupForward_ = Slerp(groupForward_, data_.Transform->Forward(), share);
  if (const Ref<Camera> camera = Camera::Main()) {
    PlaceOverWorldPoint(GetRectTransform(*this), *camera, groupPosition_ + WORLD_UP * Offset);
  }
}

void HudAimGroupVisualizer::Describe(Fields& fields) {
  fields.Add("aimGroupUITemplate", aimGroupUITemplate_);
  fields.Add("container", container_);
  fields.Add("worldInputModule", worldInputModule_);
  fields.Add("SetHelpActive", &HudAimGroupVisualizer::SetHelpActive);
}

void HudAimGroupVisualizer::SetHelpActive(bool active) {
  helpActive_ = active;
  for (const auto& [anchor, widget] : uiLookup_) {
    // A widget destroys itself, so its entry can outlive it until the next lookup.
    if (widget) widget->SetHelpActive(active);
  }
}

void HudAimGroupVisualizer::OnMatchFound() {
  GameView& view = game_->View();
  view.OnInterpolatorsAdded<AimGroupInterpolator>(this, [this](AimGroupInterpolator& group) {
    group.Changed.Subscribe<&HudAimGroupVisualizer::AimGroupChanged>(this);
  });
  view.OnInterpolatorsAdded<HealthInterpolator>(this, [this](HealthInterpolator& health) {
    // Takes the present data at once, so the height doesn't have to wait for a change.
    HealthChanged(health.Data());
    health.Changed.Subscribe<&HudAimGroupVisualizer::HealthChanged>(this);
  });
}

void HudAimGroupVisualizer::AimGroupChanged(const AimGroupInterpolator::Data& data) {
  if (!game_ || data.FactionID != game_->HumanPlayer().FactionIdentifier() || !data.Transform) return;
  const Ref<HudAimGroupUI> widget = GetAimGroupUI(*data.Transform);
  if (!widget) return;
  // Set again with each change, so a height that becomes known later also reaches widgets that
  // already exist.
  widget->Offset = offset_;
  widget->SetData(data);
}

void HudAimGroupVisualizer::HealthChanged(const HealthVisualizationData& data) {
  if (data.LocalFaction && data.Type == core::HealthComponent::ZozizEngine) offset_ = data.Offset;
}

Ref<HudAimGroupUI> HudAimGroupVisualizer::GetAimGroupUI(Transform& anchor) {
  // Removes the entries of vanished groups before the search, so the list doesn't grow with each
  // group of the match.
  std::erase_if(uiLookup_, [](const auto& entry) { return !entry.first; });
  for (const auto& [key, widget] : uiLookup_) {
    if (key.Get() == &anchor) return widget;
  }
  ButtonInputModule* buttons = worldInputModule_->GetInputModule<ButtonInputModule>();
  if (!buttons) return nullptr;  // the group asks again in the next frame

  const Ref<SceneObject> object = Instantiate(*aimGroupUITemplate_, container_.Get());
  // `HudAimGroupUI` deactivates its button when it is created, so the search has to include
  // inactive objects.
  buttons->RegisterButton(object->GetComponentInChildren<WorldInputButton>(Inactive::Include));
  const Ref<HudAimGroupUI> widget = object->GetComponent<HudAimGroupUI>();
  widget->SetHelpActive(helpActive_);
  uiLookup_.emplace_back(&anchor, widget);
  return widget;
}

}  // namespace game
