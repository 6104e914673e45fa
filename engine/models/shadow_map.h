#pragma once

#include <string_view>

#include "engine/graphics/camera.h"

namespace game {

// The passes with which shaders cast shadows.
inline constexpr std::string_view LIVE_SHADOW_PASS = "Shadow";
inline constexpr std::string_view GROUND_SHADOW_PASS = "GroundShadow";

inline bool IsShadowCamera(const Camera& camera) {
  return camera.OnlyPass() == LIVE_SHADOW_PASS || camera.OnlyPass() == GROUND_SHADOW_PASS;
}

/// A picture of how far things are from a light whose rays are parallel.
class ShadowMap {
 public:
  struct View {
    std::string_view Pass;
    Vector3 ToLight;
    /// The sphere in which shadows are received.
    Vector3 Center;
    float Radius;
    int Resolution;
    LayerMask Layers = {};
  };

  /// Makes the disabled camera that all shadow maps share. Call it beforehand, since drawing mustn't change the scene.
  static void Prepare();

  /// Draws the depth of everything that has the pass, and sets the values that shaders/shadow_map.glsl reads.
  void Render(const View& view, Properties& values);

 private:
  Owned<RenderTarget> target_;
};

}  // namespace game
