#pragma once

#include <string>

#include "engine/device/device_facts.h"

namespace game {

/// The two letters by which the server knows the device's language, or "unknown". A few differ from the standard's.
std::string IsoLanguage(const DeviceFacts& device);

}  // namespace game
