/*
 * Plays a list of playables one after another and acts as a playable itself. `FindPlayables` looks
 * the steps up on demand and listens for each one's end, and `OnStepFinished` then moves on or
 * finishes the whole sequence. Jumps within the list go through `MakeCurrent`, which keeps the
 * index and the state of the steps in between consistent.
 */
#include "client/toolkit/unused/playable_sequence.h"

#include "base/log.h"
#include "engine/assets/codecs.h"
#include "engine/scene/scene_object.h"

namespace game {

void PlayableSequence::Describe(Fields& fields) {
  PlayableBehaviour::Describe(fields);
  fields.Add("playableObjects", playableObjects_);
  fields.Add("currentPlayableChanged", CurrentPlayableChanged);
  fields.Add("Next", &PlayableSequence::Next);
  fields.Add("PlayPrevious", &PlayableSequence::PlayPrevious);
  fields.Add("SetCurrentPlayableIndex", &PlayableSequence::SetCurrentPlayableIndex);
}

PlayableBehaviour& PlayableSequence::operator[](int index) {
  // The lookup has to come first, since `at` throws for an index that `playables_` doesn't hold
  // yet.
  FindPlayables();
  return *playables_.at(static_cast<size_t>(index));
}

void PlayableSequence::SetCurrentPlayableIndex(int index) {
  if (index >= 0 && index < NumberOfPlayables()) return MakeCurrent(index);
  Log::Error("[PLAYABLE SEQUENCE] Unable to set playable at index {}. Index is out of bounds.", index);
}

void PlayableSequence::Next() {
  // On the last step there is nothing to move to, so that step is skipped to its end instead.
  if (currentPlayableIndex_ + 1 < NumberOfPlayables()) {
    MakeCurrent(currentPlayableIndex_ + 1);
  } else if (NumberOfPlayables() > 0) {
    (*this)[currentPlayableIndex_].SkipToEnd();
  }
}

void PlayableSequence::PlayPrevious() {
  if (currentPlayableIndex_ > 0) MakeCurrent(currentPlayableIndex_ - 1);
}

void PlayableSequence::Rewind() {
  if (NumberOfPlayables() > 0) MakeCurrent(0);
}

void PlayableSequence::OnPlay() {
  // An empty sequence finishes at once, so that whoever waits for it isn't left hanging.
  if (NumberOfPlayables() == 0) return Finished().Raise();
  (*this)[currentPlayableIndex_].Play();
}

void PlayableSequence::OnStop() {
  if (NumberOfPlayables() > 0) (*this)[currentPlayableIndex_].Stop();
}

void PlayableSequence::FindPlayables() {
  // Resumes where the last lookup ended, so no step is subscribed to twice, and positions in the
  // two lists match.
  while (playables_.size() < playableObjects_.size()) {
    const auto index = static_cast<int>(playables_.size());
    const auto step = playableObjects_[playables_.size()]->GetComponentInChildren<PlayableBehaviour>(Inactive::Include);
    // The sequence alone decides when a step starts.
    step->SetPlayAutomatically(false);
    step->Finished().Subscribe(this, [this, index] { OnStepFinished(index); });
    playables_.push_back(step);
    if (!step->IsPlaying()) continue;

    Log::Warning(
        "[PLAYABLE SEQUENCE] Playable behaviour was set to play automatically, but is part of a sequence and started "
        "playing before the sequence started. Please disable automatic playback of the playable to ensure correct "
        "behaviour. ({})",
        step->DebugName());
    step->Stop();
    step->Rewind();
  }
}

void PlayableSequence::MakeCurrent(int index) {
  // The index changes first, so that the steps that are skipped here don't advance the sequence again.
  const int previous = std::exchange(currentPlayableIndex_, index);
  // Going from 1 to 3 skips steps 1 and 2 to their ends. Only one of the two loops runs for a
  // given call.
  for (int passed = previous; passed < index; ++passed) (*this)[passed].SkipToEnd();
  // Going from 3 back to 1 stops and rewinds 3, 2 and 1, the target included. A jump to the
  // current step therefore restarts it.
  for (int undone = previous; undone >= index; --undone) {
    (*this)[undone].Stop();
    (*this)[undone].Rewind();
  }
  // If the sequence isn't under way, only the index moves, and `OnPlay` later starts from there.
  if (IsUnderWay()) (*this)[currentPlayableIndex_].Play();
  CurrentPlayableChanged.Raise();
}

void PlayableSequence::OnStepFinished(int index) {
  // Steps that `MakeCurrent` passes over also report here, but the index has already moved on.
  if (index != currentPlayableIndex_) return;
  // A step that is stopped doesn't finish a second time when it is skipped.
  (*this)[index].Stop();
  if (index + 1 < NumberOfPlayables()) {
    MakeCurrent(index + 1);
  } else {
    Finished().Raise();
  }
}

}  // namespace game
