#pragma once

#include "client/menus/alliance/sorted_list.h"
#include "client/player/alliances/alliance_directory.h"
#include "client/toolkit/buttons/animated_button.h"

namespace game {

class Label;
class PlayerNameDisplay;

/// The name of a rank, in its colour, on the label of its object. menus/alliance/role.yaml has both.
///
///     AllianceRoleDisplay: {colors: ["#CFC9F4", "#8FD0FF", "#FFB870", "#FFD84A"]}      # from members to leaders
class AllianceRoleDisplay final : public BaseObjectDisplay<AllianceMemberRole> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;

  std::vector<Color> colors_;
};

/// A member of an alliance. `ShowPlayer` opens their profile, and `Assign` makes them the leader, where the player is
/// asked to choose one.
///
///     AllianceMemberListEntryDisplay:
///       rank: Rank                              # the place in the list; this and the rating are optional
///       memberName: Name
///       memberRole: Role
///       rating: Rating
///       highlightColor: "#FFFFFF"               # of rank, name and rating, if the row has all three
///       highlightOn: [{Own.SetActive: true}]    # for the player themselves
///       highlightOff: [{Own.SetActive: false}]
class AllianceMemberListEntryDisplay final : public BaseObjectDisplay<Shared<AllianceMember>>, public IHighlightable {
 public:
  void Describe(Fields& fields) override;

  void SetRank(int rank);
  bool Highlighted() const override { return isHighlighted_; }
  void SetHighlighted(bool isHighlighted) override;

 private:
  void OnDataChanged() override;
  void ShowPlayer();
  void Assign();

  Ref<Label> rank_;
  Ref<PlayerNameDisplay> memberName_;
  Ref<AllianceRoleDisplay> memberRole_;
  Ref<Label> rating_;
  Color highlightColor_ = WHITE;
  WiredEvent<> highlightOn_;
  WiredEvent<> highlightOff_;
  bool isHighlighted_ = false;
  std::vector<Color> normalColors_;
};

/// The members by rating, with the highest first, unless the player chooses another column.
///
///     AllianceMemberListDisplay: {elementTemplate: member.yaml, nameColumn: Name, scoreColumn: Rating}
class AllianceMemberListDisplay final : public BaseSortedList<Shared<AllianceMember>, AllianceMemberListEntryDisplay> {
 public:
  void Describe(Fields& fields) override;
  int Compare(const Shared<AllianceMember>& a, const Shared<AllianceMember>& b) const override;

 private:
  std::vector<Ref<SortableColumn>> GetColumns() const override { return {nameColumn_, scoreColumn_}; }
  void OnRebuilt() override;
  bool CanKeepElement(const Shared<AllianceMember>& shown, const Shared<AllianceMember>& next) const override {
    return shown->id() == next->id();
  }

  Ref<SortableColumn> nameColumn_;
  Ref<SortableColumn> scoreColumn_;
};

}  // namespace game
