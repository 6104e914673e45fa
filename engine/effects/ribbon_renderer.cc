#include "engine/effects/ribbon_renderer.h"

#include <algorithm>
#include <cstdint>

#include "engine/assets/codecs.h"
#include "engine/graphics/camera.h"
#include "engine/math/vector_math.h"

namespace game {
namespace {

/// The cosine of the sharpest turn that gets a pointed corner. At 120 degrees, the corner is twice as wide as the band.
constexpr float SHARPEST_MITRE = -0.5f;

}  // namespace

void RibbonRenderer::Describe(Fields& fields) {
  EffectRenderer::Describe(fields);
  fields.Add("startWidth", startWidth_);
  fields.Add("endWidth", endWidth_);
  fields.Add("color", colors_);
}

void RibbonRenderer::SetWidths(float start, float end) {
  startWidth_ = start;
  endWidth_ = end;
  MarkChanged();
}

void RibbonRenderer::SetColors(const ColorGradient& colors) {
  colors_ = colors;
  MarkChanged();
}

void RibbonRenderer::AddDrawCalls(DrawList& list) {
  // Effects have no shadows. A camera that paints some while another one draws mustn't rebuild that one's mesh.
  if (!list.GetCamera().OnlyPass().empty()) return;
  if (std::exchange(isChanged_, false)) RefreshKnots();
  if (knots_.size() < 2 || !list.IsVisible(bounds_)) return;
  const Camera& camera = list.GetCamera();
  const Viewpoint viewpoint = camera.OrthographicSize() > 0 ? Viewpoint(-camera.GetTransform().Forward(), 0)
                                                            : Viewpoint(camera.GetTransform().Position(), 1);
  if (builtFor_ != viewpoint) BuildMesh(viewpoint);
  AddBuiltMesh(list, bounds_.Center());
}

void RibbonRenderer::RefreshKnots() {
  builtFor_.reset();
  knots_.clear();
  ListKnots(&knots_);
  const auto coincide = [](const Knot& a, const Knot& b) { return IsNearlyZero(a.Position - b.Position); };
  knots_.erase(std::unique(knots_.begin(), knots_.end(), coincide), knots_.end());
  if (knots_.empty()) return;
  const float reach = std::max(startWidth_, endWidth_);  // of the sharpest corner
  bounds_ = {knots_[0].Position, knots_[0].Position};
  for (const Knot& knot : knots_) bounds_ = Encapsulate(bounds_, {knot.Position - reach, knot.Position + reach});
}

Vector3 RibbonRenderer::GetSide(size_t segment, Viewpoint viewpoint) const {
  const Vector3 start = knots_[segment].Position;
  const Vector3 toCamera = Vector3(viewpoint) - start * viewpoint.w;
  return Normalized(glm::cross(Normalized(knots_[segment + 1].Position - start), Normalized(toCamera)));
}

void RibbonRenderer::BuildMesh(Viewpoint viewpoint) {
  builtFor_ = viewpoint;
  MeshData& mesh = RebuildMesh();
  const size_t segments = knots_.size() - 1;
  Vector3 before(0);
  for (size_t i = 0; i < segments && before == Vector3(0); ++i) before = GetSide(i, viewpoint);

  for (size_t i = 0; i <= segments; ++i) {
    Vector3 after = i < segments ? GetSide(i, viewpoint) : before;
    if (after == Vector3(0)) after = before;
    // At a sharper turn the band folds over like a paper strip. Otherwise its edges would cross or shoot far out.
    if (glm::dot(before, after) < SHARPEST_MITRE) after = -after;
    // This lies half a width from the centre lines of both segments, so the band doesn't narrow in a bend.
    const Knot& knot = knots_[i];
    const Vector3 reach =
        (before + after) / (1 + glm::dot(before, after)) * (Lerp(startWidth_, endWidth_, knot.Along) / 2);
    const Color32 color = ToColor32(colors_.Evaluate(knot.Along));
    mesh.Positions.insert(mesh.Positions.end(), {knot.Position - reach, knot.Position + reach});
    mesh.Colors.insert(mesh.Colors.end(), 2, color);
    mesh.Uv0.insert(mesh.Uv0.end(), {{knot.Along, 0, 0, 0}, {knot.Along, 1, 0, 0}});
    const auto first = static_cast<uint32_t>(2 * i);
    if (i < segments) {
      mesh.Indices.insert(mesh.Indices.end(), {first, first + 1, first + 2, first + 2, first + 1, first + 3});
    }
    before = after;
  }
}

}  // namespace game
