#include "engine/models/model_renderer.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <span>
#include <string>
#include <utility>

#include "engine/assets/codecs.h"
#include "engine/math/affine.h"
#include "engine/math/rotations.h"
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

void ModelRenderer::OnFieldsAnimated() {
  ++animationCount_;
  RefreshGroundShadow();
}

// The skeleton.

void ModelRenderer::BuildSkeleton() {
  std::vector<PosedJoint> old = std::exchange(joints_, {});
  const Ref<Model> model = model_;
  const size_t count = model ? model->Traits().Joints.size() : 0;
  const auto findExisting = [&](const std::string& name, const SceneObject* parent) -> Ref<SceneObject> {
    for (PosedJoint& joint : old) {
      if (joint.Object && joint.Object->Owner().Name() == name) return &std::exchange(joint.Object, nullptr)->Owner();
    }
    // The copy of a live object has the same joints as objects, and a template may have some as direct children.
    for (const SceneObject* place : std::initializer_list<const SceneObject*>{parent, &Owner()}) {
      if (!place) continue;
      const auto child = std::ranges::find(place->Children(), name, &SceneObject::Name);
      if (child != place->Children().end()) return *child;
    }
    return nullptr;
  };

  std::vector<Ref<SceneObject>> objects;
  for (size_t i = 0; i < count; ++i) {
    const Joint& joint = model->Traits().Joints[i];
    const bool isRoot = joint.Parent == Joint::NO_PARENT;
    objects.push_back(findExisting(joint.Name, isRoot ? nullptr : objects[joint.Parent].Get()));
    const Vector3 offset = joint.Position - (isRoot ? Vector3(0) : model->Traits().Joints[joint.Parent].Position);
    joints_.emplace_back().Local = {offset, FromEulerAngles(joint.Angles)};
  }
  pose_.MoveCount.reset();
  Values().SetKeyword(SKINNED_KEYWORD, model && model->Traits().BoneCount > 0);
  Owner().MarkSubtreeChanged();  // so that clips look for the joints again

  // Making, moving and destroying objects runs callbacks, which may destroy anything or set another model.
  for (size_t i = 0; i < count && model == model_; ++i) {
    if (objects[i]) MakeObject(i, objects[i]);
  }
  for (const PosedJoint& joint : old) {
    if (joint.Object) joint.Object->Owner().DestroyImmediate();
  }
}

void ModelRenderer::MakeObject(size_t index, Ref<SceneObject> object) {
  if (joints_[index].IsObject) return;
  const Ref<Model> model = model_;
  const Joint& joint = model->Traits().Joints[index];
  const bool isRoot = joint.Parent == Joint::NO_PARENT;
  if (!isRoot) MakeObject(joint.Parent);
  if (model != model_) return;
  const Ref<Transform> parent = isRoot ? &GetTransform() : joints_[joint.Parent].Object;
  if (!parent) return;
  if (object) {
    object->SetParent(&parent->Owner());
  } else {
    object = SceneObject::Create(joint.Name, &parent->Owner());
  }
  if (!object || model != model_) return;
  object->SetLayer(Owner().Layer());
  Transform& transform = object->GetTransform();
  PosedJoint& posed = joints_[index];
  transform.SetLocalPosition(posed.Local.Position);
  transform.SetLocalRotation(posed.Local.Rotation);
  transform.SetLocalScale(posed.Local.Scale);
  posed.Object = &transform;
  posed.IsObject = true;
}

ModelRenderer::PosedJoint* ModelRenderer::FindPosedJoint(std::string_view name) {
  if (joints_.empty() && model_ && !model_->Traits().Joints.empty() && !Owner().IsTemplate()) BuildSkeleton();
  for (size_t i = 0; i < joints_.size(); ++i) {
    if (model_->Traits().Joints[i].Name == name) return &joints_[i];
  }
  return nullptr;
}

Ref<SceneObject> ModelRenderer::FindJoint(std::string_view name) {
  const PosedJoint* joint = FindPosedJoint(name);
  if (!joint) return nullptr;
  const auto index = static_cast<size_t>(joint - joints_.data());
  MakeObject(index);
  return index < joints_.size() && joints_[index].Object ? &joints_[index].Object->Owner() : nullptr;
}

Placement* ModelRenderer::FindJointPlacement(std::string_view name) {
  PosedJoint* joint = FindPosedJoint(name);
  return joint && !joint->IsObject ? &joint->Local : nullptr;
}

const ModelRenderer::Pose& ModelRenderer::GetPose() const {
  const size_t boneCount = std::min(model_->Traits().BoneCount, joints_.size());
  // The counts only grow, so their sum changes with any of them. A destroyed bone counts for more than all moves.
  uint64_t moveCount = uint64_t{GetTransform().MoveCount()} + animationCount_;
  for (const PosedJoint& bone : std::span(joints_).first(boneCount)) {
    if (bone.IsObject) moveCount += bone.Object ? bone.Object->MoveCount() : uint64_t{1} << 40;
  }
  if (std::exchange(pose_.MoveCount, moveCount) == moveCount) return pose_;

  constexpr float INFINITE = std::numeric_limits<float>::infinity();
  Lanes least = {INFINITE, INFINITE, INFINITE, INFINITE}, most = -least;  // the corners of the box around all bones
  std::array<Matrix4, MAX_BONES> toWorld;
  pose_.BoneRows.resize(3 * boneCount);
  for (size_t i = 0; i < boneCount; ++i) {
    const Joint& rest = model_->Traits().Joints[i];
    const PosedJoint& bone = joints_[i];
    if (bone.IsObject) {
      // The vertices of a destroyed bone, and of those below it, collapse and vanish.
      toWorld[i] = bone.Object ? bone.Object->LocalToWorld() : Matrix4(0);
    } else {
      const Matrix4& parent = rest.Parent == Joint::NO_PARENT ? GetTransform().LocalToWorld() : toWorld[rest.Parent];
      toWorld[i] = CombineAffine(parent, bone.Local.ToMatrix());
    }
    Matrix4 fromRest = toWorld[i];
    fromRest[3] = ToVector4(TakePoint(toWorld[i], -rest.Position));
    const Matrix4 rows = glm::transpose(fromRest);
    std::copy_n(&rows[0], 3, &pose_.BoneRows[3 * i]);
    if (fromRest[3].w == 0) continue;  // it has vanished
    const Bounds& box = model_->BoneBounds()[i];
    const Lanes center = TakePoint(toWorld[i], box.Center()), reach = TakeReach(toWorld[i], box.Size() * 0.5f);
    least = center - reach < least ? center - reach : least;
    most = center + reach > most ? center + reach : most;
  }
  pose_.Box = least[0] <= most[0] ? Bounds{ToVector4(least), ToVector4(most)}
                                  : TransformBounds(GetTransform().LocalToWorld(), model_->RestBounds());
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
