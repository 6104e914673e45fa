#include "client/menus/alliance/class_list.h"

#include "client/menus/alliance/alliance_click_handler.h"
#include "client/menus/alliance/alliance_converters.h"
#include "client/menus/alliance/alliance_displays.h"
#include "client/menus/alliance/alliance_popups.h"
#include "client/menus/alliance/badge_displays.h"
#include "client/menus/alliance/chat.h"
#include "client/menus/alliance/home_screen.h"
#include "client/menus/alliance/member_list.h"
#include "client/menus/alliance/player_profile.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterAllianceMenu(ClassRegistry& classes) {
  classes.Register<AllianceActivityAndTypeDisplay>("AllianceActivityAndTypeDisplay");
  classes.Register<AllianceAssignLeaderPopup>("AllianceAssignLeaderPopup");
  classes.Register<AllianceBadgeDisplay>("AllianceBadgeDisplay");
  classes.Register<AllianceBadgeListEntryDisplay>("AllianceBadgeListEntryDisplay");
  classes.Register<AllianceBadgeSelectionPopup>("AllianceBadgeSelectionPopup");
  classes.Register<AllianceChatDisplay>("AllianceChatDisplay");
  classes.Register<AllianceChatEntryDisplay>("AllianceChatEntryDisplay");
  classes.Register<AllianceChatMsgsToChatMsgListConverter>("AllianceChatMsgsToChatMsgListConverter");
  classes.Register<AllianceChatTabScreen>("AllianceChatTabScreen");
  classes.Register<AllianceClickHandler>("AllianceClickHandler");
  classes.Register<AllianceDescriptionDisplay>("AllianceDescriptionDisplay");
  classes.Register<AllianceHomeScreen>("AllianceHomeScreen");
  classes.Register<AllianceInfoToMemberListConverter>("AllianceInfoToMemberListConverter");
  classes.Register<AllianceJoinButtonDisplay>("AllianceJoinButtonDisplay");
  classes.Register<AllianceMemberCountDisplay>("AllianceMemberCountDisplay");
  classes.Register<AllianceMemberListDisplay>("AllianceMemberListDisplay");
  classes.Register<AllianceMemberListEntryDisplay>("AllianceMemberListEntryDisplay");
  classes.Register<AllianceNameDisplay>("AllianceNameDisplay");
  classes.Register<AllianceProfilePopup>("AllianceProfilePopup");
  classes.Register<AllianceRoleDisplay>("AllianceRoleDisplay");
  classes.Register<AllianceStatsDisplay>("AllianceStatsDisplay");
  classes.Register<BaseAllianceCompoundObjectDisplay>("BaseAllianceCompoundObjectDisplay");
  classes.Register<PlayerProfileAlliance>("PlayerProfileAlliance");
  classes.Register<PlayerProfileName>("PlayerProfileName");
  classes.Register<PlayerProfileScreen>("PlayerProfileScreen");
  classes.Register<PlayerProfileUserStats>("PlayerProfileUserStats");
  classes.Register<PublicPlayerProfileToAllianceInfoConverter>("PublicPlayerProfileToAllianceInfoConverter");
}

}  // namespace game
