#pragma once

#include <functional>
#include <string>
#include <vector>

#include "client/connection/server_request.h"
#include "client/flow/flow_behaviour.h"
#include "master_data/localized_string.h"

namespace game {

/// Something that the server does for the player.
struct ServerAction {
  /// The terms of the question that the player confirms first. Without a title there is none.
  std::string QuestionTitle;
  std::string QuestionMessage;
  std::vector<LocalizedString::Variable> Variables;

  /// Sends the request. If it sends none, because there is nothing left to ask for, the step just ends.
  std::function<void(ServerRequest&)> Ask;
  /// Reads the answers. Gives the term that tells the player why it failed, or an empty text.
  std::function<std::string(const ServerRequest&)> GetFailure;
  std::string FailureTitle;
  /// The event after a success.
  std::string DoneEvent;
  /// Optional. What to do instead, such as starting another action.
  std::function<void()> Next = nullptr;
};

/// A step that asks the player, then the server, and then tells how it went. Its node is additive, so the screen below
/// stays:
///
///     Kick:
///       additive: true
///       do: [KickFlowBehaviour]
///       on: {Confirm: Question, Spinner: Busy, SpinnerClose: Busy/Close, Failed: Error, Kicked: Members}
///     Question: {push: confirmation, on: {P_Confirmed: Kick/Confirmed}}
///     Busy: {push: spinner}
///     Error: {push: message}
///
/// A derived class calls `Start` for its inputs:
///
///     class KickFlowBehaviour final : public FlowBehaviourOf<::KickFlowBehaviour, ServerStep> {
class ServerStep : public FlowBehaviour {
 public:
  static constexpr char CONFIRMED_EVENT[] = "Confirmed";
  static constexpr char CONFIRM_EVENT[] = "Confirm";
  static constexpr char SPINNER_EVENT[] = "Spinner";
  static constexpr char SPINNER_CLOSE_EVENT[] = "SpinnerClose";
  static constexpr char FAILED_EVENT[] = "Failed";

  /// Carries out the action once the player has confirmed it. Derived classes pass on the inputs that they don't know.
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;

 protected:
  /// Does nothing while the server is carrying out the one before.
  void Start(ServerAction action);

 private:
  void CarryOut();
  void OnAnswered();

  ServerAction action_;
  ServerRequest request_;
};

}  // namespace game
