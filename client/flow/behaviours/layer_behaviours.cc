#include "client/flow/behaviours/layer_behaviours.h"

#include <stdexcept>

#include "client/flow/flow_runtime.h"

namespace game {

void AdditiveNodeBehaviour::ReceiveInput(const std::string& inputEvent, const EventData& eventData) {
  if (settings_.additivenodeid().empty()) throw std::logic_error("[AdditiveNodeBehaviour] No additive-node specified!");
  layer_->ActivateNode(settings_.additivenodeid(), inputEvent, eventData);
}

void InnerLayerBehaviour::ReceiveInput(const std::string& inputEvent, const EventData& eventData) {
  if (IsRunning()) return;
  if (settings_.layerid().empty()) throw std::logic_error("[InnerLayerBehaviour] No layer specified!");
  if (innerLayer_) innerLayer_->Dispose();
  innerLayer_ = layer_->Runtime().CreateLayer(settings_.layerid(), eventData);
  innerLayer_->Closed.Subscribe(this, [this](const std::string& closeEvent, const EventData& closeData) {
    SendEvent(EVENT_PREFIX + closeEvent, closeData);
  });
  innerLayer_->Activate(inputEvent);
}

void InnerLayerBehaviour::Update(bool active) {
  if (IsRunning()) innerLayer_->Update(active);
}

void InnerLayerBehaviour::Dispose() {
  if (IsRunning()) innerLayer_->Close("containerClosed", std::make_shared<DataChannel>());
  if (innerLayer_) innerLayer_->Dispose();
  innerLayer_.reset();
}

}  // namespace game
