#include "client/toolkit/text/class_list.h"

#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/localized_string_display.h"

namespace game {

void RegisterTextWidgets(ClassRegistry& classes) {
  classes.Register<DynamicLocalize>("DynamicLocalize");
  classes.Register<LocalizedStringDisplay>("LocalizedStringDisplay");
}

}  // namespace game
