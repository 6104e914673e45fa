/*
 * Fills the parts of a tooltip's body from one TooltipData, each part taking just the fields it
 * needs. The text and image parts deactivate their whole object when their field is empty. The
 * power part has no such check and hands its entities on as they are, null included.
 */
#include "client/toolkit/tooltips/tooltip_components.h"

#include "client/toolkit/text/dynamic_localize.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"

namespace game {

void TooltipComponentText::Describe(Fields& fields) {
  fields.Add("tooltipTextLabel", tooltipTextLabel_);
  fields.Add("isHeader", isHeader_);
}

void TooltipComponentText::SetTooltipData(const TooltipData& data) {
  const Term& term = isHeader_ ? data.TooltipHeaderTerm : data.TooltipTextTerm;
  if (term.Key.empty()) return Owner().SetActive(false);
  // The variables go in before the term, so the label already has them when the new text is set.
  for (const auto& variable : data.TextVariables) tooltipTextLabel_->SetVariable(variable, false);
  tooltipTextLabel_->SetTerm(term.Key);
}

void TooltipComponentImage::Describe(Fields& fields) { fields.Add("tooltipImage", tooltipImage_); }

void TooltipComponentImage::SetTooltipData(const TooltipData& data) {
  data.TooltipSprite ? tooltipImage_->SetSprite(data.TooltipSprite) : Owner().SetActive(false);
}

void TooltipComponentPower::Describe(Fields& fields) {
  fields.Add("powerOwnerDisplay", powerOwnerDisplay_);
  fields.Add("powerDisplay", powerDisplay_);
  fields.Add("powerComponents", powerComponents_);
}

void TooltipComponentPower::SetTooltipData(const TooltipData& data) {
  powerOwnerDisplay_->SetData(data.TooltipEntitySecondary);
  powerDisplay_->SetData(data.TooltipEntity);
  // Only this display may be left out of a template; the two above are used unchecked.
  if (powerComponents_) powerComponents_->SetData(data.TooltipEntitySecondary);
}

}  // namespace game
