#pragma once

#include <atomic>
#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace game::server {

/// The files that clients download, by their path below the version's folder.
using ContentFiles = std::map<std::string, std::string, std::less<>>;

/// The documents, translation tables and asset bundles in and below the folder.
ContentFiles ReadContentFiles(const std::filesystem::path& folder);

/// What the server offers over HTTP, apart from the players' profiles:
///
///     /<access token>.json              the routing document
///     /content/<version>/master.config  the manifest
///     /content/<version>/<file>         the files in the manifest
///
/// Everything is held in memory, so a request can't reach any other file. Thread-safe.
class ContentHost {
 public:
  static constexpr std::string_view ASSETS_PATH = "/content/";

  /// `gameHost` is where the routing document sends clients.
  ContentHost(ContentFiles files, const std::string& accessToken, const std::string& gameHost);

  /// The configuration version. It changes when any file does.
  const std::string& Version() const { return version_; }
  /// Makes the routing document keep clients away.
  void StartMaintenance() { isInMaintenance_ = true; }

  /// The body for a decoded path without its query, or nullopt for "not found". It lives as long as this object.
  std::optional<std::string_view> Get(std::string_view path) const;

 private:
  ContentFiles files_;
  std::string version_;
  std::string routingPathDigest_;
  std::string routing_;
  std::string routingInMaintenance_;
  std::atomic<bool> isInMaintenance_ = false;
};

}  // namespace game::server
