#pragma once

#include "engine/canvas/rect_transform.h"
#include "engine/graphics/render_target.h"
#include "engine/math/screen_space.h"
#include "engine/scene/scene_object.h"

namespace game {

/// What the camera of a scene sees, in as many pixels as the rectangle has on the screen. The scene has to be active.
/// It moves to a layer of its own, so that the picture shows nothing of what is still on screen, nor the screen of it.
Owned<RenderTarget> PhotographScene(SceneObject& scene, const RectTransform& frame);
Owned<RenderTarget> PhotographScene(SceneObject& scene, PixelSize size);

}  // namespace game
