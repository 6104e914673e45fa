#include "engine/models/ground.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/assets/codecs.h"
#include "engine/models/lighting.h"
#include "engine/models/model_resources.h"
#include "engine/models/shadow_map.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace game {
namespace {

/// How many times larger than the painted square the meshes are.
constexpr float GROUND_OVERHANG = 4;
/// A smaller shadow map would miss the tops of tall things.
constexpr float MIN_REPAINTED_SHARE = 0.2f;
constexpr int DISTANCE_MAP_SIZE = 160;
// For what is painted ahead. Each part takes a good part of a frame without a graphics card.
constexpr float PAINTED_SHARE = 1.0f / 6;
constexpr int SHADOW_PARTS = 3;  // along each side
// The distances in metres that a byte of the distance map covers. shaders/ground_map.glsl has them too.
constexpr Vector2 INLAND_RANGE(-22, 10);
constexpr Vector2 ROAD_RANGE(-4, 4);

float ToShareOfRange(float value, Vector2 range) { return (value - range.x) / (range.y - range.x); }

/// Positive if the way from `a` over `b` to `c` turns clockwise, seen from above.
float GetTurn(Vector3 a, Vector3 b, Vector3 c) { return glm::cross(b - a, c - a).y; }

/// Fills the loop of a mesh's positions with triangles that face up, by cutting off one corner after another.
void FillLoop(MeshData* mesh) {
  const std::vector<Vector3>& at = mesh->Positions;
  std::vector<uint32_t> loop(at.size());
  std::iota(loop.begin(), loop.end(), 0);
  float area = 0;
  for (size_t i = 2; i < at.size(); ++i) area += GetTurn(at[0], at[i - 1], at[i]);
  if (area < 0) std::ranges::reverse(loop);

  // A loop that crosses itself can run out of corners to cut.
  for (size_t failures = 0; loop.size() >= 3 && failures < loop.size();) {
    const uint32_t a = loop[0], b = loop[1], c = loop[2];
    const auto isInside = [&](uint32_t other) {
      return std::min({GetTurn(at[a], at[b], at[other]), GetTurn(at[b], at[c], at[other]),
                       GetTurn(at[c], at[a], at[other])}) >= 0;
    };
    if (GetTurn(at[a], at[b], at[c]) >= 0 && std::none_of(loop.begin() + 3, loop.end(), isInside)) {
      mesh->Indices.insert(mesh->Indices.end(), {a, b, c});
      loop.erase(loop.begin() + 1);
      failures = 0;
    } else {
      ++failures;
    }
    std::rotate(loop.begin(), loop.begin() + 1, loop.end());
  }
}

Owned<Mesh> MakeLevelMesh(const std::vector<Vector2>& outline, float height) {
  Owned<Mesh> mesh = CreateAsset<Mesh>();
  MeshData& data = mesh->Edit();
  for (const Vector2 point : outline) data.Positions.emplace_back(point.x, height, point.y);
  FillLoop(&data);
  return mesh;
}

/// Hangs a wall from the rim of a level mesh, so that one can't look under it.
void AddBank(MeshData* mesh, float bottom) {
  const auto count = static_cast<uint32_t>(mesh->Positions.size());
  for (uint32_t i = 0; i < count; ++i) {
    const uint32_t next = (i + 1) % count;
    mesh->Positions.push_back({mesh->Positions[i].x, bottom, mesh->Positions[i].z});
    mesh->Indices.insert(mesh->Indices.end(), {i, next, count + next, i, count + next, count + i});
  }
}

}  // namespace

void Ground::Describe(Fields& fields) {
  fields.Add("size", size_);
  fields.Add("resolution", resolution_);
  fields.Add("shore", written_.Shore);
  fields.Add("waterLevel", waterLevel_);
  fields.Add("roads", written_.Roads);
  fields.Add("colors", colors_);
  fields.Add("RepaintShadows", &Ground::RepaintShadows);
}

