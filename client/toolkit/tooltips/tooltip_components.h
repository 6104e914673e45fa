// The parts that a tooltip's body can have.
#pragma once

#include "client/toolkit/displays/compound_display.h"
#include "client/toolkit/object_display.h"
#include "client/toolkit/tooltips/tooltip_content.h"

namespace game {

class DynamicLocalize;
class Image;

/// Shows the header or the text, or hides its object if there is none.
///
///     TooltipComponentText: {tooltipTextLabel: ., isHeader: true}
class TooltipComponentText final : public SceneComponent, public ITooltipComponent {
 public:
  void Describe(Fields& fields) override;
  void SetTooltipData(const TooltipData& data) override;

 private:
  Ref<DynamicLocalize> tooltipTextLabel_;
  bool isHeader_ = false;
};

/// Shows the sprite, or hides its object if there is none.
///
///     TooltipComponentImage: {tooltipImage: .}
class TooltipComponentImage final : public SceneComponent, public ITooltipComponent {
 public:
  void Describe(Fields& fields) override;
  void SetTooltipData(const TooltipData& data) override;

 private:
  Ref<Image> tooltipImage_;
};

/// Hands the entity to the displays below it.
///
///     TooltipComponentEntity: {}
class TooltipComponentEntity final : public CompoundObjectDisplay<Shared<Entity>>, public ITooltipComponent {
 public:
  void SetTooltipData(const TooltipData& data) override { SetData(data.TooltipEntity); }
};

/// Shows a power and its owner. The last display gets the owner too, and lists the power's numbers.
///
///     TooltipComponentPower: {powerOwnerDisplay: Owner, powerDisplay: Power, powerComponents: Stats}
class TooltipComponentPower final : public SceneComponent, public ITooltipComponent {
 public:
  void Describe(Fields& fields) override;
  void SetTooltipData(const TooltipData& data) override;

 private:
  Ref<IObjectDisplay<Shared<Entity>>> powerOwnerDisplay_;
  Ref<IObjectDisplay<Shared<Entity>>> powerDisplay_;
  Ref<IObjectDisplay<Shared<Entity>>> powerComponents_;
};

}  // namespace game
