#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/flow/screen_parts.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Stands on the root of every template that the flow shows, and connects the parts below it with the flow (see
/// screen_parts.h). Screens of the interface use `UIScreen`.
///
///     FlowSceneObject: {}
class FlowSceneObject : public SceneComponent, public IInputReceiver {
 public:
  const std::shared_ptr<EventChannel>& GetEventChannel() const { return eventChannel_; }
  const std::shared_ptr<DataChannel>& GetDataChannel() const { return dataChannel_; }

  /// Parts that are added later get inputs, but no channels and no updates.
  void Initialize(std::shared_ptr<EventChannel> eventChannel, std::shared_ptr<DataChannel> dataChannel);
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;
  virtual void FlowUpdate(bool active);
  /// Removes the screen, after its closing transition if it has one.
  virtual void Dispose();

 protected:
  /// After all parts have their channels.
  virtual void OnInitialized() {}

 private:
  std::shared_ptr<EventChannel> eventChannel_;
  std::shared_ptr<DataChannel> dataChannel_;
  std::vector<Ref<IUpdatable>> updatables_;
  std::vector<Ref<IInteractivityObserver>> interactivityObservers_;
  bool wasInteractive_ = false;
  bool isDisposed_ = false;
};

}  // namespace game
