#pragma once

#include <string>

#include "engine/core/signal.h"
#include "engine/math/vectors.h"
#include "engine/scene/scene_component.h"

namespace game {

class Camera;
class ClipPlayer;
class Entity;

/// Shows a unit's showcase model below its object: the first hero of the active army, or a fixed template. Now and then
/// the model silently shows its action, which is its first clip besides the default one.
///
///     MainMenuModelDisplay: {portraitType: FirstChosenFromPlayerArmy, modelCamera: Camera}
///     MainMenuModelDisplay: {modelTemplate: models/showcases/warden.yaml}
class MainMenuModelDisplay final : public SceneComponent {
 public:
  enum class PortraitType { SpecificModelTemplate, FirstChosenFromPlayerArmy };
  friend constexpr const char* EnumNames(PortraitType) { return "SpecificModelTemplate FirstChosenFromPlayerArmy"; }

  /// The blueprint that stands in while the army has no hero.
  static constexpr char DEFAULT_CHOSEN_ENTITY[] = "6790d5eb-dd18-4abb-a827-4bdc185f8d6a";

  /// The first hero of the active army, or the stand-in.
  static const Entity* FindChosenUnit();

  void Describe(Fields& fields) override;

  /// Loads and shows that asset, unless it is the one that was loaded last. Values of zero leave the camera as it is.
  void SetupModel(const std::string& modelId, Vector3 cameraPosition = {}, Vector3 cameraRotation = {},
                  float cameraFov = 0);
  /// Replaces what is shown with a new copy of the template.
  void DisplayModel();
  void Clear();

  /// After each load, even if the asset wasn't found.
  Signal<> Loaded;

 private:
  void OnStart() override;
  void ShowChosenUnit();
  Routine LoadModel(std::string modelId);
  Routine ActNowAndThen(Ref<ClipPlayer> player);

  PortraitType portraitType_ = PortraitType::SpecificModelTemplate;
  Ref<SceneObject> modelTemplate_;
  Ref<Camera> modelCamera_;
  Ref<SceneObject> model_;
  std::string loadedModelId_;
  RoutineHandle loading_, acting_;
};

}  // namespace game
