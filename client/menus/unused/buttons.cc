#include "client/menus/unused/buttons.h"

#include "client/platform/links/link_opener.h"
#include "client/platform/platform_names.h"
#include "client/toolkit/buttons/animated_button.h"
#include "client/toolkit/popups/popup.h"
#include "client/toolkit/profabs/profab_holder.h"
#include "client/toolkit/profabs/text_settings.h"
#include "client/toolkit/tooltips/tooltip.h"
#include "engine/animation/animator.h"
#include "engine/assets/codecs.h"
#include "engine/widgets/button.h"

namespace game {

void GameModeButton::Describe(Fields& fields) { fields.Add("lockedTooltip", lockedTooltip_); }

void GameModeButton::OnStart() {
  GetComponent<Button>()->Clicked.Subscribe<&GameModeButton::OnClick>(this);
  const std::optional<std::string> reason = IsLocked();
  if (reason) lockedTooltip_->ContentData()->TooltipTextTerm = {*reason};
  const Ref<Animator> animator = GetComponent<Animator>();
  animator->SetBool(LockableButton::ANIM_LOCKED_KEY, reason.has_value());
  animator->SetBool(AnimatedButton::ANIM_READY_KEY, true);
}

void GameModeButton::OnClick() {
  // The animator makes a locked button unusable, but only once it has reached that state.
  if (!IsLocked()) SendEvent(EnterOutputEvent());
}

void ButtonOpenPopup::Describe(Fields& fields) {
  ButtonFacade::Describe(fields);
  fields.Add("eventName", eventName_);
  fields.Add("popupTitleTerm", popupTitleTerm_);
  fields.Add("popupMessageTerm", popupMessageTerm_);
}

void ButtonOpenPopup::OnButtonClick() {
  ButtonFacade::OnButtonClick();
  if (!eventChannel_ || eventName_.empty()) return;
  SendEvent(eventName_,
            {{Popup::TITLE_DATA_KEY, popupTitleTerm_.Key}, {Popup::MESSAGE_DATA_KEY, popupMessageTerm_.Key}});
}

void TeaserBoxBanner::Describe(Fields& fields) { fields.Add("prioritizedLinks", prioritizedLinks_); }

void TeaserBoxBanner::OnStart() {
  GetComponent<Button>()->Clicked.Subscribe(this, [this] { LinkOpener::TryOpenLink(prioritizedLinks_); });
}

void SetSameDeviceFamilyLocalizeVars::Describe(Fields& fields) {
  fields.Add("deviceFamilyProfabHolder", deviceFamilyProfabHolder_);
  fields.Add("platformNames", platformNames_);
}

void SetSameDeviceFamilyLocalizeVars::OnStart() {
  deviceFamilyProfabHolder_->Get<TextProfabSetting>("label")->SetText(platformNames_->GetDeviceFamilyTerm().Key, false);
}

}  // namespace game
