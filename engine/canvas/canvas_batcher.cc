/*
 * Flattens the objects below a canvas into lists of nodes, clips and items, and turns those into
 * one mesh and its batches. `Refresh` collects the lists again when the hierarchy or scale
 * differs, then updates nodes, clips and items in that order, because each step reads the change
 * flags of the one before. `Assemble` follows: it builds the next mesh in `next_`, placing changed
 * items and copying the others out of the old mesh, swaps the two and regroups the items into
 * batches. Lists refer to each other by index, and items stay in hierarchy order, which is the
 * order of drawing.
 */
#include "engine/canvas/canvas_batcher.h"

#include <algorithm>
#include <cmath>
#include <span>
#include <utility>

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/canvas_system.h"
#include "engine/canvas/enabled_components.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/masks.h"

namespace game {
namespace {

constexpr PropertyId SPRITES_KEYWORD = "SPRITES";
constexpr PropertyId GLYPHS_KEYWORD = "GLYPHS";
constexpr PropertyId MASK_KEYWORD = "MASK";
constexpr PropertyId NO_ATLAS_KEYWORD = "NO_ATLAS";

/// In square canvas units: about a quarter of the screen. Reading a texture there takes far longer than a draw call.
constexpr float LARGE_GRAPHIC_AREA = 250'000;

// Leaves out the third column, because the point's z is 0.
Vector3 TransformFlatPoint(const Matrix4& matrix, Vector2 point) {
  return matrix[0] * point.x + matrix[1] * point.y + matrix[3];
}

/// Clockwise, unless the matrix mirrors.
std::array<Vector2, 4> TransformCorners(const Matrix4& matrix, const Rect& rect) {
  const Vector2 min = rect.Min(), max = rect.Max();
  return {TransformFlatPoint(matrix, min), TransformFlatPoint(matrix, {min.x, max.y}), TransformFlatPoint(matrix, max),
          TransformFlatPoint(matrix, {max.x, min.y})};
}

// Twice the area of the triangle between the two sides, negative if they turn the other way. For
// the first two columns of a matrix, it is the factor by which that scales flat areas.
float GetSignedArea(Vector2 side, Vector2 otherSide) { return side.x * otherSide.y - side.y * otherSide.x; }

// Each side's normal points into the rectangle and is as long as the side, not 1. With the
// identity and a rectangle from (0, 0) to (100, 50), the first side runs along (0, 50), so its
// normal is (50, 0) and its offset 0: inside is where x is at least 0. A mirroring matrix reverses
// the corners' order, which the sign of `scale` makes up for.
std::array<HalfPlane, 4> FindSides(const Matrix4& matrix, const Rect& rect) {
  std::array<HalfPlane, 4> sides;
  const float scale = GetSignedArea(matrix[0], matrix[1]);
  if (!(rect.width > 0 && rect.height > 0) || scale == 0) {
    sides.fill({Vector2(0), 1});  // nothing is inside
    return sides;
  }
  const std::array<Vector2, 4> corners = TransformCorners(matrix, rect);
  for (size_t i = 0; i < 4; ++i) {
    const Vector2 along = (corners[(i + 1) % 4] - corners[i]) * (scale > 0 ? 1.0f : -1.0f);
    const Vector2 inwards(along.y, -along.x);
    sides[i] = {inwards, glm::dot(inwards, corners[i])};
  }
  return sides;
}

/// How many pixels of the texture lie along one of the screen. The first triangle decides, which for a sliced image is
/// a corner, and so isn't stretched.
float FindTextureDensity(const CanvasMesh& mesh, const Texture& texture, const Matrix4& toCanvas, float scaleFactor) {
  // The mesh must have a triangle; `Place` returns early for an empty one.
  const CanvasVertex &a = mesh.Vertices[mesh.Indices[0]], &b = mesh.Vertices[mesh.Indices[1]],
                     &c = mesh.Vertices[mesh.Indices[2]];
  const Vector2 size = texture.Size();
  const float inTexture = GetSignedArea(b.Uv - a.Uv, c.Uv - a.Uv) * size.x * size.y;
  const float onCanvas =
      GetSignedArea(b.Position - a.Position, c.Position - a.Position) * GetSignedArea(toCanvas[0], toCanvas[1]);
  // The root of the ratio of areas is a ratio of lengths. A texture of 200 by 200 pixels on 100 by
  // 100 units gives sqrt(40000 / 10000) = 2 pixels for each unit, and at a scale factor of 2 that
  // is 1 for each pixel of the screen.
  return onCanvas == 0 ? 1 : std::sqrt(std::abs(inTexture / onCanvas)) / scaleFactor;
}

Color32 MultiplyBytes(Color32 x, Color32 y) {
  // Adding 127 rounds to the nearest: 255 times 255 stays 255, and 128 times 128 gives 64.
  const auto multiply = [](int a, int b) { return static_cast<uint8_t>((a * b + 127) / 255); };
  return {multiply(x.r, y.r), multiply(x.g, y.g), multiply(x.b, y.b), multiply(x.a, y.a)};
}

/// Makes room at the end of a list, and returns where that begins.
template <class T>
T* ExtendList(std::vector<T>* list, size_t count) {
  list->resize(list->size() + count);
  return list->data() + list->size() - count;
}

/// `uv` is the part of the bound texture that holds the mesh's own.
void AppendCanvasMesh(const CanvasMesh& mesh, Matrix4 toCanvas, Color32 tint, Rect uv, MeshData* joined) {
  const auto firstVertex = static_cast<uint32_t>(joined->Positions.size());
  Vector3* position = ExtendList(&joined->Positions, mesh.Vertices.size());
  Color32* color = ExtendList(&joined->Colors, mesh.Vertices.size());
  Vector4* coordinates = ExtendList(&joined->Uv0, mesh.Vertices.size());
  // White would change nothing, so the multiplication is skipped for it.
  const bool isTinted = tint != Color32{255, 255, 255, 255};
  for (const CanvasVertex& vertex : mesh.Vertices) {
    *position++ = TransformFlatPoint(toCanvas, vertex.Position);
    *color++ = isTinted ? MultiplyBytes(vertex.Tint, tint) : vertex.Tint;
    *coordinates++ = {vertex.GlyphEdge == 0 ? uv.Min() + vertex.Uv * uv.Size() : vertex.Uv, vertex.GlyphEdge,
                      vertex.GlyphSlope};
  }
  // A mesh counts its vertices from 0, but in the joined lists they begin at `firstVertex`.
  std::ranges::transform(mesh.Indices, ExtendList(&joined->Indices, mesh.Indices.size()),
                         [firstVertex](uint32_t index) { return firstVertex + index; });
}

}  // namespace

void CanvasBatcher::Clear() {
  nodes_.clear();
  clips_.clear();
  items_.clear();
  batches_.clear();
  // Without a known version, the next `Refresh` collects everything again, even if the hierarchy
  // is still the same.
  subtreeVersion_.reset();
  needsAssembly_ = false;
}

// Finding changes.

void CanvasBatcher::Refresh(const SceneObject& root, float scaleFactor, bool isOpaque) {
  // The scale factor decides the resolution of sprites.
  if (subtreeVersion_ != root.SubtreeVersion() || scaleFactor_ != scaleFactor) {
    subtreeVersion_ = root.SubtreeVersion();
    scaleFactor_ = scaleFactor;
    nodes_.clear();
    clips_.clear();
    items_.clear();
    Collect(root, NONE, NONE, 0);
    // Needed even if no item asks for placing: graphics that are gone from the list must also
    // leave the mesh.
    needsAssembly_ = true;
  }
  // Others may share the draw call of a graphic whose texture was destroyed.
  needsAssembly_ |= std::ranges::any_of(batches_, &Look::HasLostTexture, &Batch::Looks);
  // The alpha of the root already includes its own group and those above it.
  RefreshNodes(isOpaque ? 1 : GetGroupState(root).Alpha);
  RefreshClips();
  RefreshItems();
}

void CanvasBatcher::Collect(const SceneObject& object, size_t parent, size_t clip, uint8_t maskDepth) {
  // The root is exempt, since it may well be sorted on its own.
  if (parent != NONE && !IsPartOfCanvasAbove(object)) return;
  const size_t node = nodes_.size();
  nodes_.push_back({&object.GetTransform(), FindEnabled<CanvasGroup>(object), parent});
  const Mask* mask = FindEnabled<Mask>(object);
  // With a `Mask`, the first graphic becomes the shape and keeps the outer depth. Further graphics
  // on the object, and all below it, are one deeper. Without a graphic there is no shape, and the
  // depth stays.
  ForEachEnabled<Graphic>(object, [&](Graphic& graphic, auto) {
    items_.push_back({&graphic, node, clip, maskDepth, mask != nullptr, !mask || mask->ShowsGraphic()});
    if (std::exchange(mask, nullptr)) ++maskDepth;
  });
  // Comes after the object's own graphics, so a `RectMask` clips only what is below it. An outer
  // clip always precedes its inner ones in the list.
  if (FindEnabled<RectMask>(object) && FindRectTransform(object)) {
    clips_.push_back({node, clip});
    clip = clips_.size() - 1;
  }
  for (const SceneObject* child : object.Children()) Collect(*child, node, clip, maskDepth);
}

// Goes through the list once, which works because parents come first: their alpha and matrix are
// already up to date.
void CanvasBatcher::RefreshNodes(float rootAlpha) {
  for (Node& node : nodes_) {
    const Node* parent = node.Parent == NONE ? nullptr : &nodes_[node.Parent];
    float alpha = parent ? parent->Alpha : rootAlpha;
    // The root's group is skipped, or it would count twice, and would count at all when the canvas
    // is to be opaque.
    if (parent && node.Group) alpha = node.Group->ApplyTo({alpha}).Alpha;
    node.HasChanged = std::exchange(node.Alpha, alpha) != alpha;
    // The root keeps the identity, as its space is that of the mesh. For the others, the count has
    // to change when a parent moves too, or `ToCanvas` would go stale.
    if (!parent || node.MoveCount == node.Placement->MoveCount()) continue;
    node.MoveCount = node.Placement->MoveCount();
    // From local values, so that the result is exactly the same when only the canvas has moved.
    const Matrix4 toCanvas = parent->ToCanvas * node.Placement->LocalToParent();
    node.HasChanged |= std::exchange(node.ToCanvas, toCanvas) != toCanvas;
  }
}

void CanvasBatcher::RefreshClips() {
  for (Clip& clip : clips_) {
    const Node& node = nodes_[clip.NodeIndex];
    // Computed in every `Refresh`, because a rectangle can change its size without a change of the
    // node's matrix.
    const std::array<HalfPlane, 4> sides = FindSides(node.ToCanvas, GetRectTransform(*node.Placement).GetRect());
    // The exchange has to stay on the left of the `||`, so that the new sides are stored even if
    // an outer clip has changed.
    clip.HasChanged =
        std::exchange(clip.Sides, sides) != sides || (clip.Outer != NONE && clips_[clip.Outer].HasChanged);
  }
}

void CanvasBatcher::RefreshItems() {
  // By index, because making a mesh runs code that may disable the canvas, which clears the list.
  for (size_t i = 0; i < items_.size(); ++i) {
    Item& item = items_[i];
    Graphic& graphic = *item.Source;
    if (item.ChangeCount == graphic.changeCount_ && !nodes_[item.NodeIndex].HasChanged &&
        (item.ClipIndex == NONE || !clips_[item.ClipIndex].HasChanged)) {
      continue;
    }
    item.ChangeCount = graphic.changeCount_;
    const bool hasOpacity = HasOpacity(item);
    // One that has just become transparent still has triangles in the mesh, and needs placing to
    // lose them. One that was and stays transparent costs no assembly.
    if (hasOpacity || item.Indices.Count > 0) item.NeedsPlacing = needsAssembly_ = true;
    if (!hasOpacity || !graphic.IsActiveAndEnabled()) continue;
    // A clipped graphic that is wholly outside its masks, such as a list's row that is scrolled
    // away, is spared the meshing. When it or a clip moves, it comes through here again.
    const std::optional<Rect> extent = item.ClipIndex == NONE ? std::nullopt : graphic.PredictExtent();
    if (extent && !FindCuts(item, *extent)) {
      graphic.DropMesh();
    } else {
      // Has to be the last use of `item` in the loop, as the list may be gone afterwards.
      graphic.GetMesh();
    }
  }
}

// The shape of a mask counts even at zero alpha, since it is needed for the stencil.
bool CanvasBatcher::HasOpacity(const Item& item) const {
  return item.IsMaskShape || nodes_[item.NodeIndex].Alpha * item.Source->Tint().a > 0;
}

// Joining the meshes.

bool CanvasBatcher::Assemble(CanvasSystem& system) {
  // Read before any placing, so that a generation that begins meanwhile is noticed by the next
  // call.
  const uint32_t generation = system.Atlas().Generation();
  const bool isAtlasNew = std::exchange(atlasGeneration_, generation) != generation;
  // The exchange comes first, so the flag is reset in any case. A new atlas generation alone
  // forces all items to be placed, because their texture coordinates may no longer hold.
  if (!std::exchange(needsAssembly_, false) && (!isAtlasNew || items_.empty())) return false;
  if (!mesh_) mesh_ = CreateAsset<Mesh>();
  next_.Clear();
  for (Item& item : items_) {
    const size_t firstVertex = next_.Positions.size(), firstIndex = next_.Indices.size();
    if (std::exchange(item.NeedsPlacing, false) || isAtlasNew) {
      Place(&item, system.Atlas());
    } else {
      Copy(item);
    }
    // Only now, because `Copy` needs the ranges in the old mesh. Clipping may have changed both
    // counts, so they are measured.
    item.Vertices = {firstVertex, next_.Positions.size() - firstVertex};
    item.Indices = {firstIndex, next_.Indices.size() - firstIndex};
  }
  // Has to follow the loop, which copies from the old mesh. `next_` takes over the old lists, and
  // so their memory.
  std::swap(mesh_->Edit(), next_);
  MakeBatches(system.DefaultMaterial());
  return true;
}

bool CanvasBatcher::FindCuts(const Item& item, const Rect& extent) {
  cuts_.clear();
  if (item.ClipIndex == NONE) return true;
  const std::array<Vector2, 4> corners = TransformCorners(nodes_[item.NodeIndex].ToCanvas, extent);
  // From the innermost clip outwards. For a mask from x = 0 to 100, a graphic from 80 to 120 has
  // two corners beyond the right side, which becomes a cut. From 110 to 150 all four are beyond
  // it, and nothing is left to draw.
  for (size_t clip = item.ClipIndex; clip != NONE; clip = clips_[clip].Outer) {
    for (const HalfPlane& side : clips_[clip].Sides) {
      const auto outside = std::ranges::count_if(corners, [&](Vector2 corner) { return side.Depth(corner) < 0; });
      if (outside == 4) return false;
      if (outside > 0) cuts_.push_back(side);
    }
  }
  return true;
}

Rect CanvasBatcher::ChooseLook(Item* item, SpriteAtlas& atlas) const {
  const Graphic& graphic = *item->Source;
  const CanvasMeshSummary& summary = graphic.summary_;
  const Matrix4& toCanvas = nodes_[item->NodeIndex].ToCanvas;
  const Properties& values = graphic.GetMaterial().Values();
  Texture* texture = graphic.MainTexture();
  if (!texture) texture = values.GetTexture(MAIN_TEXTURE).Get();

  Look& look = item->Looks;
  // In canvas units after the object's scale: 500 by 500 just counts as large, but at half the
  // scale it is only 62,500.
  const float area = summary.Extent.width * summary.Extent.height * std::abs(GetSignedArea(toCanvas[0], toCanvas[1]));
  look.IsLarge = !summary.HasGlyphs && area >= LARGE_GRAPHIC_AREA;
  look.Surface = graphic.ownMaterial_ ? graphic.ownMaterial_.get() : graphic.material_;
  look.ReadsGlyphs = summary.HasGlyphs;
  look.Glyphs = summary.HasGlyphs ? graphic.GlyphTexture() : nullptr;
  // A small graphic without a texture still gets a region from the atlas, so that it can share a
  // draw call with sprites. A large one reads none.
  look.ReadsMain = summary.ReadsTexture && (texture || !look.IsLarge);
  if (!look.ReadsMain) return {0, 0, 1, 1};

  // In the atlas, reading beyond the texture's edges would hit its neighbours.
  const bool avoidsAtlas = values.HasKeyword(NO_ATLAS_KEYWORD) || (texture && summary.ReadsBeyondTexture);
  const float density = texture ? FindTextureDensity(graphic.mesh_, *texture, toCanvas, scaleFactor_) : 1;
  const SpriteAtlas::Region region = avoidsAtlas ? atlas.FindOutside(texture) : atlas.Find(texture, density);
  look.Main = region.Holder;
  return region.Uv;
}

// Each early return leaves `next_` as it was, so `Assemble` records empty ranges and the item gets
// no batch.
void CanvasBatcher::Place(Item* item, SpriteAtlas& atlas) {
  const Graphic& graphic = *item->Source;
  item->Looks = {};
  const bool isSeen = graphic.summary_.IsVisible || item->IsMaskShape;
  if (graphic.mesh_.Indices.empty() || !isSeen || !HasOpacity(*item)) return;
  // Also fills `cuts_` for the clipping below.
  if (!FindCuts(*item, graphic.summary_.Extent)) return;
  const Node& node = nodes_[item->NodeIndex];
  const Color32 tint = ToColor32(graphic.Tint() * Color{1, 1, 1, node.Alpha});
  // Clipping starts here, so the triangles of earlier items stay untouched.
  const size_t firstIndex = next_.Indices.size();
  AppendCanvasMesh(graphic.mesh_, node.ToCanvas, tint, ChooseLook(item, atlas), &next_);
  for (const HalfPlane& cut : cuts_) ClipTriangles(&next_, firstIndex, cut, &scratch_);
}

void CanvasBatcher::Copy(const Item& item) {
  const auto append = [](auto& to, const auto& from, Range range) {
    to.insert(to.end(), from.data() + range.First, from.data() + range.First + range.Count);
  };
  const MeshData& old = mesh_->Data();
  // Indices count from the start of the whole mesh. If the vertices move from 100 to 60, the shift
  // is 2^32 - 40, and index 105 wraps around to 65.
  const auto shift = static_cast<uint32_t>(next_.Positions.size() - item.Vertices.First);  // wraps if it is negative
  append(next_.Positions, old.Positions, item.Vertices);
  append(next_.Colors, old.Colors, item.Vertices);
  append(next_.Uv0, old.Uv0, item.Vertices);
  append(next_.Indices, old.Indices, item.Indices);
  if (shift == 0) return;
  for (uint32_t& index : std::span(next_.Indices).last(item.Indices.Count)) index += shift;
}

// Draw calls.

void CanvasBatcher::MakeBatches(const Material& defaultMaterial) {
  defaultMaterial_ = &defaultMaterial;
  for (Batch& batch : batches_) {
    batch.Values.SetTexture(MAIN_TEXTURE, nullptr);  // a reference would keep the sprite loaded
    spareValues_.push_back(std::move(batch.Values));
  }
  batches_.clear();
  const auto closeMasks = [&](size_t depth) {
    for (; openMasks_.size() > depth; openMasks_.pop_back()) AddBatch(*openMasks_.back(), StencilChange::Decrease);
  };
  // A mask with one child, followed by a sibling, gives: the mask's graphic if it is shown, its
  // shape increasing the stencil, the child, the shape again decreasing it, the sibling.
  for (const Item& item : items_) {
    closeMasks(item.MaskDepth);
    if (item.IsShown) AddBatch(item, StencilChange::Keep);
    if (!item.IsMaskShape) continue;
    AddBatch(item, StencilChange::Increase);
    openMasks_.push_back(&item);
  }
  // Brings the stencil back to 0, and empties the list of pointers into `items_`.
  closeMasks(0);
}

void CanvasBatcher::AddBatch(const Item& item, StencilChange stencil) {
  // Holds for a mask's increase and decrease alike, so they stay paired. Without the increase, the
  // stencil never reaches the depth of what is below the mask, and that stays hidden.
  if (item.Indices.Count == 0 || item.Looks.HasLostTexture()) return;
  const Look& look = item.Looks;
  if (stencil == StencilChange::Keep && !batches_.empty()) {
    Batch& last = batches_.back();
    // Only the last batch is tried, which keeps the order of drawing, and the ranges must touch,
    // since a draw call covers a single one.
    if (last.Stencil == stencil && last.MaskDepth == item.MaskDepth &&
        last.Indices.First + last.Indices.Count == item.Indices.First && last.Looks.Absorb(look)) {
      last.Indices.Count += item.Indices.Count;
      return;
    }
  }
  // A decrease has to find the value that the increase left, which is one more than the mask's own
  // depth.
  const auto depth = static_cast<uint8_t>(item.MaskDepth + (stencil == StencilChange::Decrease));
  Batch& batch = batches_.emplace_back(Batch{look, item.Indices, depth, stencil});
  if (stencil != StencilChange::Keep) batch.Looks.Surface = nullptr;
  if (spareValues_.empty()) return;
  batch.Values = std::move(spareValues_.back());
  spareValues_.pop_back();
}

// Changes nothing unless all checks pass. A small sprite and a text can join and then read both
// textures, but a large image without glyphs refuses the text.
bool CanvasBatcher::Look::Absorb(const Look& other) {
  if (Surface != other.Surface || (ReadsMain && other.ReadsMain && Main != other.Main) ||
      (ReadsGlyphs && other.ReadsGlyphs && Glyphs != other.Glyphs)) {
    return false;
  }
  const auto burdens = [](const Look& reader, const Look& large) {
    return large.IsLarge && (reader.ReadsMain > large.ReadsMain || reader.ReadsGlyphs > large.ReadsGlyphs);
  };
  if (burdens(*this, other) || burdens(other, *this)) return false;
  IsLarge |= other.IsLarge;
  // Takes over the other's texture only if it had none to read itself.
  if (other.ReadsMain && !std::exchange(ReadsMain, true)) Main = other.Main;
  if (other.ReadsGlyphs && !std::exchange(ReadsGlyphs, true)) Glyphs = other.Glyphs;
  return true;
}

std::optional<DrawCall> CanvasBatcher::PrepareDrawCall(Batch* batch, const Matrix4& toWorld, bool testsDepth) const {
  const Look& look = batch->Looks;
  const Material& material = look.Surface ? *look.Surface : *defaultMaterial_;
  if (look.HasLostTexture() || !material.GetShader()) return std::nullopt;

  // State and values live in the batch, because the draw call only points to them.
  RenderState& state = batch->State;
  state = material.State().value_or(material.GetShader()->Passes()[0].State);
  if (!testsDepth) state.DepthTest = Comparison::Always;
  state.WritesColor = batch->Stencil == StencilChange::Keep;
  // Mask shapes test for equality even at depth 0: where two triangles of a shape overlap, the
  // first raises the stencil to 1, and the second then fails the test instead of raising it to 2.
  state.StencilTest = batch->MaskDepth > 0 || !state.WritesColor ? Comparison::Equal : Comparison::Always;
  state.StencilValue = batch->MaskDepth;
  state.Stencil = batch->Stencil;

  Properties& values = batch->Values;
  // The values may come from an earlier batch, so each is set here, including those that are off.
  values.SetTexture(MAIN_TEXTURE, look.Main);
  values.SetTexture(GLYPH_TEXTURE, look.Glyphs);
  values.SetKeyword(SPRITES_KEYWORD, look.ReadsMain);
  values.SetKeyword(GLYPHS_KEYWORD, look.ReadsGlyphs);
  values.SetKeyword(MASK_KEYWORD, !state.WritesColor);
  return DrawCall{mesh_.get(), &material, toWorld, 0, &values, &state, batch->Indices.First, batch->Indices.Count};
}

}  // namespace game
