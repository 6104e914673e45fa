#include "client/battle/unused/mesh_merger.h"

#include <algorithm>

#include "base/log.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/math/vector_math.h"
#include "engine/scene/transform.h"

namespace game {

namespace {

/// Keeps the mesh of the renderer beside it.
class MergedMeshHolder final : public SceneComponent {
 public:
  Owned<Mesh> Held = CreateAsset<Mesh>();
};

/// A list that only some of the parts have is filled up for the others.
template <class T>
void AppendVertexValues(const std::vector<T>& part, size_t first, size_t end, T fallback, std::vector<T>* merged) {
  if (part.empty() && merged->empty()) return;
  merged->resize(first, fallback);
  merged->insert(merged->end(), part.begin(), part.end());
  merged->resize(end, fallback);
}

void AppendMesh(const MeshData& part, MeshData* merged) {
  const size_t first = merged->Positions.size(), end = first + part.Positions.size();
  for (const uint32_t index : part.Indices) merged->Indices.push_back(static_cast<uint32_t>(first) + index);
  AppendVertexValues(part.Positions, first, end, Vector3(0), &merged->Positions);
  AppendVertexValues(part.Normals, first, end, WORLD_UP, &merged->Normals);
  AppendVertexValues(part.Tangents, first, end, Vector4(0), &merged->Tangents);
  AppendVertexValues(part.Colors, first, end, ToColor32(WHITE), &merged->Colors);
  AppendVertexValues(part.Uv0, first, end, Vector4(0), &merged->Uv0);
  AppendVertexValues(part.Uv1, first, end, Vector4(0), &merged->Uv1);
}

void MoveVertex(const Matrix4& matrix, size_t vertex, MeshData* mesh) {
  const glm::mat3 axes(matrix);
  mesh->Positions[vertex] = matrix * Vector4(mesh->Positions[vertex], 1);
  if (!mesh->Normals.empty()) mesh->Normals[vertex] = Normalized(axes * mesh->Normals[vertex]);
  if (mesh->Tangents.empty()) return;
  Vector4& tangent = mesh->Tangents[vertex];
  tangent = {Normalized(axes * Vector3(tangent)), tangent.w};
}

/// In the order in which the materials first appear.
template <class T>
std::vector<std::vector<Ref<T>>> GroupByMaterial(const std::vector<Ref<T>>& renderers) {
  std::vector<std::vector<Ref<T>>> groups;
  for (const Ref<T>& renderer : renderers) {
    if (!renderer->SharedMaterial()) continue;
    const auto group = std::ranges::find(groups, renderer->SharedMaterial().Get(),
                                         [](const auto& members) { return members.front()->SharedMaterial().Get(); });
    (group == groups.end() ? groups.emplace_back() : *group).push_back(renderer);
  }
  return groups;
}

template <class T>
Ref<T> AddRendererLike(Renderer& pattern, SceneObject& object) {
  object.SetLayer(pattern.Owner().Layer());
  const Ref<T> renderer = object.AddComponent<T>();
  renderer->SetSharedMaterial(pattern.SharedMaterial());
  renderer->Values() = pattern.Values();
  renderer->SetSortingOrder(pattern.SortingOrder());
  return renderer;
}

void GatherUnder(SceneObject& parent, std::span<const Ref<SceneObject>> objects) {
  for (const Ref<SceneObject>& object : objects) {
    if (object && !parent.IsInside(*object)) object->SetParent(&parent, Keep::World);
  }
}

}  // namespace

void SkinnedMeshRenderer::SetSkin(MeshData mesh, std::vector<Ref<Transform>> bones) {
  rest_ = std::move(mesh);
  bones_ = std::move(bones);
  posed_.reset();
}

const Mesh& SkinnedMeshRenderer::GetPosed() const {
  std::vector<Matrix4> matrices;
  for (size_t i = 0; i < bones_.size(); ++i) {
    // The vertices of a bone that is gone or inactive collapse and vanish.
    const bool isShown = bones_[i] && bones_[i]->Owner().IsActive();
    matrices.push_back(isShown ? bones_[i]->LocalToWorld() * rest_.BindPoses.at(i) : Matrix4(0));
  }
  if (posed_ && matrices == posedWith_) return *posed_;

  if (!posed_) posed_ = CreateAsset<Mesh>();
  MeshData& mesh = posed_->Edit();
  mesh = rest_;
  for (size_t vertex = 0; vertex < mesh.Bones.size(); ++vertex)
    MoveVertex(matrices.at(mesh.Bones[vertex]), vertex, &mesh);
  posedWith_ = std::move(matrices);
  return *posed_;
}

void SkinnedMeshRenderer::AddDrawCalls(DrawList& list) {
  const Mesh& posed = GetPosed();
  if (list.IsVisible(posed.GetBounds())) AddMesh(list, posed, Matrix4(1), posed.GetBounds().Center());
}

void MeshMerger::Describe(Fields& fields) {
  fields.Add("mergeOnAwake", mergeOnAwake_);
  fields.Add("turnIntoSkinned", turnIntoSkinned_);
  fields.Add("delayedMerge", delayedMerge_);
  fields.Add("mergeTag", mergeTag_);
}

void MeshMerger::OnCreated() {
  if (!mergeOnAwake_) return;
  if (delayedMerge_ == 0) return Merge();
  CallLater(delayedMerge_, [this] { Merge(); });
}

void MeshMerger::Merge() {
  if (!turnIntoSkinned_) return OptimizeAnimatedObjects(Owner());
  std::vector<Ref<SceneObject>> tagged;
  for (const Ref<Transform>& transform : App::Current().GetScene().FindComponents<Transform>()) {
    if (!mergeTag_.empty() && transform->Owner().Tag() == mergeTag_) tagged.emplace_back(&transform->Owner());
  }
  SkinnedMeshMerger(Owner()).OptimizeAnimatedObjects(tagged);
}

void MeshMerger::OptimizeAnimatedObjects(SceneObject& parent, std::span<const Ref<SceneObject>> targetList) {
  GatherUnder(parent, targetList);
  std::vector<Ref<MeshRenderer>> renderers = parent.GetComponentsInChildren<MeshRenderer>(Inactive::Include);
  std::erase_if(renderers, [](const Ref<MeshRenderer>& renderer) { return !renderer->GetMesh(); });
  for (const auto& group : GroupByMaterial(renderers)) Combine(group);
}

void MeshMerger::Combine(std::span<const Ref<MeshRenderer>> renderers) {
  const Ref<SceneObject> object = SceneObject::Create(renderers.front()->SharedMaterial()->Name());
  Mesh& mesh = *object->AddComponent<MergedMeshHolder>()->Held;
  for (const Ref<MeshRenderer>& renderer : renderers) {
    const Matrix4& toWorld = renderer->GetTransform().LocalToWorld();
    MeshData part = renderer->GetMesh()->Data();
    for (size_t vertex = 0; vertex < part.Positions.size(); ++vertex) MoveVertex(toWorld, vertex, &part);
    if (glm::determinant(toWorld) < 0) std::ranges::reverse(part.Indices);  // or a mirrored part would be inside out
    AppendMesh(part, &mesh.Edit());
    renderer->Owner().SetActive(false);
  }
  AddRendererLike<MeshRenderer>(*renderers.front(), *object)->SetMesh(&mesh);
}

void SkinnedMeshMerger::OptimizeAnimatedObjects(std::span<const Ref<SceneObject>> targetList) {
  GatherUnder(parent_, targetList);
  for (const Ref<MeshRenderer>& renderer : parent_.GetComponentsInChildren<MeshRenderer>()) {
    if (!renderer->GetMesh()) {
      Log::Error("MeshMerger was sent a mesh with NULL, this will cause a crash on the iOS devices");
    } else if (renderer->GetMesh()->Data().Positions.size() <= MAX_VERTICES) {
      TransformIntoSkinnedMesh(*renderer);
    }
  }
  for (const auto& group : GroupByMaterial(parent_.GetComponentsInChildren<SkinnedMeshRenderer>())) Combine(group);
}

void SkinnedMeshMerger::TransformIntoSkinnedMesh(MeshRenderer& renderer) {
  MeshData mesh = renderer.GetMesh()->Data();
  mesh.Bones.assign(mesh.Positions.size(), 0);
  mesh.BindPoses = {Matrix4(1)};
  AddRendererLike<SkinnedMeshRenderer>(renderer, renderer.Owner())
      ->SetSkin(std::move(mesh), {&renderer.GetTransform()});
  renderer.DestroyImmediate();
}

void SkinnedMeshMerger::Combine(std::span<const Ref<SkinnedMeshRenderer>> renderers) {
  MeshData merged;
  std::vector<Ref<Transform>> bones;
  size_t count = 0;
  for (; count < renderers.size(); ++count) {
    const MeshData& part = renderers[count]->SharedMesh();
    const std::vector<Ref<Transform>>& partBones = renderers[count]->Bones();
    if (merged.Positions.size() + part.Positions.size() > MAX_VERTICES || bones.size() + partBones.size() > MAX_BONES)
      break;
    if (part.Bones.size() != part.Positions.size()) return Log::Error("Massive error found in the meshmerger");

    AppendMesh(part, &merged);
    for (const uint8_t bone : part.Bones) merged.Bones.push_back(static_cast<uint8_t>(bones.size() + bone));
    merged.BindPoses.insert(merged.BindPoses.end(), part.BindPoses.begin(), part.BindPoses.end());
    bones.insert(bones.end(), partBones.begin(), partBones.end());
  }
  // One that is too large by itself is passed over.
  if (const auto rest = renderers.subspan(std::max<size_t>(count, 1)); !rest.empty()) Combine(rest);
  if (count == 0) return;

  const Ref<SceneObject> object = SceneObject::Create(renderers.front()->Owner().Name(), &parent_);
  AddRendererLike<SkinnedMeshRenderer>(*renderers.front(), *object)->SetSkin(std::move(merged), std::move(bones));
  for (const Ref<SkinnedMeshRenderer>& renderer : renderers.first(count)) renderer->DestroyImmediate();
}

}  // namespace game
