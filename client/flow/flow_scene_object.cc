#include "client/flow/flow_scene_object.h"

#include <utility>

#include "engine/scene/scene_object.h"

namespace game {

void FlowSceneObject::Initialize(std::shared_ptr<EventChannel> eventChannel, std::shared_ptr<DataChannel> dataChannel) {
  eventChannel_ = std::move(eventChannel);
  dataChannel_ = std::move(dataChannel);
  for (const Ref<IEventSender>& part : GetComponentsInChildren<IEventSender>(Inactive::Include)) {
    if (part) part->RegisterEventChannel(eventChannel_);
  }
  for (const Ref<IDataInteractor>& part : GetComponentsInChildren<IDataInteractor>(Inactive::Include)) {
    if (part) part->RegisterDataChannel(dataChannel_);
  }
  updatables_ = GetComponentsInChildren<IUpdatable>(Inactive::Include);
  interactivityObservers_ = GetComponentsInChildren<IInteractivityObserver>(Inactive::Include);
  OnInitialized();
}

// In the loops below, a part may send an event that removes the screen. The other parts then hear nothing more, because
// what they would send could lead the flow on a second time.

void FlowSceneObject::ReceiveInput(const std::string& inputEvent, const EventData& eventData) {
  for (const Ref<IInputReceiver>& part : GetComponentsInChildren<IInputReceiver>(Inactive::Include)) {
    if (part && part.Target() != this && !isDisposed_) part->ReceiveInput(inputEvent, eventData);
  }
}

void FlowSceneObject::FlowUpdate(bool active) {
  for (const Ref<IUpdatable>& part : updatables_) {
    if (part && !isDisposed_) part->FlowUpdate(active);
  }
  for (const Ref<IInteractivityObserver>& part : interactivityObservers_) {
    if (!part || isDisposed_) continue;
    part->IsInteractive = active;
    if (active != wasInteractive_) active ? part->BecameInteractive() : part->BecameNonInteractive();
  }
  wasInteractive_ = active;
}

void FlowSceneObject::Dispose() {
  if (!IsAlive() || std::exchange(isDisposed_, true)) return;
  // It may stay on the screen until the next one is ready, but gets no updates any more.
  for (const Ref<IInteractivityObserver>& part : interactivityObservers_) {
    if (part) part->IsInteractive = false;
  }
  if (const Ref<IUIGraphicsDestructor> destructor = GetComponent<IUIGraphicsDestructor>()) {
    destructor->DestroyAfterTransition();
  } else {
    Owner().SetActive(false);
    Owner().Destroy();
  }
}

}  // namespace game
