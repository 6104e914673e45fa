#pragma once

#include <optional>
#include <string>

#include "engine/assets/wired_event.h"
#include "engine/canvas/canvas_group.h"

namespace game {

/// A short notice that goes away by itself.
struct Alert {
  void Describe(Fields& fields);
  bool operator==(const Alert&) const = default;
  std::string ToString() const { return Title + "\n" + Message; }

  std::string Title;
  std::string Message;
  /// The two texts are shown as they are. Otherwise they are terms.
  bool SkipLocalization = false;
};

/// A template can wire it to `AlertManager.Show`.
using AlertEvent = WiredEvent<const Alert&>;

/// Shows one alert at a time, in its own rectangle. A tap dismisses it.
///
///     AlertManager:
///       alertProfab: kit/alert.yaml
///       titleProfabId: title          # the ids of the template's two text settings
///       messageProfabId: message
///       displayDuration: 4
///       useRealTime: true
class AlertManager : public SceneComponent {
 public:
  static constexpr float FADE_DURATION = 0.1f;

  void Describe(Fields& fields) override;

  /// Replaces the alert on screen, and any that is waiting. If it is the one on screen, its time starts again.
  void Show(const Alert& alert);
  void ClearCurrent() { hideTime_ = 0; }
  void ClearAll();

 protected:
  // A class that overrides this calls it too.
  void OnFrame() override;

 private:
  double Now() const;
  bool IsFadingOut() const { return pendingAlert_ || Now() >= hideTime_; }
  void SwitchDisplay();
  Ref<CanvasGroup> BuildDisplay(const Alert& alert);

  bool useRealTime_ = true;
  float displayDuration_ = 4;
  Ref<SceneObject> alertProfab_;
  std::string titleProfabId_ = "title";
  std::string messageProfabId_ = "message";

  Ref<CanvasGroup> currentDisplay_;
  std::optional<Alert> currentAlert_;
  std::optional<Alert> pendingAlert_;
  bool currentUsesRealTime_ = false;
  double hideTime_ = 0;
};

}  // namespace game
