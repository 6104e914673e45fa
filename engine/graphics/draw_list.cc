#include "engine/graphics/draw_list.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/graphics/camera.h"
#include "engine/graphics/rendering.h"
#include "engine/scene/transform.h"

namespace game {
namespace {

bool IsBehind(const Shader::Pass& pass) { return pass.State.DepthTest == Comparison::Greater; }

}  // namespace

void DrawList::Begin(const Camera& camera) {
  camera_ = &camera;
  calls_.clear();
  entries_.clear();
  covers_.clear();
  instances_.clear();
  instanceValues_.clear();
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

void DrawList::AddInstance(const Mesh& mesh, const Material& material, std::span<const Vector4> values,
                           const Bounds& bounds) {
  instances_.push_back({&mesh, &material, instanceValues_.size(), values.size(), bounds});
  instanceValues_.insert(instanceValues_.end(), values.begin(), values.end());
}

bool DrawList::MayBeHidden(const Bounds& bounds) const {
  const Transform& eye = camera_->GetTransform();
  const Vector3 center = bounds.Center();
  const Vector3 reach = bounds.Size() * 0.25f;  // where only a hand or a foot is hidden, the rest can be seen anyway
  const Vector3 toEye = camera_->OrthographicSize() > 0 ? -camera_->FarClip() * eye.Forward() : eye.Position() - center;
  const Vector3 perUnit = 1.0f / toEye;  // there are many covers, and a division is slow
  // Whether the line from the middle to the eye meets a cover that is widened by the reach. Most miss it on one axis.
  return std::ranges::any_of(covers_, [&](const Bounds& cover) {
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

void DrawList::AddToBatch(const Instance& instance, bool isBehind) {
  const auto values = std::span(instanceValues_).subspan(instance.FirstValue, instance.ValueCount);
  const auto hasRoom = [&](const Batch& batch) {
    return batch.Call.Geometry == instance.Geometry && batch.Call.Look == instance.Look && batch.IsBehind == isBehind &&
           batch.Values.size() + values.size() <= MAX_INSTANCE_VALUES;
  };
  size_t index = 0;
  while (index < batchCount_ && !hasRoom(batches_[index])) ++index;

  if (index == batchCount_) {
    if (batches_.size() < ++batchCount_) batches_.emplace_back();
    batches_[index].Call = {.Geometry = instance.Geometry, .Look = instance.Look, .InstanceCount = 0};
    batches_[index].IsBehind = isBehind;
    batches_[index].Center = instance.Box.Center();
    batches_[index].Values.clear();
  }
  Batch& batch = batches_[index];
  batch.Values.insert(batch.Values.end(), values.begin(), values.end());
  ++batch.Call.InstanceCount;
}

void DrawList::AddBatches() {
  std::erase_if(covers_, [this](const Bounds& cover) { return !IsVisible(cover); });  // they hide nothing in view
  for (const Instance& instance : instances_) {
    AddToBatch(instance, false);
    if (MayBeHidden(instance.Box)) AddToBatch(instance, true);
  }
  for (Batch& batch : std::span(batches_).first(std::exchange(batchCount_, 0))) {
    batch.Own.SetKeyword(INSTANCED_KEYWORD, true);
    batch.Own.SetArray("_Instances", batch.Values);
    batch.Own.SetFloat("_InstanceSize", static_cast<float>(std::ssize(batch.Values) / batch.Call.InstanceCount));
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
