#pragma once

#include <optional>

#include "client/flow/screen_parts.h"
#include "engine/animation/animation_clip.h"
#include "engine/scene/scene_component.h"

//     Animator: {controller: story_states.yaml}        # its first state plays the clip
//     AnimatedSlideshow: {clip: story.yaml}            # events: [[2, PauseAtEvent], [5, PauseAtEvent]]
//
// Buttons call Continue, Back and Close.

namespace game {

/// Plays a clip as a story that waits at each pause point, and sends the flow event "Complete" after the last.
class AnimatedSlideshow final : public SceneComponent, public IEventSender {
 public:
  void Describe(Fields& fields) override;

  /// Plays on from a pause point. It jumps to the next one instead if it is playing, or if that one was seen already.
  void Continue();
  /// Jumps to the pause point before. Does nothing if there is none.
  void Back();
  void Close();

 private:
  void PauseAtEvent(const AnimationEvent& event) { HoldAt(event.Time); }
  void HoldAt(float time);

  // All times are seconds of the clip.
  float CurrentTime() const;
  std::optional<float> GetEventAfterTime(float time) const;
  std::optional<float> GetEventBeforeTime(float time) const;

  Ref<AnimationClip> clip_;
  std::optional<float> currentEvent_;  // none while it plays
  float latestEvent_ = 0;
};

}  // namespace game
