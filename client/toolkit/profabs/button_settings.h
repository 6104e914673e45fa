#pragma once

#include "client/toolkit/profabs/profab_setting.h"
#include "engine/widgets/button.h"
#include "schemas/client/profab_settings.pb.h"

namespace game {

/// Makes the button on its object usable or not, and lets code hear its clicks.
class ButtonProfabSetting final : public ProfabSettingBase<client::ButtonProfabSettingData> {
 public:
  void SetInteractable(bool isInteractable) { GetComponent<Button>()->SetInteractable(isInteractable); }

  template <auto Method, class Subscriber>
  void Subscribe(Subscriber* owner) {
    GetComponent<Button>()->Clicked.Subscribe<Method>(owner);
  }
  template <auto Method>
  void Unsubscribe(const Object* owner) {
    GetComponent<Button>()->Clicked.Unsubscribe<Method>(owner);
  }

 private:
  void CaptureDefault() override { defaultInteractable_ = GetComponent<Button>()->IsInteractableSelf(); }
  void Apply(const client::ButtonProfabSettingData& data) override { SetInteractable(data.interactable()); }
  void ApplyDefault() override { SetInteractable(defaultInteractable_); }

  bool defaultInteractable_ = true;
};

}  // namespace game
