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
  classes.Register<Button>("Button");
  classes.Register<InputField>("InputField");
  classes.Register<ScrollView>("ScrollView");
  classes.Register<Scrollbar>("Scrollbar");
  classes.Register<Selectable>("Selectable");
  classes.Register<Slider>("Slider");
  classes.Register<Toggle>("Toggle");
  classes.Register<ToggleGroup>("ToggleGroup");
}

}  // namespace game
