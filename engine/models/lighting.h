// The sun, the ambient light and the fog, as shaders/lighting.glsl reads them. Every field has a default, and the
// defaults, a sunny day, also hold in a scene without this component.
//
//     Lighting:
//       sunAngles: [41, 67]               # the turn of its rays: down from the horizon, and about y from z
//       sun: [.98, .8, .5]                # lights are factors of red, green and blue, and may exceed 1
//       sky: [.36, .43, .62]              # ambient light from above
//       bounce: [.3, .26, .28]            # and from below
//       rim: [.5, .62, .8]                # on the edges of units, on the side away from the sun
//       fogColor: "#A8D4EC8C"             # its opacity is the fog's from `fogEnd` on
//       fogStart: 74                      # metres from the camera
//       fogEnd: 174
//       vignette: 0.6                     # darkens the corners by half of this
#pragma once

#include <vector>

#include "engine/graphics/camera.h"

namespace game {

struct LightSettings {
  /// From the ground to the sun, with length 1.
  Vector3 SunDirection() const;

  Vector2 SunAngles{41, 67};
  Vector3 Sun{0.98f, 0.8f, 0.5f};
  Vector3 Sky{0.36f, 0.43f, 0.62f};
  Vector3 Bounce{0.3f, 0.26f, 0.28f};
  Vector3 Rim{0.5f, 0.62f, 0.8f};
  Color FogColor{0.66f, 0.83f, 0.925f, 0.55f};
  float FogStart = 74;
  float FogEnd = 174;
  float Vignette = 0.6f;
};

/// Lights the scene while it is enabled. Of several, the one that was enabled last counts. Beside a camera, it lights
/// only what that camera draws, as for a portrait.
class Lighting final : public SceneComponent, public ICameraHooks {
 public:
  /// The light of the scene, or the one with which a camera draws.
  static const LightSettings& Current(const Camera* camera = nullptr);

  void Describe(Fields& fields) override;

  const LightSettings& Settings() const { return settings_; }
  void SetSettings(const LightSettings& settings);

  void OnFieldsAnimated() override;
  void OnBeforeRender(Camera&) override;
  void OnAfterRender(Camera&) override;

 private:
  void OnEnabled() override;
  void OnDisabled() override;

  LightSettings settings_;
};

}  // namespace game
