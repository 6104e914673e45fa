#include "client/menus/unused/level_select_screen.h"

#include "client/battle/steps/battle_data_keys.h"
#include "client/content/documents.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/text/label.h"
#include "engine/widgets/button.h"
#include "schemas/campaigns.pb.h"
#include "simulation/sieges/zoziz.h"

namespace game {
namespace {

struct ChosenLevel {
  int32_t ZozizIndex = 0;
};

}  // namespace

void LevelSelectScreen::Describe(Fields& fields) {
  fields.Add("zozizName", zozizName_);
  fields.Add("previousButton", previousButton_);
  fields.Add("nextButton", nextButton_);
}

void LevelSelectScreen::OnStart() {
  previousButton_->Clicked.Subscribe<&LevelSelectScreen::PreviousZoziz>(this);
  nextButton_->Clicked.Subscribe<&LevelSelectScreen::NextZoziz>(this);
  Step(0);
}

void LevelSelectScreen::Step(int32_t way) {
  const auto campaigns = GetDocument<core::CampaignLibrary>();
  const int32_t campaign = dataChannel_->Get(CAMPAIGN_INDEX, 0);
  if (campaign < 0 || campaign >= campaigns->pvecampaigns_size()) return;
  const auto& sieges = campaigns->pvecampaigns(campaign).difficulties(0).sieges();

  int32_t& index = App::Current().Global<ChosenLevel>().ZozizIndex;
  if (index >= sieges.size()) index = 0;  // of a longer campaign
  index = (index + way + sieges.size()) % sieges.size();
  const core::ZozizData& siege = sieges[index].gamedata();
  const core::Zoziz* zoziz = GetZoziz(*GetDocument<core::ZozizLibrary>(), siege.szozizid());
  if (zoziz) zozizName_->SetText(zoziz->name());
  dataChannel_->Set(ZOZIZ_DATA_ID, siege.uid());
}

}  // namespace game
