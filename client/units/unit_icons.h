// The pictures of units and powers. An entity's icon is either a sprite, such as `battle/hud/powers/fury.svg`, or any
// other word. Then its picture is taken of the models in its graphic, once in each run of the client.
#pragma once

#include <functional>

#include "client/toolkit/unit_component_display.h"
#include "engine/graphics/picture.h"
#include "simulation/units/name_components.h"

namespace game {

class Camera;
class Sprite;

/// Calls back with the picture, or with none after an error. One that was loaded before comes without a wait.
Routine LoadUnitIcon(Shared<Entity> entity, std::function<void(const Ref<Sprite>&)> receive);

/// Draws what the camera sees into a picture of that size.
Picture TakePicture(Camera& camera, PixelSize size);

/// Shows the picture in the `Image` beside it, and disables that while there is none.
///
///     UnitIconDisplay: {}
class UnitIconDisplay final : public BaseUnitComponentDisplay<IconComponent> {
  bool TryDisplayData(const IconComponent& component) override;
  void OnEnabled() override { LoadIfWanted(); }
  void LoadIfWanted();
  void Show(const Ref<Sprite>& sprite);

  RoutineHandle loadingRoutine_;
  bool isLoadWanted_ = false;  // until the picture is shown
};

/// Takes the pictures of all units while the player looks at something else, so that none is missing once the cards are
/// shown. Those of the player's own come first.
///
///     UnitIconPreloader: {delay: 1, pause: 0.05}    # in seconds
class UnitIconPreloader final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override { Start(Load()); }
  Routine Load();

  float delay_ = 0;
  float pause_ = 0;  // after each picture
};

/// The root of the scene in which those pictures are taken.
///
///     PortraitStudio: {camera: Camera, size: [249, 270]}    # the camera is disabled, and sees the layer Portrait
class PortraitStudio final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  /// People are shown from the chest up, and all else whole. Nothing of the graphic runs; only its models are copied.
  Picture Photograph(const SceneObject& graphic);

 private:
  Ref<Camera> camera_;
  Vector2 size_{249, 270};
};

}  // namespace game
