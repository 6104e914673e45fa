#pragma once

#include <optional>

#include "engine/canvas/canvas_batcher.h"
#include "engine/canvas/rect_transform.h"
#include "engine/graphics/camera.h"

namespace game {

/// Draws the graphics on and below its object, parents first and the last child on top. A screen starts with:
///
///     RectTransform: {}
///     Canvas: {}                # or {mode: Camera, camera: UiCamera, planeDistance: 10, sortingOrder: 2}
///     CanvasScaler: {}
///     GraphicRaycaster: {}      # without one, pointers pass through
///
/// A canvas below another one is nested, and takes its mode, camera and scale from the topmost, its root. It is drawn
/// in its place in the hierarchy, unless it has a `sortingOrder`. Disabling a canvas hides all that is below it.
///
/// A camera draws a canvas if it sees the layer of the canvas's object. In the world, scale the canvas so that one of
/// its units is about a pixel on the screen: sprites choose their resolution for that.
class Canvas final : public Drawable {
 public:
  enum class Mode {
    Overlay,  // covers the screen after all cameras; its world space is the screen's pixels
    Camera,   // fills the view of its camera, which alone draws it; an overlay while it has no camera
    World,    // stays where its transform puts it, for all cameras; pointers come through its camera or the main one
  };
  friend constexpr const char* EnumNames(Mode) { return "Overlay Camera World"; }

  void Describe(Fields& fields) override;
  void OnFieldsAnimated() override;

  /// Itself, unless it is nested.
  const Canvas& Root() const;
  bool IsRoot() const { return &Root() == this; }
  /// The mode in effect.
  Mode GetMode() const;
  void SetMode(Mode mode);
  /// The camera that leads between the screen and its world space. None for an overlay.
  Ref<Camera> GetCamera() const;
  void SetCamera(Ref<Camera> camera);
  /// Among overlays, and among the transparent things of a camera, a higher order is drawn later.
  int SortingOrder() const { return sortingOrder_.value_or(0); }
  /// None gives a nested canvas back its place in the hierarchy.
  void SetSortingOrder(std::optional<int> order);
  /// Whether it is sorted among the canvases, instead of being a part of the one above it.
  bool IsSortedOnItsOwn() const { return sortingOrder_ || IsRoot(); }
  /// Whether it and all canvases above it are active and enabled.
  bool IsShown() const;

  /// Shows nothing of a root for now, but gets it ready, whatever the opacity of its group. That takes a few frames:
  /// what a whole screen brings to the graphics processor at once would hold up the game.
  void SetPreparing(bool isPreparing);
  bool IsPreparing() const { return Root().isPreparing_; }
  /// Whether a canvas that is being prepared could be shown without a pause.
  bool IsPrepared() const { return isPrepared_; }

  /// Pixels for each canvas unit. 1 in the world, and without a `CanvasScaler`.
  float ScaleFactor() const { return Root().scaleFactor_; }
  /// The root's rectangle, which is the whole screen unless it is in the world.
  RectTransform& RootRect() const { return GetRectTransform(Root()); }
  /// The screen, or the target of its camera.
  Rect PixelRect() const;

  /// Makes a root's rectangle cover the screen. That happens anyway when it is enabled or changed, and before layouts.
  void FitToScreen();

 private:
  friend class CanvasSystem;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnParentChanged() override { FitToScreen(); }
  void AddDrawCalls(DrawList& list) override;

  /// The nearest one above its object, or null.
  const Canvas* FindParentCanvas() const;
  float ComputeScaleFactor(Vector2 pixels) const;
  /// Places the rectangle over the camera's view, or without a camera over the screen's pixels.
  void CoverView(RectTransform* rect, const Camera* camera, Vector2 pixels) const;

  Mode mode_ = Mode::Overlay;
  Ref<Camera> camera_;
  float planeDistance_ = 10;
  std::optional<int> sortingOrder_;
  float scaleFactor_ = 1;
  bool isPreparing_ = false;
  bool isPrepared_ = false;
  Vector2 fittedPixels_{0};
  CanvasBatcher batcher_;
};

/// The nearest canvas on the object or above it, enabled or not.
inline Ref<Canvas> FindCanvas(const SceneMember& member) { return member.GetComponentInParents<Canvas>(); }

/// Whether the object is drawn with its parent: it is active, and has no canvas that is disabled or sorted on its own.
bool IsPartOfCanvasAbove(const SceneObject& object);

}  // namespace game
