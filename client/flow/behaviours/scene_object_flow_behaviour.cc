#include "client/flow/behaviours/scene_object_flow_behaviour.h"

#include "base/log.h"
#include "client/content/resource_manager_service.h"
#include "engine/scene/instantiate.h"

namespace game {

void SceneObjectFlowBehaviour::Initialize() {
  if (settings_.stemplatereference().empty()) return;
  Services::Get<ResourceManagerService>()
      .LoadAsset<SceneObject>(settings_.stemplatereference(), settings_.loadasync())
      ->Finished(this, [this](const Ref<SceneObject>& loaded) { OnTemplateLoaded(*loaded); });
}

void SceneObjectFlowBehaviour::OnTemplateLoaded(const SceneObject& screenTemplate) {
  const Ref<SceneObject> screen = Instantiate(screenTemplate, Vector3(0), Quaternion(1, 0, 0, 0));
  flowObjectInstance_ = screen->GetComponent<FlowSceneObject>();
  if (!flowObjectInstance_) {
    Log::Error("[SceneObjectFlowBehaviour] Selected template is missing a 'FlowSceneObject' component!");
    queuedInputs_.clear();
    return;
  }
  flowObjectInstance_->Initialize(eventChannel_, dataChannel_);
  while (!queuedInputs_.empty()) {  // `Dispose` empties it
    const auto [inputEvent, eventData] = std::move(queuedInputs_.front());
    queuedInputs_.pop_front();
    flowObjectInstance_->ReceiveInput(inputEvent, eventData);
  }
}

void SceneObjectFlowBehaviour::ReceiveInput(const std::string& inputEvent, const EventData& eventData) {
  if (flowObjectInstance_) {
    flowObjectInstance_->ReceiveInput(inputEvent, eventData);
  } else {
    queuedInputs_.emplace_back(inputEvent, eventData);
  }
}

void SceneObjectFlowBehaviour::Update(bool active) {
  if (flowObjectInstance_) flowObjectInstance_->FlowUpdate(active);
}

void SceneObjectFlowBehaviour::Dispose() {
  if (flowObjectInstance_) flowObjectInstance_->Dispose();
  queuedInputs_.clear();
}

}  // namespace game
