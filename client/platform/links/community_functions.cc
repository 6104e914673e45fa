#include "client/platform/links/community_functions.h"

#include "client/content/resource_manager_service.h"
#include "client/platform/current_device.h"
#include "client/platform/links/app_config.h"
#include "client/platform/links/link_opener.h"

namespace game {

void CommunityFunctions::Describe(Fields& fields) {
  fields.Add("facebookLinks", facebookLinks_);
  fields.Add("unavailable", unavailable_);
  fields.Add("RatePressed", &CommunityFunctions::RatePressed);
  fields.Add("LikePressed", &CommunityFunctions::LikePressed);
  fields.Add("InvitePressed", &CommunityFunctions::InvitePressed);
}

void CommunityFunctions::RatePressed() {
  ReportFailure(CurrentDevice().System().OpenLink(
      ResourceManagerService::LoadEditorAssetConfiguration<AppConfig>()->GetAppStoreUrl()));
}

void CommunityFunctions::LikePressed() {
  LinkOpener::TryOpenLink(facebookLinks_->Links(), [self = Ref(this)](bool hasOpened) {
    if (self) self->ReportFailure(hasOpened);
  });
}

void CommunityFunctions::InvitePressed() {
  const Translations& texts = App::Current().GetTranslations();
  ReportFailure(CurrentDevice().System().Share(texts.Translate("invite_optional_title").value_or(""),
                                               texts.Translate("invite_message").value_or("")));
}

void CommunityFunctions::ReportFailure(bool hasOpened) {
  if (!hasOpened) unavailable_.Raise();
}

}  // namespace game
