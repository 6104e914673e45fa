// Shows a model. Only the first field is needed.
//
//     ModelRenderer:
//       model: models/units/raider.model
//       teamColor: "#F0343C"     # for the parts in team colour; by default the model's
//       detail: Fine             # Coarse by default
//       tint: "#FFFFFF80"        # multiplies its colours; with less than full opacity, it can be seen through
//       flash: "#FFFFFFC0"       # covers its colours by this opacity, as for a hit
//       castsShadow: false       # no blob, no live shadow, and no shadow painted on the ground
//     /RightHand:                # a child with the name of a bone or point becomes that, and keeps what is on it
//       /Torch: {use: torch.yaml}
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/graphics/mesh_surface.h"
#include "engine/graphics/renderer.h"
#include "engine/models/model.h"
#include "engine/scene/joints.h"

namespace game {

class ModelResources;

/// Draws a model. Its bones and attachment points are joints below its object, at first in their rest pose. Each vertex
/// follows one bone. Without a `material` it takes the one for the model's style.
class ModelRenderer final : public Renderer, public IMeshSurface, public IJoints {
 public:
  void Describe(Fields& fields) override;

  const Ref<Model>& GetModel() const { return model_; }
  /// Bones and points that both models have stay the same objects. Other objects of joints are destroyed.
  void SetModel(Ref<Model> model);
  void SetDetail(Detail detail) { detail_ = detail; }
  Color TeamColor() const { return teamColor_.a > 0 || !model_ ? teamColor_ : ToColor(model_->Traits().TeamColor); }
  void SetTeamColor(Color color) { teamColor_ = color; }
  Color Tint() const { return tint_; }
  void SetTint(Color color);
  /// Sets only the opacity of the tint.
  void SetOpacity(float opacity) { SetTint({tint_.r, tint_.g, tint_.b, opacity}); }
  Color Flash() const { return flash_; }
  void SetFlash(Color color) { flash_ = color; }
  bool CastsShadow() const { return castsShadow_; }
  void SetCastsShadow(bool castsShadow);

  // These two also work before the component is created, as on an inactive object.
  Ref<SceneObject> FindJoint(std::string_view name) override;
  Placement* FindJointPlacement(std::string_view name) override;

  Bounds WorldBounds() const override;
  const Mesh* SurfaceMesh() const override { return model_ ? &model_->GetMesh(detail_) : nullptr; }
  Vector3 VertexInWorld(size_t vertex) const override;
  void AddDrawCalls(DrawList& list) override;
  void OnFieldsAnimated() override;

 private:
  /// A bone or an attachment point.
  struct PosedJoint {
    Placement Local;        // while it is no object
    bool IsObject = false;  // it is one, or was before that was destroyed
    Ref<Transform> Object;
  };
  /// What follows from where the object and its bones are.
  struct Pose {
    std::optional<uint64_t> MoveCount;  // of the object and all bones together, when the rest was worked out
    std::vector<Vector4> BoneRows;      // for each bone, three rows of the matrix from the model into the world
    Bounds Box;
  };

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

  void BuildSkeleton();
  /// Null if there is none.
  PosedJoint* FindPosedJoint(std::string_view name);
  /// Makes the joint an object, or takes the one that is given.
  void MakeObject(size_t joint, Ref<SceneObject> object = nullptr);
  void ChooseMaterial();
  /// Tells the ground if this has begun or ceased to shade it.
  void RefreshGroundShadow();
  const Pose& GetPose() const;
  const Material* GetLook() const;
  bool CanShareDrawCalls(const DrawList& list, const Material& look);
  void AddInstance(DrawList& list, const Mesh& mesh, const Material& look, const Pose& pose) const;
  void AddBlob(DrawList& list);

  Ref<Model> model_;
  Detail detail_ = Detail::Coarse;
  Color teamColor_;  // without opacity, the model's counts
  Color tint_ = WHITE;
  Color flash_;
  bool castsShadow_ = true;

  ModelResources* resources_ = nullptr;  // from its creation on
  std::vector<PosedJoint> joints_;       // in the order of the model's
  uint32_t animationCount_ = 0;          // how often a clip has moved joints that are no objects
  Ref<Model> groundShadowOf_;
  mutable Pose pose_;
};

}  // namespace game
