#pragma once

#include <filesystem>
#include <string>
#include <string_view>

#include "engine/assets/asset.h"

namespace game {

class Bundle;

/// A file that designers write, while the content is built.
struct AssetSource {
  std::filesystem::path Folder;  // the top folder of the sources
  std::string Name;              // the path below it

  std::filesystem::path Path() const { return Folder / Name; }
};

/// A file of the running client.
struct AssetFile {
  Bundle& Holder;
  const std::string& Name;
  std::string Bytes;
};

/// A kind of asset that isn't a YAML file, such as a picture or a sound. What is slow about it is done once, when the
/// content is built. The asset keeps the name of its source: `panel.svg` is loaded from the built `panel.svg.png`.
struct FileKind {
  std::string_view Extension;
  /// Throws if the file is damaged.
  Owned<Asset> (*Load)(const AssetFile& file);

  /// Returns the bytes of the built file. It runs on several threads at once, without an `App`, and throws
  /// `SourceError` for a mistake. Null if the source is loaded as it is.
  std::string (*Build)(const AssetSource& source) = nullptr;
  std::string_view BuiltExtension = {};
  /// Whether a source can use others of its kind. Then all of them are built again when one changes.
  bool UsesOthers = false;
};

}  // namespace game
