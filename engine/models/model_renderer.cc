#include "engine/models/model_renderer.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <utility>

#include "engine/assets/codecs.h"
#include "engine/models/live_shadows.h"
#include "engine/models/model_quality.h"
#include "engine/models/model_resources.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace game {

void ModelRenderer::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields.Add("model", model_);
  fields.Add("detail", detail_);
  fields.Add("teamColor", teamColor_);
  fields.Add("tint", tint_);
  fields.Add("flash", flash_);
  fields.Add("castsShadow", castsShadow_);
}

void ModelRenderer::OnCreated() {
  resources_ = &ModelResources::Current();
  ChooseMaterial();
  if (joints_.empty()) BuildSkeleton();
}

void ModelRenderer::OnEnabled() {
  Renderer::OnEnabled();
  RefreshGroundShadow();
}

void ModelRenderer::OnDisabled() {
  Renderer::OnDisabled();
  RefreshGroundShadow();
}

void ModelRenderer::SetModel(Ref<Model> model) {
  if (model == model_) return;
  model_ = std::move(model);
  if (resources_) ChooseMaterial();
  RefreshGroundShadow();
  BuildSkeleton();
}

void ModelRenderer::SetTint(Color color) {
  tint_ = color;
  RefreshGroundShadow();
}

void ModelRenderer::SetCastsShadow(bool castsShadow) {
  castsShadow_ = castsShadow;
  RefreshGroundShadow();
}

void ModelRenderer::ChooseMaterial() {
  const Material* material = SharedMaterial().Get();
  const bool isStandard = !material || material == &resources_->Solid(ModelStyle::Unit) ||
                          material == &resources_->Solid(ModelStyle::Scenery);
  if (!model_ || !isStandard) return;
  Material* fitting = &resources_->Solid(model_->Traits().Style);
  if (fitting != material) SetSharedMaterial(fitting);
}

void ModelRenderer::RefreshGroundShadow() {
  const bool shades =
      IsActiveAndEnabled() && castsShadow_ && tint_.a >= 1 && model_ && model_->Traits().Style == ModelStyle::Scenery;
  const Ref<Model> caster = shades ? model_ : nullptr;
  if (groundShadowOf_ == caster) return;
  for (const Ref<Model>& changed : {std::exchange(groundShadowOf_, caster), caster}) {
    if (changed) ModelResources::Current().NoteSceneryChange(&GetTransform(), changed->RestBounds());
  }
}

// The skeleton.

void ModelRenderer::BuildSkeleton() {
  std::vector<Ref<Transform>> spare = std::exchange(joints_, {});
  const Ref<Model> model = model_;
  const auto findExisting = [&](const std::string& name, const SceneObject& parent) -> Ref<SceneObject> {
    for (Ref<Transform>& old : spare) {
      if (old && old->Owner().Name() == name) return &std::exchange(old, nullptr)->Owner();
    }
    // The copy of a live object has all its joints already, and a template may have some as direct children.
    const Ref<SceneObject> inPlace = parent.FindChild(name);
    return inPlace ? inPlace : Owner().FindChild(name);
  };

  // Making and moving objects runs callbacks, which may destroy anything or set another model.
  std::vector<Ref<Transform>> joints;
  for (size_t i = 0; model && i < model->Traits().Joints.size(); ++i) {
    const Joint joint = model->Traits().Joints[i];
    const bool isRoot = joint.Parent == Joint::NO_PARENT;
    const Vector3 offset = joint.Position - (isRoot ? Vector3(0) : model->Traits().Joints[joint.Parent].Position);
    const Ref<Transform> parent = isRoot ? &GetTransform() : joints[joint.Parent];
    Ref<SceneObject> object = parent ? findExisting(joint.Name, parent->Owner()) : nullptr;
    if (object) {
      object->SetParent(&parent->Owner());
    } else if (parent) {
      object = SceneObject::Create(joint.Name, &parent->Owner());
    }
    joints.emplace_back(object ? &object->GetTransform() : nullptr);
    if (!object) continue;
    object->SetLayer(Owner().Layer());
    object->GetTransform().SetLocalPosition(offset);
    object->GetTransform().SetLocalEulerAngles(joint.Angles);
    object->GetTransform().SetLocalScale(Vector3(1));
  }
  if (model != model_) return;
  joints_ = std::move(joints);
  pose_.MoveCount.reset();
  Values().SetKeyword(SKINNED_KEYWORD, model && model->Traits().BoneCount > 0);
  for (const Ref<Transform>& old : spare) {
    if (old) old->Owner().DestroyImmediate();
  }
}

Ref<SceneObject> ModelRenderer::FindJoint(std::string_view name) {
  if (joints_.empty() && !Owner().IsTemplate()) BuildSkeleton();
  for (const Ref<Transform>& joint : joints_) {
    if (joint && joint->Owner().Name() == name) return &joint->Owner();
  }
  return nullptr;
}

