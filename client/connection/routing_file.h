#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace game {

/// The routing document, which says which server serves which clients:
///
///     {"rules": [{"id": "live", "version": ["1.4.*", "1.5"], "gameModelVersion": "5f0c…", "url": "game.example",
///                 "maintenance": {"ends": "14:00"}}]}
struct RoutingFile {
  /// A setting with which a developer picks a rule by its id, or "localhost".
  static constexpr std::string_view ENV_OVERRIDE_KEY = "EnvironmentOverride";

  struct RoutingRule {
    std::string Id;
    std::string GameModelVersion;
    std::vector<std::string> VersionRules;  // each has one to four parts, which are numbers or "*"
    std::string Url;                        // a host, without a port
    std::string MaintenanceEnds;

    bool IsInMaintenance() const { return !MaintenanceEnds.empty(); }
  };

  struct Version {
    /// One to four numbers with dots between them. Throws for anything else.
    explicit Version(std::string_view versionString);

    static bool IsValidVersion(std::string_view version);
    bool IsDevVersion() const { return Major == 0 && Minor == 0 && Patch == 0; }

    int32_t Major = 0;
    int32_t Minor = 0;
    int32_t Patch = 0;
    int32_t Build = 0;
  };

  enum class RoutingError { NONE, MAINTENANCE, TOO_OLD_CLIENT, GAMEMODEL_VERSION_MISMATCH };

  struct ServerInfo {
    RoutingError Error = RoutingError::NONE;
    std::string Id = {};  // both are empty if there is an error
    std::string Url = {};
  };

  /// Throws if the text is malformed.
  static RoutingFile FromJson(std::string_view json);

  /// An override and a development client skip all checks. Throws if there is no rule for a development client.
  ServerInfo GetServerInfo(const Version& clientVersion, std::string_view clientGamemodelVersion,
                           bool bypassMaintenance, std::string_view environmentOverride) const;

  static bool IsValidVersionRule(std::string_view versionRule);
  /// 0 if the rule doesn't match, and otherwise 1 more than the count of its numbers.
  static int GetVersionScore(const Version& clientVersion, std::string_view versionRule);

  std::vector<RoutingRule> Rules;
};

}  // namespace game
