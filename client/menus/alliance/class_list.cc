#include "client/menus/alliance/class_list.h"

#include "client/menus/alliance/alliance_click_handler.h"
#include "client/menus/alliance/alliance_converters.h"
#include "client/menus/alliance/alliance_displays.h"
#include "client/menus/alliance/alliance_entry.h"
#include "client/menus/alliance/alliance_forms.h"
#include "client/menus/alliance/alliance_lists.h"
#include "client/menus/alliance/alliance_popups.h"
#include "client/menus/alliance/alliance_searches.h"
#include "client/menus/alliance/badge_displays.h"
#include "client/menus/alliance/chat.h"
#include "client/menus/alliance/home_screen.h"
#include "client/menus/alliance/member_list.h"
#include "client/menus/alliance/player_profile.h"
#include "client/menus/alliance/setting_widgets.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterAllianceMenu(ClassRegistry& classes) {
  classes.Register<AllianceActivityAndTypeDisplay>("AllianceActivityAndTypeDisplay");
  classes.Register<AllianceAssignLeaderPopup>("AllianceAssignLeaderPopup");
  classes.Register<AllianceBadgeDisplay>("AllianceBadgeDisplay");
  classes.Register<AllianceBadgeListEntryDisplay>("AllianceBadgeListEntryDisplay");
  classes.Register<AllianceBadgeSelectionPopup>("AllianceBadgeSelectionPopup");
  classes.Register<AllianceBadgeWidget>("AllianceBadgeWidget");
  classes.Register<AllianceChatDisplay>("AllianceChatDisplay");
  classes.Register<AllianceChatEntryDisplay>("AllianceChatEntryDisplay");
  classes.Register<AllianceChatMsgsToChatMsgListConverter>("AllianceChatMsgsToChatMsgListConverter");
  classes.Register<AllianceChatTabScreen>("AllianceChatTabScreen");
  classes.Register<AllianceClickHandler>("AllianceClickHandler");
  classes.Register<AllianceCreateTabScreen>("AllianceCreateTabScreen");
  classes.Register<AllianceDescriptionDisplay>("AllianceDescriptionDisplay");
  classes.Register<AllianceDescriptionWidget>("AllianceDescriptionWidget");
  classes.Register<AllianceFeatureToggle>("AllianceFeatureToggle");
  classes.Register<AllianceHomeScreen>("AllianceHomeScreen");
  classes.Register<AllianceInfoBanner>("AllianceInfoBanner");
  classes.Register<AllianceInfoToMemberListConverter>("AllianceInfoToMemberListConverter");
  classes.Register<AllianceInvitationEntryDisplay>("AllianceInvitationEntryDisplay");
  classes.Register<AllianceInvitationsTabScreen>("AllianceInvitationsTabScreen");
  classes.Register<AllianceInvitePopup>("AllianceInvitePopup");
  classes.Register<AllianceJoinButtonDisplay>("AllianceJoinButtonDisplay");
  classes.Register<AllianceJoinCreateScreen>("AllianceJoinCreateScreen");
  classes.Register<AllianceJoinTabScreen>("AllianceJoinTabScreen");
  classes.Register<AllianceListDisplay>("AllianceListDisplay");
  classes.Register<AllianceListEntryDisplay>("AllianceListEntryDisplay");
  classes.Register<AllianceLocationWidget>("AllianceLocationWidget");
  classes.Register<AllianceMemberCountDisplay>("AllianceMemberCountDisplay");
  classes.Register<AllianceMemberCountWidget>("AllianceMemberCountWidget");
  classes.Register<AllianceMemberListDisplay>("AllianceMemberListDisplay");
  classes.Register<AllianceMemberListEntryDisplay>("AllianceMemberListEntryDisplay");
  classes.Register<AllianceNameDisplay>("AllianceNameDisplay");
  classes.Register<AllianceNameSearchWidget>("AllianceNameSearchWidget");
  classes.Register<AllianceNameWidget>("AllianceNameWidget");
  classes.Register<AllianceProfilePopup>("AllianceProfilePopup");
  classes.Register<AlliancePromoPopup>("AlliancePromoPopup");
  classes.Register<AllianceRecommendedPopup>("AllianceRecommendedPopup");
  classes.Register<AllianceRequiredScoreWidget>("AllianceRequiredScoreWidget");
  classes.Register<AllianceRoleDisplay>("AllianceRoleDisplay");
  classes.Register<AllianceSearchPlayerResultEntryDisplay>("AllianceSearchPlayerResultEntryDisplay");
  classes.Register<AllianceSearchPlayerResultsDisplay>("AllianceSearchPlayerResultsDisplay");
  classes.Register<AllianceSettingsPopup>("AllianceSettingsPopup");
  classes.Register<AllianceStatsDisplay>("AllianceStatsDisplay");
  classes.Register<AllianceTypeWidget>("AllianceTypeWidget");
  classes.Register<BaseAllianceCompoundObjectDisplay>("BaseAllianceCompoundObjectDisplay");
  classes.Register<GatedButton<WhyNoAlliances>>("AllianceButton");
  classes.Register<PlayerProfileAlliance>("PlayerProfileAlliance");
  classes.Register<PlayerProfileName>("PlayerProfileName");
  classes.Register<PlayerProfileScreen>("PlayerProfileScreen");
  classes.Register<PlayerProfileUserStats>("PlayerProfileUserStats");
  classes.Register<PublicPlayerProfileToAllianceInfoConverter>("PublicPlayerProfileToAllianceInfoConverter");
}

}  // namespace game
