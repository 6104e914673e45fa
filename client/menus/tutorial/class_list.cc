#include "client/menus/tutorial/class_list.h"

#include "client/menus/tutorial/tutorial_launcher.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterTutorial(ClassRegistry& classes) {
  classes.Register<TutorialLauncher>("TutorialLauncher");
  classes.Register<TutorialStep>("TutorialStep");
}

}  // namespace game
