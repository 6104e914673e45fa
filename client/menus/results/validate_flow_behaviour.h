#pragma once

#include "client/connection/server_request.h"
#include "client/flow/flow_behaviour.h"
#include "client/toolkit/object_display.h"
#include "engine/scene/scene_component.h"
#include "schemas/client/flow/matches.pb.h"
#include "schemas/match_validation.pb.h"
#include "schemas/protocol/rewards.pb.h"

namespace game {

// What the server has paid for a win. The result screen takes them out of the layer's data.
inline constexpr DataKey<Shared<dtos::inventory::PlayReward>> PLAY_REWARD{"playReward"};
inline constexpr DataKey<Shared<dtos::inventory::GachaReward>> GACHA_REWARD{"gachaReward"};

/// Whether the layer's match isn't submitted, because the server would find another result. It ends without rewards.
bool WasChangedByDeveloper(const DataChannel& layer);

/// Has the server confirm a finished match, and collects the rewards for a win. Its input is one of the events with
/// which `GameFlowBehaviour` ends a match.
class ValidateFlowBehaviour final : public FlowBehaviourOf<::ValidateFlowBehaviour> {
 public:
  /// In real seconds.
  static constexpr double TIME_OUT = 60;
  /// The server has found another winner.
  static constexpr const char* VALIDATION_ERROR_EVENT = "ValidationError";
  /// No answer came in time. The request isn't lost: the connection sends it when it is back.
  static constexpr const char* CONNECTION_LOST_EVENT = "ConnectionLost";
  static constexpr const char* DISCONNECTED_EVENT = "Main-Disconnected";

  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;
  void Initialize() override;
  void Update(bool active) override;
  void Dispose() override;

 private:
  void ValidateMatch();
  void OnAnswered();
  void GiveUp();
  double SecondsWaited() const;

  dtos::validation::ValidateGame submission_;
  bool hasMatch_ = false;
  ServerRequest request_;
  double validationSendTime_ = 0;
  bool isSent_ = false;
  bool hasGivenUp_ = false;
  bool connectionErrorFired_ = false;
};

/// Its button calls `RestartGame`.
class ValidationErrorPopup final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;
  void RestartGame();
};

}  // namespace game
