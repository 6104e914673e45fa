/*
 * Owns the packaged bundle and the opened ones, runs queued requests one per update, and frees
 * assets that are no longer used. A load and a search for unused assets wait in the same queue, so
 * they run in the order they were asked for. The search counts the references to each asset, takes
 * off those that come from fields of assets, and spreads a mark from the assets that still have
 * some left. What stays unmarked is unloaded.
 */
#include "engine/assets/assets.h"

#include <unordered_map>

#include "engine/assets/asset_reader.h"
#include "engine/core/guard.h"
#include "engine/localization/translations.h"
#include "engine/scene/scene_object.h"

namespace game {
namespace {

/// A loaded asset, during the search for unused ones.
struct AssetUse {
  Bundle::Location Where;
  std::vector<DescribedObject*> Parts;
  std::vector<AssetUse*> RefersTo;
  int OutsideRefs = 0;  // from anything but the fields of assets
  bool IsUsed = false;
};

void CollectParts(DescribedObject* part, std::vector<DescribedObject*>* parts) {
  parts->push_back(part);
  if (const auto* object = dynamic_cast<SceneObject*>(part)) {
    parts->insert(parts->end(), object->Components().begin(), object->Components().end());
    for (SceneObject* child : object->Children()) CollectParts(child, parts);
  }
}

/// Fills in who refers to whom. Counting references alone would never free assets that refer to each other.
void LinkUses(std::vector<AssetUse>* uses) {
  // The values point into `uses`, so the vector must not grow from here on.
  std::unordered_map<const Object*, AssetUse*> byPart;
  for (AssetUse& use : *uses) {
    for (const DescribedObject* part : use.Parts) {
      byPart[part] = &use;
      use.OutsideRefs += part->RefCount();
    }
  }
  // This needs a second pass, since an asset may refer to one that comes later in the list.
  for (AssetUse& use : *uses) {
    const RefVisitor link = [&](RefBase& reference) {
      const auto target = byPart.find(reference.Target());
      if (target == byPart.end()) return;
      // With three references to a template's parts, two of them from fields of assets, 3 - 2 = 1
      // is left, and the template is in use.
      --target->second->OutsideRefs;
      use.RefersTo.push_back(target->second);
    };
    for (DescribedObject* part : use.Parts) part->VisitRefs(link);
  }
}

void MarkUsed(AssetUse* use) {
  // An asset that is already marked ends the recursion, even in a circle.
  if (std::exchange(use->IsUsed, true)) return;
  for (AssetUse* other : use->RefersTo) MarkUsed(other);
}

}  // namespace

Assets::Assets(ClassRegistry classes, const AssetIndex& packaged)
    : classes_(std::move(classes)), packaged_(std::make_unique<Bundle>(*this, packaged)) {}

Assets::~Assets() {
  // Bundles keep their assets as plain pointers, so these must be unloaded explicitly before the
  // bundles go.
  for (const Owned<Bundle>& bundle : bundles_) bundle->UnloadAllFiles();
  packaged_->UnloadAllFiles();
}

Ref<Bundle> Assets::OpenBundle(const std::filesystem::path& file, uint64_t offset) {
  return bundles_.emplace_back(MakeOwned<Bundle>(*this, IndexBundleFile(file, offset))).get();
}

void Assets::Close(const Bundle* bundle) {
  std::erase_if(bundles_, [&](const Owned<Bundle>& open) { return open.get() == bundle; });
}

Bundle* Assets::FindHolder(const std::string& name) {
  // The newest comes first, so a later bundle can replace a file of an earlier one or of the
  // packaged assets.
  for (auto bundle = bundles_.rbegin(); bundle != bundles_.rend(); ++bundle) {
    if ((*bundle)->files_.contains(name)) return bundle->get();
  }
  return packaged_->files_.contains(name) ? packaged_.get() : nullptr;
}

bool Assets::IsTermAllowed(std::string_view term) const { return !requiredTerms_ || requiredTerms_->HasTerm(term); }

void Assets::Read(AssetReader* reader, Bundle::Location asset) {
  // Nested reads push above this index. If asset 0 loads asset 1 and then fails, both are
  // unloaded, but if asset 1 fails, its own rollback leaves asset 0 in the list.
  const size_t first = justLoaded_.size();
  justLoaded_.push_back(std::move(asset));
  try {
    reader->ReadAllFields();
  } catch (...) {
    for (; justLoaded_.size() > first; justLoaded_.pop_back()) {
      justLoaded_.back().Holder->UnloadFile(justLoaded_.back().Name);
    }
    throw;
  }
  // A nested read leaves its entries, because the outer one may still fail and must then unload
  // them too.
  if (first == 0) justLoaded_.clear();
}

std::shared_ptr<const AssetRequest> Assets::Enqueue(Work work) {
  return requests_.emplace_back(std::move(work), std::make_shared<AssetRequest>()).second;
}

void Assets::Update() {
  if (requests_.empty()) return;
  const auto oldest = std::move(requests_.front());
  // The request leaves the queue before its work runs, so the work may add requests.
  requests_.pop_front();
  Guard(nullptr, "loading an asset", [&] { oldest.second->Result = oldest.first(); });
  oldest.second->IsDone = true;
}

std::shared_ptr<const AssetRequest> Assets::UnloadUnused() {
  return Enqueue([this] {
    UnloadUnusedNow();
    return nullptr;
  });
}

void Assets::UnloadUnusedNow() {
  std::vector<AssetUse> uses;
  const auto addUses = [&](Bundle* bundle) {
    for (const auto& [name, asset] : bundle->loaded_) {
      uses.push_back({{bundle, name}, {}, {}});
      CollectParts(asset, &uses.back().Parts);
    }
  };
  addUses(packaged_.get());
  for (const Owned<Bundle>& bundle : bundles_) addUses(bundle.get());

  LinkUses(&uses);
  for (AssetUse& use : uses) {
    if (use.OutsideRefs > 0) MarkUsed(&use);
  }
  // Unloading waits until all marks are set, since a later asset may be what keeps an earlier one.
  for (const AssetUse& use : uses) {
    if (!use.IsUsed) use.Where.Holder->UnloadFile(use.Where.Name);
  }
}

}  // namespace game
