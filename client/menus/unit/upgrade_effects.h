#pragma once

#include "client/units/upgrade_display.h"
#include "engine/assets/wired_event.h"
#include "engine/audio/audio_asset.h"
#include "engine/scene/scene_component.h"

namespace game {

/// What is seen and heard of an upgrade, besides the model.
///
///     UpgradeEffects: {levelSound: level.yaml, rankSound: rank.yaml, upgraded: [Flash.Play], rankedUp: [Glory.Play]}
class UpgradeEffects final : public SceneComponent, public IUpgradeDisplay {
 public:
  void Describe(Fields& fields) override;
  void OnUnitUpgraded(bool rankUp) override;

 private:
  Ref<AudioAsset> levelSound_;
  Ref<AudioAsset> rankSound_;
  WiredEvent<> upgraded_;
  WiredEvent<> rankedUp_;
};

}  // namespace game
