#pragma once

#include <deque>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/assets/bundle.h"
#include "engine/assets/class_registry.h"

namespace game {

class AssetReader;
class Translations;

/// The templates, data assets and files of one `App`.
class Assets {
 public:
  Assets(ClassRegistry classes, const AssetIndex& packaged);
  Assets(const Assets&) = delete;
  Assets& operator=(const Assets&) = delete;
  ~Assets();

  /// The assets that come with the application.
  Bundle& Packaged() { return *packaged_; }
  /// Short for `Packaged().Load`.
  template <class T>
  Ref<T> Load(std::string_view name) {
    return packaged_->Load<T>(name);
  }

  /// Opens a bundle that starts at that offset of a file. Throws if there is none. Bundles that its assets refer to
  /// must be open before those are loaded.
  Ref<Bundle> OpenBundle(const std::filesystem::path& file, uint64_t offset = 0);

  /// Destroys the assets that nothing refers to, except other such assets. A `Ref` to any part of a template counts.
  std::shared_ptr<const AssetRequest> UnloadUnused();

  /// Makes a term that the table lacks a mistake in an asset. Only the check of the content does so: a running client
  /// gets its table later than its first templates.
  void RequireTerms(const Translations* translations) { requiredTerms_ = translations; }

  /// Works on the oldest request. `App` calls it in every frame.
  void Update();

  // For reading assets.

  const ClassRegistry& Classes() const { return classes_; }
  bool IsTermAllowed(std::string_view term) const;

 private:
  friend class Bundle;

  using Work = std::function<Ref<DescribedObject>()>;

  std::shared_ptr<const AssetRequest> Enqueue(Work work);
  /// The newest open bundle that has the file, or else the packaged assets, or null.
  Bundle* FindHolder(const std::string& name);
  void Close(const Bundle* bundle);
  /// Lets the reader set the fields of a new asset. If that fails, the asset is unloaded again, and so are those that
  /// were loaded for it, since they may refer back to it.
  void Read(AssetReader* reader, Bundle::Location asset);
  void UnloadUnusedNow();

  ClassRegistry classes_;
  std::unique_ptr<Bundle> packaged_;
  std::vector<Owned<Bundle>> bundles_;
  std::deque<std::pair<Work, std::shared_ptr<AssetRequest>>> requests_;
  std::vector<Bundle::Location> justLoaded_;  // by the outermost `Read` that is running
  const Translations* requiredTerms_ = nullptr;
};

}  // namespace game
