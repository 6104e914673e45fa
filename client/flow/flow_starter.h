#pragma once

#include <memory>
#include <string>

#include "client/flow/flow_runtime.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Runs the flow for as long as its object lives.
///
///     FlowStarter: {startingLayerID: main}    # startingInputEvent: Main-Start
class FlowStarter final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  /// Null until its first frame.
  FlowRuntime* Runtime() const { return runtime_.get(); }
  /// Runs this flow instead of the document. Call it before the starter's first frame.
  void Run(std::shared_ptr<const ::FlowDefinition> definition);

  std::string StartingLayerID;

 private:
  void OnStart() override;
  void OnFrame() override;
  void OnDestroyed() override;

  std::string startingInputEvent_ = "Main-Start";
  Owned<FlowRuntime> runtime_;
};

}  // namespace game
