#pragma once

#include "client/flow/screen_parts.h"
#include "engine/scene/scene_component.h"

namespace game {

class GameFacade;

/// A part of the HUD that waits until the flow's data has a match.
class HudComponent : public SceneComponent, public IDataInteractor {
 protected:
  /// A class that overrides it calls it too.
  void OnEnabled() override;
  /// Called once, however often the component is enabled.
  virtual void OnMatchFound() {}

  /// Empty until the match is found, and again once it is disposed.
  Ref<GameFacade> game_;

 private:
  Routine FindMatch();

  RoutineHandle search_;
  bool hasFoundMatch_ = false;
};

}  // namespace game
