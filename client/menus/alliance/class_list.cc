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
  classes.Register<AllianceActivityAndTypeDisplay>();
  classes.Register<AllianceAssignLeaderPopup>();
  classes.Register<AllianceBadgeDisplay>();
  classes.Register<AllianceBadgeListEntryDisplay>();
  classes.Register<AllianceBadgeSelectionPopup>();
  classes.Register<AllianceBadgeWidget>();
  classes.Register<AllianceChatDisplay>();
  classes.Register<AllianceChatEntryDisplay>();
  classes.Register<AllianceChatTabScreen>();
  classes.Register<AllianceClickHandler>();
  classes.Register<AllianceCreateTabScreen>();
  classes.Register<AllianceDescriptionDisplay>();
  classes.Register<AllianceDescriptionWidget>();
  classes.Register<AllianceFeatureToggle>();
  classes.Register<AllianceHomeScreen>();
  classes.Register<AllianceInfoBanner>();
  classes.Register<AllianceInfoToMemberListConverter>();
  classes.Register<AllianceInvitationEntryDisplay>();
  classes.Register<AllianceInvitationsTabScreen>();
  classes.Register<AllianceInvitePopup>();
  classes.Register<AllianceJoinButtonDisplay>();
  classes.Register<AllianceJoinCreateScreen>();
  classes.Register<AllianceJoinTabScreen>();
  classes.Register<AllianceListDisplay>();
  classes.Register<AllianceListEntryDisplay>();
  classes.Register<AllianceLocationWidget>();
  classes.Register<AllianceMemberCountDisplay>();
  classes.Register<AllianceMemberCountWidget>();
  classes.Register<AllianceMemberListDisplay>();
  classes.Register<AllianceMemberListEntryDisplay>();
  classes.Register<AllianceNameDisplay>();
  classes.Register<AllianceNameSearchWidget>();
  classes.Register<AllianceNameWidget>();
  classes.Register<AllianceProfilePopup>();
  classes.Register<AlliancePromoPopup>();
  classes.Register<AllianceRecommendedPopup>();
  classes.Register<AllianceRequiredScoreWidget>();
  classes.Register<AllianceRoleDisplay>();
  classes.Register<AllianceSearchPlayerResultEntryDisplay>();
  classes.Register<AllianceSearchPlayerResultsDisplay>();
  classes.Register<AllianceSettingsPopup>();
  classes.Register<AllianceStatsDisplay>();
  classes.Register<AllianceTypeWidget>();
  classes.Register<BaseAllianceCompoundObjectDisplay>();
  classes.Register<GatedButton<WhyNoAlliances>>("AllianceButton");
  classes.Register<PlayerProfileAlliance>();
  classes.Register<PlayerProfileName>();
  classes.Register<PlayerProfileScreen>();
  classes.Register<PlayerProfileUserStats>();
  classes.Register<PublicPlayerProfileToAllianceInfoConverter>();
}

}  // namespace game
