#include "client/developer/studio/model_inspector.h"

#include "engine/animation/clip_player.h"
#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "engine/graphics/screen_utils.h"
#include "engine/input/input.h"
#include "engine/scene/instantiate.h"
#include "engine/scene/transform.h"
#include "engine/widgets/button.h"

namespace game {

void ModelInspector::InspectorData::Describe(Fields& fields) {
  fields.Add("model", Model);
  fields.Add("scale", Scale);
  fields.Add("animationName", AnimationName);
}

void ModelInspector::Describe(Fields& fields) {
  fields.Add("modelData", modelData_);
  fields.Add("additiveResources", additiveResources_);
  fields.Add("previousButton", previousButton_);
  fields.Add("nextButton", nextButton_);
  fields.Add("spawnParent", spawnParent_);
  fields.Add("additionalSpawnParent", additionalSpawnParent_);
  fields.Add("idleRotationSpeed", idleRotationSpeed_);
  fields.Add("inputRotationSpeed", inputRotationSpeed_);
}

void ModelInspector::OnCreated() {
  previousButton_->Clicked.Subscribe(this, [this] { LoadModel(selectedIndex_ - 1); });
  nextButton_->Clicked.Subscribe(this, [this] { LoadModel(selectedIndex_ + 1); });
  LoadModel(0);
  for (const Ref<SceneObject>& resource : additiveResources_) Instantiate(*resource, additionalSpawnParent_.Get());
}

void ModelInspector::LoadModel(int index) {
  if (modelData_.empty()) return;
  const int count = static_cast<int>(modelData_.size());
  selectedIndex_ = (index + count) % count;
  const InspectorData& data = modelData_[static_cast<size_t>(selectedIndex_)];
  if (spawnedObject_) spawnedObject_->Destroy();
  spawnedObject_ = Instantiate(*data.Model, spawnParent_.Get());
  spawnedObject_->GetTransform().SetLocalScale(Vector3(data.Scale));
  const Ref<ClipPlayer> player = spawnedObject_->GetComponentInChildren<ClipPlayer>();
  if (player && player->HasClip(data.AnimationName)) player->Play(data.AnimationName);
}

void ModelInspector::OnFrame() {
  const Input& input = Input::Current();
  float speed = idleRotationSpeed_;
  if (input.IsPrimaryHeld()) {
    const Vector2 before = input.WasPrimaryPressed() ? input.PrimaryPosition() : previousInputPosition_;
    previousInputPosition_ = input.PrimaryPosition();
    speed = (previousInputPosition_.x - before.x) / static_cast<float>(ScreenUtils::Width()) * inputRotationSpeed_;
  }
  Transform& turntable = spawnParent_->GetTransform();
  turntable.SetLocalRotation(turntable.LocalRotation() *
                             glm::angleAxis(glm::radians(speed * Time().DeltaTime()), WORLD_UP));
}

}  // namespace game