const ModelRenderer::Pose& ModelRenderer::GetPose() const {
  const size_t boneCount = std::min(model_->Traits().BoneCount, joints_.size());
  // The counts only grow, so their sum changes with any of them. A destroyed bone counts for more than all moves.
  uint64_t moveCount = GetTransform().MoveCount();
  for (size_t i = 0; i < boneCount; ++i) moveCount += joints_[i] ? joints_[i]->MoveCount() : uint64_t{1} << 40;
  if (std::exchange(pose_.MoveCount, moveCount) == moveCount) return pose_;

  std::optional<Bounds> box;
  pose_.BoneRows.assign(3 * boneCount, Vector4(0));  // the vertices of a destroyed bone collapse and vanish
  for (size_t i = 0; i < boneCount; ++i) {
    if (!joints_[i]) continue;
    Matrix4 toWorld = joints_[i]->LocalToWorld();
    const Bounds boneBox = TransformBounds(toWorld, model_->BoneBounds()[i]);
    box = Encapsulate(box.value_or(boneBox), boneBox);
    toWorld[3] = toWorld * Vector4(-model_->Traits().Joints[i].Position, 1);
    const Matrix4 rows = glm::transpose(toWorld);
    std::copy_n(&rows[0], 3, &pose_.BoneRows[3 * i]);
  }
  pose_.Box = box ? *box : TransformBounds(GetTransform().LocalToWorld(), model_->RestBounds());
  return pose_;
}

Vector3 ModelRenderer::VertexInWorld(size_t vertex) const {
  const MeshData& mesh = model_->GetMesh(detail_).Data();
  const Vector4 position(mesh.Positions.at(vertex), 1);
  const std::vector<Vector4>& boneRows = GetPose().BoneRows;
  if (boneRows.empty()) return GetTransform().LocalToWorld() * position;
  const Vector4* rows = &boneRows[3 * size_t{mesh.Bones[vertex]}];
  return {glm::dot(rows[0], position), glm::dot(rows[1], position), glm::dot(rows[2], position)};
}

Bounds ModelRenderer::WorldBounds() const {
  return model_ ? GetPose().Box : Bounds{GetTransform().Position(), GetTransform().Position()};
}

// Drawing.

void ModelRenderer::AddDrawCalls(DrawList& list) {
  if (!model_ || tint_.a <= 0) return;
  if (!castsShadow_ && IsShadowCamera(list.GetCamera())) return;
  const Pose& pose = GetPose();
  const Material* look = GetLook();
  if (!look || !list.IsVisible(pose.Box)) return;

  if (model_->Traits().Style == ModelStyle::Scenery) list.AddCover(pose.Box);
  const Mesh& mesh = model_->GetMesh(ModelQuality::Limit(detail_));
  Properties& values = Values();
  values.SetColor(MODEL_TINT, tint_);
  if (CanShareDrawCalls(list, *look)) {
    AddInstance(list, mesh, *look, pose);
  } else {
    values.SetArray(MODEL_BONES, pose.BoneRows);
    values.SetColor(TEAM_COLOR, TeamColor());
    values.SetColor(MODEL_FLASH, flash_);
    list.Add({.Geometry = &mesh, .Look = look, .ToWorld = GetTransform().LocalToWorld(), .Own = &values},
             pose.Box.Center(), SortingOrder());
  }
  if (castsShadow_ && model_->Traits().BlobRadius > 0) AddBlob(list);
}

/// Only with the standard look of units, and not as a mirror image, whose triangles face the other way.
bool ModelRenderer::CanShareDrawCalls(const DrawList& list, const Material& look) {
  const Vector3 scale = GetTransform().WorldScale();
  return &look == &resources_->Solid(ModelStyle::Unit) && !list.GetCamera().Replacement() &&
         scale.x * scale.y * scale.z > 0 && !Values().Find(MAIN_COLOR) && !Values().Find(OUTLINE_WIDTH);
}

void ModelRenderer::AddInstance(DrawList& list, const Mesh& mesh, const Material& look, const Pose& pose) const {
  // In the order in which shaders/model.glsl reads them. A model without bones gets one.
  const size_t rowCount = std::max<size_t>(pose.BoneRows.size(), 3);
  auto value = list.AddInstances(mesh, look, pose.Box, 3 + rowCount).begin();
  for (const Color color : {TeamColor(), tint_, flash_}) *value++ = {color.r, color.g, color.b, color.a};
  const Matrix4 rows = glm::transpose(GetTransform().LocalToWorld());
  std::copy_n(pose.BoneRows.empty() ? &rows[0] : pose.BoneRows.data(), rowCount, value);
}

const Material* ModelRenderer::GetLook() const {
  const Material* material = DrawnMaterial();
  const ModelStyle style = model_->Traits().Style;
  const bool fades = tint_.a < 1 && material && material->GetShader() == resources_->Solid(style).GetShader();
  return fades ? &resources_->Faded(style) : material;
}

void ModelRenderer::AddBlob(DrawList& list) {
  // A camera with a replacement would draw the blob's whole square.
  if (list.GetCamera().Replacement() || Graphics::Current().Globals().HasKeyword(LiveShadows::KEYWORD)) return;
  const Vector3 foot = GetTransform().Position();
  Matrix4 toWorld(model_->Traits().BlobRadius * std::abs(GetTransform().WorldScale().x));
  toWorld[3] = {foot, 1};
  list.Add(
      {.Geometry = &resources_->BlobMesh(), .Look = &resources_->BlobMaterial(), .ToWorld = toWorld, .Own = &Values()},
      foot);
}

}  // namespace game
