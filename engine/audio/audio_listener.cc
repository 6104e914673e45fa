/*
 * Keeps the audio system's listeners in the order in which they were enabled.
 */
#include "engine/audio/audio_listener.h"

#include <vector>

#include "engine/audio/audio_system.h"

namespace game {

void AudioListener::OnEnabled() { AudioSystem::Current().listeners_.push_back(this); }

void AudioListener::OnDisabled() { std::erase(AudioSystem::Current().listeners_, this); }

}  // namespace game