const GroundPlan& Ground::Plan() const {
  if (!plan_) plan_ = written_.Rounded();
  return *plan_;
}

void Ground::OnCreated() {
  ShadowMap::Prepare();
  resolution_ = std::clamp(resolution_, 64, 4096);
  material_ = Material::Create("shaders/ground.shader");
  material_->Values() = colors_;
  material_->Values().SetFloat("_GroundSize", size_);
  waterValues_.SetKeyword("WATER", true);
  MakeMeshes();
}

void Ground::MakeMeshes() {
  const float reach = size_ * GROUND_OVERHANG / 2;
  const std::vector<Vector2> square = {{-reach, -reach}, {-reach, reach}, {reach, reach}, {reach, -reach}};
  const bool isIsland = !Plan().Shore.empty();
  land_ = MakeLevelMesh(isIsland ? Plan().Shore : square, 0);
  if (!isIsland) return;
  AddBank(&land_->Edit(), waterLevel_);
  water_ = MakeLevelMesh(square, waterLevel_);
}

void Ground::AddDrawCalls(DrawList& list) {
  // The ground casts no shadows. So it isn't drawn for live ones, nor while it paints those of the scenery on itself.
  if (!land_ || IsShadowCamera(list.GetCamera())) return;
  if (Graphics::Current().IsDrawing()) {
    if (paintedShare_ < 1) PaintColors(1);
    FollowShadows(1);
    for (const Rect& area : std::exchange(waitingShadows_, {})) PaintShadows(area);
  }
  DrawCall call{.Geometry = land_.get(), .Look = material_.get(), .ToWorld = GetTransform().LocalToWorld()};
  list.Add(call, GetTransform().Position());
  if (!water_) return;
  call.Geometry = water_.get();
  call.Own = &waterValues_;
  list.Add(call, GetTransform().Position());
}

// Painting.

bool Ground::PaintNextPart() {
  if (!Graphics::Current().IsDrawing()) return false;
  if (paintedShare_ < 1) {
    PaintColors(painting_ ? PAINTED_SHARE : 0);  // the first time, it only measures the distances
    return true;
  }
  FollowShadows(SHADOW_PARTS);
  if (waitingShadows_.empty()) return false;
  const Rect area = waitingShadows_.back();
  waitingShadows_.pop_back();
  PaintShadows(area);
  return true;
}

Picture Ground::MeasureDistances() const {
  Picture map{PixelSize(DISTANCE_MAP_SIZE)};
  for (int y = 0; y < DISTANCE_MAP_SIZE; ++y) {
    for (int x = 0; x < DISTANCE_MAP_SIZE; ++x) {
      const Vector2 point = ((Vector2(x, y) + 0.5f) / float{DISTANCE_MAP_SIZE} - 0.5f) * size_;
      map.At(x, y) = ToColor32({ToShareOfRange(Plan().GetInlandDistance(point), INLAND_RANGE),
                                ToShareOfRange(Plan().GetRoadDistance(point, false), ROAD_RANGE),
                                ToShareOfRange(Plan().GetRoadDistance(point, true), ROAD_RANGE), 1});
    }
  }
  return map;
}

void Ground::PaintColors(float share) {
  if (!painting_) {
    distances_ = CreateAsset<Texture>();
    distances_->Reset(MeasureDistances());
    painting_ = CreateAsset<RenderTarget>();
    painting_->Configure({{PixelSize(resolution_), TextureSpec::Format::Color, TextureSpec::Filter::Linear}});
    material_->Values().SetTexture("_Painting", painting_.get());
  }
  const float end = paintedShare_ + share > 0.99f ? 1 : paintedShare_ + share;
  const Owned<Material> brush = Material::Create("shaders/ground_paint.shader");
  brush->Values() = colors_;
  brush->Values().SetFloat("_GroundSize", size_);
  brush->Values().SetVector("_Area", {0, paintedShare_, 1, end});
  Graphics::Current().Blit(distances_.get(), painting_.get(), brush.get());
  paintedShare_ = end;
  if (end == 1) distances_ = nullptr;
}

