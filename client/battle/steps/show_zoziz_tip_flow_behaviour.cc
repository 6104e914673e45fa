/*
 * Waits for the battle's view, then looks once for a tip that lists the current map and sends it
 * with its texts and images. The times of earlier tips live in the data channel and not in this
 * object, so they outlast the node.
 */
#include "client/battle/steps/show_zoziz_tip_flow_behaviour.h"

#include <algorithm>
#include <map>

#include "client/battle/runner/game_facade.h"
#include "client/battle/steps/tip_data.h"
#include "client/battle/view/game_view.h"
#include "client/content/documents.h"
#include "engine/core/stepwatch.h"
#include "schemas/campaigns.pb.h"
#include "schemas/client/tutorial.pb.h"

namespace game {
namespace {

/// By the id of the map.
constexpr DataKey<std::map<std::string, Stepwatch>> TIPS_SHOWN{"tips-shown"};

}  // namespace

void ShowZozizTipFlowBehaviour::Update(bool) {
  if (tipsChecked_) return;
  const Ref<GameFacade> game = dataChannel_->Get(GAME);
  if (!game || !game->View().Initialized()) return;
  // Set before the search, so a map without a tip isn't looked up again in each frame.
  tipsChecked_ = true;
  OfferTip(*GetDocument<client::TutorialData>(), game->ZozizData().szozizid());
}

void ShowZozizTipFlowBehaviour::OfferTip(const client::TutorialData& tutorial, const std::string& zozizID) {
  const auto tip = std::ranges::find_if(tutorial.ingametips(), [&](const client::TutorialData::TutorialTipData& each) {
    return std::ranges::count(each.szozizids(), zozizID) > 0;
  });
  if (tip == tutorial.ingametips().end()) return;

  std::map<std::string, Stepwatch> shown = dataChannel_->Get(TIPS_SHOWN);
  Stepwatch& sinceShown = shown[zozizID];
  // A new entry isn't running, so a first tip passes. Later, 3,599 seconds make 3,599,000 and are
  // refused, while 3,600 seconds pass.
  if (sinceShown.IsRunning() && sinceShown.Elapsed() * 1000 < TIP_COOLDOWN) return;
  sinceShown.Reset();
  sinceShown.Start();
  dataChannel_->Set(TIPS_SHOWN, std::move(shown));
  SendEvent(TIP_OUTPUT, MakeTipData(*tip));
}

}  // namespace game
