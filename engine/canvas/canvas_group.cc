/*
 * Combines the groups above an object into one state, and tells listeners below a group when its
 * effect on interaction changes. `GetGroupState` climbs to the top and applies each enabled group
 * on the way back down. The setters and the enabling here end in `NotifyListeners`, which stays
 * silent if the effect is the same as last time.
 */
#include "engine/canvas/canvas_group.h"

#include <algorithm>
#include <utility>

#include "engine/assets/codecs.h"
#include "engine/canvas/enabled_components.h"
#include "engine/core/guard.h"

namespace game {

GroupState GetGroupState(const SceneMember& member) {
  const SceneObject& object = member.Owner();
  const GroupState above = object.Parent() ? GetGroupState(*object.Parent()) : GroupState();
  const CanvasGroup* group = FindEnabled<CanvasGroup>(object);
  return group ? group->ApplyTo(above) : above;
}

void CanvasGroup::Describe(Fields& fields) {
  fields.Add("alpha", own_.Alpha);
  fields.Add("interactable", own_.IsInteractable);
  fields.Add("blocksRaycasts", own_.BlocksRaycasts);
  fields.Add("ignoreParentGroups", ignoresParents_);
  fields.Add("SetAlpha", &CanvasGroup::SetAlpha);
  fields.Add("SetInteractable", &CanvasGroup::SetInteractable);
  fields.Add("SetBlocksRaycasts", &CanvasGroup::SetBlocksRaycasts);
}

void CanvasGroup::SetInteractable(bool isInteractable) {
  own_.IsInteractable = isInteractable;
  NotifyListeners();
}

void CanvasGroup::SetIgnoreParentGroups(bool ignores) {
  ignoresParents_ = ignores;
  NotifyListeners();
}

// Opacities multiply, so 0.8 below 0.5 gives 0.4, while a single group that forbids something is
// enough to forbid it.
GroupState CanvasGroup::ApplyTo(GroupState above) const {
  if (ignoresParents_) above = {};
  // Curves overshoot, and NaN counts as 0.
  const float alpha = own_.Alpha > 0 ? std::min(own_.Alpha, 1.0f) : 0;
  return {above.Alpha * alpha, above.IsInteractable && own_.IsInteractable,
          above.BlocksRaycasts && own_.BlocksRaycasts};
}

void CanvasGroup::OnEnabled() {
  Owner().MarkSubtreeChanged();
  NotifyListeners();
}

void CanvasGroup::OnDisabled() {
  // Has the batcher collect again, as its nodes keep pointers to enabled groups.
  Owner().MarkSubtreeChanged();
  NotifyListeners();
}

void CanvasGroup::NotifyListeners() {
  Effect effect = Effect::None;
  if (IsActiveAndEnabled() && ignoresParents_) effect = Effect::Allows;
  // Comes second because forbidding outweighs ignoring the parents.
  if (IsActiveAndEnabled() && !own_.IsInteractable) effect = Effect::Forbids;
  if (std::exchange(knownEffect_, effect) == effect) return;
  for (const Ref<ICanvasGroupListener>& listener : GetComponentsInChildren<ICanvasGroupListener>()) {
    // Looked up for each, since an earlier listener may have destroyed or disabled this one.
    const auto* component = static_cast<const SceneComponent*>(listener.Target());
    if (!component || !component->IsActiveAndEnabled()) continue;
    Guard(component, "OnCanvasGroupChanged", [&] { listener->OnCanvasGroupChanged(); });
  }
}

}  // namespace game
