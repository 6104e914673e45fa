// Small components that let the battle's scene and its HUD react to the match without code of their own.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/flow/screen_parts.h"
#include "engine/assets/wired_event.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Waits for the match, decides once whether its siege is meant, and then removes itself.
class BaseActiveInZoziz : public SceneComponent, public IDataInteractor {
 public:
  void Describe(Fields& fields) override;

 private:
  virtual void Apply(bool isActive) = 0;
  void OnFrame() override;

  bool activeInZoziz_ = false;  // whether the listed sieges are the ones that are meant, or all others
  std::vector<std::string> sieges_;
};

///     ActiveInZoziz: {activeInZoziz: true, sieges: [start_1], onActive: [Hint.Show], onInactive: []}
class ActiveInZoziz final : public BaseActiveInZoziz {
 public:
  void Describe(Fields& fields) override;

  WiredEvent<> Active;
  WiredEvent<> Inactive;

 private:
  void Apply(bool isActive) override { (isActive ? Active : Inactive).Raise(); }
};

/// Deactivates its object in the sieges that aren't meant.
///
///     SceneObjectActiveInZoziz: {activeInZoziz: false, sieges: [start_1]}
class SceneObjectActiveInZoziz final : public BaseActiveInZoziz {
  void Apply(bool isActive) override;
};

/// Raises its event once, when the fall of a gate ends the match.
///
///     LastGateFall: {onFall: [Flight.Play, Quake.Play]}
class LastGateFall final : public SceneComponent, public IDataInteractor {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnFrame() override;

  WiredEvent<> onFall_;
};

/// Pauses the match while it is enabled.
///
///     GamePauser: {}
class GamePauser final : public SceneComponent, public IDataInteractor {
 public:
  void RegisterDataChannel(std::shared_ptr<DataChannel> dataChannel) override;

 private:
  void OnEnabled() override { SetPausing(true); }
  void OnDisabled() override { SetPausing(false); }
  void SetPausing(bool isPausing);
};

/// Beside a button: sends "Pause" while the match is running.
///
///     PauseGameButton: {}
class PauseGameButton final : public SceneComponent, public IEventSender, public IDataInteractor {
 public:
  static constexpr const char* PAUSE_GAME_EVENT = "Pause";

 private:
  void OnCreated() override;
  void OnClick();
};

}  // namespace game
