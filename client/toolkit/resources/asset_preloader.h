#pragma once

#include <string>
#include <vector>

#include "engine/scene/scene_component.h"

namespace game {

/// Loads assets that the player will soon need, one in each frame, so that the screen that uses them opens without a
/// pause. They stay loaded for as long as this component lives.
///
///     AssetPreloader: {delay: 2, assets: [models/scenery/reward_gate.model, menus/reveal/reveal.yaml]}
///
/// A template loads all that it refers to, so large parts of it should come before it.
class AssetPreloader final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override { Start(Load()); }
  Routine Load();

  float delay_ = 0;  // in seconds
  std::vector<std::string> assets_;
  std::vector<Ref<DescribedObject>> loaded_;
};

}  // namespace game
