#include "client/toolkit/profabs/class_list.h"

#include "client/toolkit/profabs/button_settings.h"
#include "client/toolkit/profabs/profab.h"
#include "client/toolkit/profabs/profab_holder.h"
#include "client/toolkit/profabs/text_overrides.h"
#include "client/toolkit/profabs/text_settings.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterProfabClasses(ClassRegistry& classes) {
  classes.Register<Profab>();
  classes.Register<ProfabHolder>();
  classes.Register<ProfabHolderEventChannel>();
  classes.Register<ButtonProfabSetting>();
  classes.Register<TextProfabSetting>();
  classes.Register<TextProfabSettingOverrideFromData>();
}

}  // namespace game
