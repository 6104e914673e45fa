#include "engine/device/device_stand_ins.h"

#include <fmt/format.h>

#include <algorithm>
#include <exception>
#include <functional>
#include <iterator>
#include <vector>

#include "base/log.h"

namespace game {

void DeviceStandIns::ActAsPhone() {
  for (StandIn* standIn : All()) standIn->Works = true;
}

void DeviceStandIns::DeliverAnswers() {
  // All are collected first, so that what a handler asks for is answered in the next update.
  std::vector<std::function<void()>> answers;
  for (StandIn* standIn : All()) std::ranges::move(standIn->TakeAnswers(), std::back_inserter(answers));
  for (const auto& answer : answers) {
    try {
      answer();
    } catch (const std::exception& error) {
      Log::Write(LogType::Exception, fmt::format("[DeviceStandIns] A handler failed: {}", error.what()));
    }
  }
}

std::array<StandIn*, 9> DeviceStandIns::All() {
  return {&System,        &Haptics,     &Notifications, &Purchases, &GameServices,
          &CrashReporter, &Attribution, &Social,        &Support};
}

}  // namespace game
