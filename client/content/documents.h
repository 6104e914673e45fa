#pragma once

#include <stdexcept>
#include <type_traits>

#include "client/content/resource_manager_service.h"

namespace game {

/// A document of the game data, by its message. `EntityLibrary` gives the blueprints. All of them are read before the
/// first screen opens, so screens and flow steps never wait for one. Throws if the content isn't there yet.
///
///     const int32_t maximum = GetDocument<core::GameConfig>()->namelengthmax();
template <class Document>
std::shared_ptr<const Document> GetDocument() {
  ResourceManagerService& resources = Services::Get<ResourceManagerService>();
  const auto request = [&] {
    if constexpr (std::is_same_v<Document, EntityLibrary>) {
      return resources.LoadBlueprints();
    } else {
      return resources.LoadConfiguration<Document>();
    }
  }();
  if (!request->IsFinished())
    throw std::logic_error(fmt::format("[GetDocument] {} isn't loaded yet", request->AssetName()));
  return request->GetAsset();
}

}  // namespace game
