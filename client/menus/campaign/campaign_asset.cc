#include "client/menus/campaign/campaign_asset.h"

#include "base/log.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/text/label.h"

namespace game {

void CampaignStyle::Describe(Fields& fields) {
  fields.Add("icon", Icon);
  fields.Add("textFont", TextFont);
  fields.Add("textGradient", TextGradient);
}

void CampaignStyle::ApplyTo(Label& title) const {
  if (TextFont) title.SetStyle(TextFont);
  title.SetGradient(TextGradient);
}

Ref<CampaignAsset> CampaignAsset::Load(const Campaign& campaign) {
  const auto asset = App::Current().GetAssets().Load<CampaignAsset>("styles/campaigns/" + campaign.Asset() + ".yaml");
  if (!asset) Log::Error("[CampaignAsset] There is no asset {}", campaign.Asset());
  return asset;
}

void CampaignAsset::DifficultyLevel::Describe(Fields& fields) {
  fields.Add("minLevel", MinLevel);
  fields.Add("maxLevel", MaxLevel);
}

void CampaignAsset::Describe(Fields& fields) {
  fields.Add("campaignStyle", CampaignStyle);
  fields.Add("image", Image);
  fields.Add("buttonImage", ButtonImage);
  fields.Add("mapAsset", MapAsset);
  fields.Add("storyScenes", StoryScenes);
  fields.Add("storySound", StorySound);
  fields.Add("difficultyLevels", difficultyLevels_);
  fields.Add("rewardsStyle", RewardsStyle);
}

const CampaignAsset::DifficultyLevel* CampaignAsset::GetDifficultyLevel(int difficultyIndex) const {
  const auto index = static_cast<size_t>(difficultyIndex);
  return index < difficultyLevels_.size() ? &difficultyLevels_[index] : nullptr;
}

void CampaignDifficultyStyle::Describe(Fields& fields) {
  LibraryEntry::Describe(fields);
  fields.Add("icon", Icon);
  fields.Add("rewardsIcon", RewardsIcon);
}

}  // namespace game
