#pragma once

#include "engine/canvas/canvas_mesh.h"
#include "engine/canvas/rect_transform.h"

namespace game {

class Texture;

/// The base of all that is seen on a canvas. It keeps its mesh until a setter marks it.
class Graphic : public SceneComponent {
 public:
  void Describe(Fields& fields) override;
  void OnFieldsAnimated() override { SetVerticesDirty(); }

  Color GetColor() const { return color_; }
  void SetColor(Color color);
  /// Whether it catches pointers.
  bool IsRaycastTarget() const { return isRaycastTarget_; }
  void SetRaycastTarget(bool isTarget) { isRaycastTarget_ = isTarget; }

  /// What its vertices read. Null is white.
  virtual Texture* MainTexture() const { return nullptr; }
  /// What its glyphs read, if it has any.
  virtual Texture* GlyphTexture() const { return nullptr; }

  /// Has its mesh made again before the next drawing.
  void SetVerticesDirty() { areVerticesDirty_ = true; }
  /// Its mesh, made again if it is marked.
  const CanvasMesh& GetMesh();

 protected:
  /// Fills an empty mesh. Unless it is overridden, with its rectangle in its colour.
  virtual void PopulateMesh(CanvasMesh& mesh);

  // A class that overrides these calls them too.
  void OnEnabled() override;
  void OnDisabled() override;
  void OnRectChanged() override { SetVerticesDirty(); }

 private:
  Color color_ = WHITE;
  bool isRaycastTarget_ = true;
  CanvasMesh mesh_;
  bool areVerticesDirty_ = true;
};

}  // namespace game
