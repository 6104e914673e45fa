#include "client/battle/hud/cards/hud_deployment_discard_area.h"

#include "client/battle/hud/cards/hud_command_sender.h"
#include "engine/assets/codecs.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

void HudDeploymentDiscardArea::Describe(Fields& fields) {
  fields.Add("unitType", unitType_);
  fields.Add("PreviewStart", PreviewStart);
  fields.Add("PreviewCancel", PreviewCancel);
  fields.Add("PreviewFinish", PreviewFinish);
}

void HudDeploymentDiscardArea::OnCreated() {
  const Ref<HudCommandSender> sender = GetComponentInParents<HudCommandSender>();
  if (!sender) return;
  const auto forward = [this](Signal<const Entity&>& source, WiredEvent<>* reaction) {
    source.Subscribe(this, [this, reaction](const Entity& entity) {
      if (ValidUnitType(entity)) reaction->Raise();
    });
  };
  forward(sender->DeployPreview, &PreviewStart);
  forward(sender->DeployPreviewCancelled, &PreviewCancel);
  forward(sender->DeployPreviewFinished, &PreviewFinish);
  forward(sender->DeployPreviewReturned, &PreviewFinish);
}

bool HudDeploymentDiscardArea::ValidUnitType(const Entity& entity) const {
  return unitType_ == DeploymentUnitType::All || IsPower(&entity) == (unitType_ == DeploymentUnitType::Powers);
}

}  // namespace game
