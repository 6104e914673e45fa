/*
 * Draws depth along the light's rays and gives shaders the texture and matrix to look it up. One
 * disabled camera serves all maps in turn, so each rendering sets its view afresh, while each map
 * keeps its own target.
 */
#include "engine/models/shadow_map.h"

#include <string>

#include "engine/app/app.h"
#include "engine/math/rotations.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace game {
namespace {

/// How many radii beyond the middle of the sphere something can be, and still cast a shadow into it.
constexpr float SHADOW_CASTER_REACH = 2;

struct SharedShadowCamera {
  Ref<Camera> Lens;
};

Ref<Camera>& GetShadowCamera() { return App::Current().Global<SharedShadowCamera>().Lens; }

}  // namespace

void ShadowMap::Prepare() {
  Ref<Camera>& camera = GetShadowCamera();
  if (camera) return;
  camera = SceneObject::Create("ShadowCamera")->AddComponent<Camera>();
  camera->SetEnabled(false);
  camera->SetClears(Camera::Clears::Depth);
  camera->Owner().KeepAcrossScenes();
}

void ShadowMap::Render(const View& view, Properties& values) {
  if (!target_) target_ = CreateAsset<RenderTarget>();
  target_->Configure({{PixelSize(view.Resolution), TextureSpec::Format::Depth}});

  Camera& camera = *GetShadowCamera();
  camera.GetTransform().SetPosition(view.Center);
  camera.GetTransform().SetRotation(LookRotation(-view.ToLight));
  camera.SetOrthographicSize(view.Radius);
  // The camera stands in the middle of the sphere, so the near distance lies behind it. Radius 10
  // gives a range from -20, toward the light, to 10.
  camera.SetClipDistances(-SHADOW_CASTER_REACH * view.Radius, view.Radius);
  camera.SetLayers(view.Layers);
  camera.SetOnlyPass(std::string(view.Pass));
  camera.SetTarget(target_.get());
  camera.Render();

  const float texel = 1 / static_cast<float>(view.Resolution);
  values.SetTexture("_ShadowMap", target_.get());
  values.SetMatrix("_WorldToShadow", camera.ProjectionMatrix() * camera.ViewMatrix());
  // The second value is a texel's width in the world: radius 10 at resolution 1000 gives 0.02.
  values.SetVector("_ShadowTexel", {texel, 2 * view.Radius * texel, 0, 0});
}

}  // namespace game
