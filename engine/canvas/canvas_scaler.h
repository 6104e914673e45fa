#pragma once

#include "engine/math/vectors.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Scales the root canvas beside it with the screen, so that the reference resolution just fits. On a screen of another
/// shape, the canvas expands along one axis.
///
///     CanvasScaler: {referenceResolution: [1280, 720]}     # the default
class CanvasScaler : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  void SetReferenceResolution(Vector2 size) { referenceResolution_ = size; }

  /// Pixels for each canvas unit, on a screen of that size. The canvas asks in every frame.
  virtual float ComputeScaleFactor(Vector2 screenSize) const;

 protected:
  // A class that overrides this calls it too.
  void OnEnabled() override;

 private:
  Vector2 referenceResolution_{1280, 720};
};

}  // namespace game
