// Small components that let the battle's scene and its HUD react to the match without code of their own.
#pragma once

#include <string>
#include <vector>

#include "client/flow/screen_parts.h"
#include "engine/assets/wired_event.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Waits for the match, decides once whether its siege is meant, and then removes itself.
class BaseActiveInZoziz : public SceneComponent, public IDataInteractor {
 public:
  void Describe(Fields& fields) override;

 private:
  virtual void Apply(bool isActive) = 0;
  void OnFrame() override;

  bool activeInZoziz_ = false;  // whether the listed sieges are the ones that are meant, or all others
  std::vector<std::string> sieges_;
};

/// Deactivates its object in the sieges that aren't meant.
///
///     SceneObjectActiveInZoziz: {activeInZoziz: false, sieges: [start_1]}
class SceneObjectActiveInZoziz final : public BaseActiveInZoziz {
  void Apply(bool isActive) override;
};

/// Raises its event once, when the fall of a gate ends the match.
///
///     LastGateFall: {onFall: [Flight.Play, Quake.Play]}
class LastGateFall final : public SceneComponent, public IDataInteractor {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnFrame() override;

  WiredEvent<> onFall_;
};

}  // namespace game
