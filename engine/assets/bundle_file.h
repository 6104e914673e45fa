// A bundle file packs assets for downloading. It starts with an index of lines:
//
//     siege bundle 1
//     <size> <name>     for each file
//     <empty line>
//
// The files' bytes follow in the same order.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <string>

namespace game {

/// Where the bytes of an asset are.
struct FileRange {
  std::filesystem::path File;
  uint64_t Offset = 0;
  uint64_t Size = 0;

  /// Throws if the file has gone or become shorter.
  std::string Read() const;
};

/// Files by the names of their assets.
using AssetIndex = std::map<std::string, FileRange, std::less<>>;

/// All files in a folder and below it.
AssetIndex IndexFolder(const std::filesystem::path& folder);
/// The files of a bundle that starts at that offset of a file. Throws if there is no whole bundle.
AssetIndex IndexBundleFile(const std::filesystem::path& file, uint64_t offset);
/// The bytes of a bundle file.
std::string PackBundle(const AssetIndex& files);

}  // namespace game
