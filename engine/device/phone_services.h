// What a phone's operating system does for an application.
#pragma once

#include <functional>
#include <string>

#include "base/event.h"

namespace game {

enum class Reachability { NotReachable, ViaCarrier, ViaLocalNetwork };

class ISystem {
 public:
  virtual ~ISystem() = default;

  /// Cheap enough to ask in every frame.
  virtual Reachability InternetReachability() const = 0;
  /// From 0 to 1.
  virtual float BatteryLevel() const = 0;
  virtual bool IsPowerSaving() const = 0;

  /// Keeps the screen from going to sleep, or returns to the system's setting.
  virtual void SetKeepAwake(bool keepAwake) = 0;
  /// Returns whether another application took the link.
  virtual bool OpenLink(const std::string& url) = 0;
  /// Returns whether the share sheet opened.
  virtual bool Share(const std::string& caption, const std::string& message) = 0;
  /// Asks the player. The answer says whether it was granted, and comes in a later frame.
  virtual void RequestPermission(const std::string& permission, std::function<void(bool)> answer) = 0;
};

enum class HapticFeedbackKind {
  SelectionChange,
  ImpactLight,
  ImpactMedium,
  ImpactHeavy,
  Success,
  Warning,
  Failure,
  None,
};

class IHaptics {
 public:
  virtual ~IHaptics() = default;

  virtual void Impact(HapticFeedbackKind kind) = 0;
};

/// Notifications that the device shows while the application is in the background.
class INotifications {
 public:
  static constexpr int NO_ID = -1;

  virtual ~INotifications() = default;

  /// Returns the notification's id, or `NO_ID` if the platform refuses it.
  virtual int Schedule(const std::string& title, const std::string& body, int seconds) = 0;
  virtual void Cancel(int id) = 0;
  virtual void CancelAll() = 0;
  /// Answers with `LaunchIdLoaded`.
  virtual void LoadLaunchId() = 0;

  /// The notification that launched the application, or `NO_ID`.
  Event<int> LaunchIdLoaded;
  /// The player tapped a notification. Raised after the application has resumed.
  Event<int> Opened;
};

}  // namespace game
