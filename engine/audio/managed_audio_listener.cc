/*
 * Hands the one `AudioListener` from component to component through a holder that is global to the
 * `App`. `OnEnabled` claims it, and `OnDestroyed` passes it on to a backup.
 */
#include "engine/audio/managed_audio_listener.h"

#include <limits>
#include <utility>

#include "engine/app/app.h"
#include "engine/assets/codecs.h"

namespace game {
namespace {

struct ListenerHolders {
  Ref<ManagedAudioListener> Current;
  Ref<SceneObject> Backup;
};

}  // namespace

void ManagedAudioListener::Describe(Fields& fields) { fields.Add("priority", priority_); }

void ManagedAudioListener::OnEnabled() {
  Ref<ManagedAudioListener>& holder = App::Current().Global<ListenerHolders>().Current;
  // On equal priority the newcomer wins.
  if (holder.Get() == this || (holder && priority_ < holder->priority_)) return;
  // The holder changes first, so that the destroyed component finds itself replaced and creates no
  // backup.
  const Ref<ManagedAudioListener> previous = std::exchange(holder, this);
  listener_ = Owner().AddComponent<AudioListener>();
  if (previous) previous->DestroyImmediate();
}

void ManagedAudioListener::OnDestroyed() {
  if (listener_) listener_->DestroyImmediate();
  ListenerHolders& holders = App::Current().Global<ListenerHolders>();
  if (holders.Current.Get() != this || !App::Current().IsRunning()) return;
  holders.Current = nullptr;
  if (!holders.Backup || holders.Backup.Get() == &Owner()) {
    holders.Backup = SceneObject::Create("BackupAudioListener");
    holders.Backup->KeepAcrossScenes();
  }
  // With the lowest priority, it gives way to whichever component is enabled next.
  holders.Backup->AddComponent<ManagedAudioListener>()->priority_ = std::numeric_limits<int>::min();
}

}  // namespace game
