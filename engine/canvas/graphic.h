#pragma once

#include <cstdint>
#include <optional>

#include "engine/canvas/canvas_mesh.h"
#include "engine/canvas/rect_transform.h"
#include "engine/graphics/material.h"
#include "engine/graphics/texture.h"

namespace game {

/// The base of all that is seen on a canvas. It keeps its mesh until a setter marks it. It is drawn by the nearest
/// canvas above it, and waits unseen while there is none. Every graphic has these fields:
///
///     Image: {color: "#FFC83A", raycastTarget: false, material: materials/desaturation.yaml}
///
/// A material needs a shader of one pass that is built on shaders/canvas.glsl, and costs a draw call. If it sets
/// `NO_ATLAS: true`, its shader gets texture coordinates from 0 to 1, instead of those of the sprite in the atlas.
class Graphic : public SceneComponent {
 public:
  void Describe(Fields& fields) override;
  void OnFieldsAnimated() override { SetVerticesDirty(); }

  Color GetColor() const { return color_; }
  void SetColor(Color color);
  /// Multiplies its finished mesh, without making that again. It lets a widget show its state and leave the colour be.
  Color Tint() const { return tint_; }
  void SetTint(Color tint);
  /// Whether it catches pointers.
  bool IsRaycastTarget() const { return isRaycastTarget_; }
  void SetRaycastTarget(bool isTarget) { isRaycastTarget_ = isTarget; }

  /// The material that it shares with others. None is the canvases' default.
  const Ref<Material>& SharedMaterial() const { return material_; }
  /// This drops its own copy.
  void SetSharedMaterial(Ref<Material> material);
  /// A copy of the shared material, which is made at the first call and drawn from then on.
  Material& OwnMaterial();
  /// The one that it is drawn with: its own, the shared one, or the default.
  const Material& GetMaterial() const;

  /// What its vertices read. Null is the material's `_MainTex`, or else white.
  virtual Texture* MainTexture() const { return nullptr; }
  /// What its glyphs read, if it has any.
  virtual Texture* GlyphTexture() const { return nullptr; }
  /// Gives its rectangle the size of what it shows, if that has one.
  virtual void SetNativeSize() {}

  /// Has its mesh made again before the next drawing, and its textures and material read again.
  void SetVerticesDirty();
  /// Has only its textures and material read again.
  void SetMaterialDirty() { ++changeCount_; }
  /// Marks its mesh and its layout.
  void SetAllDirty();
  /// Its mesh after all modifiers, made again if it is marked. If that fails, the error is logged and the mesh is
  /// empty.
  const CanvasMesh& GetMesh();

 protected:
  /// Fills an empty mesh. Unless it is overridden, with its rectangle in its colour.
  virtual void PopulateMesh(CanvasMesh& mesh);
  /// A graphic whose mesh is costly to make or to keep tells a rectangle that the mesh would lie in. While a `RectMask`
  /// hides all of that, its mesh is dropped.
  virtual std::optional<Rect> PredictExtent() { return std::nullopt; }
  /// Empties its mesh until it is next asked for. A class that overrides this calls it too.
  virtual void DropMesh();
  /// For `SetNativeSize`: moves the upper anchor onto the lower one, and sets the size.
  void SetFixedSize(Vector2 size);

  // A class that overrides these calls them too.
  void OnEnabled() override;
  void OnDisabled() override;
  void OnRectChanged() override { SetVerticesDirty(); }

 private:
  friend class CanvasBatcher;

  Color color_ = WHITE;
  Color tint_ = WHITE;
  bool isRaycastTarget_ = true;
  Ref<Material> material_;
  Owned<Material> ownMaterial_;
  CanvasMesh mesh_;
  CanvasMeshSummary summary_;
  bool areVerticesDirty_ = true;
  uint32_t changeCount_ = 0;  // grows whenever it may look different
};

}  // namespace game
