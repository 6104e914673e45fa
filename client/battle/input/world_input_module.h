#pragma once

#include <functional>
#include <map>
#include <utility>
#include <vector>

#include "client/battle/input/world_input_submodule.h"
#include "client/battle/runner/game_facade.h"
#include "client/battle/view/input_module_visualizer.h"
#include "client/flow/screen_parts.h"
#include "engine/scene/scene_component.h"

namespace game {

class GameCamera;

/// Takes the touches that land on the battlefield, and hands them to its sub-modules in this order: inspect (until the
/// match starts), buttons, select, aim, camera. A tap stops at the first that uses it. A drag belongs to the first that
/// takes it. It needs a graphic that lies behind all controls of the HUD: see battle/aiming/world_input.yaml.
///
///     WorldInputModule: {scrollSensitivity: 0.1}   # the zoom for one step of the mouse wheel
class WorldInputModule final : public SceneComponent,
                               public IDataInteractor,
                               public IInteractivityObserver,
                               public IPointerDownHandler,
                               public IPointerUpHandler,
                               public IBeginDragHandler,
                               public IDragHandler,
                               public IEndDragHandler,
                               public IScrollHandler {
 public:
  void Describe(Fields& fields) override;

  /// The first of that class. Null if there is none, as before the match and its camera are known.
  template <class T>
  T* GetInputModule() const {
    for (const Submodule& submodule : submodules_) {
      if (T* found = dynamic_cast<T*>(submodule.Module.get())) return found;
    }
    return nullptr;
  }

  /// Appends it, and binds the first visualizer for its class on or below this object.
  template <class T>
  void AddSubmodule(Owned<T> module) {
    const auto visualizer = GetComponentInChildren<InputModuleVisualizer<T>>();
    if (visualizer) visualizer->InitVisualizer(*module, *game_);
    const auto unbind = [visualizer] {
      if (visualizer) visualizer->RemoveVisualizer();
    };
    submodules_.push_back({std::move(module), unbind});
  }

  template <class T>
  void RemoveSubmodule() {
    while (T* module = GetInputModule<T>()) RemoveSubmodule(*module);
  }
  void RemoveSubmodule(IWorldInputModule& module);

  /// Raised once, when the sub-modules have been made.
  Signal<> Ready;

  /// Ends the inspection of the field. The HUD wires it to its `GameStart`.
  void OnGameStart();

  void OnPointerDown(PointerEventData& event) override;
  void OnPointerUp(PointerEventData& event) override;
  void OnBeginDrag(PointerEventData& event) override;
  void OnDrag(PointerEventData& event) override;
  void OnEndDrag(PointerEventData& event) override;
  void OnScroll(PointerEventData& event) override;
  /// A screen, such as the pause menu, has opened over the HUD.
  void BecameNonInteractive() override { CancelDrags(); }

 private:
  struct Submodule {
    Owned<IWorldInputModule> Module;
    std::function<void()> UnbindVisualizer;
  };

  void OnStart() override { Start(AddSubmodulesWhenReady()); }
  void OnFrame() override;
  void OnDisabled() override { CancelDrags(); }
  void OnDestroyed() override;

  Routine AddSubmodulesWhenReady();
  bool OfferDrag(IWorldInputModule* module, PointerEventData& event);
  void CancelDrags();

  float scrollSensitivity_ = 1;
  Ref<GameFacade> game_;
  Ref<GameCamera> gameCamera_;
  std::vector<Submodule> submodules_;
  /// The owner of each pointer's drag. It is empty for a drag that was cancelled while its finger is still down.
  std::map<int, Ref<IWorldInputModule>> currentInputMappings_;
  bool hasGameStarted_ = false;
};

}  // namespace game
