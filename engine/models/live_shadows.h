#pragma once

#include "engine/models/shadow_map.h"

namespace game {

/// What the player's settings allow, for all `LiveShadows` of an `App`.
struct ShadowQuality {
  static ShadowQuality& Current();

  bool IsOn = true;
  /// The side of the shadow map, in pixels.
  int Resolution = 2048;
  /// How far from the camera shadows reach, in metres.
  float Distance = 20;
};

/// Beside a camera, lets the models that it draws cast real shadows in place of blobs. That draws them twice, so it is
/// meant for close-ups.
///
///     LiveShadows: {}
class LiveShadows final : public SceneComponent, public ICameraHooks {
 public:
  /// The global keyword that is on while such a camera draws.
  static constexpr PropertyId KEYWORD = "LIVE_SHADOWS";

  void OnBeforeRender(Camera& camera) override;
  void OnAfterRender(Camera&) override { SwitchOff(); }

 private:
  void OnEnabled() override { ShadowMap::Prepare(); }
  void OnDisabled() override { SwitchOff(); }
  void SwitchOff();

  ShadowMap map_;
  bool isInUse_ = false;
};

}  // namespace game
