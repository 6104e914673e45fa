#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "client/flow/flow_layer.h"
#include "engine/core/object.h"

class FlowDefinition;

namespace game {

/// Runs the flow: a stack of layers, of which only the top one is active. When the last one closes, the client quits.
class FlowRuntime final : public Object {
 public:
  explicit FlowRuntime(std::shared_ptr<const ::FlowDefinition> flowDefinition);

  /// Top first.
  const std::vector<Owned<FlowLayer>>& Layers() const { return layers_; }

  /// A layer that is neither on the stack nor activated yet. Throws if the flow has no layer of that id.
  Owned<FlowLayer> CreateLayer(const std::string& layerId,
                               std::shared_ptr<DataChannel> dataChannel = std::make_shared<DataChannel>());
  /// Puts it on top, until it closes.
  Ref<FlowLayer> PushLayer(Owned<FlowLayer> layer);

  void Update();
  /// Disposes all layers, from the bottom up, without quitting.
  void Dispose();

 private:
  void Remove(FlowLayer* layer);

  std::shared_ptr<const ::FlowDefinition> flowDefinition_;
  std::map<std::string, std::shared_ptr<const FlowLayerDefinition>> unpackedLayers_;
  std::vector<Owned<FlowLayer>> layers_;
};

}  // namespace game
