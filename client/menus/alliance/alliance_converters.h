// Displays that hand a part of their datum on to another display on the same object:
//
//     AllianceInfoToMemberListConverter: {}
//     AllianceMemberListDisplay: {elementTemplate: member.yaml}
#pragma once

#include "client/player/alliances/alliance_directory.h"
#include "client/toolkit/displays/collection_display.h"
#include "schemas/protocol/alliance_chat.pb.h"

namespace game {

template <class From, class To>
class BaseConverterDisplay : public BaseObjectDisplay<From> {
  void OnDataChanged() final { this->template GetComponent<IObjectDisplay<To>>()->SetData(Convert(this->data_)); }
  /// The datum may be null.
  virtual To Convert(const From& data) const = 0;
};

class AllianceInfoToMemberListConverter final
    : public BaseConverterDisplay<Shared<AllianceInfo>, List<Shared<AllianceMember>>> {
  List<Shared<AllianceMember>> Convert(const Shared<AllianceInfo>& info) const override {
    return info ? MakeList(Share(info->members())) : nullptr;
  }
};

class AllianceChatMsgsToChatMsgListConverter final
    : public BaseConverterDisplay<Shared<dtos::alliancemessaging::ChatMsgs>,
                                  List<Shared<dtos::alliancemessaging::ChatMsg>>> {
  List<Shared<dtos::alliancemessaging::ChatMsg>> Convert(
      const Shared<dtos::alliancemessaging::ChatMsgs>& batch) const override {
    return batch ? MakeList(Share(batch->msgs())) : nullptr;
  }
};

class PublicPlayerProfileToAllianceInfoConverter final
    : public BaseConverterDisplay<Shared<PublicPlayerProfile>, Shared<AllianceInfo>> {
  Shared<AllianceInfo> Convert(const Shared<PublicPlayerProfile>& profile) const override {
    return profile ? profile->Alliance : nullptr;
  }
};

}  // namespace game
