#include "client/menus/reveal/gacha_reward_screen.h"

#include <ranges>
#include <utility>

#include "base/log.h"
#include "client/menus/reveal/gate_effects.h"
#include "client/menus/reveal/reward_cards.h"
#include "client/player/data/player_data_service.h"
#include "client/units/unit_icons.h"
#include "client/units/unit_inspect_model_display.h"
#include "engine/animation/animator.h"
#include "engine/animation/tiny_tween.h"
#include "engine/assets/codecs.h"
#include "engine/audio/audio_manager.h"
#include "engine/canvas/canvas_group.h"
#include "engine/scene/instantiate.h"
#include "simulation/entities/entity_extensions.h"

namespace game {
namespace {

// In seconds.
constexpr double CURTAIN_FALLS = 0.12;
constexpr double CURTAIN_LIFTS = 0.6;
constexpr double GATE_OPENING = 1.6;
constexpr double SHORTEST_LOOK = 0.25;  // so that a double tap skips nothing
constexpr double LONGEST_ENTRANCE = 1.5;
constexpr float GATE_LOOP_FADE = 0.5f;
constexpr float HINT_FADE = 0.3f;

}  // namespace

void GachaRewardScreen::Describe(Fields& fields) {
  fields.Add("delayUntilShowTapToContinueHint", delayUntilShowTapToContinueHint_);
  fields.Add("hapticFeedback", hapticFeedback_);
  fields.Add("openGateAudio", openGateAudio_);
  fields.Add("gateLoopAudio", gateLoopAudio_);
  fields.Add("rageKeyAudio", rageKeyAudio_);
  fields.Add("willKeyAudio", willKeyAudio_);
  fields.Add("spiritKeyAudio", spiritKeyAudio_);
  fields.Add("entropyKeyAudio", entropyKeyAudio_);
  fields.Add("genericKeyAudio", genericKeyAudio_);
  fields.Add("unitRewardCardTemplate", unitRewardCardTemplate_);
  fields.Add("catalystRewardCardTemplate", catalystRewardCardTemplate_);
  fields.Add("newUnitRewardTemplate", newUnitRewardTemplate_);
  fields.Add("rewardContainer", rewardContainer_);
  fields.Add("softCurrency", softCurrency_);
  fields.Add("hardCurrency", hardCurrency_);
  fields.Add("loading", loading_);
  fields.Add("tapToContinue", tapToContinue_);
  fields.Add("gachaStartController", gachaStartController_);
  fields.Add("spawnEffectController", spawnEffectController_);
  fields.Add("light", light_);
  fields.Add("unitModelDisplay", unitModelDisplay_);
  fields.Add("OnContinueClicked", &GachaRewardScreen::OnContinueClicked);
  fields.Add("Exit", &GachaRewardScreen::Exit);
}

void GachaRewardScreen::OnCreated() { unitRewardHooks_ = GetComponentsInChildren<IUnitRewardHook>(); }

void GachaRewardScreen::ReceiveInput(const std::string&, const EventData& eventData) {
  if (reveal_.IsRunning()) return;
  if (const Shared<Reward> reward = eventData->Get(GACHA_REWARD_PARAMETER)) reward_ = *reward;
  reveal_ = Start(Reveal());
}

// The session may end in the middle, and the gate is gone while the screen still fades out.
void GachaRewardScreen::OnTransitionStateChanged(OpenState state) {
  if (state == OpenState::Closing) reveal_.Stop();
}

void GachaRewardScreen::OnContinueClicked() { wasTapped_ = true; }

Routine GachaRewardScreen::Reveal() {
  Routine answer = AwaitReward();
  co_await answer;
  if (!reward_) {
    Log::Info("[GachaRewardScreen] The server has opened no key");
    co_return FadeOut();
  }
  // The others are shown later. Without them, a unit that two keys hold would never be new.
  const PlayerDataService& player = Services::Get<PlayerDataService>();
  const KeyContents contents(player.Data(), *reward_, player.GetOtherUnseenRewards(*reward_));
  previouslyUnlockedHouses_ = contents.HousesBefore;

  Start(PreparePortraits(contents.Units));
  Routine curtain = AwaitCurtain();
  co_await curtain;
  OpenGate();
  // Who tapped while waiting wants to see it all at once.
  if (std::exchange(wasTapped_, false)) {
    for (double end = Time().GameTime() + GATE_OPENING; Time().GameTime() < end && !wasTapped_;) co_await NextFrame();
  } else {
    Routine tap = AwaitTap();
    co_await tap;
  }

  for (const auto& [panel, amount] :
       {std::pair(softCurrency_, reward_->softcurrency()), std::pair(hardCurrency_, reward_->hardcurrency())}) {
    if (amount <= 0) continue;
    ShowCurrency(*panel, amount);
    Routine tap = AwaitTap();
    co_await tap;
  }
  for (const RevealedUnit& unit : contents.Units) {
    ShowUnit(unit);
    Routine tap = AwaitTap();
    co_await tap;
    Routine hooks = RunHooks(unit);
    co_await hooks;
  }
  FadeOut();
}

Routine GachaRewardScreen::AwaitReward() {
  const ServerRequest& opening = Services::Get<PlayerDataService>().KeyOpening;
  if (!reward_) {
    for (; opening.IsUnanswered(); co_await NextFrame()) loading_->SetActive(wasTapped_);
    loading_->SetActive(false);
    if (const auto* answer = opening.Answer<Reward>()) reward_ = *answer;
  }
}

Routine GachaRewardScreen::AwaitCurtain() {
  co_await Seconds(CURTAIN_FALLS);
  isStill_ = true;
  while (!light_->Owner().IsActive()) co_await NextFrame();
  isStill_ = false;
  co_await Seconds(CURTAIN_LIFTS);
}

Routine GachaRewardScreen::PreparePortraits(std::vector<RevealedUnit> units) {
  for (const RevealedUnit& unit : units) {
    while (!isStill_) co_await NextFrame();
    Routine portrait = LoadUnitIcon(unit.Blueprint, [](const Ref<Sprite>&) {});
    co_await portrait;
    co_await NextFrame();
  }
}

void GachaRewardScreen::OpenGate() {
  gachaStartController_->InitializeGachaEffect(PlayerKeys::GetKey(reward_->keyid()));
  gachaStartController_->Play();
  AudioManager::Play(openGateAudio_);
  gateLoop_ = AudioManager::Loop(gateLoopAudio_, nullptr, AudioAsset::RANDOM_CLIP, GATE_LOOP_FADE);
}

void GachaRewardScreen::StopGateLoop(float fadeOut) {
  if (gateLoop_ && gateLoop_->Player()) gateLoop_->Player()->StopLoop(fadeOut);
}

Routine GachaRewardScreen::AwaitTap() {
  tapHint_ = Start(ShowTapHint());
  co_await Seconds(SHORTEST_LOOK);
  wasTapped_ = false;
  for (const double start = Time().GameTime(); !wasTapped_; co_await NextFrame()) {
    isStill_ = Time().GameTime() > start + LONGEST_ENTRANCE;
  }
  wasTapped_ = isStill_ = false;
  tapHint_.Stop();
  tapToContinue_->SetAlpha(0);
}

Routine GachaRewardScreen::ShowTapHint() {
  co_await Seconds(delayUntilShowTapToContinueHint_);
  Routine fade = TinyTween::Tween(
      HINT_FADE, [this](float t) { tapToContinue_->SetAlpha(t); }, TinyTween::EaseInOutBezier);
  co_await fade;
}

void GachaRewardScreen::PrepareNext(core::House house) {
  softCurrency_->Owner().SetActive(false);
  hardCurrency_->Owner().SetActive(false);
  if (card_) card_->DestroyImmediate();  // or it would be drawn once more, behind the next one
  unitModelDisplay_->Clear();
  light_->Shine(house);
  spawnEffectController_->Play();
  HapticFeedback::Impact(hapticFeedback_);
  const std::map<core::House, Ref<AudioAsset>> sounds = {{core::Rage, rageKeyAudio_},
                                                         {core::Will, willKeyAudio_},
                                                         {core::Spirit, spiritKeyAudio_},
                                                         {core::Entropy, entropyKeyAudio_}};
  const auto sound = sounds.find(house);
  AudioManager::Play(sound != sounds.end() ? sound->second : genericKeyAudio_);
}

void GachaRewardScreen::ShowCurrency(GachaCurrencyReward& panel, int32_t amount) {
  PrepareNext(core::NoHouse);
  panel.Owner().SetActive(true);
  panel.Show(amount);
}

void GachaRewardScreen::ShowUnit(const RevealedUnit& unit) {
  PrepareNext(unit.House);
  const bool isCatalyst = IsCatalyst(unit.Blueprint.get());
  const Ref<SceneObject>& card = isCatalyst   ? catalystRewardCardTemplate_
                                 : unit.IsNew ? newUnitRewardTemplate_
                                              : unitRewardCardTemplate_;
  card_ = Instantiate(*card, rewardContainer_.Get());
  if (const auto newUnit = card_->GetComponent<GachaNewUnitReward>()) {
    newUnit->SetNewUnitReward(unit.Blueprint, *unitModelDisplay_);
  }
  card_->GetComponent<GachaRewardCard>()->Init(unit.Owned, unit.Count);
}

Routine GachaRewardScreen::RunHooks(RevealedUnit unit) {
  // The last one in the scene comes first.
  for (const Ref<IUnitRewardHook>& hook : std::views::reverse(unitRewardHooks_)) {
    hook->Unit = unit.Blueprint;
    hook->Amount = unit.Count;
    hook->IsNew = unit.IsNew;
    hook->AlreadyUnlockedHouses = &previouslyUnlockedHouses_;
    if (!hook->IsValid()) continue;
    isHookRunning_ = true;
    hook->Trigger([this] { isHookRunning_ = false; });
    while (isHookRunning_) co_await NextFrame();
  }
  // A second new unit of this house opens no second popup.
  if (unit.IsNew) previouslyUnlockedHouses_.insert(unit.House);
}

void GachaRewardScreen::FadeOut() {
  if (reward_) Services::Get<PlayerDataService>().MarkRewardSeen(*reward_);
  StopGateLoop(GATE_LOOP_FADE);
  GetComponent<Animator>()->Play(OUTRO_SEQUENCE_NAME);
}

}  // namespace game
