#include "client/toolkit/profabs/class_list.h"

#include "client/toolkit/profabs/button_settings.h"
#include "client/toolkit/profabs/color_profab_setting.h"
#include "client/toolkit/profabs/object_settings.h"
#include "client/toolkit/profabs/profab.h"
#include "client/toolkit/profabs/profab_holder.h"
#include "client/toolkit/profabs/resource_image_profab_setting.h"
#include "client/toolkit/profabs/text_overrides.h"
#include "client/toolkit/profabs/text_settings.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterProfabClasses(ClassRegistry& classes) {
  classes.Register<Profab>("Profab");
  classes.Register<ProfabHolder>("ProfabHolder");
  classes.Register<ProfabHolderEventChannel>("ProfabHolderEventChannel");
  classes.Register<ButtonDisablerProfabSetting>("ButtonDisablerProfabSetting");
  classes.Register<ButtonEventSenderProfabSetting>("ButtonEventSenderProfabSetting");
  classes.Register<ButtonProfabSetting>("ButtonProfabSetting");
  classes.Register<ColorProfabSetting>("ColorProfabSetting");
  classes.Register<RectTransformProfabSetting>("RectTransformProfabSetting");
  classes.Register<ResourceImageProfabSetting>("ResourceImageProfabSetting");
  classes.Register<SceneObjectProfabSetting>("SceneObjectProfabSetting");
  classes.Register<TextAlignProfabSetting>("TextAlignProfabSetting");
  classes.Register<TextProfabSetting>("TextProfabSetting");
  classes.Register<TooltipProfabSetting>("TooltipProfabSetting");
  classes.Register<TextProfabSettingOverrideFromData>("TextProfabSettingOverrideFromData");
  classes.Register<UpdateProfabTextOverride>("UpdateProfabTextOverride");
}

}  // namespace game
