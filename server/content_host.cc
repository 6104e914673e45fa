/*
 * Serves the content files and the routing document from memory. The version is derived from the
 * manifest, which has a checksum of each file, so changed content gets a new folder in the URLs.
 * `Get` returns views into the host's own strings, which are valid only as long as the host is.
 */
#include "server/content_host.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>
#include <utility>

#include "base/files.h"
#include "base/md5.h"
#include "protocol/routing.h"
#include "schemas/content_manifest.pb.h"
#include "server/crypto.h"
#include "simulation/entities/any_utils.h"

namespace game::server {
namespace {

std::string MakeManifest(const ContentFiles& files) {
  MasterConfiguration manifest;
  for (const auto& [path, bytes] : files) {
    MasterConfigurationItem* item = manifest.add_items();
    item->set_name(path);
    item->set_url(path);
    item->set_checksum(ToMD5(bytes));
    item->set_size(static_cast<int32_t>(bytes.size()));
  }
  return ProtoUtils::ToBytes(manifest);
}

/// One rule, for clients of any version that have the same simulation.
std::string MakeRoutingDocument(const std::string& gameHost, bool isInMaintenance) {
  using nlohmann::json;
  json rule = {
      {"id", "local"}, {"gameModelVersion", GAME_MODEL_VERSION}, {"version", json::array({"*"})}, {"url", gameHost}};
  // The key is absent otherwise, not empty.
  if (isInMaintenance) rule["maintenance"]["ends"] = "unknown";
  return json{{"rules", json::array({rule})}}.dump();
}

/// Gifts for new players, and how ratings change. Clients don't need it, and mustn't restart when it changes.
constexpr std::string_view SERVER_SETTINGS = "economy.config";

}  // namespace

ContentFiles ReadContentFiles(const std::filesystem::path& folder) {
  ContentFiles files;
  for (const std::filesystem::path& file : ListFiles(folder)) {
    // Relative and with forward slashes on any platform, since it becomes part of a URL.
    const std::string name = file.lexically_relative(folder).generic_string();
    const bool isContent = name.ends_with(".config") || name.ends_with(".csv") || name.ends_with(".engine3d");
    // `build_manifest` writes the manifest into this same folder. If it were read back as content,
    // it would change the version that it describes.
    if (isContent && name != MANIFEST_NAME && name != SERVER_SETTINGS) files[name] = ReadFile(file);
  }
  return files;
}

ContentHost::ContentHost(ContentFiles files, const std::string& accessToken, const std::string& gameHost)
    : files_(std::move(files)),
      routingPathDigest_(Digest(fmt::format("/{}.json", accessToken))),
      routing_(MakeRoutingDocument(gameHost, false)),
      routingInMaintenance_(MakeRoutingDocument(gameHost, true)) {
  // Made before it joins the files, so it doesn't list itself.
  std::string manifest = MakeManifest(files_);
  version_ = Digest(manifest).substr(0, 16);
  files_[std::string(MANIFEST_NAME)] = std::move(manifest);
}

std::optional<std::string_view> ContentHost::Get(std::string_view path) const {
  // Comparing digests keeps the time that it takes from revealing the token.
  if (Digest(path) == routingPathDigest_) return isInMaintenance_ ? routingInMaintenance_ : routing_;
  const std::string folder = fmt::format("{}{}/", ASSETS_PATH, version_);
  // A path with the version of other content finds nothing, so a client can't mix files of two
  // versions.
  if (!path.starts_with(folder)) return std::nullopt;
  // Looks among the loaded names, never on the disk.
  const auto found = files_.find(path.substr(folder.size()));
  if (found == files_.end()) return std::nullopt;
  return found->second;
}

}  // namespace game::server
