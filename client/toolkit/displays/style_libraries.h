// How houses, rarities, ranks and unit categories look. The libraries are in content/assets/styles/, and a component
// refers to one like to any asset: `houseStyles: styles/houses.yaml`.
#pragma once

#include <string>
#include <vector>

#include "client/toolkit/displays/library_asset.h"
#include "engine/canvas/sprite.h"
#include "master_data/localized_string.h"
#include "schemas/protocol/inventory.pb.h"
#include "schemas/units.pb.h"

namespace game {

struct HouseStyle : LibraryEntry<core::House> {
  struct Gradient {
    void Describe(Fields& fields);

    Color PrimaryColor = WHITE;
    Color SecondaryColor{0, 0, 0, 1};
  };

  enum class GradientType { HouseTitle, UnitTitle, UnitFrame };
  friend constexpr const char* EnumNames(GradientType) { return "HouseTitle UnitTitle UnitFrame"; }
  enum class IconType { Normal, Blocked, Glow, Large };
  friend constexpr const char* EnumNames(IconType) { return "Normal Blocked Glow Large"; }

  void Describe(Fields& fields);
  const Gradient& GetGradient(GradientType type) const;
  const Ref<Sprite>& GetIcon(IconType type) const;
  /// In the current language, as the value of a label's variable.
  Markup GetColoredHouseName() const;

  Ref<Sprite> Icon, BlockedIcon, GlowIcon, LargeIcon;
  Gradient HouseColors, UnitColors, FrameColors;
  Term HouseNameTerm;
  bool IsPvpHouse = false;  // the key screens list these apart from the others
};

class HouseStyleLibrary final : public LibraryAsset<HouseStyle> {
 public:
  std::vector<core::House> GetHouses(bool pvpHouses) const;
};

struct RarityStyle : LibraryEntry<core::RarityType> {
  void Describe(Fields& fields);
  /// Such as "rarity_common".
  Term Name() const;

  Ref<Sprite> Icon;
  game::Color Color = WHITE;
};

class RarityStyleLibrary final : public LibraryAsset<RarityStyle> {};

/// Its id is a unit's rank. Several ranks share a name, and their levels tell them apart.
struct RankStyle : LibraryEntry<int> {
  void Describe(Fields& fields);

  Ref<Sprite> Icon;
  Term Name;
  int Level = 0;
};

class RankStyleLibrary final : public LibraryAsset<RankStyle> {};

struct UnitCategoryStyle : LibraryEntry<::dtos::inventory::UnitCategory> {
  void Describe(Fields& fields);

  Ref<Sprite> Icon;
};

class UnitCategoryStyleLibrary final : public LibraryAsset<UnitCategoryStyle> {};

}  // namespace game
