#pragma once

#include <string>

#include "engine/canvas/rect_transform.h"
#include "engine/effects/particle_system.h"
#include "engine/effects/trail_renderer.h"
#include "engine/graphics/camera.h"

namespace game {

/// A base for visual effects, which remembers the components beside it. One that is missing or was destroyed is looked
/// up again at the next call. `Owner` and `GetTransform` need no cache.
class SceneBehaviourCached : public SceneComponent {
 public:
  const Ref<RectTransform>& GetRectTransform() const { return Cached(rectTransform_); }
  const Ref<ParticleSystem>& GetParticleSystem() const { return Cached(particleSystem_); }
  const Ref<TrailRenderer>& GetTrailRenderer() const { return Cached(trailRenderer_); }
  const Ref<Camera>& GetCamera() const { return Cached(camera_); }

  /// What its lines in the log start with: "[FXController]->Sparks  ".
  std::string LogFlag() const { return "[" + GetClassName(typeid(*this)) + "]->" + Owner().Name() + "  "; }

 private:
  template <class T>
  const Ref<T>& Cached(Ref<T>& cache) const {
    if (!cache) cache = GetComponent<T>();
    return cache;
  }

  mutable Ref<RectTransform> rectTransform_;
  mutable Ref<ParticleSystem> particleSystem_;
  mutable Ref<TrailRenderer> trailRenderer_;
  mutable Ref<Camera> camera_;
};

}  // namespace game
