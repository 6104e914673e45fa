#pragma once

#include <vector>

#include "engine/canvas/graphic.h"

namespace game {

/// Lets pointers reach the graphics of the canvas beside it, while it is enabled. A nested canvas without one follows
/// the canvas above it.
///
///     GraphicRaycaster: {}
class GraphicRaycaster final : public SceneComponent {};

/// Catches pointers in its rectangle, and draws nothing.
///
///     RaycastArea: {}
class RaycastArea final : public Graphic {
 private:
  void PopulateMesh(CanvasMesh&) override {}
};

/// Fills the list with the raycast targets whose rectangles are under a point of the screen, topmost first: the reverse
/// of the order of drawing, across all canvases and cameras. It heeds masks, groups and raycasters.
void RaycastCanvases(Vector2 screen, std::vector<Ref<Graphic>>* hits);

}  // namespace game
