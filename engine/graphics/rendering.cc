/*
 * Runs a frame when the `App` raises `Drawing`, or at once for a picture. Each frame clears the
 * screen, then raises `FrameBeginning`, renders the cameras by depth, and raises the signals for
 * canvases and the overlay.
 */
#include "engine/graphics/rendering.h"

#include <algorithm>
#include <glm/ext/matrix_clip_space.hpp>
#include <iterator>

#include "base/scope_exit.h"
#include "engine/app/app.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"

namespace game {

Rendering& Rendering::Current() { return App::Current().Global<Rendering>(); }

Rendering::Rendering() { App::Current().Drawing.Subscribe<&Rendering::OnDrawing>(this); }

void Rendering::Remove(Drawable* drawable) {
  // From the end, because effects come and go quickly.
  const auto found = std::find(drawables_.rbegin(), drawables_.rend(), drawable);
  // A reverse iterator's `base()` is one element further on, hence the `next`: for B in [A, B, C],
  // `found.base()` is C and `next(found).base()` is B.
  if (found != drawables_.rend()) drawables_.erase(std::next(found).base());
}

Picture Rendering::TakePicture() {
  App::Current().LayingOut.RaiseGuarded("LayingOut");
  // Draws for real even if frames are being skipped.
  DrawFrame(false);
  Graphics& graphics = Graphics::Current();
  Picture picture = graphics.ReadPixels(graphics.ScreenTarget());
  for (Color32& pixel : picture.Pixels) pixel.a = 255;
  return picture;
}

void Rendering::DrawFrame(bool isSkipped) {
  Graphics& graphics = Graphics::Current();
  graphics.BeginFrame();
  graphics.SetSkipping(isSkipped);
  isDrawingFrame_ = true;
  // Also runs if something below throws, so skipping doesn't outlast the frame.
  const ScopeExit resume([&] {
    graphics.SetSkipping(false);
    isDrawingFrame_ = false;
  });
  const auto raiseOnScreen = [&](Signal<>& signal, std::string_view name) {
    const Vector2 size = CurrentScreen().Size();
    // Set again for each signal, because cameras and earlier handlers may have changed the target
    // and view.
    graphics.SetTarget(nullptr);
    graphics.SetView(Matrix4(1), glm::orthoLH_NO(0.0f, size.x, 0.0f, size.y, -1e4f, 1e4f));
    signal.RaiseGuarded(name);
  };

  graphics.SetTarget(nullptr);
  graphics.Clear(Color{0, 0, 0, 1});
  raiseOnScreen(FrameBeginning, "FrameBeginning");
  // An insertion sort keeps the order of equals, and allocates nothing.
  sortedCameras_.clear();
  for (Camera* camera : cameras_) {
    // The upper bound puts a camera behind those of equal depth: A, B, C with depths 0, 1, 0 end
    // up as A, C, B.
    sortedCameras_.insert(std::ranges::upper_bound(sortedCameras_, camera->Depth(), {}, &Camera::Depth), camera);
  }
  for (const Ref<Camera>& camera : sortedCameras_) {
    if (camera && camera->IsActiveAndEnabled()) Guard(camera.Get(), "rendering", [&] { camera->Render(); });
  }
  raiseOnScreen(DrawingCanvases, "DrawingCanvases");
  raiseOnScreen(DrawingOverlay, "DrawingOverlay");
}

}  // namespace game
