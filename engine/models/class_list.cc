/*
 * Registers the `.model` file kind and the component classes of this directory with the caller's
 * registry. A component needs only its type, while the file kind needs its load and build
 * functions.
 */
#include "engine/assets/class_registry.h"
#include "engine/assets/engine_classes.h"
#include "engine/models/ground.h"
#include "engine/models/lighting.h"
#include "engine/models/live_shadows.h"
#include "engine/models/model_renderer.h"
#include "engine/models/scatter.h"

namespace game {

void RegisterModelClasses(ClassRegistry& classes) {
  classes.RegisterFileKind({".model", Model::Load, Model::Build, ".mesh", true});
  classes.Register<Ground>();
  classes.Register<Lighting>();
  classes.Register<LiveShadows>();
  classes.Register<ModelRenderer>();
  classes.Register<Scatter>();
}

}  // namespace game
