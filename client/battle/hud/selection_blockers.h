#pragma once

#include "client/flow/screen_parts.h"
#include "engine/scene/scene_component.h"

namespace game {

class GameView;

/// The base of what locks the battle's selection while it is enabled. It does nothing on a screen outside a battle.
class BaseSelectionBlocker : public SceneComponent, public IDataInteractor {
 public:
  void RegisterDataChannel(std::shared_ptr<DataChannel> dataChannel) final;

 private:
  virtual void Register(GameView& view) = 0;
  virtual void Unregister(GameView& view) = 0;

  void OnEnabled() final;
  void OnDisabled() final;

  Ref<GameView> blockedView_;
};

/// Keeps the selected unit selected.
///
///     DeselectBlocker: {}
class DeselectBlocker final : public BaseSelectionBlocker {
  void Register(GameView& view) override;
  void Unregister(GameView& view) override;
};

}  // namespace game
