#pragma once

#include <memory>

#include "client/menus/tutorial/scene_object_finders.h"
#include "client/menus/tutorial/tutorial_behaviour_base.h"
#include "client/toolkit/tooltips/tooltip.h"

namespace game {

/// Points at its target and says what to do there. Taps pass through to the target. The hint appears as soon as there
/// is a target, and again on the next if that is replaced. menus/tutorial/hint.yaml has the usual look.
///
///     TutorialBehaviourTooltip:
///       target: MainMenu/Campaign
///       tooltipTemplate: line.yaml               # has a Tooltip
///       tooltipData: {text: hint_campaign}
///       highlightTemplate: highlight.yaml
///       createHighlight: true
///
/// The other fields, with their defaults. The last three change the template's Tooltip only if they are there.
///
///       createTooltip: true
///       sideOverride: None
///       openImmediately: true                    # otherwise a tap opens it, unless its template says ExternalCallOnly
///       completeStepOnClose: false
///       overrideTooltipInputBlock: ~
///       overrideTooltipDarkening: ~
///       overrideTooltipDarkeningDelay: ~
class TutorialBehaviourTooltip : public TutorialBehaviourBase {
 public:
  void Describe(Fields& fields) override;

  const Ref<SceneObject>& TooltipInstance() const { return tooltipInstance_; }
  const Ref<SceneObject>& HighlightInstance() const { return highlightInstance_; }

 protected:
  void ExecuteBehaviour() override;

  OptionalValueBool overrideTooltipInputBlock_;
  OptionalValueBool overrideTooltipDarkening_;

 private:
  void UndoBehaviour() override;
  void OnFrame() override;
  void OpenTooltip();
  void OnTooltipClosed();

  SceneObjectTarget target_;
  bool createTooltip_ = true;
  Ref<SceneObject> tooltipTemplate_;
  std::shared_ptr<TooltipData> tooltipData_ = std::make_shared<TooltipData>();
  TooltipSide sideOverride_ = TooltipSide::None;
  bool openImmediately_ = true;
  bool completeStepOnClose_ = false;
  OptionalValueFloat overrideTooltipDarkeningDelay_;
  bool createHighlight_ = false;
  Ref<SceneObject> highlightTemplate_;

  Ref<SceneObject> tooltipInstance_;
  Ref<SceneObject> highlightInstance_;
};

/// Points at the way back to the main menu. If the player has to go there, the rest of the screen gets dark and takes
/// no taps, unless `overrideTooltipInputBlock` lets it.
///
///     TutorialBehaviourReturnToMainTooltip: {target: Back, ...}
class TutorialBehaviourReturnToMainTooltip final : public TutorialBehaviourTooltip {
 private:
  void ExecuteBehaviour() override;
};

}  // namespace game
