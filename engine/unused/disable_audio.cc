#include "engine/unused/disable_audio.h"

#include "engine/app/app.h"

namespace game {
namespace {

struct DisabledAudio {
  int Count = 0;
  float VolumeBefore = 1;
};

}  // namespace

void DisableAudio::OnEnabled() {
  DisabledAudio& disabled = App::Current().Global<DisabledAudio>();
  if (disabled.Count++ == 0) disabled.VolumeBefore = AudioSystem::Current().Volume();
  AudioSystem::Current().SetVolume(0);
}

void DisableAudio::OnDisabled() {
  DisabledAudio& disabled = App::Current().Global<DisabledAudio>();
  if (--disabled.Count == 0) AudioSystem::Current().SetVolume(disabled.VolumeBefore);
}

}  // namespace game
