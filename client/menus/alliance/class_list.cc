#include "client/menus/alliance/class_list.h"

#include "client/menus/alliance/alliance_click_handler.h"
#include "client/menus/alliance/alliance_converters.h"
#include "client/menus/alliance/alliance_displays.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterAllianceMenu(ClassRegistry& classes) {
  classes.Register<AllianceActivityAndTypeDisplay>("AllianceActivityAndTypeDisplay");
  classes.Register<AllianceChatMsgsToChatMsgListConverter>("AllianceChatMsgsToChatMsgListConverter");
  classes.Register<AllianceClickHandler>("AllianceClickHandler");
  classes.Register<AllianceDescriptionDisplay>("AllianceDescriptionDisplay");
  classes.Register<AllianceInfoToMemberListConverter>("AllianceInfoToMemberListConverter");
  classes.Register<AllianceJoinButtonDisplay>("AllianceJoinButtonDisplay");
  classes.Register<AllianceMemberCountDisplay>("AllianceMemberCountDisplay");
  classes.Register<AllianceNameDisplay>("AllianceNameDisplay");
  classes.Register<AllianceStatsDisplay>("AllianceStatsDisplay");
  classes.Register<BaseAllianceCompoundObjectDisplay>("BaseAllianceCompoundObjectDisplay");
  classes.Register<PublicPlayerProfileToAllianceInfoConverter>("PublicPlayerProfileToAllianceInfoConverter");
}

}  // namespace game
