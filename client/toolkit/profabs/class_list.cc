#include "client/toolkit/profabs/class_list.h"

#include "client/toolkit/profabs/button_settings.h"
#include "client/toolkit/profabs/profab.h"
#include "client/toolkit/profabs/profab_holder.h"
#include "client/toolkit/profabs/text_overrides.h"
#include "client/toolkit/profabs/text_settings.h"
#include "client/toolkit/unused/color_profab_setting.h"
#include "client/toolkit/unused/object_settings.h"
#include "client/toolkit/unused/resource_image_profab_setting.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterProfabClasses(ClassRegistry& classes) {
  classes.Register<Profab>();
  classes.Register<ProfabHolder>();
  classes.Register<ProfabHolderEventChannel>();
  classes.Register<ButtonDisablerProfabSetting>();
  classes.Register<ButtonEventSenderProfabSetting>();
  classes.Register<ButtonProfabSetting>();
  classes.Register<ColorProfabSetting>();
  classes.Register<RectTransformProfabSetting>();
  classes.Register<ResourceImageProfabSetting>();
  classes.Register<SceneObjectProfabSetting>();
  classes.Register<TextAlignProfabSetting>();
  classes.Register<TextProfabSetting>();
  classes.Register<TooltipProfabSetting>();
  classes.Register<TextProfabSettingOverrideFromData>();
  classes.Register<UpdateProfabTextOverride>();
}

}  // namespace game
