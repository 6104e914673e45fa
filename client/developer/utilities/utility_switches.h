#pragma once

#include <vector>

#include "client/developer/menu/debug_element.h"
#include "engine/canvas/canvas.h"

namespace game {

/// Connects in spite of maintenance, from the next connection on. It is remembered on the device.
class DebugScreenUtilsBypassMaintenance final : public IDebugElement {
 public:
  std::string ElementName() const override;
  void Activate(SceneObject& parent) override;
};

/// Shows what other platforms have, on screens that open from now on.
class DebugScreenUtilsDisablePlatformLimitations final : public IDebugElement {
 public:
  std::string ElementName() const override;
  bool IsActivated() const override { return isActive_; }
  void Activate(SceneObject& parent) override;

 private:
  bool isActive_ = false;
};

/// Steps through frame rates. The label shows the rate in force, whoever has set it.
class DebugScreenUtilsFpsTarget final : public IDebugElement {
 public:
  DebugScreenUtilsFpsTarget();
  std::string ElementName() const override;
  void Activate(SceneObject& parent) override;

 private:
  int currentIndex_ = -1;
};

/// Hides what lies over the scene, except for the menu itself.
class DebugScreenUtilsHideUI final : public IDebugElement {
 public:
  std::string ElementName() const override;
  bool IsActivated() const override { return isActive_; }
  void Activate(SceneObject& parent) override;

 private:
  bool isActive_ = false;
  std::vector<Ref<Canvas>> hidden_;
};

}  // namespace game
