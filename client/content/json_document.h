// Include this to load a document whose type is no message. The type needs a `from_json` function.
#pragma once

#include <memory>
#include <nlohmann/json.hpp>
#include <string>

#include "client/content/resource_manager_service.h"

namespace game {

template <class T>
struct JsonDocument {
  /// Null if the text doesn't fit the type.
  static std::shared_ptr<T> Parse(const std::string& text) {
    try {
      return std::make_shared<T>(nlohmann::json::parse(text).get<T>());
    } catch (const nlohmann::json::exception&) {
      return nullptr;
    }
  }
};

}  // namespace game
