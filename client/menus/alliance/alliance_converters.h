// Displays that hand a part of their datum on to another display on the same object:
//
//     AllianceInfoToMemberListConverter: {}
//     AllianceMemberListDisplay: {elementTemplate: member.yaml}
#pragma once

#include "client/player/alliances/alliance_directory.h"
#include "client/toolkit/displays/collection_display.h"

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

class PublicPlayerProfileToAllianceInfoConverter final
    : public BaseConverterDisplay<Shared<PublicPlayerProfile>, Shared<AllianceInfo>> {
  Shared<AllianceInfo> Convert(const Shared<PublicPlayerProfile>& profile) const override {
    return profile ? profile->Alliance : nullptr;
  }
};

}  // namespace game
