/*
 * Finds the file for an asset's UID in two steps: the variation that suits the player's tags, then
 * the level of detail that suits the quality. The index and the results of its lookups point into
 * the shared document, which the catalogue keeps alive and never changes. The two functions at the
 * end build items for such a document.
 */
#include "client/content/resource_catalogue.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "base/text.h"
#include "simulation/entities/entity.h"

namespace game {
namespace {

// Variation 0 is the default and its id isn't looked at. Of the others, the first whose tags are
// all present wins, not the closest: with ids "red" and then "red,big", a player with both tags
// gets "red". The item must have at least one variation.
const ResourceAsset& ChooseVariation(const ResourceManagerItem& item, const std::vector<std::string>& tags) {
  const auto hasTag = [&](std::string_view tag) { return std::ranges::find(tags, tag) != tags.end(); };
  for (int i = 1; i < item.variations_size(); ++i) {
    if (std::ranges::all_of(Split(item.variations(i).id(), ','), hasTag)) return item.variations(i);
  }
  return item.variations(0);
}

// Steps down from the wanted quality. With levels 0 and 2, quality 1 gives level 0. With levels 2
// and 3 nothing fits, so the level listed first is used, though it is above the wanted quality.
const ResourceAssetLOD& ChooseLevelOfDetail(const ResourceAsset& variation, int quality) {
  for (; quality >= 0; --quality) {
    for (const ResourceAssetLOD& level : variation.lods()) {
      if (level.qualitylevel() == quality) return level;
    }
  }
  return variation.lods(0);
}

}  // namespace

ResourceCatalogue::ResourceCatalogue(std::shared_ptr<const ResourceManager> document) : document_(std::move(document)) {
  // The keys are views of the UIDs inside the document, so they live as long as document_ does.
  for (const ResourceManagerItem& item : document_->items()) itemsByUid_[item.uid()] = &item;
}

const ResourceManagerItem* ResourceCatalogue::GetResource(std::string_view uid) const {
  const auto found = itemsByUid_.find(uid);
  return found == itemsByUid_.end() ? nullptr : found->second;
}

const ResourceAssetLOD& ResourceCatalogue::Locate(std::string_view uid, const std::vector<std::string>& tags,
                                                  int modelQuality) const {
  const ResourceManagerItem* item = GetResource(uid);
  if (item && item->variations_size() > 0) {
    const ResourceAsset& variation = ChooseVariation(*item, tags);
    // A chosen variation without levels leads to the exception below; the default variation isn't
    // tried in its place.
    if (variation.lods_size() > 0) return ChooseLevelOfDetail(variation, modelQuality);
  }
  throw std::runtime_error(fmt::format("[LoadAssetRequest] Asset '{}' not found in resource manager.", uid));
}

ResourceManagerItem MakeResourceManagerItem(ResourceAsset mainVariation) {
  ResourceManagerItem item;
  item.set_uid(NewEntityId());
  *item.add_variations() = std::move(mainVariation);
  // Must come after the variation has been added, because the id is taken from there.
  SetIdFromVariation(item);
  return item;
}

void SetIdFromVariation(ResourceManagerItem& item) {
  if (item.variations().empty() || item.variations(0).lods().empty()) return;
  std::string_view path = item.variations(0).lods(0).url();
  for (const std::string_view folder : {"Assets/Bundles/", "Assets/Resources/"}) {
    // "Assets/Bundles/ui/a.png" becomes "ui/a.png". A path outside both folders stays whole, and
    // an empty one leaves the id as it was.
    if (path.starts_with(folder)) path.remove_prefix(folder.size());
  }
  if (!path.empty()) item.set_id(std::string(path));
}

}  // namespace game
