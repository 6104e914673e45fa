#pragma once

#include "engine/app/app.h"
#include "engine/scene/scene_component.h"

namespace game {

/// The clips of the game's units call operations of the client's sound components. The engine alone has none of those,
/// and would refuse to load the clips.
class SilentUnit final : public SceneComponent {
 public:
  static void Register(AppOptions& options) { options.Classes.Register<SilentUnit>(); }

  void Describe(Fields& fields) override {
    for (const char* operation :
         {"PlayAttackSound", "PlayMoveSound", "PlayJumpSound", "PlayLandSound", "PlayResurrection"}) {
      fields.Add(operation, &SilentUnit::Ignore);
    }
  }

 private:
  void Ignore() {}
};

}  // namespace game
