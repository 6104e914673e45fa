#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/assets/bundle.h"
#include "schemas/client/obb_directory.pb.h"

namespace game {

/// Reads the content that an Android build ships in its expansion files. On other platforms there is none.
class ObbService final : public Object {
 public:
  bool HasObbFiles() { return Directory() != nullptr; }
  bool HasFile(std::string_view filePath) { return GetObbFileInfo(filePath) != nullptr; }
  /// Null if there is no such file.
  const client::ObbDirectory::ObbFile* GetObbFileInfo(std::string_view filePath);

  // These give none if there is no such file, and throw if it is damaged.
  std::optional<std::string> GetFileBytes(std::string_view filePath);
  Ref<Bundle> GetAssetBundle(std::string_view bundlePath);

 private:
  /// Reads the index at the first call. Null if there is none.
  const client::ObbDirectory* Directory();
  void ReadDirectory();
  std::optional<FileRange> Locate(std::string_view filePath);

  std::optional<client::ObbDirectory> obbDirectory_;
  bool isObbDirectoryInitialized_ = false;
};

}  // namespace game
