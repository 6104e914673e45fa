#pragma once

#include <utility>
#include <vector>

#include "engine/canvas/rect_transform.h"
#include "engine/graphics/properties.h"
#include "engine/graphics/render_target.h"
#include "engine/math/screen_space.h"
#include "engine/scene/scene_object.h"

namespace game {

/// What the camera of a scene sees, in as many pixels as the rectangle has on the screen. The scene has to be active.
/// It moves to a layer of its own, so that the picture shows nothing of what is still on screen, nor the screen of it.
Owned<RenderTarget> PhotographScene(SceneObject& scene, const RectTransform& frame);

/// A scene that is only photographed, bit by bit, while the game goes on. Its light and clouds hold for nothing else.
class PhotographedScene {
 public:
  explicit PhotographedScene(Ref<SceneObject> sceneTemplate) : template_(std::move(sceneTemplate)) {}
  PhotographedScene(const PhotographedScene&) = delete;
  PhotographedScene& operator=(const PhotographedScene&) = delete;
  ~PhotographedScene();

  const Ref<SceneObject>& Template() const { return template_; }
  const Ref<SceneObject>& Root() const { return root_; }

  // Each of these does as much as fits into a frame, and returns false once nothing is left.

  bool MakeNextPart();
  bool DrawNextPart(RenderTarget& picture);

 private:
  /// Calls the method while the scene's look is in force.
  template <class Action>
  bool DoInItsLook(const Action& action);
  void MakeRoot();
  bool Draw(RenderTarget& picture);

  Ref<SceneObject> template_;
  Ref<SceneObject> root_;
  std::vector<Ref<SceneObject>> waitingParts_;  // the last one comes next
  Properties look_;                             // the globals of the shaders while it is at work
  int finishedRows_ = 0;
};

}  // namespace game
