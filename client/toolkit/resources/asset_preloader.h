#pragma once

#include <string>
#include <vector>

#include "engine/scene/scene_component.h"

namespace game {

/// Loads what the player will soon need, so that it opens without a pause. It stays loaded for as long as this
/// component lives.
///
///     AssetPreloader:
///       screens: [menus/army/army.yaml]      # together with the template that names them
///       delay: 2                             # and from then on one of these in each frame
///       assets: [models/scenery/reward_gate.model, menus/reveal/reveal.yaml]
///
/// A template loads all that it refers to, so large parts of it should come before it.
class AssetPreloader final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override { Start(Load()); }
  Routine Load();

  std::vector<Ref<SceneObject>> screens_;
  float delay_ = 0;  // in seconds
  std::vector<std::string> assets_;
  std::vector<Ref<DescribedObject>> loaded_;
};

}  // namespace game
