// The widgets above the local player's groups of siege engines.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "client/battle/hud/hud_component.h"
#include "client/battle/previews/aim_group_interpolator.h"

namespace game {

class Label;
class WorldInputButton;
class WorldInputModule;
struct HealthVisualizationData;

/// It destroys its object when its group is gone.
///
///     HudAimGroupUI:
///       easeSpeed: 10
///       selectGroupButton: Button                 # hidden while the group is selected
///       bonusContentParent: Bonus
///       bonusLabels: [BonusText]
///       defaultContentParent: Plain               # one of these four is shown
///       attentionContentParent: Calling
///       defaultContentBonusParent: PlainBonus
///       attentionContentBonusParent: CallingBonus
///       notAimedTimeThreshold: 3                  # the seconds after which a group that was never aimed calls
///       helpContainer: Help
class HudAimGroupUI final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  /// Once in every frame.
  void SetData(const AimGroupInterpolator::Data& data);
  void SetHelpActive(bool active);

  bool Aimed() const { return aimed_; }
  bool Selected() const { return data_.Selected; }
  /// Both follow the group smoothly.
  Vector3 GroupPosition() const { return groupPosition_; }
  Vector3 GroupForward() const { return groupForward_; }

  /// Its height above the group.
  float Offset = 0;

 private:
  void OnCreated() override;
  void OnLateFrame() override;
  void SelectAimGroup();
  void ShowBonus(float multiplier);
  void ShowAttentionContent(bool show, bool bonus);

  float easeSpeed_ = 1;
  Ref<SceneObject> bonusContentParent_;
  std::vector<Ref<Label>> bonusLabels_;
  Ref<WorldInputButton> selectGroupButton_;
  Ref<SceneObject> defaultContentParent_, attentionContentParent_;
  Ref<SceneObject> defaultContentBonusParent_, attentionContentBonusParent_;
  float notAimedTimeThreshold_ = 3;
  Ref<SceneObject> helpContainer_;

  AimGroupInterpolator::Data data_;
  float currentMultiplier_ = -1;
  bool initialized_ = false;
  Vector3 groupPosition_{0};
  Vector3 groupForward_{0, 0, 1};
  float activeTime_ = 0;
  bool aimed_ = false;
};

///     HudAimGroupVisualizer: {aimGroupUITemplate: aim_group.yaml, container: ., worldInputModule: WorldInput}
class HudAimGroupVisualizer final : public HudComponent {
 public:
  void Describe(Fields& fields) override;

  /// Also for the widgets that are made later.
  void SetHelpActive(bool active);

 private:
  void OnMatchFound() override;
  void AimGroupChanged(const AimGroupInterpolator::Data& data);
  void HealthChanged(const HealthVisualizationData& data);
  Ref<HudAimGroupUI> GetAimGroupUI(Transform& anchor);

  Ref<SceneObject> aimGroupUITemplate_;
  Ref<SceneObject> container_;
  Ref<WorldInputModule> worldInputModule_;

  std::vector<std::pair<Ref<Transform>, Ref<HudAimGroupUI>>> uiLookup_;
  float offset_ = 0;  // that of the last engine's health bar
  bool helpActive_ = true;
};

}  // namespace game
