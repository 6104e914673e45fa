#include "client/battle/hud/displays/hud_quantum_gate_health.h"

#include <algorithm>
#include <cmath>

#include "client/battle/runner/game_facade.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/health_interpolator.h"
#include "client/toolkit/effects/multi_image_fill.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/localization/number_format.h"
#include "engine/text/label.h"

namespace game {

namespace {

/// In seconds, for about two thirds of a loss.
constexpr float LOSS_SHOWN_TIME = 1.5f;
/// Of the bar. A smaller loss can't be seen.
constexpr float LEAST_LOSS = 0.002f;

}  // namespace

void HudQuantumGateHealth::Describe(Fields& fields) {
  fields.Add("gateOwner", gateOwner_);
  fields.Add("content", content_);
  fields.Add("healthFill", healthFill_);
  fields.Add("lostFill", lostFill_);
  fields.Add("percentageText", percentageText_);
  fields.Add("animationTime", animationTime_);
}

void HudQuantumGateHealth::OnCreated() { content_->SetActive(false); }

void HudQuantumGateHealth::OnFrame() {
  if (game_ && healthInterpolators_.empty()) FindGates();
  if (lostFill_) AnimateLoss();
  if (healthFill_->FillAmount() == targetFill_) return;
  const auto elapsed = static_cast<float>(Time().RealTime() - startTime_);
  healthFill_->SetFillAmount(elapsed < animationTime_ ? std::lerp(startFill_, targetFill_, elapsed / animationTime_)
                                                      : targetFill_);
}

void HudQuantumGateHealth::AnimateLoss() {
  const float health = healthFill_->FillAmount();
  const float loss = (lostFill_->FillAmount() - health) * std::exp(-Time().UnscaledDeltaTime() / LOSS_SHOWN_TIME);
  const bool isOver = loss < LEAST_LOSS && health == targetFill_;
  lostFill_->SetFillAmount(isOver ? health : health + loss);
}

void HudQuantumGateHealth::FindGates() {
  // An interpolator has no type of bar until it has been shown, and by then its faction is known.
  const std::vector<HealthInterpolator*> gates = game_->View().GetInterpolators<HealthInterpolator>(
      [](const HealthInterpolator& health) { return health.Data().Type == core::HealthComponent::QuantumGate; });
  if (gates.empty()) return;
  for (HealthInterpolator* gate : gates) {
    if (gate->Data().LocalFaction != (gateOwner_ == GateOwner::Player)) continue;
    healthInterpolators_.emplace_back(gate);
    gate->Changed.Subscribe(this, [this](const HealthVisualizationData&) { UpdateValue(); });
  }
  // In most sieges only one side has gates. To search on in every frame would cost more with each unit that appears.
  if (healthInterpolators_.empty()) return SetEnabled(false);
  content_->SetActive(true);
  UpdateValue();
}

void HudQuantumGateHealth::UpdateValue() {
  float sum = 0;
  for (const Ref<HealthInterpolator>& gate : healthInterpolators_) {
    if (gate) sum += std::max(gate->Data().HealthPoints, 0.0f);
  }
  if (initialHealth_ < 0) initialHealth_ = sum;
  percentageText_->SetText(FormatNumber(static_cast<int64_t>(std::ceil(sum))));
  startFill_ = healthFill_->FillAmount();
  targetFill_ = initialHealth_ > 0 ? std::min(sum / initialHealth_, 1.0f) : 0;
  // From the last frame on. Under steady fire the health changes in nearly every frame of a slow device, and the bar
  // would stand still.
  startTime_ = Time().RealTime() - Time().UnscaledDeltaTime();
}

}  // namespace game
