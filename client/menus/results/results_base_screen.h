#pragma once

#include "client/battle/steps/game_flow_behaviour.h"
#include "client/flow/screen_parts.h"
#include "client/menus/results/reward_elements.h"
#include "engine/audio/audio_player.h"
#include "engine/localization/term.h"

namespace game {

class AnimatedVisibility;
class Animator;
class AudioMixer;

/// What the screens after a battle share: an intro, the wait for the server, a row of rewards, and a tap to go on. Its
/// input is the event that ended the match. menus/results/screen.yaml shows its fields.
///
/// The animator beside it gets the bool "IsPvp" and the triggers below. Its clips must call `OnIntroAnimationDone`,
/// `PlayAudio`, and at the end of the outro `Exit`.
class ResultsBaseScreen : public SceneComponent, public IEventSender, public IDataInteractor, public IInputReceiver {
 public:
  static constexpr char INTRO_TRIGGER_NAME[] = "Intro";
  static constexpr char SHOW_REWARDS_TRIGGER_NAME[] = "Rewards";
  static constexpr char OUTRO_TRIGGER_NAME[] = "Outro";
  static constexpr char RESULT_SCREEN_AUDIO[] = "ResultScreenAudio";
  static constexpr char DEFAULT_AUDIO[] = "Default";
  static constexpr char NO_REWARDS_EVENT[] = "NoRewards";

  // In seconds.
  static constexpr float INTRO_DELAY_DURATION = 2.75f;  // the player watches the gate fall
  static constexpr float REWARD_INTERVAL_DURATION = 0.5f;
  static constexpr float TIMEOUT_DURATION = 20;

  void Describe(Fields& fields) override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;

  void TapToContinue() { wasTapped_ = true; }
  void OnIntroAnimationDone() { isIntroDone_ = true; }
  void PlayAudio();
  void Exit();

 protected:
  static constexpr float FADE_DURATION = 0.5f;

  /// Runs during the intro, and may outlast it.
  virtual Routine AwaitReward() { co_return; }
  virtual void AddRewards() { AddRating(); }
  /// What the screen says below its header.
  virtual Term GetReason(GameFlowBehaviour::GameResultType) const { return isPvp_ ? reasonPvpTerm_ : reasonPveTerm_; }
  /// At a tap that would end the screen. Returns whether there was another page to show.
  virtual bool ShowNextPage() { return false; }
  virtual void CloseScreen() { SendEvent(NO_REWARDS_EVENT); }

  /// Does nothing unless the match was ranked, and the server has rated it.
  void AddRating();

  Ref<DynamicLocalize> headerLabel_;
  Ref<DynamicLocalize> reasonLabel_;
  Ref<AnimatedVisibility> rewardsRoot_;
  Ref<SceneObject> rewardsContainer_;
  Ref<Animator> animator_;
  Shared<dtos::validation::MatchRecord> clientRecord_;
  std::shared_ptr<const core::MatchResult> result_;

 private:
  void OnCreated() override;
  void OnDestroyed() override { RestoreAudio(); }
  Routine Run(GameFlowBehaviour::GameResultType resultType);
  Routine AwaitRating();
  bool IsRated() const;
  bool TapElements();
  void RestoreAudio();

  Ref<AnimatedVisibility> tapToContinueIndicator_;
  Ref<SceneObject> loadingIndicator_;
  Term reasonPveTerm_;
  Term reasonPvpTerm_;
  Ref<SceneObject> noRewardTemplate_;
  Ref<SceneObject> ratingTemplate_;
  Ref<AudioMixer> audioMixer_;
  Ref<AudioAsset> resultAudio_;
  AudioSession fanfare_;

  Ref<ResultsPvpReward> rating_;
  bool isPvp_ = false;
  bool isIntroDone_ = false;
  bool wasTapped_ = false;
  bool holdsMixer_ = false;
};

/// Also for a draw. It names what has ended the battle, or else shows the template's reason, as when the player gave
/// up.
class ResultsDefeatScreen final : public ResultsBaseScreen {
 private:
  Term GetReason(GameFlowBehaviour::GameResultType resultType) const override;
};

}  // namespace game
