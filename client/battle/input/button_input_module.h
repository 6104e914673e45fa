#pragma once

#include <vector>

#include "client/battle/input/world_input_submodule.h"
#include "engine/assets/wired_event.h"
#include "engine/scene/scene_component.h"

namespace game {

/// A rectangle on a canvas that takes taps on the battlefield, but lets drags through. It works only once it is
/// registered with the `ButtonInputModule`. Its graphics must not be raycast targets.
///
///     WorldInputButton: {OnClick: [Widget.SelectAimGroup]}
class WorldInputButton final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  WiredEvent<> OnClick;
};

/// Clicks every visible registered button under a tap.
class ButtonInputModule final : public IWorldInputModule {
 public:
  void RegisterButton(const Ref<WorldInputButton>& button);
  void TapInput(PointerEventData& event) override;

 private:
  std::vector<Ref<WorldInputButton>> buttons_;
};

}  // namespace game