Rect Ground::FindOutdatedShadows(const ShadowCause& cause) const {
  const Vector2 half(size_ / 2);
  const bool isSameSun =
      shadowsShow_ && shadowsShow_->SunDirection == cause.SunDirection && cause.SunDirection.y > 0.1f;
  const std::optional<Bounds> box =
      isSameSun ? ModelResources::Current().FindSceneryChanges(shadowsShow_->SceneryVersion) : std::nullopt;
  if (!box) return Rect::FromMinMax(-half, half);

  // The shadow reaches furthest where it falls on water. The margin is for its blur, and for parts that have moved.
  const float height = std::max(box->Max.y - GetTransform().Position().y, box->Size().y);  // it may have sunk
  const float drop = height - std::min(waterLevel_, 0.0f);
  const Vector3 reach = -cause.SunDirection * (drop / cause.SunDirection.y);
  const Bounds shaded = TransformBounds(glm::inverse(GetTransform().LocalToWorld()),
                                        Encapsulate(*box, {box->Min + reach, box->Max + reach}));
  constexpr float MARGIN = 2;
  return Rect::FromMinMax(glm::clamp(Vector2(shaded.Min.x, shaded.Min.z) - MARGIN, -half, half),
                          glm::clamp(Vector2(shaded.Max.x, shaded.Max.z) + MARGIN, -half, half));
}

void Ground::FollowShadows(int parts) {
  const ShadowCause cause{ModelResources::Current().SceneryVersion(), Lighting::Current().SunDirection()};
  if (shadowsShow_ == cause) return;
  const Rect area = FindOutdatedShadows(cause);
  shadowsShow_ = cause;
  const Vector2 size = area.Size() / static_cast<float>(parts);
  for (int i = 0; i < parts * parts; ++i) {
    const Vector2 corner = area.Min() + Vector2(i % parts, i / parts) * size;
    waitingShadows_.push_back(Rect::FromMinMax(corner, corner + size));
  }
}

void Ground::PaintShadows(const Rect& area) {
  if (!shaded_) shaded_ = CreateAsset<RenderTarget>();
  shaded_->Configure({{PixelSize(resolution_)}});
  material_->Values().SetTexture("_ShadedPainting", shaded_.get());

  const Owned<Material> brush = Material::Create("shaders/ground_shadows.shader");
  Properties& values = brush->Values();
  values.SetFloat("_GroundSize", size_);
  values.SetFloat("_WaterLevel", waterLevel_);
  values.SetMatrix("_GroundToWorld", GetTransform().LocalToWorld());
  // The first pass paints the shadows of the sun. The second looks straight down, and darkens the feet of things.
  // The shadow map's pixels keep their size, so that a part costs only its share.
  const float share = std::clamp(glm::length(area.Size()) / size_, MIN_REPAINTED_SHARE, 1.0f);
  const float radius = share * size_ * GetTransform().WorldScale().x / 2;
  const Vector3 center = GetTransform().LocalToWorld() * Vector4(area.Center().x, 0, area.Center().y, 1);
  const int resolution = static_cast<int>(share * static_cast<float>(resolution_));
  values.SetVector("_Area", {area.Min() / size_ + 0.5f, area.Max() / size_ + 0.5f});
  for (const int pass : {0, 1}) {
    ShadowMap map;
    map.Render({GROUND_SHADOW_PASS, pass == 0 ? shadowsShow_->SunDirection : WORLD_UP, center, radius,
                pass == 0 ? resolution : resolution / 8, LayerMask::Only(Owner().Layer())},
               values);
    Graphics::Current().Blit(painting_.get(), shaded_.get(), brush.get(), pass);
  }
}

}  // namespace game
