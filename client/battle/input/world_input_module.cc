/*
 * Routes pointer events to an ordered list of sub-modules, which a coroutine fills once both the
 * game and its camera are known. A drag is offered when it begins. The module that marks it as
 * used is stored under the pointer's id, and later moves and the end go straight to that owner.
 * Cancelling keeps the entry but empties its owner, so a finger that is still down moves nothing
 * until it is lifted.
 */
#include "client/battle/input/world_input_module.h"

#include <algorithm>

#include "client/battle/input/aim_input_module.h"
#include "client/battle/input/button_input_module.h"
#include "client/battle/input/camera_input_module.h"
#include "client/battle/input/inspect_input_module.h"
#include "client/battle/input/select_input_module.h"
#include "client/battle/scene/game_camera.h"
#include "client/flow/data_channel.h"
#include "engine/assets/codecs.h"
#include "engine/assets/fields.h"

namespace game {

void WorldInputModule::Describe(Fields& fields) {
  fields.Add("scrollSensitivity", scrollSensitivity_);
  fields.Add("OnGameStart", &WorldInputModule::OnGameStart);
}

Routine WorldInputModule::AddSubmodulesWhenReady() {
  while (!FindData(GAME) || !FindData(GAME_CAMERA)) co_await NextFrame();
  // Set before the first AddSubmodule, which passes the game on to the visualizers.
  game_ = dataChannel_->Get(GAME);
  gameCamera_ = dataChannel_->Get(GAME_CAMERA);

  // The start can come while this routine still waits. OnGameStart then finds nothing to remove,
  // and a module added now would stay for the whole match.
  if (!hasGameStarted_) AddSubmodule(MakeOwned<InspectInputModule>(*game_));
  AddSubmodule(MakeOwned<ButtonInputModule>());
  AddSubmodule(MakeOwned<SelectInputModule>(*game_, game_->HumanPlayer().FactionIdentifier()));
  AddSubmodule(MakeOwned<AimInputModule>(*game_));
  AddSubmodule(MakeOwned<CameraInputModule>(*gameCamera_));
  Ready.Raise();
}

void WorldInputModule::OnFrame() {
  for (size_t i = 0; i < submodules_.size(); ++i) submodules_[i].Module->OnFrame();
}

void WorldInputModule::OnGameStart() {
  hasGameStarted_ = true;
  RemoveSubmodule<InspectInputModule>();
}

void WorldInputModule::OnDestroyed() {
  while (!submodules_.empty()) RemoveSubmodule(*submodules_.back().Module);
}

void WorldInputModule::RemoveSubmodule(IWorldInputModule& module) {
  const auto found =
      std::ranges::find_if(submodules_, [&](const Submodule& submodule) { return submodule.Module.get() == &module; });
  if (found == submodules_.end()) return;
  // Taken out of the list first, so that code run by the two calls below no longer finds it. The
  // visualizer lets go while the module still exists.
  const Submodule removed = std::move(*found);
  submodules_.erase(found);
  removed.UnbindVisualizer();
  removed.Module->Dispose();
}

// The end of the pointer's last drag never arrives if this component was disabled at the time.
void WorldInputModule::OnPointerDown(PointerEventData& event) { currentInputMappings_.erase(event.PointerId); }

void WorldInputModule::OnPointerUp(PointerEventData& event) {
  // A pointer with an entry has dragged, so its release is no tap. This relies on the release
  // arriving before OnEndDrag, which removes the entry.
  if (event.IsCancelled || !event.IsPrimary() || currentInputMappings_.contains(event.PointerId)) return;
  for (size_t i = 0; i < submodules_.size() && !event.IsUsed; ++i) submodules_[i].Module->TapInput(event);
}

void WorldInputModule::OnBeginDrag(PointerEventData& event) {
  // Those with a finger already come first, so that the camera gets the second finger of a pinch.
  for (const auto& [pointerId, owner] : currentInputMappings_) {
    if (OfferDrag(owner.Get(), event)) return;
  }
  for (size_t i = 0; i < submodules_.size(); ++i) {
    if (OfferDrag(submodules_[i].Module.get(), event)) return;
  }
}

bool WorldInputModule::OfferDrag(IWorldInputModule* module, PointerEventData& event) {
  if (module) module->StartDragInput(event);
  if (event.IsUsed) currentInputMappings_[event.PointerId] = module;
  return event.IsUsed;
}

void WorldInputModule::OnDrag(PointerEventData& event) {
  const auto found = currentInputMappings_.find(event.PointerId);
  if (found != currentInputMappings_.end() && found->second) found->second->UpdateDragInput(event);
}

void WorldInputModule::OnEndDrag(PointerEventData& event) {
  const auto entry = currentInputMappings_.extract(event.PointerId);
  if (entry && entry.mapped()) entry.mapped()->StopDragInput(event);
}

void WorldInputModule::OnScroll(PointerEventData& event) {
  if (gameCamera_) gameCamera_->SetZoom(event.ScrollDelta.y * scrollSensitivity_);
}

void WorldInputModule::CancelDrags() {
  for (auto& [pointerId, owner] : currentInputMappings_) {
    PointerEventData event;
    event.PointerId = pointerId;
    event.IsCancelled = true;
    // The owner is emptied before the call, so neither a second cancel nor the real end of the
    // drag stops it twice.
    if (const Ref<IWorldInputModule> module = std::exchange(owner, nullptr)) module->StopDragInput(event);
  }
}

}  // namespace game
