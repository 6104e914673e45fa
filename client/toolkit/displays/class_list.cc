#include "client/toolkit/displays/class_list.h"

#include "client/toolkit/displays/animate_image_fill.h"
#include "client/toolkit/displays/animated_progress.h"
#include "client/toolkit/displays/animated_updaters.h"
#include "client/toolkit/displays/playable_sequence.h"
#include "client/toolkit/displays/style_libraries.h"

namespace game {

void RegisterDisplayClasses(ClassRegistry& classes) {
  classes.Register<AnimateImageFill>("AnimateImageFill");
  classes.Register<AnimatedProgressBar>("AnimatedProgressBar");
  classes.Register<AnimatedProgressCountdown>("AnimatedProgressCountdown");
  classes.Register<AnimatedScaleUpdater>("AnimatedScaleUpdater");
  classes.Register<HouseStyleLibrary>("HouseStyleLibrary");
  classes.Register<PlayableSequence>("PlayableSequence");
  classes.Register<RankStyleLibrary>("RankStyleLibrary");
  classes.Register<RarityStyleLibrary>("RarityStyleLibrary");
  classes.Register<UnitCategoryStyleLibrary>("UnitCategoryStyleLibrary");
}

}  // namespace game
