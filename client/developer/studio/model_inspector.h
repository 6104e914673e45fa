#pragma once

#include <vector>

#include "engine/math/vectors.h"
#include "engine/scene/scene_component.h"

namespace game {

class Button;

/// Shows one model after another on a turntable, which the pointer turns.
///
///     ModelInspector:
///       modelData: [{model: models/units/raider.yaml, scale: 2, animationName: strike}]
///       additiveResources: [models/props/tree.yaml]    # stand beside all models
///       previousButton: Previous
///       nextButton: Next
///       spawnParent: Turntable
///       additionalSpawnParent: World
///       idleRotationSpeed: 20        # degrees a second, while nobody drags
///       inputRotationSpeed: 9000     # degrees a second for a drag across the whole screen in one frame
class ModelInspector final : public SceneComponent {
 public:
  struct InspectorData {
    void Describe(Fields& fields);

    Ref<SceneObject> Model;
    float Scale = 1;
    std::string AnimationName = "idle";
  };

  void Describe(Fields& fields) override;

  /// Counts on from the other end of the list.
  void LoadModel(int index);

 private:
  void OnCreated() override;
  void OnFrame() override;

  std::vector<InspectorData> modelData_;
  std::vector<Ref<SceneObject>> additiveResources_;
  Ref<Button> previousButton_;
  Ref<Button> nextButton_;
  Ref<SceneObject> spawnParent_;
  Ref<SceneObject> additionalSpawnParent_;
  float idleRotationSpeed_ = 0;
  float inputRotationSpeed_ = 0;

  int selectedIndex_ = 0;
  Ref<SceneObject> spawnedObject_;
  Vector2 previousInputPosition_{0};
};

}  // namespace game
