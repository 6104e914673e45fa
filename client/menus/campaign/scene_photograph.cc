#include "client/menus/campaign/scene_photograph.h"

#include "engine/assets/asset.h"
#include "engine/canvas/canvas.h"
#include "engine/graphics/camera.h"
#include "engine/scene/hierarchy.h"
#include "engine/scene/layers.h"

namespace game {

namespace {

void SetLayerOfAll(SceneObject& object, int layer) {
  object.SetLayer(layer);
  for (SceneObject* child : object.Children()) SetLayerOfAll(*child, layer);
}

}  // namespace

Owned<RenderTarget> PhotographScene(SceneObject& scene, const RectTransform& frame) {
  return PhotographScene(scene, PixelSize(frame.Size() * frame.GetComponentInParents<Canvas>()->ScaleFactor()));
}

Owned<RenderTarget> PhotographScene(SceneObject& scene, PixelSize size) {
  SetLayerOfAll(scene, PORTRAIT_LAYER);
  Owned<RenderTarget> picture = CreateAsset<RenderTarget>();
  picture->Configure({.Texture = {.Size = glm::max(size, PixelSize(1))}, .HasDepth = true, .Samples = 4});
  const Ref<Camera> camera = scene.GetComponentInChildren<Camera>();
  camera->SetEnabled(false);
  camera->SetLayers(LayerMask::Only(PORTRAIT_LAYER));
  camera->SetTarget(picture.get());
  camera->Render();
  camera->SetTarget(nullptr);
  return picture;
}

}  // namespace game
