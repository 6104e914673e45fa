/*
 * Slides a highlight to the tab that is on, and sets the Selected flag of the tabs' animators.
 * OnLateFrame asks the ToggleGroup for that tab in each frame, so a change from any source is
 * noticed there and passed to Select. PlaceHighlight blends from the stored start to the tab's
 * present place, both during a slide and after a layout.
 */
#include "client/toolkit/lists/tab_bar.h"

#include <utility>

#include "client/toolkit/layout/horizontal_layout_group_with_events.h"
#include "engine/animation/animator.h"
#include "engine/animation/tiny_tween.h"
#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "engine/math/scalars.h"
#include "engine/scene/hierarchy.h"
#include "engine/widgets/toggle_group.h"

namespace game {

namespace {

// Leaves out scale and rotation. Results compare only between children of one parent, so the
// highlight belongs beside the tabs.
Rect GetRectInParent(const RectTransform& transform) {
  const Vector2 position = transform.LocalPosition();
  return Rect::FromMinMax(position + transform.GetRect().Min(), position + transform.GetRect().Max());
}

void ShowAsSelected(const Ref<Toggle>& tab, bool isSelected) {
  if (const Ref<Animator> animator = tab ? tab->GetComponent<Animator>() : nullptr) {
    animator->SetBool("Selected", isSelected);
  }
}

}  // namespace

void TabBar::Describe(Fields& fields) {
  fields.Add("highlight", highlight_);
  fields.Add("slideTime", slideTime_);
}

void TabBar::OnCreated() {
  GetComponent<HorizontalLayoutGroupWithEvents>()->LayoutSetEvent.Subscribe(this, [this](bool) { PlaceHighlight(); });
  GroupTabs();
}

void TabBar::OnStart() {
  if (GetComponent<ToggleGroup>()->FindToggleThatIsOn()) return;
  if (const Ref<Toggle> first = GetComponentInChildren<Toggle>()) first->SetOn(true);
}

void TabBar::GroupTabs() {
  ToggleGroup* group = GetComponent<ToggleGroup>().Get();
  for (const Ref<SceneObject>& child : GetChildren(&Owner())) {
    const Ref<Toggle> tab = child ? child->GetComponent<Toggle>() : nullptr;
    if (tab && tab->Group() != group) tab->SetGroup(group);
  }
}

void TabBar::OnLateFrame() {
  const Ref<Toggle> tab = GetComponent<ToggleGroup>()->FindToggleThatIsOn();
  if (tab != selected_) Select(tab);
  if (highlight_) highlight_->Owner().SetActive(tab && tab->Owner().IsActive());
  if (slideProgress_ == 1) return;
  // With a slide time of 0.2, a frame of 0.05 seconds adds 0.25. Clamp01 ends the slide at exactly
  // 1, which the test above relies on.
  slideProgress_ = slideTime_ > 0 ? Clamp01(slideProgress_ + Time().UnscaledDeltaTime() / slideTime_) : 1;
  PlaceHighlight();
}

void TabBar::Select(Ref<Toggle> tab) {
  ShowAsSelected(selected_, false);
  ShowAsSelected(tab, true);
  // The first selection has no place to slide from.
  slideProgress_ = selected_ && highlight_ ? 0 : 1;
  // Taken from where the highlight is now, so a change in mid-slide goes on from there.
  if (highlight_) slideStart_ = GetRectInParent(*highlight_);
  selected_ = std::move(tab);
  PlaceHighlight();
}

void TabBar::PlaceHighlight() {
  if (!highlight_ || !selected_) return;
  const Rect target = GetRectInParent(GetRectTransform(*selected_));
  const float t = TinyTween::EaseOut(slideProgress_);
  const Vector2 size = glm::mix(slideStart_.Size(), target.Size(), t);
  highlight_->SetSizeDelta(size);
  // The local position is that of the pivot: a left edge at 100, a width of 80 and a pivot of 0.5
  // give 140.
  highlight_->SetLocalPosition({glm::mix(slideStart_.Min(), target.Min(), t) + size * highlight_->Pivot(), 0});
}

}  // namespace game
