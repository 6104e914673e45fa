#pragma once

#include "client/flow/screen_parts.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Shows what was in a key that opened at once. Its input is the victory screen's "InstantRewardReceived". A first tap
/// shows all that hasn't appeared yet, and the next sends "Close". menus/results/key_contents.yaml shows its fields.
class KeyContentsScreen final : public SceneComponent, public IEventSender, public IInputReceiver {
 public:
  void Describe(Fields& fields) override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;
  void TapToContinue();

 private:
  /// In seconds.
  static constexpr float INTERVAL = 0.3f;
  static constexpr int LONGEST_ROW = 8;

  Ref<SceneObject> row_;
  Ref<SceneObject> unitTemplate_;
  Ref<SceneObject> softCurrencyTemplate_;
  Ref<SceneObject> hardCurrencyTemplate_;
  double allShownTime_ = 0;
};

}  // namespace game
