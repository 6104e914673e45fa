// Lists of alliances and of players, whose headings sort them. A tap on a row leads to a profile, by way of the
// `AllianceClickHandler` above it.
#pragma once

#include "client/menus/alliance/alliance_displays.h"
#include "client/menus/alliance/sorted_list.h"
#include "client/player/alliances/alliance_service.h"

namespace game {

class Button;
class Label;

///     AllianceListDisplay:
///       elementTemplate: alliance_row.yaml
///       nameColumn: Name
///       memberCountColumn: Members
///       scoreColumn: Score
class AllianceListDisplay final : public BaseSortedList<Shared<AllianceInfo>> {
 public:
  void Describe(Fields& fields) override;
  int Compare(const Shared<AllianceInfo>& x, const Shared<AllianceInfo>& y) const override;

 private:
  std::vector<Ref<SortableColumn>> GetColumns() const override {
    return {nameColumn_, memberCountColumn_, scoreColumn_};
  }
  /// So that new results take no row from under a finger.
  bool CanKeepElement(const Shared<AllianceInfo>& shown, const Shared<AllianceInfo>& next) const override {
    return shown->id() == next->id();
  }

  Ref<SortableColumn> nameColumn_;
  Ref<SortableColumn> memberCountColumn_;
  Ref<SortableColumn> scoreColumn_;
};

/// Makes everything that shows an alliance a way to its profile.
///
///     AllianceInfoBanner: {button: .}
class AllianceInfoBanner final : public BaseObjectDisplay<Shared<AllianceInfo>> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnCreated() override;
  void OnDataChanged() override {}

  Ref<Button> button_;
};

/// A row, whose background tells whether the player can join.
///
///     AllianceListEntryDisplay: {background: ., unavailableBackgroundColor: "#8A84B8"}
class AllianceListEntryDisplay final : public BaseAllianceCompoundObjectDisplay {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnCreated() override;
  void OnAllianceInfoChanged() override;

  Ref<Graphic> background_;
  Color normalBackgroundColor_ = WHITE;
  Color unavailableBackgroundColor_ = WHITE;
};

/// The answers to an invitation, for the buttons of its row.
///
///     AllianceInvitationEntryDisplay: {}
class AllianceInvitationEntryDisplay final : public BaseObjectDisplay<Shared<AllianceInfo>> {
 public:
  void Describe(Fields& fields) override;

  void Join();
  void Reject();

 private:
  void OnDataChanged() override {}
};

using FoundPlayer = Shared<dtos::search::Player>;

///     AllianceSearchPlayerResultsDisplay: {elementTemplate: player_row.yaml, nameColumn: Name, scoreColumn: Rating}
class AllianceSearchPlayerResultsDisplay final : public BaseSortedList<FoundPlayer> {
 public:
  void Describe(Fields& fields) override;
  int Compare(const FoundPlayer& x, const FoundPlayer& y) const override;

 private:
  std::vector<Ref<SortableColumn>> GetColumns() const override { return {nameColumn_, scoreColumn_}; }

  Ref<SortableColumn> nameColumn_;
  Ref<SortableColumn> scoreColumn_;
};

/// Beside a `Button`.
///
///     AllianceSearchPlayerResultEntryDisplay: {playerNameText: Name, playerTagText: Tag, playerScoreText: Rating}
class AllianceSearchPlayerResultEntryDisplay final : public BaseObjectDisplay<FoundPlayer> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnCreated() override;
  void OnDataChanged() override;

  Ref<Label> playerNameText_;
  Ref<Label> playerTagText_;
  Ref<Label> playerScoreText_;
};

}  // namespace game
