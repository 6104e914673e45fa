#include "client/menus/main_menu/main_menu.h"

#include <algorithm>
#include <string>

#include "client/content/documents.h"
#include "client/menus/main_menu/main_menu_model_display.h"
#include "client/player/data/player_data_service.h"
#include "client/player/leagues/league_service.h"
#include "client/player/login_rewards/login_reward_service.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "master_data/campaigns.h"
#include "protocol/campaign_progress.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"

namespace game {

void MainMenu::Describe(Fields& fields) {
  fields.Add("heroName", heroName_);
  fields.Add("heroLevel", heroLevel_);
  fields.Add("campaignName", campaignName_);
  fields.Add("campaignProgress", campaignProgress_);
  fields.Add("arenaName", arenaName_);
  fields.Add("dailyRewards", dailyRewards_);
}

void MainMenu::OnStart() {
  PlayerDataService& player = Services::Get<PlayerDataService>();
  Follow<&MainMenu::ShowHero>(player.UnitsUpdated, player.ActiveArmyChanged, player.ArmiesUpdated);
  Follow<&MainMenu::ShowCampaign>(player.CampaignProgressChanged);
  Follow<&MainMenu::ShowArena>(Services::Get<LeagueService>().CurrentArenaChanged);
  Follow<&MainMenu::ShowDailyRewards>(Services::Get<LoginRewardService>().StateChanged, player.CampaignProgressChanged);
}

void MainMenu::ShowHero() {
  const PlayerDataService& player = Services::Get<PlayerDataService>();
  const std::string name = GetName(MainMenuModelDisplay::FindChosenUnit());
  heroName_->SetTerm(name);
  // The one who stands in for a missing hero is a blueprint of its own. It shares only the name with the player's unit.
  const auto& units = player.Data().Units();
  const auto owned = std::ranges::find_if(units, [&](const auto& unit) {
    const Entity* blueprint = player.Blueprints()->Get(unit->id());
    return blueprint && GetName(blueprint) == name;
  });
  heroLevel_->Owner().Parent()->SetActive(owned != units.end());
  if (owned != units.end()) heroLevel_->SetVariable("LEVEL", (*owned)->level());
}

void MainMenu::ShowCampaign() {
  const auto library = GetDocument<core::CampaignLibrary>();
  const LocalPlayerData& player = Services::Get<PlayerDataService>().Data();
  campaignProgress_->Owner().Parent()->SetActive(player.OnGoingCampaign().has_value());
  if (!player.OnGoingCampaign()) return campaignName_->SetTerm("menu_campaign_choose");
  const client::OnGoingCampaign& current = *player.OnGoingCampaign();
  const std::optional<Campaign> campaign = GetCampaign(*library, current.id());
  const dtos::inventory::Progress* progress =
      GetDifficultyProgress(player.CampaignProgress(), current.id(), current.difficulty());
  if (!campaign || !progress) return;
  campaignName_->SetTerm(current.difficulty() == 0 ? "menu_campaign_name" : "menu_campaign_name_and_difficulty");
  campaignName_->SetVariable("NAME", Term{campaign->Title()});
  campaignName_->SetVariable("DIFFICULTY", Term{GetDifficultyName(current.difficulty())});
  const int siegeCount = campaign->Difficulties()[current.difficulty()].sieges_size();
  campaignProgress_->SetFillAmount(static_cast<float>(progress->zoziz()) / static_cast<float>(siegeCount));
}

void MainMenu::ShowArena() {
  if (const Shared<core::Arena>& arena = Services::Get<LeagueService>().CurrentArena())
    arenaName_->SetTerm(GetTitle(*arena));
}

void MainMenu::ShowDailyRewards() {
  dailyRewards_->SetActive(Services::Get<LoginRewardService>().HasUnlockedLoginRewards());
}

}  // namespace game
