#include "client/content/unused/class_list.h"

#include "client/content/unused/resource_manager_load_test.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterUnusedContentClasses(ClassRegistry& classes) { classes.Register<ResourceManagerLoadTest>(); }

}  // namespace game
