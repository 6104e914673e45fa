#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

#include "engine/canvas/mesh_clipping.h"
#include "engine/canvas/sprite_atlas.h"
#include "engine/graphics/graphics.h"
#include "engine/math/rect.h"

namespace game {

/// Of a canvas's draw calls.
inline constexpr PropertyId GLYPH_TEXTURE = "_GlyphTex";

class CanvasGroup;
class CanvasSystem;
class Graphic;
class SceneObject;
class Transform;

/// Joins the graphics of one canvas into one mesh in the canvas's space, and a few draw calls over it.
///
/// It keeps flat lists of the objects and graphics, and finds changes by comparing their counters. A graphic that has
/// moved or faded is placed again from its finished mesh; the vertices of all others are only copied.
class CanvasBatcher {
 public:
  /// Finds what has changed, and has the marked graphics that can be seen make their meshes.
  /// With `isOpaque`, whatever the opacity of the root.
  void Refresh(const SceneObject& root, float scaleFactor, bool isOpaque);
  /// Follows `Refresh` in the same frame. Returns whether the mesh had to change.
  bool Assemble(CanvasSystem& system);
  /// Draws nothing until the next `Refresh`.
  void Clear();

  bool HasDrawCalls() const { return !batches_.empty(); }
  /// Only if it has draw calls.
  const Bounds& GetBounds() const { return mesh_->GetBounds(); }
  /// In the order of drawing. What the calls point to stays until the next `Assemble`.
  template <class Visitor>
  void ForEachDrawCall(const Matrix4& toWorld, bool testsDepth, const Visitor& visit) {
    for (Batch& batch : batches_) {
      if (const std::optional<DrawCall> call = PrepareDrawCall(&batch, toWorld, testsDepth)) visit(*call);
    }
  }

 private:
  static constexpr size_t NONE = static_cast<size_t>(-1);

  /// An active object. Parents come before their children.
  struct Node {
    const Transform* Placement;
    const CanvasGroup* Group;
    size_t Parent;
    std::optional<uint32_t> MoveCount = {};
    Matrix4 ToCanvas{1};
    float Alpha = 1;
    bool HasChanged = false;  // in the last `Refresh`
  };
  /// A `RectMask`.
  struct Clip {
    size_t NodeIndex;
    size_t Outer;
    std::array<HalfPlane, 4> Sides = {};
    bool HasChanged = false;  // it or one around it, in the last `Refresh`
  };
  /// What graphics have to agree in to share a draw call. A texture that isn't read agrees with any.
  struct Look {
    /// Makes it serve the other too, if they agree. Returns whether they do.
    bool Absorb(const Look& other);
    bool HasLostTexture() const { return (ReadsMain && !Main) || (ReadsGlyphs && !Glyphs); }

    Ref<Material> Surface;  // none is the default
    Ref<Texture> Main;
    Ref<Texture> Glyphs;
    bool ReadsMain = false;
    bool ReadsGlyphs = false;
    /// Every pixel of a draw call pays for each of its textures. So a large image agrees with none that it doesn't
    /// read.
    bool IsLarge = false;
  };
  struct Range {
    size_t First = 0, Count = 0;
  };
  /// An enabled graphic.
  struct Item {
    Graphic* Source;
    size_t NodeIndex;
    size_t ClipIndex;
    uint8_t MaskDepth;  // the number of `Mask`s above it
    bool IsMaskShape;
    bool IsShown;
    std::optional<uint32_t> ChangeCount = {};
    bool NeedsPlacing = false;
    Range Vertices = {}, Indices = {};
    Look Looks = {};
  };
  struct Batch {
    Look Looks;
    Range Indices;
    uint8_t MaskDepth = 0;
    StencilChange Stencil = StencilChange::Keep;
    RenderState State = {};
    Properties Values = {};
  };

  void Collect(const SceneObject& object, size_t parent, size_t clip, uint8_t maskDepth);
  void RefreshNodes(float rootAlpha);
  void RefreshClips();
  void RefreshItems();

  /// Whether it is worth meshing and placing.
  bool HasOpacity(const Item& item) const;
  /// Fills `cuts_` with the sides of masks that cross it. False if it is wholly outside one.
  bool FindCuts(const Item& item, const Rect& extent);
  /// Sets its `Looks`. Returns the part of the main texture that its vertices read.
  Rect ChooseLook(Item* item, SpriteAtlas& atlas) const;
  /// Appends it to `next_`, unless nothing of it can be seen.
  void Place(Item* item, SpriteAtlas& atlas);
  /// Appends its part of the old mesh to `next_`.
  void Copy(const Item& item);

  void MakeBatches(const Material& defaultMaterial);
  void AddBatch(const Item& item, StencilChange stencil);
  std::optional<DrawCall> PrepareDrawCall(Batch* batch, const Matrix4& toWorld, bool testsDepth) const;

  std::vector<Node> nodes_;
  std::vector<Clip> clips_;
  std::vector<Item> items_;
  std::vector<Batch> batches_;
  std::optional<uint32_t> subtreeVersion_;
  float scaleFactor_ = 1;
  uint32_t atlasGeneration_ = 0;
  bool needsAssembly_ = false;
  Owned<Mesh> mesh_;
  const Material* defaultMaterial_ = nullptr;

  // These are members only to keep their memory.
  MeshData next_;
  std::vector<HalfPlane> cuts_;
  std::vector<uint32_t> scratch_;
  std::vector<const Item*> openMasks_;
  std::vector<Properties> spareValues_;
};

}  // namespace game
