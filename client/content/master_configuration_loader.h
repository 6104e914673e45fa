#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>

#include "client/content/content_manifest.h"
#include "engine/core/routine.h"
#include "engine/core/signal.h"
#include "engine/device/settings_store.h"

namespace game {

struct LoadProgress {
  bool operator==(const LoadProgress&) const = default;

  uint64_t BytesLoaded = 0;
  uint64_t BytesTotal = 0;
  int CurrentFile = 0;  // from 1
  int TotalFiles = 0;   // 0 until the manifest has arrived
  /// The host gave nothing in the last attempt, and no bytes have arrived since.
  bool IsHavingProblems = false;
  /// The device couldn't store what it needs, most likely because it is full.
  bool IsStorageFailing = false;
};

/// Fetches the server's manifest, and every file in it of which the device has no valid copy. It tries again until it
/// succeeds or is destroyed. The process may be killed at any moment: the next load goes on with the missing files.
class MasterConfigurationLoader final : public Object {
 public:
  /// Once for each loader.
  void Load(std::string masterUrl);

  /// Null until the server's has arrived, which is before its files have.
  const ContentManifest* Configuration() const { return configuration_ ? &*configuration_ : nullptr; }

  /// In every frame of a download, after each file, and after each failed attempt to fetch the manifest.
  Signal<const LoadProgress&> OnLoadProgress;
  /// When all files are in place.
  Signal<> OnLoaded;

 private:
  Routine Run(std::string masterUrl);
  Routine WaitForObbPermission();
  Routine DownloadServerMasterConfig(std::string masterUrl);
  /// Finds out which files are missing. Returns false if they can't be stored either.
  bool PrepareCache();
  void RemoveUnusedFiles();
  /// What the disk has changed since it was stored counts as missing.
  void FindDamagedFiles();
  void CopyPackagedFiles();
  /// To be called for each new file.
  void RememberDigest(const std::string& url);
  Routine DownloadMissingFiles(std::string rootUrl);
  Routine DownloadFile(std::string url, std::filesystem::path file);

  std::optional<ContentManifest> configuration_;
  std::optional<SettingsStore> digests_;  // of the files in the cache, by url
  LoadProgress progress_;                 // its bytes are those of the finished files
};

}  // namespace game
