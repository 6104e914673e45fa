#include "client/toolkit/buttons/button_facade.h"

#include "base/log.h"
#include "client/toolkit/profabs/button_settings.h"
#include "client/toolkit/profabs/profab_holder.h"
#include "engine/assets/codecs.h"

namespace game {

void ButtonFacade::Describe(Fields& fields) {
  fields.Add("onClick", OnClick);
  fields.Add("profabSettingID", profabSettingID_);
}

void ButtonFacade::OnStart() {
  if (const Ref<Button> button = GetComponent<Button>()) {
    return button->Clicked.Subscribe<&ButtonFacade::OnButtonClick>(this);
  }
  const Ref<ProfabHolder> holder = GetComponent<ProfabHolder>();
  if (!holder) return Log::Error("[ButtonFacade] Unable to locate button component!");
  const Ref<ButtonProfabSetting> setting = holder->Get<ButtonProfabSetting>(profabSettingID_);
  if (!setting) {
    return Log::Error("[ButtonFacade] ProfabHolder ({0}) does not contain a 'ButtonProfab' setting!", Owner().Name());
  }
  setting->Subscribe<&ButtonFacade::OnButtonClick>(this);
}

}  // namespace game
