#pragma once

#include <vector>

#include "engine/scene/scene_component.h"

namespace game {

/// On a scene that fills the whole screen, in a layer on top of others: what was shown before isn't drawn meanwhile.
/// Otherwise a scene would stay below the canvases of the other layers.
///
///     CoversScreensBelow: {}
///
/// A screen that fades in first can enable it later. What was shown since then stays.
class CoversScreensBelow final : public SceneComponent {
 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

  std::vector<Ref<SceneComponent>> below_;
  std::vector<Ref<SceneComponent>> hidden_;
};

}  // namespace game
