/*
 * Ties a flow to the life of a scene object: starting loads the definition and activates the first
 * layer, each frame updates the runtime, and destruction disposes of it.
 */
#include "client/flow/flow_starter.h"

#include <utility>

#include "base/log.h"
#include "client/content/documents.h"
#include "engine/assets/codecs.h"
#include "engine/graphics/camera.h"
#include "schemas/client/flow/flow_definition.pb.h"

namespace game {
namespace {

/// Clears the screen behind whatever the flow shows.
void CreateBackgroundCamera() {
  const Ref<Camera> camera = SceneObject::Create("Camera")->AddComponent<Camera>();
  // Far below the depths that UIScreen hands out, which count up from 0, so the screens' cameras
  // draw over this one.
  camera->SetDepth(-1'000'000);
  camera->SetLayers({0});
}

}  // namespace

void FlowStarter::Describe(Fields& fields) {
  fields.Add("startingLayerID", StartingLayerID);
  fields.Add("startingInputEvent", startingInputEvent_);
}

void FlowStarter::OnStart() {
  CreateBackgroundCamera();
  // Run may already have been called with another definition, which loading the document would
  // replace.
  if (runtime_) return;
  Log::Info("[FlowStarter] Loading flow definition");
  auto definition = GetDocument<::FlowDefinition>();
  Log::Info("[FlowStarter] Flow definition loaded");
  Run(std::move(definition));
}

void FlowStarter::Run(std::shared_ptr<const ::FlowDefinition> definition) {
  runtime_ = MakeOwned<FlowRuntime>(std::move(definition));
  // The runtime exists by now, so with an empty ID OnFrame still updates it, but it has no layer.
  if (StartingLayerID.empty()) return Log::Error("[FlowStarter] Given 'startingLayerID' is invalid!");
  runtime_->PushLayer(runtime_->CreateLayer(StartingLayerID))->Activate(startingInputEvent_);
}

void FlowStarter::OnFrame() {
  if (runtime_) runtime_->Update();
}

void FlowStarter::OnDestroyed() {
  if (runtime_) runtime_->Dispose();
  runtime_.reset();
}

}  // namespace game
