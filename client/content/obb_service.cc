/*
 * Serves files out of Android's main expansion file by way of an index that takes up the whole
 * patch expansion file. Each lookup goes through Directory, which reads the index at the first
 * call; Locate then turns an entry into a byte range of the main file and checks its bounds, and
 * GetFileBytes or GetAssetBundle opens that range. Without an index each lookup comes back empty,
 * so callers need no platform check of their own.
 */
#include "client/content/obb_service.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "base/files.h"
#include "base/log.h"
#include "client/content/content_manifest.h"
#include "engine/app/app.h"

namespace game {

const client::ObbDirectory* ObbService::Directory() {
  // The flag is set before the read, so a missing or broken index is tried once and then stays
  // null for the life of the service.
  if (!std::exchange(isObbDirectoryInitialized_, true) && IsOnAndroid()) ReadDirectory();
  return obbDirectory_ ? &*obbDirectory_ : nullptr;
}

void ObbService::ReadDirectory() {
  const DeviceFolders& folders = App::Current().GetDevice().Folders();
  const bool hasMain = std::filesystem::exists(folders.MainExpansion);
  const bool hasPatch = std::filesystem::exists(folders.PatchExpansion);
  Log::Info("[ObbService] Initializing OBB directory");
  Log::Info("[ObbService] Expansion Path: {}", folders.MainExpansion.parent_path().string());
  Log::Info("[ObbService] Main OBB Path: {}", folders.MainExpansion.string());
  Log::Info("[ObbService] Patch OBB Path: {}", folders.PatchExpansion.string());
  Log::Info("[ObbService] Main OBB exists: {}", hasMain ? "True" : "False");
  Log::Info("[ObbService] Patch OBB exists: {}", hasPatch ? "True" : "False");
  // Both files are needed: the patch file says where things are and the main file holds them. With
  // just one of them, the service acts as if there were none.
  if (!hasMain || !hasPatch) return;
  try {
    // Parsed into a local first, so that a failed parse leaves obbDirectory_ empty and not half
    // filled. The exception ends in the log, and the game goes on without expansion files.
    client::ObbDirectory directory;
    if (!directory.ParseFromString(ReadFile(folders.PatchExpansion))) throw std::runtime_error("It is damaged.");
    obbDirectory_ = std::move(directory);
    Log::Info("[ObbService] OBB directory initialized");
  } catch (const std::exception& error) {
    Log::Warning("[ObbService] Can't load ObbDirectory from patch file '{}'\n{}", folders.PatchExpansion.string(),
                 error.what());
  }
}

// Compares the names exactly, one by one, and the first match counts. The pointer leads into
// obbDirectory_, so it mustn't outlive the service.
const client::ObbDirectory::ObbFile* ObbService::GetObbFileInfo(std::string_view filePath) {
  if (!Directory()) return nullptr;
  const auto& files = obbDirectory_->files();
  const auto found =
      std::find_if(files.begin(), files.end(), [&](const auto& file) { return file.filename() == filePath; });
  return found == files.end() ? nullptr : &*found;
}

std::optional<FileRange> ObbService::Locate(std::string_view filePath) {
  const client::ObbDirectory::ObbFile* file = GetObbFileInfo(filePath);
  if (!file) return std::nullopt;
  const FileRange range{App::Current().GetDevice().Folders().MainExpansion, static_cast<uint64_t>(file->offset()),
                        static_cast<uint64_t>(file->size())};
  const uint64_t end = std::filesystem::file_size(range.File);
  // Compares by subtraction because Offset + Size could overflow; the first test keeps the
  // subtraction from wrapping. In a file of 1000 bytes, offset 900 with size 100 passes, but size
  // 101 throws.
  if (range.Offset > end || range.Size > end - range.Offset) {
    throw std::runtime_error(fmt::format("[ObbService] '{}' lies outside the expansion file.", filePath));
  }
  return range;
}

std::optional<std::string> ObbService::GetFileBytes(std::string_view filePath) {
  const std::optional<FileRange> range = Locate(filePath);
  return range ? std::optional(range->Read()) : std::nullopt;
}

// Only the offset goes to OpenBundle. The size from the index serves for the bounds check in
// Locate alone.
Ref<Bundle> ObbService::GetAssetBundle(std::string_view bundlePath) {
  const std::optional<FileRange> range = Locate(bundlePath);
  return range ? App::Current().GetAssets().OpenBundle(range->File, range->Offset) : nullptr;
}

}  // namespace game
