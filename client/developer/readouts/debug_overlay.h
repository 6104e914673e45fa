#pragma once

#include <string>
#include <utility>

#include "client/developer/menu/debug_element.h"
#include "client/flow/screen_parts.h"
#include "engine/scene/scene_object.h"

namespace game {

/// A switch for something that is seen while the menu is closed, such as a readout. It is a template, whose `active`
/// says whether it is on at first.
class DebugOverlay final : public IDebugElement, public IDataInteractor {
 public:
  /// The name is followed by "On" or "Off".
  DebugOverlay(std::string name, std::string templateName, int priority = 0)
      : name_(std::move(name)), template_(std::move(templateName)), priority_(priority) {}

  std::string ElementName() const override { return name_ + std::string(OnOrOff(IsActivated())); }
  int Priority() const override { return priority_; }
  bool IsActivated() const override { return overlay_ && overlay_->IsActiveSelf(); }
  void SetPermanentParent(SceneObject& parent) override;
  void Activate(SceneObject&) override { overlay_->SetActive(!overlay_->IsActiveSelf()); }

 private:
  std::string name_;
  std::string template_;
  int priority_;
  Ref<SceneObject> overlay_;
};

}  // namespace game
