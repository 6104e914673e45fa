#include "client/player/flow_steps/memory_steps.h"

#include <limits>
#include <string>

#include "client/content/documents.h"
#include "client/platform/analytics_service.h"
#include "client/player/campaigns/zoziz_data_key.h"
#include "client/player/data/player_data_service.h"
#include "engine/app/app.h"
#include "master_data/campaigns.h"

namespace game {
namespace {

constexpr float MEMORY_REPORT_CHANCE = 0.05f;

ReportProperties DescribeLevel(const DataChannel& dataChannel) {
  ReportProperties level = {{"campaign_id", "-1"}, {"campaign_level", "-1"}};
  const core::ZozizData* zoziz = GetZozizData(*GetDocument<core::CampaignLibrary>(), dataChannel.Get(ZOZIZ_DATA_ID));
  if (!zoziz) zoziz = dataChannel.Get(ZOZIZ_DATA).get();
  if (zoziz) level["zoziz_id"] = zoziz->szozizid();
  const Ref<PlayerDataService> player = Services::Find<PlayerDataService>();
  if (player && player->Data().OnGoingCampaign()) {
    level["campaign_id"] = std::to_string(player->Data().OnGoingCampaign()->id());
    level["campaign_level"] = std::to_string(player->Data().NextZozizInOnGoingCampaign());
  }
  return level;
}

}  // namespace

int ReportMemoryFlowBehaviour::Priority() const {
  using Limits = std::numeric_limits<int>;
  return settings_.behaviourorder() == Settings::FIRST ? Limits::min() : Limits::max();
}

void ReportMemoryFlowBehaviour::ReceiveInput(const std::string&, const EventData&) {
  if (settings_.behaviourorder() != Settings::ON_DESTROY) Report();
}

void ReportMemoryFlowBehaviour::Dispose() {
  // If the service is gone, so is what a report needs.
  if (settings_.behaviourorder() == Settings::ON_DESTROY && Services::Find<AnalyticsService>()) Report();
}

void ReportMemoryFlowBehaviour::Report() {
  if (Random().Value() > MEMORY_REPORT_CHANCE) return;
  Services::Get<AnalyticsService>().SendMemoryReport(
      settings_.context(), settings_.includelevel() ? DescribeLevel(*dataChannel_) : ReportProperties());
}

}  // namespace game
