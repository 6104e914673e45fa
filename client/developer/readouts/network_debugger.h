#pragma once

#include "client/developer/menu/debug_element.h"
#include "engine/scene/scene_component.h"

namespace game {

class Image;
class Label;
class Slider;

/// The entry "Network" of the testers' menu.
class DebugScreenUtilsNetwork final : public IDebugElement {
 public:
  std::string ElementName() const override { return "Network"; }
  bool HasScreen() const override { return true; }
  bool AutoScroll() const override { return true; }
  /// Goes on logging if it was switched on in an earlier run.
  void SetPermanentParent(SceneObject& parent) override;
  void Activate(SceneObject& parent) override;
  void DeActivate() override;

 private:
  Ref<SceneObject> screen_;
};

/// Its screen: a bad connection at will, the log of all messages, and another server.
///
///     NetworkDebugger:
///       latencySlider: Latency/Slider
///       latencyText: Latency/Value
///       messageDropSlider: Loss/Slider
///       messageDropText: Loss/Value
///       networkLoggingText: Logging/Text
///       networkLoggingButton: Logging
///       ButtonElementTemplate: button.yaml    # one for each server of the routing document
///       EnvironmentsGroup: Environments
class NetworkDebugger final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  void SetNetworkLogging();
  void SetLatency(float milliseconds);
  void SetMessageLoss(float percent);
  void Reconnect();

 private:
  void OnStart() override;
  void ShowNetworkLogging();
  void SetEnvironmentOverride(const std::string& id);

  Ref<Slider> latencySlider_;
  Ref<Label> latencyText_;
  Ref<Slider> messageDropSlider_;
  Ref<Label> messageDropText_;
  Ref<Label> networkLoggingText_;
  Ref<Image> networkLoggingButton_;
  Ref<SceneObject> buttonElementTemplate_;
  Ref<SceneObject> environmentsGroup_;
};

}  // namespace game
