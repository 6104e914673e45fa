#include "client/menus/unused/tutorial_placing_behaviours.h"

#include <cmath>
#include <utility>

#include "client/menus/army/army_slots.h"
#include "client/menus/army/unit_library.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/layout.h"
#include "engine/scene/hierarchy.h"
#include "engine/scene/instantiate.h"

namespace game {

void TutorialBehaviourInstantiate::Describe(Fields& fields) {
  TutorialBehaviourBase::Describe(fields);
  fields.Add("target", target_);
  fields.Add("templateToInstantiate", templateToInstantiate_);
  fields.Add("setAllChildrenActive", setAllChildrenActive_);
  fields.Add("cleanUpRectTransform", cleanUpRectTransform_);
  fields.Add("keepOffsets", keepOffsets_);
}

void TutorialBehaviourInstantiate::ExecuteBehaviour() {
  target_.ClearTarget();
  if (!target_.Target() || !templateToInstantiate_) return;
  instance_ = Instantiate(*templateToInstantiate_);
  if (setAllChildrenActive_) {
    for (const Ref<SceneObject>& child : GetChildren(instance_.Get())) child->SetActive(IsEnabled());
  }
  if (!cleanUpRectTransform_) return instance_->SetParent(target_.Target().Get(), Keep::World);

  CanvasUpdater::Current().Update();
  RectTransform& rect = GetRectTransform(*instance_);
  const Vector2 position = keepOffsets_ ? rect.AnchoredPosition() : Vector2(0);
  const Vector2 size = keepOffsets_ ? rect.SizeDelta() : Vector2(0);
  instance_->SetParent(target_.Target().Get(), Keep::World);
  rect.SetLocalScale(Vector3(1));
  rect.SetLocalPosition(Vector3(0));
  rect.FillParent();
  rect.SetAnchoredPosition(position);
  rect.SetSizeDelta(size);
}

void TutorialBehaviourInstantiate::UndoBehaviour() {
  if (const Ref<SceneObject> instance = std::exchange(instance_, nullptr)) instance->DestroyImmediate();
}

void TutorialBehaviourAttachSceneObject::Describe(Fields& fields) {
  TutorialBehaviourBase::Describe(fields);
  fields.Add("target", target_);
  fields.Add("sceneObjectToAttach", sceneObjectToAttach_);
  fields.Add("matchAnchors", matchAnchors_);
  fields.Add("matchOffsets", matchOffsets_);
  fields.Add("clearLocalPosition", clearLocalPosition_);
  fields.Add("localPositionOffset", localPositionOffset_);
}

void TutorialBehaviourAttachSceneObject::ExecuteBehaviour() {
  target_.ClearTarget();
  if (!target_.Target() || !sceneObjectToAttach_) return;
  CanvasUpdater::Current().Update();
  RectTransform& rect = *sceneObjectToAttach_;
  SceneObject& object = rect.Owner();
  origin_ = {object.Parent(),  object.SiblingIndex(), {rect.AnchorMin(), rect.AnchorMax()},
             rect.OffsetMin(), rect.OffsetMax(),      rect.LocalPosition().z};

  Vector3 position = rect.LocalPosition();
  object.SetParent(target_.Target().Get());
  const RectTransform& target = GetRectTransform(*target_.Target());
  if (matchAnchors_) rect.SetAnchors(target.AnchorMin(), target.AnchorMax());
  if (matchOffsets_) {
    rect.SetOffsets(target.OffsetMin(), target.OffsetMax());
    position = rect.LocalPosition();
  }
  rect.SetLocalPosition((clearLocalPosition_ ? Vector3(0) : position) + localPositionOffset_);
}

void TutorialBehaviourAttachSceneObject::UndoBehaviour() {
  const std::optional<Place> origin = std::exchange(origin_, std::nullopt);
  if (!origin || !sceneObjectToAttach_) return;
  RectTransform& rect = *sceneObjectToAttach_;
  // The screen that it came from is gone, so it has to go as well.
  if (!origin->Parent) return rect.Owner().Destroy();
  rect.Owner().SetParent(origin->Parent.Get());
  rect.Owner().SetSiblingIndex(origin->SiblingIndex);
  rect.SetAnchors(origin->AnchoredTo.Min, origin->AnchoredTo.Max);
  rect.SetOffsets(origin->OffsetMin, origin->OffsetMax);
  rect.SetLocalPosition({rect.LocalPosition().x, rect.LocalPosition().y, origin->Depth});
}

void TutorialBehaviourDragAnimation::Describe(Fields& fields) {
  TutorialBehaviourBase::Describe(fields);
  fields.Add("sourceTarget", sourceTarget_);
  fields.Add("destinationTarget", destinationTarget_);
  fields.Add("templateToInstantiate", templateToInstantiate_);
}

void TutorialBehaviourDragAnimation::ExecuteBehaviour() {
  sourceTarget_.ClearTarget();
  destinationTarget_.ClearTarget();
  if (!sourceTarget_.Target() || !destinationTarget_.Target() || !templateToInstantiate_) return;
  const Ref<Canvas> canvas = FindCanvas(*sourceTarget_.Target());
  instance_ = &GetRectTransform(*Instantiate(*templateToInstantiate_, &canvas->Owner()));
  OnLateFrame();
}

void TutorialBehaviourDragAnimation::UndoBehaviour() {
  if (const Ref<RectTransform> instance = std::exchange(instance_, nullptr)) instance->Owner().DestroyImmediate();
}

Ref<ArmySlotDisplay> TutorialBehaviourDragAnimation::FindSlot() {
  const Ref<UnitLibraryEntryDisplay> entry = sourceTarget_.FindComponent<UnitLibraryEntryDisplay>();
  if (!entry || !entry->Data() || !destinationTarget_.Target()) return nullptr;
  Ref<ArmySlotDisplay> fitting;
  for (const Ref<ArmySlotDisplay>& slot : destinationTarget_.Target()->GetComponentsInChildren<ArmySlotDisplay>()) {
    if (!slot->CanEquip(entry->Data().get())) continue;
    fitting = slot;
    if (!slot->Data()->IsOccupied()) break;
  }
  return fitting;
}

/// Again in every frame, because the window may change its size, and the lists may scroll.
void TutorialBehaviourDragAnimation::OnLateFrame() {
  if (!instance_) return;
  const Ref<ArmySlotDisplay> slot = FindSlot();
  instance_->Owner().SetActive(static_cast<bool>(slot));
  if (!slot) return;
  const Transform& canvas = instance_->Owner().Parent()->GetTransform();
  const Vector2 start = canvas.InverseTransformPoint(sourceTarget_.Target()->GetTransform().Position());
  const Vector2 way = Vector2(canvas.InverseTransformPoint(slot->GetTransform().Position())) - start;
  instance_->SetLocalPosition(Vector3(start, 0));
  instance_->SetLocalEulerAngles({0, 0, glm::degrees(std::atan2(way.y, way.x))});
  instance_->SetLocalScale({glm::length(way) / instance_->Size().x, 1, 1});
}

}  // namespace game
