// A part of the HUD that counts down to the next wave of the local player's gates.
//
//     GateSpawnController: {}
//     GateSpawnDisplay: {unitIcon: Icon, timer: Time, maxDisplayDuration: 10, countdownAudio: tick.yaml}
//     Animator: {controller: ...}    # gets the bool "IsSpawning", and is held at the countdown's progress
#pragma once

#include "client/battle/view/entity_spawner_interpolator.h"
#include "client/flow/screen_parts.h"
#include "client/toolkit/object_display.h"
#include "engine/scene/scene_component.h"

namespace game {

class Animator;
class AudioAsset;
class GameFacade;
class Image;
class Label;

/// All times are in seconds.
class GateSpawnDisplay final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  /// Between two waves.
  void SetInterval(float interval) { interval_ = interval; }
  float TimeRemaining() const { return timeRemaining_; }
  void SetTimeRemaining(float seconds) { timeRemaining_ = seconds; }
  /// The blueprint of the wave's first unit. Null if no wave will come, and leaves the last icon where it is.
  void SetUnit(const Shared<Entity>& unit);

  // For the events of its animation, which hides the icon while that changes.
  void BlockUnitSwap() { iconSwapAllowed_ = false; }
  void AllowUnitSwap() { iconSwapAllowed_ = true; }

 private:
  void OnCreated() override;
  void OnFrame() override;
  Routine LoadIcon(Shared<Entity> unit);

  Ref<Image> unitIcon_;
  Ref<Label> timer_;
  float maxDisplayDuration_ = 10;
  Ref<AudioAsset> countdownAudio_;

  Ref<Animator> animator_;
  float interval_ = 0;
  float timeRemaining_ = 0;
  Shared<Entity> unit_;
  bool iconSwapAllowed_ = true;
  RoutineHandle iconLoading_;
  int previousSecondsRemaining_ = 0;
};

/// Feeds the display beside it from the local player's first spawner that is no unit, and from the next one once that
/// is destroyed.
class GateSpawnController final : public SceneComponent, public IDataInteractor, public ISpawnerVisualizer {
 public:
  void Show(const EntitySpawnerComponent& before, const EntitySpawnerComponent& after, float relativeTime) override;
  void RegisterInterpolator(EntitySpawnerInterpolator& interpolator);

 private:
  void OnFrame() override;

  Ref<GameFacade> game_;
  int64_t lastShown_ = 0;  // the number of the displayed frame
};

}  // namespace game
