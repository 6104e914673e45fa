#pragma once

#include <optional>
#include <vector>

#include "client/battle/input/position_validators.h"
#include "client/battle/input/world_input_submodule.h"
#include "engine/math/vectors.h"
#include "simulation/match/game_command.h"
#include "simulation/math/fixed_vectors.h"

namespace game {

class GameFacade;
class GameViewItem;

/// A drag aims the selected group of siege engines, and its release lets them fire. It aims the preview of an engine in
/// the same way, but records nothing for that. Only one finger aims at a time.
class AimInputModule final : public IWorldInputModule {
 public:
  /// How far the aim point lies beyond the finger, which would hide it. In centimetres on the screen.
  static constexpr float AIM_INFRONT_DISTANCE = 1;

  explicit AimInputModule(GameFacade& game);

  /// They are asked at the release, in this order.
  void RegisterAimValidator(const Ref<IAimValidator>& validator) { aimValidators_.push_back(validator); }
  void UnregisterAimValidator(const Ref<IAimValidator>& validator);

  void StartDragInput(PointerEventData& event) override;
  void UpdateDragInput(PointerEventData& event) override;
  void StopDragInput(PointerEventData& event) override;
  /// The ground can move under a finger that rests.
  void OnFrame() override;
  /// Ends a running aim where it is.
  void Dispose() override;

 private:
  /// What the running drag aims. Null if that is gone.
  GameViewItem* FollowSelection();
  /// Keeps the last aim point if the finger points at the sky.
  void MoveAimPoint(const GameViewItem& target, Vector2 screenPoint);
  std::optional<Fixed3> GetAimTargetPosition(const GameViewItem& target, Vector2 screenPoint) const;
  bool ValidateAim(Vector3 origin, Fixed3* aimPoint) const;
  void SetAiming(bool isAiming);

  void SendAim(GameViewItem& target);
  template <class Command>
  void SendCommand(GameViewItem& target, Command command);

  Ref<GameFacade> game_;
  std::vector<Ref<IAimValidator>> aimValidators_;
  bool isAiming_ = false;
  Ref<GameViewItem> target_;
  // The finger's place on the screen, and how the camera was turned, when the aim point was found.
  Vector2 finger_{0};
  Quaternion cameraRotation_ = NO_ROTATION;
  Fixed3 aimPoint_;
};

}  // namespace game
