/*
 * Renders a shadow map around the near part of a camera's view before the camera draws, and then
 * turns on a global keyword. The keyword goes off after the drawing, or when the component is
 * disabled.
 */
#include "engine/models/live_shadows.h"

#include <algorithm>
#include <utility>

#include "engine/app/app.h"
#include "engine/models/lighting.h"

namespace game {

ShadowQuality& ShadowQuality::Current() { return App::Current().Global<ShadowQuality>(); }

void LiveShadows::OnBeforeRender(Camera& camera) {
  const ShadowQuality& quality = ShadowQuality::Current();
  if (!quality.IsOn || quality.Distance <= camera.NearClip()) return;

  // The sphere around the part of the view that gets shadows.
  const float distance = std::min(quality.Distance, camera.FarClip());
  const Vector3 center = camera.ViewportToWorldPoint({0.5f, 0.5f, (camera.NearClip() + distance) / 2});
  // The centre is at half the depth and a view doesn't narrow with distance, so a far corner is as
  // far away as any.
  const float radius = glm::distance(center, camera.ViewportToWorldPoint({0, 0, distance}));

  Properties& globals = Graphics::Current().Globals();
  const Vector3 toSun = Lighting::Current(&camera).SunDirection();
  map_.Render({LIVE_SHADOW_PASS, toSun, center, radius, quality.Resolution, camera.Layers()}, globals);
  globals.SetKeyword(KEYWORD, true);
  isInUse_ = true;
}

void LiveShadows::SwitchOff() {
  // The flag ensures that a component only clears the keyword if it has set it.
  if (std::exchange(isInUse_, false)) Graphics::Current().Globals().SetKeyword(KEYWORD, false);
}

}  // namespace game
