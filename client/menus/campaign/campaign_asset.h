// How a campaign or event looks. The game data names the asset, which is in content/assets/styles/campaigns/.
//
//     CampaignAsset:
//       campaignStyle: {icon: ui/icons/house_entropy.svg, textGradient: ["#F0FFB0", "#A8E83C"]}
//       image: menus/campaign/pictures/ghouls.svg        # on its card
//       buttonImage: menus/campaign/pictures/ghouls.svg  # on the main menu's button; only for an event
//       mapAsset: menus/campaign/maps/ghouls.yaml
//       storyScenes: [stories/ghouls.yaml] # behind the lines of its story; the last one stays
//       storySound: stories/sounds/ghouls.yaml           # the music and the voices of that story
//       difficultyLevels: [{minLevel: 2, maxLevel: 4}, {minLevel: 5, maxLevel: 7}]
//       rewardsStyle: ENTROPY                            # by default the reward screen lists the units
//
// Maps and scenes are only named, so that the list of campaigns opens without loading any.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/toolkit/displays/library_asset.h"
#include "engine/canvas/sprite.h"
#include "engine/text/text_style.h"
#include "master_data/campaigns.h"

namespace game {

class Label;

struct CampaignStyle {
  void Describe(Fields& fields);
  /// Gives a title the campaign's font and colours.
  void ApplyTo(Label& title) const;

  Ref<Sprite> Icon;
  Ref<TextStyle> TextFont;  // optional
  std::optional<CornerColors> TextGradient;
};

class CampaignAsset final : public Asset {
 public:
  enum class RewardDisplayStyle { NORMAL, WILL, SPIRIT, ENTROPY, RAGE, SOLDIER, WARMACHINE, CHOSEN };
  friend constexpr const char* EnumNames(RewardDisplayStyle) {
    return "NORMAL WILL SPIRIT ENTROPY RAGE SOLDIER WARMACHINE CHOSEN";
  }

  /// The levels at which units are strong enough for a difficulty.
  struct DifficultyLevel {
    void Describe(Fields& fields);

    int MinLevel = 0;
    int MaxLevel = 0;
  };

  static Ref<CampaignAsset> Load(const Campaign& campaign);

  void Describe(Fields& fields) override;
  /// Null for a difficulty that there isn't.
  const DifficultyLevel* GetDifficultyLevel(int difficultyIndex) const;

  game::CampaignStyle CampaignStyle;
  Ref<Sprite> Image;
  Ref<Sprite> ButtonImage;
  std::string MapAsset;
  std::vector<std::string> StoryScenes;
  std::string StorySound;
  RewardDisplayStyle RewardsStyle = RewardDisplayStyle::NORMAL;

 private:
  std::vector<DifficultyLevel> difficultyLevels_;
};

/// How a difficulty looks in all campaigns. Its id is the difficulty's index.
struct CampaignDifficultyStyle : LibraryEntry<int> {
  void Describe(Fields& fields);
  Term Name() const { return {GetDifficultyName(Id)}; }

  Ref<Sprite> Icon;
  Ref<Sprite> RewardsIcon;
};

class CampaignDifficultyStyleLibrary final : public LibraryAsset<CampaignDifficultyStyle> {};

}  // namespace game
