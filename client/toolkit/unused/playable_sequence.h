// Plays other playables one after another.
//
//     PlayableSequence:                        # playable_behaviour.h has the other fields
//       playableObjects: [Line1, Line2]        # each has a playable on or below it
//       currentPlayableChanged: [Portrait.Nod]
//
// Templates can also call Next, PlayPrevious and SetCurrentPlayableIndex.
#pragma once

#include <vector>

#include "client/toolkit/displays/playable_behaviour.h"

namespace game {

/// After a jump, the steps before the current one are at their ends, and the others at their starts. So at most one
/// step is playing.
class PlayableSequence final : public PlayableBehaviour {
 public:
  void Describe(Fields& fields) override;

  int NumberOfPlayables() const { return static_cast<int>(playableObjects_.size()); }
  int CurrentPlayableIndex() const { return currentPlayableIndex_; }
  /// Throws std::out_of_range.
  PlayableBehaviour& operator[](int index);

  /// An index without a step is logged as an error, and changes nothing.
  void SetCurrentPlayableIndex(int index);
  /// Skips the current step to its end, and goes on with the next one if there is one.
  void Next();
  void PlayPrevious();
  void Rewind() override;

  WiredEvent<> CurrentPlayableChanged;

 private:
  void OnPlay() override;
  void OnStop() override;
  void FindPlayables();
  void MakeCurrent(int index);
  void OnStepFinished(int index);

  std::vector<Ref<SceneObject>> playableObjects_;
  std::vector<Ref<PlayableBehaviour>> playables_;
  int currentPlayableIndex_ = 0;
};

}  // namespace game
