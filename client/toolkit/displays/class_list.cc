/*
 * Enters the concrete display components and style libraries in the registry it is given, with one
 * call for each class. Abstract bases such as AnimatedProgressBase are left out, as they can't be
 * instantiated.
 */
#include "client/toolkit/displays/class_list.h"

#include "client/toolkit/displays/animated_progress.h"
#include "client/toolkit/displays/animated_updaters.h"
#include "client/toolkit/displays/style_libraries.h"

namespace game {

void RegisterDisplayClasses(ClassRegistry& classes) {
  classes.Register<AnimatedProgressBar>();
  classes.Register<AnimatedProgressCountdown>();
  classes.Register<AnimatedScaleUpdater>();
  classes.Register<HouseStyleLibrary>();
  classes.Register<RankStyleLibrary>();
  classes.Register<RarityStyleLibrary>();
  classes.Register<UnitCategoryStyleLibrary>();
}

}  // namespace game
