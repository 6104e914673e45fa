#pragma once

#include "client/player/alliances/alliance_service.h"
#include "client/toolkit/displays/selection_popup.h"

namespace game {

class Image;

/// The colour of the banner under a badge.
struct BadgeCloth {
  void Describe(Fields& fields);

  std::string Badge;
  Color Tint = WHITE;
};

/// Shows a badge, and without one hides its object.
///
///     AllianceBadgeListEntryDisplay:
///       target: Picture
///       cloth: Cloth                                # optional; gets the badge's colour
///       clothColors: [{badge: tower, color: "#3F86F0"}]
///       otherClothColor: "#9890B8"                  # for all other badges
class AllianceBadgeListEntryDisplay final : public BaseObjectDisplay<Shared<core::AllianceBadge>> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;

  Ref<Image> target_;
  Ref<Image> cloth_;
  std::vector<BadgeCloth> clothColors_;
  Color otherClothColor_ = WHITE;
};

/// Gives the badge of an alliance to the `AllianceBadgeListEntryDisplay` beside it. menus/alliance/badge.yaml has both.
///
///     AllianceBadgeDisplay: {}
class AllianceBadgeDisplay final : public BaseObjectDisplay<Shared<AllianceInfo>> {
  void OnDataChanged() override;
};

/// Lets the player choose a badge.
///
///     AllianceBadgeSelectionPopup: {elementTemplate: badge_cell.yaml, allowSelectingSame: true}
class AllianceBadgeSelectionPopup final : public SelectionPopup<Shared<core::AllianceBadge>> {};

}  // namespace game
