#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "client/flow/screen_parts.h"
#include "client/menus/reveal/key_contents.h"
#include "client/toolkit/buttons/haptic_feedback.h"
#include "client/toolkit/effects/transition_listener.h"
#include "engine/audio/audio_player.h"

namespace game {

class CanvasGroup;
class GachaCurrencyReward;
class GachaStartController;
class GateLight;
class SpawnEffectController;
class UnitInspectModelDisplay;

/// The reveal of what a key gave: the gate opens, and each tap brings the next reward. The layer "reveal" shows it, and
/// closes with "Continue":
///
///     OpenKey: {push: reveal, on: {P_Continue: KeyMaker}}
///
/// Without "reward" in its input, it shows the answer to `PlayerKeys::KeyOpening`. So whoever opens a key can push it
/// at once. If the server has opened none, it closes again.
///
/// menus/reveal/reveal.yaml shows its fields.
class GachaRewardScreen final : public SceneComponent,
                                public IEventSender,
                                public IInputReceiver,
                                public IUITransitionListener {
 public:
  using Reward = dtos::inventory::GachaReward;

  static constexpr DataKey<Shared<Reward>> GACHA_REWARD_PARAMETER{"reward"};
  static constexpr char OUTRO_SEQUENCE_NAME[] = "Outro";
  static constexpr char CONTINUE_EVENT[] = "Continue";

  /// Something that may open a popup about the unit that was just shown. It stands below the screen.
  class IUnitRewardHook {
   public:
    /// Whether it wants to run now.
    virtual bool IsValid() const = 0;
    /// Calls the handler once, when its popup has closed.
    virtual void Trigger(std::function<void()> completionHandler) = 0;

    Shared<Entity> Unit;
    int32_t Amount = 0;
    /// The player had none before. Never for a catalyst.
    bool IsNew = false;
    /// The houses of the units that the player had before this one, without catalysts.
    const std::set<core::House>* AlreadyUnlockedHouses = nullptr;

   protected:
    ~IUnitRewardHook() = default;
  };

  void Describe(Fields& fields) override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;
  void OnTransitionStateChanged(OpenState state) override;

  void OnContinueClicked();
  /// For the end of the outro.
  void Exit() { SendEvent(CONTINUE_EVENT); }

 private:
  void OnCreated() override;
  void OnDestroyed() override { StopGateLoop(0); }

  Routine Reveal();
  Routine AwaitReward();
  Routine AwaitCurtain();
  /// Each portrait is photographed when it is first needed, which can take longer than a frame. So that happens ahead,
  /// while nothing moves.
  Routine PreparePortraits(std::vector<RevealedUnit> units);
  void OpenGate();
  void StopGateLoop(float fadeOut);
  /// Until then, the hint fades in if the player hesitates.
  Routine AwaitTap();
  Routine ShowTapHint();

  /// Clears the stage for the next reward.
  void PrepareNext(core::House house);
  void ShowCurrency(GachaCurrencyReward& panel, int32_t amount);
  void ShowUnit(const RevealedUnit& unit);
  Routine RunHooks(RevealedUnit unit);
  void FadeOut();

  float delayUntilShowTapToContinueHint_ = 3;
  HapticFeedbackKind hapticFeedback_ = HapticFeedbackKind::ImpactMedium;
  Ref<AudioAsset> openGateAudio_;
  Ref<AudioAsset> gateLoopAudio_;
  Ref<AudioAsset> rageKeyAudio_, willKeyAudio_, spiritKeyAudio_, entropyKeyAudio_, genericKeyAudio_;
  Ref<SceneObject> unitRewardCardTemplate_;
  Ref<SceneObject> catalystRewardCardTemplate_;
  Ref<SceneObject> newUnitRewardTemplate_;
  Ref<SceneObject> rewardContainer_;
  Ref<GachaCurrencyReward> softCurrency_;
  Ref<GachaCurrencyReward> hardCurrency_;
  Ref<SceneObject> loading_;
  Ref<CanvasGroup> tapToContinue_;
  Ref<GachaStartController> gachaStartController_;
  Ref<SpawnEffectController> spawnEffectController_;
  Ref<GateLight> light_;
  Ref<UnitInspectModelDisplay> unitModelDisplay_;

  std::optional<Reward> reward_;
  std::set<core::House> previouslyUnlockedHouses_;
  Ref<SceneObject> card_;
  std::vector<Ref<IUnitRewardHook>> unitRewardHooks_;
  AudioSession gateLoop_;
  RoutineHandle reveal_;
  RoutineHandle tapHint_;
  bool wasTapped_ = false;
  bool isStill_ = false;  // nothing moves on the screen
  bool isHookRunning_ = false;
};

}  // namespace game
