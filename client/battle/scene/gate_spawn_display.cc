#include "client/battle/scene/gate_spawn_display.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "client/battle/runner/game_facade.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/game_view_extensions.h"
#include "client/units/unit_icons.h"
#include "engine/animation/animator.h"
#include "engine/app/routine_runner.h"
#include "engine/assets/codecs.h"
#include "engine/audio/audio_manager.h"
#include "engine/canvas/image.h"
#include "engine/core/clock.h"
#include "engine/text/label.h"
#include "simulation/match/faction_member_component.h"

namespace game {

void GateSpawnDisplay::Describe(Fields& fields) {
  fields.Add("unitIcon", unitIcon_);
  fields.Add("timer", timer_);
  fields.Add("maxDisplayDuration", maxDisplayDuration_);
  fields.Add("countdownAudio", countdownAudio_);
  fields.Add("BlockUnitSwap", &GateSpawnDisplay::BlockUnitSwap);
  fields.Add("AllowUnitSwap", &GateSpawnDisplay::AllowUnitSwap);
}

void GateSpawnDisplay::OnCreated() { animator_ = GetComponent<Animator>(); }

void GateSpawnDisplay::SetUnit(const Shared<Entity>& unit) {
  if (std::exchange(unit_, unit) == unit) return;
  iconLoading_.Stop();
  if (unit) iconLoading_ = RoutineRunner::Run(LoadIcon(unit));
}

Routine GateSpawnDisplay::LoadIcon(Shared<Entity> unit) {
  Ref<Sprite> icon;
  Routine load = LoadUnitIcon(unit, [&icon](const Ref<Sprite>& loaded) { icon = loaded; });
  co_await load;
  while (!iconSwapAllowed_) co_await NextFrame();

  unitIcon_->SetSprite(icon);
  unitIcon_->SetEnabled(static_cast<bool>(icon));
}

void GateSpawnDisplay::OnFrame() {
  const bool isSpawning = unit_ && timeRemaining_ <= maxDisplayDuration_;
  const float window = maxDisplayDuration_ > 0 && maxDisplayDuration_ < interval_ ? maxDisplayDuration_ : interval_;
  const float shown = timeRemaining_ <= window ? timeRemaining_ : 0;
  if (animator_) {
    animator_->SetBool("IsSpawning", isSpawning);
    animator_->Play(animator_->CurrentStateName(), 0, isSpawning && window > 0 ? 1 - shown / window : 1);
  }

  const int whole = shown > 0 ? static_cast<int>(shown) + 1 : 0;
  timer_->SetText(fmt::format("{:02}:{:02}", whole / 60 % 60, whole % 60));

  if (!isSpawning) return;
  const int seconds = static_cast<int>(timeRemaining_);
  if (std::exchange(previousSecondsRemaining_, seconds) != seconds && countdownAudio_) {
    AudioManager::Play(countdownAudio_);
  }
}

void GateSpawnController::OnFrame() {
  // A spawner that is gone, or has sent its last wave, shows nothing any more.
  if (Time().FrameCount() > lastShown_ + 1) GetComponent<GateSpawnDisplay>()->SetUnit(nullptr);
  if (game_) return;
  game_ = FindData(GAME);
  if (!game_) return;
  game_->View().OnInterpolatorsAdded<EntitySpawnerInterpolator>(
      this, [this](EntitySpawnerInterpolator& interpolator) { RegisterInterpolator(interpolator); });
}

void GateSpawnController::RegisterInterpolator(EntitySpawnerInterpolator& interpolator) {
  GameViewItem& item = interpolator.ViewItem();
  // A new item's interpolators haven't shown anything yet, so its faction comes from the component.
  const auto* member = item.GetComponent<FactionMemberComponent>();
  if (!member || member->FactionID() != item.View().LocalPlayerID() || IsUnit(item)) return;
  interpolator.AddComponentVisualizer(this);
}

void GateSpawnController::Show(const EntitySpawnerComponent& before, const EntitySpawnerComponent&, float) {
  if (!game_ || std::exchange(lastShown_, Time().FrameCount()) == Time().FrameCount()) return;
  const EntitySpawnerComponent::SpawnWave* wave = before.CurrentWave();
  const bool hasUnit = wave && !wave->unitspawns().empty();

  GateSpawnDisplay& display = *GetComponent<GateSpawnDisplay>();
  display.SetInterval(std::max(static_cast<float>(before.NextSpawnTime() - before.PreviousSpawnTime()), 0.0f));
  display.SetTimeRemaining(std::max(static_cast<float>(before.NextSpawnTime() - game_->View().Time()), 0.0f));
  display.SetUnit(hasUnit ? game_->GetBlueprint(wave->unitspawns(0).sunitid()) : nullptr);
}

}  // namespace game
