#pragma once

#include <filesystem>
#include <optional>
#include <string_view>
#include <vector>

#include "schemas/content_manifest.pb.h"

namespace game {

inline constexpr std::string_view MANIFEST_FILE = "master.config";

bool IsOnAndroid();
/// The folder that holds this platform's bundles, on the content host and in the cache.
std::string_view GetPlatformName();
/// Where downloaded content is kept.
std::filesystem::path GetContentCacheFolder();

/// Where the client can read a file of the content.
enum class FileStatusType { NotAvailable, InCache, InObb, InStreamingAssets };

/// The manifests that describe the copies on this device.
struct LocalManifests {
  std::optional<MasterConfiguration> Cached;
  std::optional<MasterConfiguration> Obb;
  std::optional<MasterConfiguration> Streaming;  // of the files that are packaged with the application
};

/// The server's list of the content, and where each file is on this device.
class ContentManifest {
 public:
  struct Item {
    /// False for the bundles of other platforms.
    bool IsValidConfigForPlatform() const;

    MasterConfigurationItem Stored;
    FileStatusType FileStatus = FileStatusType::NotAvailable;
  };

  /// Leaves out, with an error in the log, entries whose path would leave the cache folder or replace the manifest.
  explicit ContentManifest(const MasterConfiguration& stored);

  std::vector<Item>& Items() { return items_; }
  /// The first entry of that name, or null.
  const Item* GetItem(std::string_view itemName) const;
  MasterConfiguration ToStored() const;

  /// Finds a valid copy of each file, and deletes cached ones that aren't. A copy is valid if the manifest
  /// beside it has the server's checksum and the copy's size.
  void UpdateItemFileStatuses(const LocalManifests& local);

 private:
  std::vector<Item> items_;
};

}  // namespace game
