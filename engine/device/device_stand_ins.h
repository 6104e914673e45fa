#pragma once

#include <array>

#include "engine/device/account_stand_ins.h"
#include "engine/device/phone_stand_ins.h"
#include "engine/device/reporting_stand_ins.h"
#include "engine/device/settings_store.h"
#include "engine/device/stand_in.h"

namespace game {

/// The stand-ins of one device, for tests and developer tools to inspect and control.
struct DeviceStandIns {
  explicit DeviceStandIns(SettingsStore& settings) : Purchases(settings) {}

  /// Makes all of them work. This doesn't change the platform that the device reports, which is one of its options.
  void ActAsPhone();
  /// Gives the answers that are waiting. If a handler throws, that is logged and the other answers are still given.
  void DeliverAnswers();

  SystemStandIn System;
  HapticsStandIn Haptics;
  NotificationsStandIn Notifications;
  PurchasesStandIn Purchases;
  GameServicesStandIn GameServices;
  CrashReporterStandIn CrashReporter;
  AttributionStandIn Attribution;
  SocialStandIn Social;
  SupportStandIn Support;

 private:
  std::array<StandIn*, 9> All();
};

}  // namespace game
