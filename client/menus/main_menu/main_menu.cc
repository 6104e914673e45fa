#include "client/menus/main_menu/main_menu.h"

#include "client/content/resource_manager_service.h"
#include "client/menus/main_menu/main_menu_model_display.h"
#include "client/player/campaigns/campaign_progress_utils.h"
#include "client/player/data/player_data_service.h"
#include "client/player/leagues/league_service.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "engine/text/label.h"
#include "master_data/campaigns.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

void MainMenu::Describe(Fields& fields) {
  fields.Add("playerName", playerName_);
  fields.Add("heroName", heroName_);
  fields.Add("heroLevel", heroLevel_);
  fields.Add("campaignName", campaignName_);
  fields.Add("campaignProgress", campaignProgress_);
  fields.Add("arenaName", arenaName_);
}

void MainMenu::OnStart() {
  PlayerDataService& player = Services::Get<PlayerDataService>();
  player.UserNameChanged.Subscribe(this, [this](const std::string&) { ShowPlayer(); });
  player.Data().UnitsUpdated.Subscribe(this, [this](const auto&) { ShowPlayer(); });
  player.CampaignProgressChanged.Subscribe(this, [this](const auto& progress) { ShowCampaign(progress.get()); });
  Services::Get<LeagueService>().CurrentArenaChanged.Subscribe<&MainMenu::ShowArena>(this);
  ShowPlayer();
  ShowCampaign(player.Data().CampaignProgress().get());
  ShowArena();
}

void MainMenu::ShowPlayer() {
  const PlayerDataService& player = Services::Get<PlayerDataService>();
  playerName_->SetText(player.Data().UserName);
  const Entity* hero = MainMenuModelDisplay::FindChosenUnit(*player.Blueprints());
  const Shared<dtos::inventory::Unit> owned = player.Data().GetUnit(hero->UID());
  heroName_->SetTerm(GetName(hero));
  heroLevel_->SetVariable("LEVEL", owned ? owned->level() : 1);
}

void MainMenu::ShowCampaign(const dtos::inventory::CampaignProgress* progress) {
  const auto library = Services::Get<ResourceManagerService>().LoadConfiguration<core::CampaignLibrary>()->GetAsset();
  const int32_t id = GetHighestUnlockedCampaignId(progress);
  const std::optional<Campaign> campaign = GetCampaign(*library, id);
  if (!campaign) return;
  campaignName_->SetTerm(campaign->Title());
  const int won = GetHighestPlayedZoziz(progress, id, 0) + 1;
  campaignProgress_->SetFillAmount(static_cast<float>(won) /
                                   static_cast<float>(campaign->Difficulties()[0].sieges_size()));
}

void MainMenu::ShowArena() {
  if (const Shared<core::Arena>& arena = Services::Get<LeagueService>().CurrentArena())
    arenaName_->SetTerm(GetTitle(*arena));
}

}  // namespace game
