/*
 * Makes starting and stopping a loop repeatable through a held flag and one stored session.
 */
#include "client/battle/audio/held_loop.h"

#include <utility>

#include "engine/audio/audio_manager.h"

namespace game {

void HeldLoop::Start(const Ref<AudioAsset>& asset, Transform* place, float fadeIn) {
  // The exchange marks it as held even without an asset, so later calls return here too.
  if (std::exchange(isHeld_, true) || !asset) return;
  session_ = AudioManager::Loop(asset, place, AudioAsset::RANDOM_CLIP, fadeIn);
}

void HeldLoop::Stop(float fadeOut) {
  isHeld_ = false;
  const AudioSession session = std::exchange(session_, nullptr);
  if (session && session->Player()) session->Player()->StopLoop(fadeOut);
}

}  // namespace game
