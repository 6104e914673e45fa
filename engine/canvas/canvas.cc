/*
 * Fits a root canvas to the screen or to a camera's view, and hands its batched draw calls to the
 * cameras. Nested canvases take mode and camera from their root, while each has its own batches.
 * `FitToScreen` works out the scale factor from the size in pixels, and `CoverView` then places
 * the rectangle with it. It runs when the canvas is enabled and when its mode or camera is set.
 */
#include "engine/canvas/canvas.h"

#include <cmath>
#include <utility>

#include "base/log.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/canvas_scaler.h"
#include "engine/canvas/canvas_system.h"
#include "engine/canvas/enabled_components.h"
#include "engine/canvas/graphic.h"
#include "engine/graphics/screen.h"

namespace game {

void Canvas::Describe(Fields& fields) {
  fields.Add("mode", mode_);
  fields.Add("camera", camera_);
  fields.Add("planeDistance", planeDistance_);
  fields.Add("sortingOrder", sortingOrder_);
}

void Canvas::OnFieldsAnimated() { Owner().MarkSubtreeChanged(); }

const Canvas* Canvas::FindParentCanvas() const {
  // The search starts at the parent, as it would otherwise find this canvas itself.
  return Owner().Parent() ? FindCanvas(*Owner().Parent()).Get() : nullptr;
}

const Canvas& Canvas::Root() const {
  const Canvas* parent = FindParentCanvas();
  return parent ? parent->Root() : *this;
}

bool Canvas::IsShown() const {
  const Canvas* parent = FindParentCanvas();
  // A nested canvas is shown only if all canvases above it are too.
  return IsActiveAndEnabled() && (!parent || parent->IsShown());
}

Canvas::Mode Canvas::GetMode() const {
  const Canvas& root = Root();
  // Without its camera, a root in `Camera` mode behaves as an overlay. `GetCamera` returns null in
  // that case, so the two agree.
  return root.mode_ == Mode::Camera && !root.camera_ ? Mode::Overlay : root.mode_;
}

void Canvas::SetMode(Mode mode) {
  mode_ = mode;
  FitToScreen();
}

Ref<Camera> Canvas::GetCamera() const {
  const Canvas& root = Root();
  if (root.mode_ == Mode::Overlay) return nullptr;
  // Only a `World` canvas falls back to the main camera.
  return root.camera_ || root.mode_ == Mode::Camera ? root.camera_ : Camera::Main();
}

void Canvas::SetCamera(Ref<Camera> camera) {
  camera_ = std::move(camera);
  FitToScreen();
}

void Canvas::SetSortingOrder(std::optional<int> order) {
  // Gaining or losing an order changes whether the canvas is sorted on its own, so the subtree is
  // marked. Going from 3 to 5 is not, because `AddDrawCalls` asks for the order each time.
  if (std::exchange(sortingOrder_, order).has_value() != order.has_value()) Owner().MarkSubtreeChanged();
}

void Canvas::SetPreparing(bool isPreparing) {
  isPreparing_ = isPreparing;
  isPrepared_ = false;
}

Rect Canvas::PixelRect() const {
  const Ref<Camera> camera = GetCamera();
  return Rect::FromMinMax(Vector2(0), camera ? camera->GetPixelSize() : CurrentScreen().Size());
}

float Canvas::ComputeScaleFactor(Vector2 pixels) const {
  const CanvasScaler* scaler = FindEnabled<CanvasScaler>(Owner());
  const float factor = scaler ? scaler->ComputeScaleFactor(pixels) : 1;
  // `CoverView` divides by the factor, so 0, negative, infinite and NaN results all become 1.
  return factor > 0 && std::isfinite(factor) ? factor : 1;
}

void Canvas::CoverView(RectTransform* rect, const Camera* camera, Vector2 pixels) const {
  Vector3 center(pixels / 2.0f, 0);
  Quaternion rotation = NO_ROTATION;
  float pixelSide = 1;  // in the world
  if (camera) {
    center = camera->ViewportToWorldPoint({0.5f, 0.5f, planeDistance_});
    rotation = camera->GetTransform().Rotation();
    // The height of the view at the plane, shared out among the pixels. With a half height of 5
    // and 1000 pixels, a pixel is 0.01 wide. At a scale factor of 2 the local scale is 0.02 and
    // the height 500, which makes 10 again.
    pixelSide = 2 * camera->HalfSizeAt(planeDistance_).y / pixels.y;
  }
  const Vector3 parentScale = Owner().Parent() ? Owner().Parent()->GetTransform().WorldScale() : Vector3(1);
  // The parents' scale is divided out, so that the canvas covers the view whatever it hangs below.
  // If an axis of it is 0, that is impossible, and the old scale stays.
  if (parentScale.x * parentScale.y * parentScale.z != 0) rect->SetLocalScale(pixelSide * scaleFactor_ / parentScale);
  // With both anchors in one point, the size delta set below is the whole size, not an addition to
  // the parent's.
  rect->SetAnchors(Vector2(0.5f), Vector2(0.5f));
  rect->SetPivot(Vector2(0.5f));
  rect->SetRotation(rotation);
  rect->SetPosition(center);
  rect->SetSizeDelta(pixels / scaleFactor_);
}

void Canvas::FitToScreen() {
  RectTransform* rect = FindRectTransform(*this);
  // Nested canvases are laid out within their parents, so only an enabled root is fitted.
  if (!rect || !IsActiveAndEnabled() || !IsRoot()) return;
  if (mode_ == Mode::World) {
    // A `World` canvas keeps the place and size it was given.
    scaleFactor_ = 1;
    return;
  }
  if (mode_ == Mode::Camera && camera_ && camera_->Owner().IsInside(Owner())) {
    // Following the camera would move the camera too, and both would fly away.
    Log::Error("[Canvas] {} can't use a camera on or below its own object.", DebugName());
    camera_ = nullptr;
  }
  const Vector2 pixels = PixelRect().Size();
  scaleFactor_ = ComputeScaleFactor(pixels);
  CoverView(rect, GetCamera().Get(), pixels);

  // A mesh may depend on the resolution, even if its rectangle stays the same.
  if (std::exchange(fittedPixels_, pixels) == pixels) return;
  for (const Ref<Graphic>& graphic : GetComponentsInChildren<Graphic>()) graphic->SetVerticesDirty();
}

void Canvas::OnEnabled() {
  Drawable::OnEnabled();
  CanvasSystem::Current().Add(this);
  Owner().MarkSubtreeChanged();
  GetRectTransform(*this);  // reports a plain `Transform`
  FitToScreen();
}

void Canvas::OnDisabled() {
  Drawable::OnDisabled();
  CanvasSystem::Current().Remove(this);
  Owner().MarkSubtreeChanged();
  batcher_.Clear();
}

void Canvas::AddDrawCalls(DrawList& list) {
  const Camera& camera = list.GetCamera();
  const Mode mode = GetMode();
  // A canvas in `Camera` mode goes only to its own camera, and an overlay to none.
  if (mode == Mode::Overlay || IsPreparing() || camera.Replacement() ||
      (mode == Mode::Camera && GetCamera().Get() != &camera))
    return;
  const Matrix4& toWorld = GetTransform().LocalToWorld();
  if (!batcher_.HasDrawCalls() ||
      (mode == Mode::World && !list.IsVisible(TransformBounds(toWorld, batcher_.GetBounds()))))
    return;
  // The root's position is passed for nested canvases as well, so they all share one depth and
  // their sorting orders can decide between them.
  const Vector3 center = Root().GetTransform().Position();
  batcher_.ForEachDrawCall(toWorld, true, [&](const DrawCall& call) { list.Add(call, center, SortingOrder()); });
}

bool IsPartOfCanvasAbove(const SceneObject& object) {
  // An object without a canvas belongs to the one above as long as it is active. One with a canvas
  // does so only if that is enabled and has no sorting of its own.
  if (!object.IsActive()) return false;
  const Ref<Canvas> canvas = object.GetComponent<Canvas>();
  return !canvas || (canvas->IsActiveAndEnabled() && !canvas->IsSortedOnItsOwn());
}

}  // namespace game
