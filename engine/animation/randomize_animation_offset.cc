/*
 * On start, moves the clip named `animationName_` to a random place in each `ClipPlayer` found,
 * and logs a warning for those without it.
 */
#include "engine/animation/randomize_animation_offset.h"

#include "base/log.h"
#include "engine/animation/clip_player.h"
#include "engine/assets/codecs.h"
#include "engine/core/chance.h"

namespace game {

void RandomizeAnimationOffset::Describe(Fields& fields) { fields.Add("animationName", animationName_); }

void RandomizeAnimationOffset::OnStart() {
  for (const Ref<ClipPlayer>& player : GetComponentsInChildren<ClipPlayer>()) {
    if (ClipState* state = player->FindState(animationName_)) {
      // Drawn anew for each player; one number for all would keep them in step.
      state->SetNormalizedTime(Random().Value());
    } else {
      Log::Warning("[RandomizeAnimationOffset] Animation with name '{}' not found, on: '{}'", animationName_,
                   Owner().Name());
    }
  }
}

}  // namespace game
