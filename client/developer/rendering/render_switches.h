#pragma once

#include "client/developer/menu/debug_element.h"

namespace game {

class DebugElementList;

/// Switches that trade the picture's quality for speed. Each click steps to the next value of a fixed list. What they
/// set outlives the menu, so a new one starts at its first value although another may be in force.
void AddRenderSwitches(DebugElementList& elements);

/// The samples of the battle's camera.
class DebugScreenRenderAntiAliasing final : public IDebugElement {
 public:
  std::string ElementName() const override;
  int Priority() const override { return 1; }
  void Activate(SceneObject& parent) override;

 private:
  size_t curIndex_ = 0;
};

/// The scale of the battle's picture. The keys 1 and 3 choose "Auto" and "1/2".
class DebugScreenRenderScaling final : public IDebugElement, public IUpdatableDebugElement {
 public:
  std::string ElementName() const override;
  int Priority() const override { return 1; }
  bool IsActivated() const override;
  void Activate(SceneObject& parent) override;
  void Update() override;

 private:
  void Choose(size_t index);

  size_t curScalingIndex_ = 0;
};

/// The resolution of the whole screen, by its density.
class DebugScreenRenderDpi final : public IDebugElement {
 public:
  std::string ElementName() const override;
  int Priority() const override { return 1; }
  void Activate(SceneObject& parent) override;

 private:
  size_t curScalingIndex_ = 0;
};

}  // namespace game
