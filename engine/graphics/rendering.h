#pragma once

#include <vector>

#include "engine/core/signal.h"
#include "engine/graphics/picture.h"

namespace game {

class Camera;
class Drawable;
class DrawList;

/// Draws the frames of one `App`: its cameras from the lowest depth to the highest, and then what lies over them.
class Rendering final : public Object {
 public:
  /// The current `App`'s.
  static Rendering& Current();
  Rendering();

  /// Skipped frames do everything except the drawing itself. That makes tests fast, and they can still take pictures.
  void SetSkipsFrames(bool skipsFrames) { skipsFrames_ = skipsFrames; }
  /// Draws the scene as it is now, and returns what the screen shows.
  Picture TakePicture();

  /// The enabled ones, in the order of enabling.
  const std::vector<Camera*>& Cameras() const { return cameras_; }
  const std::vector<Drawable*>& Drawables() const { return drawables_; }
  /// Takes one off that list until it is enabled again, because something else draws it.
  void Remove(Drawable* drawable);
  /// The one that is rendering, or null.
  Camera* CurrentCamera() const { return currentCamera_; }

  /// For each camera, after its drawables, for what draws many objects together.
  Signal<DrawList&> AddingBatches;

  // These three are raised with the screen as the target, and a view in its pixels.

  /// Before the first camera.
  Signal<> FrameBeginning;
  /// After the last camera, for canvases that cover the screen.
  Signal<> DrawingCanvases;
  /// Last, for what lies over everything.
  Signal<> DrawingOverlay;

 private:
  friend class Camera;
  friend class Drawable;

  void Add(Drawable* drawable) { drawables_.push_back(drawable); }
  void OnDrawing() { DrawFrame(skipsFrames_); }
  void DrawFrame(bool isSkipped);

  std::vector<Camera*> cameras_;
  std::vector<Ref<Camera>> sortedCameras_;
  std::vector<Drawable*> drawables_;
  Camera* currentCamera_ = nullptr;
  bool skipsFrames_ = false;
  bool isDrawingFrame_ = false;
};

}  // namespace game
