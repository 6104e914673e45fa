#pragma once

#include <string>

#include "engine/assets/wired_event.h"
#include "engine/scene/scene_component.h"

namespace game {

/// The base of what a button does when it is clicked. From its start on, it listens to the button on its own object, or
/// else to one in the instance of the `ProfabHolder` there.
///
///     ButtonFacade:
///       onClick: [Units.ForceRebuild]
///       profabSettingID: Button       # of a ButtonProfabSetting; by default the first
class ButtonFacade : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  const std::string& ProfabSettingID() const { return profabSettingID_; }

  WiredEvent<> OnClick;

 protected:
  // A class that overrides these calls them first.
  void OnStart() override;
  virtual void OnButtonClick() { OnClick.Raise(); }

 private:
  std::string profabSettingID_;
};

}  // namespace game
