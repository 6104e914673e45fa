#include "engine/unused/unscaled_animation_player.h"

#include "engine/core/clock.h"

namespace game {
namespace {

void AdvanceUnscaled(ClipPlayer& player) {
  if (!player.IsPlaying()) return;
  for (ClipState& state : player.States()) {
    if (state.Weight <= 0 || !state.Clip()) continue;
    state.SetTime(state.Time() + Time().UnscaledDeltaTime());
    if (state.Clip()->IsLooping() && state.NormalizedTime() >= 1) state.SetTime(0);
  }
  player.Sample();
}

}  // namespace

void UnscaledAnimationPlayer::Describe(Fields& fields) {
  fields.Add("RestartAnimation", &UnscaledAnimationPlayer::RestartAnimation);
}

void UnscaledAnimationPlayer::RestartAnimation() { GetComponent<ClipPlayer>()->Rewind(); }

Routine UnscaledAnimationPlayer::Run() {
  const Ref<ClipPlayer> player = GetComponent<ClipPlayer>();
  player->SetEnabled(false);
  // A disabled player doesn't start by itself.
  if (player->PlaysAutomatically() && !player->IsPlaying()) player->PlayDefault();
  while (player) {
    AdvanceUnscaled(*player);
    co_await NextFrame();
  }
}

}  // namespace game
