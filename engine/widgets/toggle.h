//     Toggle:
//       isOn: false
//       mark: Tick                 # an object that is active while it is on
//       group: Tabs
//       onValueChanged: [ChatPage.SetActive]
//
// selectable.h has the other fields.
#pragma once

#include "engine/assets/wired_event.h"
#include "engine/widgets/selectable.h"
#include "engine/widgets/toggle_group.h"

namespace game {

class Toggle : public Selectable, public IPointerClickHandler, public ISubmitHandler {
 public:
  void Describe(Fields& fields) override;
  void OnFieldsAnimated() override;

  bool IsOn() const { return isOn_; }
  /// Switching it on first switches the others of its group off.
  void SetOn(bool isOn);

  /// Null if it has none.
  ToggleGroup* Group() const { return group_.Get(); }
  /// If another toggle of that group is on, this one goes off.
  void SetGroup(ToggleGroup* group);

  void OnPointerClick(PointerEventData& event) override;
  void OnSubmit(BaseEventData& event) override;

  /// Also raised, with true, when its group doesn't let it be switched off.
  WiredEvent<bool> ValueChanged;

 protected:
  void OnCreated() override;

 private:
  void JoinGroup();
  void ShowValue();

  bool isOn_ = false;
  Ref<SceneObject> mark_;
  Ref<ToggleGroup> group_;
};

}  // namespace game
