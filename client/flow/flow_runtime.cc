/*
 * Keeps the layers in a vector with the top one at index 0. `CreateLayer` only builds a layer;
 * `PushLayer` puts it on the stack and ties its closing to its removal. Closing the last layer
 * quits the app, while `Dispose` calls `Remove` directly and so doesn't quit.
 */
#include "client/flow/flow_runtime.h"

#include <algorithm>
#include <utility>

#include "client/flow/layer_definition.h"
#include "engine/app/app.h"

namespace game {

FlowRuntime::FlowRuntime(std::shared_ptr<const ::FlowDefinition> flowDefinition)
    : flowDefinition_(std::move(flowDefinition)) {}

Owned<FlowLayer> FlowRuntime::CreateLayer(const std::string& layerId, std::shared_ptr<DataChannel> dataChannel) {
  // Filled at the first use of the id. If that throws, the entry stays null and the next call
  // tries again.
  std::shared_ptr<const FlowLayerDefinition>& definition = unpackedLayers_[layerId];
  if (!definition) definition = std::make_shared<FlowLayerDefinition>(GetLayer(*flowDefinition_, layerId));
  return MakeOwned<FlowLayer>(definition, this, std::move(dataChannel));
}

Ref<FlowLayer> FlowRuntime::PushLayer(Owned<FlowLayer> layer) {
  FlowLayer* const pushed = layer.get();
  layers_.insert(layers_.begin(), std::move(layer));
  const auto onClosed = [this, pushed] {
    Remove(pushed);
    if (layers_.empty()) App::Current().Quit();
  };
  // A layer can be closed before it is pushed, and `Closed` won't be raised for it again.
  if (pushed->IsClosed()) {
    onClosed();
  } else {
    pushed->Closed.Subscribe(this, [onClosed](const std::string&, const EventData&) { onClosed(); });
  }
  return pushed;
}

void FlowRuntime::Update() {
  // An update may push and close layers.
  for (size_t i = 0; i < layers_.size(); ++i) layers_[i]->Update(i == 0);
}

void FlowRuntime::Dispose() {
  while (!layers_.empty()) Remove(layers_.back().get());
}

void FlowRuntime::Remove(FlowLayer* layer) {
  layer->Dispose();  // closes the layers that it pushed
  std::erase_if(layers_, [&](const Owned<FlowLayer>& each) { return each.get() == layer; });
}

}  // namespace game
