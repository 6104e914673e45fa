// Lets a template react to the previews of the `HudCommandSender` above it.
//
//     HudDeploymentDiscardArea:
//       unitType: Powers                          # or Units; by default All
//       PreviewStart: [{Cross.SetActive: true}]   # with every preview
//       PreviewCancel: [...]
//       PreviewFinish: [{Cross.SetActive: false}] # also when it starts
#pragma once

#include "engine/assets/wired_event.h"
#include "engine/scene/scene_component.h"

namespace game {

class Entity;

class HudDeploymentDiscardArea final : public SceneComponent {
 public:
  enum class DeploymentUnitType { All, Units, Powers };
  friend constexpr const char* EnumNames(DeploymentUnitType) { return "All Units Powers"; }

  void Describe(Fields& fields) override;

  WiredEvent<> PreviewStart;
  WiredEvent<> PreviewCancel;
  WiredEvent<> PreviewFinish;

 private:
  void OnCreated() override;
  void OnStart() override { PreviewFinish.Raise(); }
  bool ValidUnitType(const Entity& entity) const;

  DeploymentUnitType unitType_ = DeploymentUnitType::All;
};

}  // namespace game
