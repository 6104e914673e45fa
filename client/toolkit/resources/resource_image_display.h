//     Image: {}
//     ResourceImageDisplay: {}
#pragma once

#include <string>

#include "client/toolkit/effects/transition_listener.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Loads a sprite by its UID into the `Image` beside it.
class ResourceImageDisplay final : public SceneComponent, public IPreparedPart {
 public:
  void Describe(Fields& fields) override;
  bool IsPrepared() const override { return !loading_.IsRunning(); }

  /// The image keeps what it shows until the sprite is there, and for good if the UID is empty. The last call counts.
  void DisplayData(std::string resourceID);

 private:
  void OnEnabled() override;
  Routine LoadSprite();

  std::string pendingID_;  // empty once the sprite is shown
  RoutineHandle loading_;
};

}  // namespace game
