#pragma once

#include <cstdint>
#include <vector>

#include "engine/canvas/sprite_atlas.h"
#include "engine/graphics/material.h"

namespace game {

class Canvas;

/// What the canvases of one `App` share. It fits them to the screen, brings their batches up to date after the
/// layouts, and draws the overlays.
class CanvasSystem final : public Object {
 public:
  struct Statistics {
    /// How often a graphic has made its mesh.
    int64_t Meshings = 0;
    /// How often a canvas has joined its graphics' meshes, which then have to be uploaded.
    int64_t Assemblies = 0;
  };

  /// The current `App`'s.
  static CanvasSystem& Current();
  CanvasSystem();

  /// The enabled ones, in the order of enabling, but each after those that it is inside of.
  const std::vector<Canvas*>& Canvases() const { return canvases_; }
  const Material& DefaultMaterial() const { return *defaultMaterial_; }
  SpriteAtlas& Atlas() { return atlas_; }
  /// Since the `App` started.
  Statistics& Counted() { return counted_; }

 private:
  friend class Canvas;

  void Add(Canvas* canvas);
  void Remove(Canvas* canvas) { std::erase(canvases_, canvas); }
  /// The visitor may enable, disable and destroy canvases.
  template <class Visitor>
  void ForEachCanvas(const Visitor& visit);

  void FitCanvases();
  void UpdateBatches();
  void DrawOverlays();
  void PrepareHidden();

  std::vector<Canvas*> canvases_;
  std::vector<Canvas*> visited_;
  std::vector<Canvas*> overlays_;
  Owned<Material> defaultMaterial_;
  SpriteAtlas atlas_;
  Statistics counted_;
};

}  // namespace game
