#include "engine/graphics/draw_list.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/graphics/camera.h"
#include "engine/graphics/rendering.h"
#include "engine/math/scalars.h"
#include "engine/scene/transform.h"

namespace game {
namespace {

constexpr PropertyId INSTANCES = "_Instances";

bool IsBehind(const Shader::Pass& pass) { return pass.State.DepthTest == Comparison::Greater; }

}  // namespace

void DrawList::Begin(const Camera& camera) {
  camera_ = &camera;
  calls_.clear();
  entries_.clear();
  covers_.clear();
  instances_.clear();
  batchCount_ = 0;
  const Matrix4 view = camera.ViewMatrix();
  depthRow_ = glm::transpose(view)[2];
  const Matrix4 rows = glm::transpose(camera.ProjectionMatrix() * view);
  frustum_ = {rows[3] + rows[0], rows[3] - rows[0], rows[3] + rows[1],
              rows[3] - rows[1], rows[3] + rows[2], rows[3] - rows[2]};
}

bool DrawList::IsVisible(const Bounds& bounds) const {
  const Vector4 center(bounds.Center(), 1);
  const Vector3 reach = bounds.Size() * 0.5f;
  return std::ranges::all_of(frustum_, [&](const Vector4& plane) {
    return glm::dot(plane, center) + glm::dot(glm::abs(Vector3(plane)), reach) >= 0;
  });
}

void DrawList::Add(const DrawCall& call, Vector3 center, int sortingOrder) {
  AddPasses(call, center, sortingOrder, std::nullopt);
}

void DrawList::AddPasses(const DrawCall& call, Vector3 center, int sortingOrder, std::optional<bool> isBehind) {
  const Material* material = camera_->Replacement() ? camera_->Replacement().Get() : call.Look;
  if (!material->GetShader()) return;
  const int queue = call.Look->Queue();
  float distance = glm::dot(depthRow_, Vector4(center, 1));
  if (std::isnan(distance)) distance = 0;  // it would break the sorting
  for (int pass = -1; const Shader::Pass& described : material->GetShader()->Passes()) {
    ++pass;
    if (isBehind && *isBehind != IsBehind(described)) continue;
    if (camera_->OnlyPass().empty() ? described.IsManual : described.Name != camera_->OnlyPass()) continue;
    const auto index = static_cast<uint32_t>(calls_.size());
    entries_.push_back(queue < TRANSPARENT_QUEUE ? Entry{{0, queue, pass}, distance, index}
                                                 : Entry{{1, sortingOrder, queue}, -distance, index});
    calls_.push_back(call);
    calls_.back().Look = material;
    calls_.back().Pass = pass;
  }
}

std::span<Vector4> DrawList::AddInstances(const Mesh& mesh, const Material& material, const Bounds& bounds,
                                          size_t valuesOfEach, size_t count) {
  const size_t valueCount = valuesOfEach * count;
  const size_t index = OpenBatch(mesh, material, false, valueCount, bounds.Center());
  Batch& batch = batches_[index];
  const size_t first = batch.Values.size();
  batch.Values.resize(first + valueCount);
  batch.Call.InstanceCount += static_cast<int>(count);
  instances_.push_back({index, first, valueCount, static_cast<int>(count), bounds});
  return std::span(batch.Values).subspan(first);
}

bool DrawList::MayBeHidden(const Bounds& bounds) const {
  const Transform& eye = camera_->GetTransform();
  const Vector3 center = bounds.Center();
  const Vector3 reach = bounds.Size() * 0.25f;  // where only a hand or a foot is hidden, the rest can be seen anyway
  const Vector3 toEye = camera_->OrthographicSize() > 0 ? -camera_->FarClip() * eye.Forward() : eye.Position() - center;
  const Vector3 perUnit = 1.0f / toEye;  // there are many covers, and a division is slow
  // Nothing hides it above the highest cover, and the way up to there is short.
  const float rise = (highestCover_ + reach.y - center.y) * perUnit.y;
  const Vector3 end = center + toEye * (toEye.y > 0 ? Clamp01(rise) : 1);
  const Bounds way = {glm::min(center, end) - reach, glm::max(center, end) + reach};
  // Whether the line from the middle to the eye meets a cover that is widened by the reach.
  return std::ranges::any_of(covers_, [&](const Bounds& cover) {
    if (cover.Min.x > way.Max.x || cover.Max.x < way.Min.x || cover.Min.z > way.Max.z || cover.Max.z < way.Min.z)
      return false;
    float enter = 0, leave = 1;
    for (int axis = 0; axis < 3 && enter <= leave; ++axis) {
      const float a = (cover.Min[axis] - reach[axis] - center[axis]) * perUnit[axis];
      const float b = (cover.Max[axis] + reach[axis] - center[axis]) * perUnit[axis];
      enter = std::max(enter, std::min(a, b));
      leave = std::min(leave, std::max(a, b));
    }
    return enter <= leave;
  });
}

size_t DrawList::OpenBatch(const Mesh& mesh, const Material& material, bool isBehind, size_t valueCount,
                           Vector3 center) {
  // From the end, because the older ones are full.
  for (size_t i = batchCount_; i-- > 0;) {
    const Batch& batch = batches_[i];
    if (batch.Call.Geometry == &mesh && batch.Call.Look == &material && batch.IsBehind == isBehind &&
        batch.Values.size() + valueCount <= MAX_INSTANCE_VALUES) {
      return i;
    }
  }
  if (batches_.size() == batchCount_) batches_.emplace_back();
  Batch& opened = batches_[batchCount_];
  opened.Call = {.Geometry = &mesh, .Look = &material, .InstanceCount = 0};
  opened.IsBehind = isBehind;
  opened.Center = center;
  opened.Values = opened.Own.TakeArray(INSTANCES);
  opened.Values.clear();
  return batchCount_++;
}

void DrawList::AddHiddenInstances() {
  std::erase_if(covers_, [this](const Bounds& cover) { return !IsVisible(cover); });  // they hide nothing in view
  highestCover_ = 0;
  for (const Bounds& cover : covers_) highestCover_ = std::max(highestCover_, cover.Max.y);
  for (const Instances& added : instances_) {
    const DrawCall& call = batches_[added.Batch].Call;
    const Ref<Shader>& shader = call.Look->GetShader();
    if (!shader || std::ranges::none_of(shader->Passes(), IsBehind) || !MayBeHidden(added.Box)) continue;
    Batch& hidden = batches_[OpenBatch(*call.Geometry, *call.Look, true, added.ValueCount, added.Box.Center())];
    const auto values = std::span(batches_[added.Batch].Values).subspan(added.FirstValue, added.ValueCount);
    hidden.Values.insert(hidden.Values.end(), values.begin(), values.end());
    hidden.Call.InstanceCount += added.Count;
  }
}

void DrawList::AddBatches() {
  AddHiddenInstances();
  for (Batch& batch : std::span(batches_).first(batchCount_)) {
    batch.Own.SetKeyword(INSTANCED_KEYWORD, true);
    batch.Own.SetFloat("_InstanceSize", static_cast<float>(std::ssize(batch.Values) / batch.Call.InstanceCount));
    batch.Own.SetArray(INSTANCES, std::move(batch.Values));
    batch.Call.Own = &batch.Own;
    AddPasses(batch.Call, batch.Center, 0, batch.IsBehind);
  }
}

void DrawList::Draw(Graphics& graphics) {
  AddBatches();
  std::sort(entries_.begin(), entries_.end());
  for (const Entry& entry : entries_) {
    Guard(camera_, "drawing", [&] { graphics.Draw(calls_[entry.Call]); });
  }
}

void Drawable::OnEnabled() { Rendering::Current().Add(this); }

void Drawable::OnDisabled() { Rendering::Current().Remove(this); }

}  // namespace game
