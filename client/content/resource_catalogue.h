#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "schemas/client/resources.pb.h"

namespace game {

/// The document "resources", with an index of its items.
class ResourceCatalogue {
 public:
  explicit ResourceCatalogue(std::shared_ptr<const ResourceManager> document);

  const ResourceManager& Document() const { return *document_; }
  /// Null if there is none. Of two items with the same UID, the later counts.
  const ResourceManagerItem* GetResource(std::string_view uid) const;
  /// The variation for a player with these tags, in the best level of detail up to that quality. Throws if there is
  /// none.
  const ResourceAssetLOD& Locate(std::string_view uid, const std::vector<std::string>& tags, int modelQuality) const;

 private:
  std::shared_ptr<const ResourceManager> document_;
  std::unordered_map<std::string_view, const ResourceManagerItem*> itemsByUid_;
};

// For tools that write a catalogue.

/// An item with a random UID.
ResourceManagerItem MakeResourceManagerItem(ResourceAsset mainVariation);
/// Names the item after the path of its first level of detail, if it has one.
void SetIdFromVariation(ResourceManagerItem& item);

}  // namespace game
