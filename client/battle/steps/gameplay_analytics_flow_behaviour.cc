#include "client/battle/steps/gameplay_analytics_flow_behaviour.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/log.h"
#include "client/battle/previews/aim_group_interpolator.h"
#include "client/battle/previews/zoziz_engine_interpolator.h"
#include "client/battle/runner/game_facade.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/game_view_extensions.h"
#include "client/content/documents.h"
#include "client/platform/analytics_events.h"
#include "engine/app/services.h"
#include "engine/core/guard.h"
#include "master_data/campaigns.h"
#include "simulation/combat/zoziz_engine_component.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/playable_army.h"
#include "simulation/physics/transform_component.h"

namespace game {

namespace {

std::string ToAnalyticsText(Fixed value) { return fmt::format("{:.3f}", static_cast<double>(value)); }

std::string ToAnalyticsText(const CampaignIndex& index) {
  return fmt::format("{0}-{1}-{2}", index.Campaign, index.Zoziz, index.Difficulty);
}

ReportProperties DescribeZoziz(const core::CampaignLibrary& campaigns, const std::string& id) {
  const auto describeStep = [](const char* type, const std::string& kind, const CampaignIndex& index) {
    return ReportProperties{{"zoziz_type", type},
                            {kind + "_id", std::to_string(index.Campaign)},
                            {kind + "_level", std::to_string(index.Zoziz)},
                            {"difficulty_id", std::to_string(index.Difficulty)},
                            {"campaign_id_level_difficulty", ToAnalyticsText(index)}};
  };
  if (const auto step = IsPve(campaigns, id))
    return describeStep(step->Campaign == 0 ? "tutorial" : "pve", "campaign", *step);
  if (const auto arena = IsPvp(campaigns, id)) return {{"zoziz_type", "pvp"}, {"arena_id", std::to_string(*arena)}};
  if (const auto step = IsPveEvent(campaigns, id)) return describeStep("pve-event", "event", *step);
  Log::Warning("[GameplayAnalyticsFlowBehaviour] Zoziz is of unknown type (not pve, pvp or pve-event)");
  return {{"zoziz_type", "unknown"}};
}

}  // namespace

void GameplayAnalyticsFlowBehaviour::Initialize() { dataChannel_->Set(GAME_ANALYTICS, this); }

void GameplayAnalyticsFlowBehaviour::Update(bool) {
  if (game_ || !(game_ = dataChannel_->Get(GAME))) return;
  // A fault of the analytics must not reach the player's command.
  game_->View().CommandReceived.Subscribe(this, [this](const GameCommand& command) {
    Guard(this, "reporting a command", [&] { OnCommandRecorded(command); });
  });
  InitializeData();
}

void GameplayAnalyticsFlowBehaviour::InitializeData() {
  const std::string& id = game_->ZozizData().uid();
  const auto campaigns = GetDocument<core::CampaignLibrary>();
  zozizMeta_ = DescribeZoziz(*campaigns, id);
  zozizMeta_["zoziz"] = id;

  ReportProperties user;
  if (const std::optional<CampaignIndex> step = IsPve(*campaigns, id)) {
    queueEvents_ = step->Campaign != 0;
    user = {{"user_current_campaign", std::to_string(step->Campaign)},
            {"user_current_difficulty", std::to_string(step->Difficulty)},
            {"user_current_zoziz", std::to_string(step->Zoziz)},
            {"user_current_level", ToAnalyticsText(*step)}};
  }
  SendEvent(AnalyticsEvents::ZOZIZ_STARTED, {}, false, user);
}

void GameplayAnalyticsFlowBehaviour::SendEvent(std::string_view name, const ReportProperties& properties,
                                               bool isBatchable, const ReportProperties& userProperties) {
  if (!DataInitialized()) {
    return Log::Warning("[GameplayAnalyticsFlowBehaviour] Unable to send-event, data not yet loaded.");
  }
  dtos::analytics::Event event;
  event.set_name(std::string(name));
  event.mutable_eventproperties()->insert(properties.begin(), properties.end());
  event.mutable_eventproperties()->insert(zozizMeta_.begin(), zozizMeta_.end());
  event.mutable_userproperties()->insert(userProperties.begin(), userProperties.end());
  if (queueEvents_ && isBatchable) {
    *eventBatch_.add_events() = std::move(event);
  } else {
    Services::Get<AnalyticsService>().SendEvent(event);
  }
}

void GameplayAnalyticsFlowBehaviour::OnCommandRecorded(const GameCommand& command) {
  if (!DataInitialized()) {
    return Log::Warning("[GameplayAnalyticsFlowBehaviour] Unable to record command, data not yet loaded");
  }
  if (const auto* deploy = std::get_if<core::DeployCommand>(&command)) SendDeployEvent(*deploy);
  if (const auto* aim = std::get_if<core::AimCommand>(&command)) aimTarget_ = ToFixed(aim->starget());
  if (const auto* stop = std::get_if<core::StopAimCommand>(&command)) {
    if (aimTarget_) return SendAimEvent(stop->sentity(), *std::exchange(aimTarget_, std::nullopt));
    Log::Warning(
        "[GameplayAnalyticsFlowBehaviour] Unable to send 'StopAimEvent', because we have not received a 'AimCommand'");
  }
}

std::optional<ReportProperties> GameplayAnalyticsFlowBehaviour::DescribeEntity(const std::string& id) const {
  const Entity* entity = game_->Entities().Get(id);
  if (!entity) {
    Log::Warning("[GameplayAnalyticsFlowBehaviour] Unable to send event, unknown entity: {}", id);
    return std::nullopt;
  }
  const int32_t level = GetLevel(game_->HumanPlayer().PlayerData().army(), id, game_->Entities());
  return ReportProperties{
      {"entity_id", id}, {"entity_name", GetDebugName(entity)}, {"entity_level", std::to_string(level)}};
}

void GameplayAnalyticsFlowBehaviour::SendDeployEvent(const core::DeployCommand& command) {
  std::optional<ReportProperties> properties = DescribeEntity(command.sentity());
  if (!properties) return;
  const Entity& entity = *game_->Entities().Get(command.sentity());
  const Fixed3 position = ToFixed(command.sposition());
  properties->insert({{"deploy_type", IsPower(&entity) ? "power" : "unit"},
                      {"paired", JoinsAimGroup(entity, position) ? "true" : "false"},
                      {"deploy_index", std::to_string(deployCounter_++)},
                      {"deploy_time", ToAnalyticsText(game_->View().Time())},
                      {"position_x", ToAnalyticsText(position.X)},
                      {"position_y", ToAnalyticsText(position.Z)}});
  SendEvent(AnalyticsEvents::ENTITY_DEPLOYED, *properties);
}

bool GameplayAnalyticsFlowBehaviour::JoinsAimGroup(const Entity& entity, const Fixed3& position) const {
  const auto* engine = entity.TryGetComponent<ZozizEngineComponent>();
  if (!engine) return false;
  const auto isJoined = [&](const AimGroupInterpolator& group) {
    return group.Component() && group.FactionID() == game_->HumanPlayer().FactionIdentifier() &&
           AimGroupComponent::ArePairable(group.Component()->Stored(), engine->Stored().saimgroupdata()) &&
           std::ranges::any_of(group.Members(), [&](const ZozizEngineInterpolator* member) {
             return member->IsWithinPairDistance(position, GetDeployRadius(&entity));
           });
  };
  return !game_->View().GetInterpolators<AimGroupInterpolator>(isJoined).empty();
}

void GameplayAnalyticsFlowBehaviour::SendAimEvent(const std::string& groupId, const Fixed3& target) {
  const auto warn = [](std::string_view reason) {
    Log::Warning("[GameplayAnalyticsFlowBehaviour] Unable to send 'AimEvent', because {}", reason);
  };
  const GameViewItem* item = game_->View().GetViewItem(groupId);
  if (!item) return warn("the entity it is referencing is not active in the game-view");
  const auto* transform = item->GetComponent<TransformComponent>();
  if (!transform) return warn("the entity is missing a 'TransformComponent'");
  const auto* group = item->GetComponent<AimGroupComponent>();
  if (!group) return warn("the entity doesn't have a 'AimGroupComponent'");
  if (group->MemberIDs().empty()) return warn("the aim-group doesn't have any members");

  std::optional<ReportProperties> properties =
      DescribeEntity(GetInventoryEntityID(game_->View(), group->MemberIDs().front()));
  if (!properties) return;
  properties->insert({{"source_x", ToAnalyticsText(transform->Position().X)},
                      {"source_y", ToAnalyticsText(transform->Position().Z)},
                      {"target_x", ToAnalyticsText(target.X)},
                      {"target_y", ToAnalyticsText(target.Z)}});
  SendEvent(AnalyticsEvents::ZOZIZ_ENGINE_AIMED, *properties);
}

void GameplayAnalyticsFlowBehaviour::Dispose() {
  const auto analytics = Services::Find<AnalyticsService>();
  if (analytics && eventBatch_.events_size() > 0) analytics->SendEvent(std::exchange(eventBatch_, {}));
  dataChannel_->Unset(GAME_ANALYTICS);
}

}  // namespace game
