// Behaviours that put something onto the screen while their step is on the screen.
#pragma once

#include <optional>

#include "client/menus/tutorial/scene_object_finders.h"
#include "client/menus/tutorial/tutorial_behaviour_base.h"
#include "engine/canvas/rect_transform.h"

namespace game {

class ArmySlotDisplay;

/// Puts a copy of a template below its target.
///
///     TutorialBehaviourInstantiate:
///       target: MainMenu/Campaign
///       templateToInstantiate: sparks.yaml
///       setAllChildrenActive: true        # the defaults of the last three
///       cleanUpRectTransform: true        # covers the target
///       keepOffsets: true                 # ... but for the offsets that the template has
class TutorialBehaviourInstantiate final : public TutorialBehaviourBase {
 public:
  void Describe(Fields& fields) override;

 private:
  void ExecuteBehaviour() override;
  void UndoBehaviour() override;

  SceneObjectTarget target_;
  Ref<SceneObject> templateToInstantiate_;
  bool setAllChildrenActive_ = true;
  bool cleanUpRectTransform_ = true;
  bool keepOffsets_ = true;
  Ref<SceneObject> instance_;
};

/// Lends its target an object of its own template.
///
///     TutorialBehaviourAttachSceneObject:
///       target: MainMenu/Campaign
///       sceneObjectToAttach: Arrow
///       matchAnchors: true                # the defaults of the last four
///       matchOffsets: false
///       clearLocalPosition: true
///       localPositionOffset: [0, 0, 0]
class TutorialBehaviourAttachSceneObject final : public TutorialBehaviourBase {
 public:
  void Describe(Fields& fields) override;

 private:
  /// Where the object was before.
  struct Place {
    Ref<SceneObject> Parent;
    size_t SiblingIndex;
    Anchors AnchoredTo;
    Vector2 OffsetMin, OffsetMax;
    float Depth;
  };

  void ExecuteBehaviour() override;
  void UndoBehaviour() override;

  SceneObjectTarget target_;
  Ref<RectTransform> sceneObjectToAttach_;
  bool matchAnchors_ = true;
  bool matchOffsets_ = false;
  bool clearLocalPosition_ = true;
  Vector3 localPositionOffset_{0};
  std::optional<Place> origin_;
};

/// Stretches an arrow from a unit of the library to the slot where it fits: the first free one, or else the last.
///
///     TutorialBehaviourDragAnimation:
///       sourceTarget: Library/raiders          # has a UnitLibraryEntryDisplay
///       destinationTarget: Slots
///       templateToInstantiate: arrow.yaml      # points to the right
class TutorialBehaviourDragAnimation final : public TutorialBehaviourBase {
 public:
  void Describe(Fields& fields) override;

 private:
  void ExecuteBehaviour() override;
  void UndoBehaviour() override;
  void OnLateFrame() override;
  Ref<ArmySlotDisplay> FindSlot();

  SceneObjectTarget sourceTarget_;
  SceneObjectTarget destinationTarget_;
  Ref<SceneObject> templateToInstantiate_;
  Ref<RectTransform> instance_;
};

}  // namespace game
