// What a scene adds to its `Lighting`, which has the sun, the sky and the fog. It holds from the moment when its object
// is created until that is destroyed.
//
//     SceneDescription:
//       cloudShadow: clouds.svg               # its opacity shades the ground, unless shaders are set to low
//       cloudParams: [0.01, 0.01, 0.1, 0.1]   # repetitions in a metre along x and z, and metres a second
//       ambientColor: "#FFFFFF"               # tints the ambient light
//       up: "#FFFFFF"                         # tints it on surfaces that face up
//       down: "#FFFFFF"                       # there are also left, right, front (+z) and back
//       bloomSettings: {shader: shaders/bloom.shader}   # for the main camera, if the player has post effects on
#pragma once

#include <array>

#include "client/battle/effects/post/bloom.h"
#include "engine/math/color.h"
#include "engine/math/vectors.h"
#include "engine/scene/scene_component.h"

namespace game {

class Texture;

class SceneDescription final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  /// Gives its values to the shaders.
  void UpdateSettings();

 private:
  void OnCreated() override;
  void OnDestroyed() override;
  void UpdateBloom() const;

  Color ambientColor_ = WHITE;
  Ref<Texture> cloudShadow_;
  Vector4 cloudParams_{0.01f, 0.01f, 0.1f, 0.1f};
  std::array<Color, 6> fillColors_ = {WHITE, WHITE, WHITE, WHITE, WHITE, WHITE};
  Bloom::SettingsContainer bloomSettings_;

  Ref<SceneDescription> previous_;
};

}  // namespace game
