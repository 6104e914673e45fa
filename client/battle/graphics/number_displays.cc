#include "client/battle/graphics/number_displays.h"

#include "client/battle/view/game_view.h"
#include "engine/assets/codecs.h"
#include "engine/graphics/camera.h"
#include "engine/scene/transform.h"
#include "engine/text/label.h"
#include "simulation/abilities/dynamos.h"
#include "simulation/abilities/leeches.h"
#include "simulation/abilities/status_effects.h"

namespace game {

namespace {

std::string FormatBoost(Fixed boost) { return "+" + (boost * 100).ToString("0") + "%"; }

}  // namespace

void BaseNumberDisplay::OnLateFrame() {
  if (!ViewItem() || !label_) return;
  if (const std::optional<std::string> text = ReadNumber(*ViewItem())) label_->SetText(*text);
  if (const Ref<Camera> camera = Camera::Main()) GetTransform().SetRotation(camera->GetTransform().Rotation());
}

void DamageLeechDisplay::Describe(Fields& fields) { fields.Add("damageBoostLabel", label_); }

std::optional<std::string> DamageLeechDisplay::ReadNumber(const GameViewItem& item) const {
  const auto* leech = item.GetComponent<DamageLeechComponent>();
  return leech ? std::optional(FormatBoost(leech->DamageMultiplier())) : std::nullopt;
}

void DpsDynamoDisplay::Describe(Fields& fields) { fields.Add("boostLabel", label_); }

std::optional<std::string> DpsDynamoDisplay::ReadNumber(const GameViewItem& item) const {
  const auto* dynamo = item.GetComponent<DpsDynamoComponent>();
  return dynamo ? std::optional(FormatBoost(dynamo->BoostAmount())) : std::nullopt;
}

void TachyonTerminationDisplay::Describe(Fields& fields) { fields.Add("clockLabel", label_); }

std::optional<std::string> TachyonTerminationDisplay::ReadNumber(const GameViewItem& item) const {
  const auto* termination = item.GetComponent<TachyonTerminationComponent>();
  return termination ? std::optional(termination->GetTimeRemaining(item.View().Time()).ToString("0")) : std::nullopt;
}

}  // namespace game
