#pragma once

#include <optional>

#include "client/flow/flow_behaviour.h"
#include "client/platform/analytics_service.h"
#include "schemas/client/flow/battle.pb.h"
#include "schemas/protocol/analytics.pb.h"
#include "simulation/match/game_command.h"
#include "simulation/math/fixed_vectors.h"

namespace game {

class Entity;
class GameFacade;

/// Reports the start of the match under `GAME`, and what the player deploys and aims. Except in the first campaign,
/// whose players may never come back, all but the start is sent in one message when its node ends.
class GameplayAnalyticsFlowBehaviour final : public FlowBehaviourOf<::GameplayAnalyticsFlowBehaviour> {
 public:
  /// Whether it knows which siege is played. Until then it drops all events.
  bool DataInitialized() const { return !zozizMeta_.empty(); }
  /// Adds the siege to the event's properties.
  void SendEvent(std::string_view name, const ReportProperties& properties = {}, bool isBatchable = true,
                 const ReportProperties& userProperties = {});

  void Initialize() override;
  void Update(bool active) override;
  void Dispose() override;

 private:
  void InitializeData();
  void OnCommandRecorded(const GameCommand& command);
  void SendDeployEvent(const core::DeployCommand& command);
  void SendAimEvent(const std::string& groupId, const Fixed3& target);
  /// None for an unknown entity.
  std::optional<ReportProperties> DescribeEntity(const std::string& id) const;
  bool JoinsAimGroup(const Entity& entity, const Fixed3& position) const;

  Ref<GameFacade> game_;
  ReportProperties zozizMeta_;
  bool queueEvents_ = true;
  int32_t deployCounter_ = 0;
  std::optional<Fixed3> aimTarget_;
  dtos::analytics::Events eventBatch_;
};

inline constexpr DataKey<Ref<GameplayAnalyticsFlowBehaviour>> GAME_ANALYTICS{"GameAnalytics"};

}  // namespace game
