#include "engine/assets/class_registry.h"
#include "engine/assets/engine_classes.h"
#include "engine/widgets/button.h"
#include "engine/widgets/input_field.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/scrollbar.h"
#include "engine/widgets/selectable.h"
#include "engine/widgets/slider.h"
#include "engine/widgets/toggle.h"
#include "engine/widgets/toggle_group.h"

namespace game {

void RegisterWidgetClasses(ClassRegistry& classes) {
  classes.Register<Button>();
  classes.Register<InputField>();
  classes.Register<ScrollView>();
  classes.Register<Scrollbar>();
  classes.Register<Selectable>();
  classes.Register<Slider>();
  classes.Register<Toggle>();
  classes.Register<ToggleGroup>();
}

}  // namespace game
