#include "engine/graphics/draw_list.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/graphics/camera.h"
#include "engine/graphics/rendering.h"

namespace game {

void DrawList::Begin(const Camera& camera) {
  camera_ = &camera;
  calls_.clear();
  entries_.clear();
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
  const Material* material = camera_->Replacement() ? camera_->Replacement().Get() : call.Look;
  if (!material->GetShader()) return;
  const std::vector<Shader::Pass>& passes = material->GetShader()->Passes();
  const int queue = call.Look->Queue();
  float distance = glm::dot(depthRow_, Vector4(center, 1));
  if (std::isnan(distance)) distance = 0;  // it would break the sorting
  for (int pass = 0; const Shader::Pass& described : passes) {
    if (camera_->OnlyPass().empty() ? !described.IsManual : described.Name == camera_->OnlyPass()) {
      const auto index = static_cast<uint32_t>(calls_.size());
      entries_.push_back(queue < TRANSPARENT_QUEUE ? Entry{{0, queue, pass}, distance, index}
                                                   : Entry{{1, sortingOrder, queue}, -distance, index});
      calls_.push_back(call);
      calls_.back().Look = material;
      calls_.back().Pass = pass;
    }
    ++pass;
  }
}

void DrawList::AddInstance(const Mesh& mesh, const Material& material, std::span<const Vector4> values,
                           Vector3 center) {
  const auto hasRoom = [&](const Batch& batch) {
    return batch.Call.Geometry == &mesh && batch.Call.Look == &material &&
           batch.Values.size() + values.size() <= MAX_INSTANCE_VALUES;
  };
  size_t index = 0;
  while (index < batchCount_ && !hasRoom(batches_[index])) ++index;

  if (index == batchCount_) {
    if (batches_.size() < ++batchCount_) batches_.emplace_back();
    batches_[index].Call = {.Geometry = &mesh, .Look = &material, .InstanceCount = 0};
    batches_[index].Center = center;
    batches_[index].Values.clear();
  }
  Batch& batch = batches_[index];
  batch.Values.insert(batch.Values.end(), values.begin(), values.end());
  ++batch.Call.InstanceCount;
}

void DrawList::AddBatches() {
  for (Batch& batch : std::span(batches_).first(std::exchange(batchCount_, 0))) {
    batch.Own.SetKeyword(INSTANCED_KEYWORD, true);
    batch.Own.SetArray("_Instances", batch.Values);
    batch.Own.SetFloat("_InstanceSize", static_cast<float>(std::ssize(batch.Values) / batch.Call.InstanceCount));
    batch.Call.Own = &batch.Own;
    Add(batch.Call, batch.Center);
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
