#include "client/connection/routing_file.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <nlohmann/json.hpp>
#include <optional>
#include <stdexcept>

#include "base/log.h"
#include "base/text.h"

namespace game {
namespace {

using RoutingRule = RoutingFile::RoutingRule;

constexpr std::string_view LOOPBACK_HOST = "localhost";

bool IsVersionNumber(std::string_view part) { return !part.starts_with('-') && ParseNumber<int32_t>(part); }

bool HasVersionParts(std::string_view text, bool (*isValidPart)(std::string_view)) {
  const std::vector<std::string_view> parts = Split(text, '.');
  return parts.size() <= 4 && std::ranges::all_of(parts, isValidPart);
}

/// For the parser. Copying a value is recursive, so one that is nested deeply enough would overflow the stack.
bool CheckNestingDepth(int depth, nlohmann::json::parse_event_t, nlohmann::json&) {
  constexpr int MAX_DEPTH = 32;
  if (depth > MAX_DEPTH) throw std::runtime_error("[RoutingFile] The text is nested too deeply.");
  return true;
}

/// A field that is missing or null reads as empty.
template <class T>
T ReadJsonField(const nlohmann::json& object, const char* name) {
  const auto found = object.find(name);
  return found == object.end() || found->is_null() ? T() : found->get<T>();
}

std::optional<RoutingFile::ServerInfo> FindOverride(const std::vector<RoutingRule>& rules, std::string_view id) {
  if (id.empty()) return std::nullopt;
  Log::Warning("[RoutingFile] Found override rule from stored settings {}", id);
  const auto rule = std::ranges::find(rules, id, &RoutingRule::Id);
  if (id != LOOPBACK_HOST && rule == rules.end()) return std::nullopt;
  const std::string url(id == LOOPBACK_HOST ? LOOPBACK_HOST : std::string_view(rule->Url));
  Log::Warning("[RoutingFile] Found override {} rule from stored settings with url {}", id, url);
  return RoutingFile::ServerInfo{.Id = std::string(id), .Url = url};
}

RoutingFile::ServerInfo FindDevelopmentServer(const std::vector<RoutingRule>& rules) {
  const auto rule = std::ranges::find_if(rules, [](const RoutingRule& each) { return each.Id != "dev3"; });
  if (rule == rules.end()) throw std::runtime_error("[RoutingFile] There is no rule for a development client.");
  Log::Warning("[RoutingFile] Dev version, using first environment {}", rule->Id);
  return {.Id = rule->Id, .Url = rule->Url};
}

/// The first of those with the highest score. Null if none matches.
const RoutingRule* FindBestRule(const std::vector<RoutingRule>& rules, const RoutingFile::Version& clientVersion) {
  const RoutingRule* best = nullptr;
  int bestScore = 0;
  for (const RoutingRule& rule : rules) {
    for (const std::string& versionRule : rule.VersionRules) {
      const int score = RoutingFile::GetVersionScore(clientVersion, versionRule);
      if (score <= bestScore) continue;
      best = &rule;
      bestScore = score;
    }
  }
  return best;
}

}  // namespace

RoutingFile::Version::Version(std::string_view versionString) {
  if (!IsValidVersion(versionString)) {
    throw std::invalid_argument(fmt::format("'{}' is not a valid version.", versionString));
  }
  const std::array numbers = {&Major, &Minor, &Patch, &Build};
  const std::vector<std::string_view> parts = Split(versionString, '.');
  for (size_t i = 0; i < parts.size(); ++i) *numbers[i] = *ParseNumber<int32_t>(parts[i]);
}

bool RoutingFile::Version::IsValidVersion(std::string_view version) {
  return HasVersionParts(version, IsVersionNumber);
}

RoutingFile RoutingFile::FromJson(std::string_view json) {
  using Json = nlohmann::json;
  // The parser's own error quotes the text, and an error page may repeat the address with its access token.
  const Json document = Json::parse(json, CheckNestingDepth, false);
  if (!document.is_object()) throw std::runtime_error("[RoutingFile] The text is not a JSON object.");
  RoutingFile file;
  for (const Json& rule : ReadJsonField<std::vector<Json>>(document, "rules")) {
    file.Rules.push_back({ReadJsonField<std::string>(rule, "id"), ReadJsonField<std::string>(rule, "gameModelVersion"),
                          ReadJsonField<std::vector<std::string>>(rule, "version"),
                          ReadJsonField<std::string>(rule, "url"),
                          ReadJsonField<std::string>(ReadJsonField<Json>(rule, "maintenance"), "ends")});
  }
  return file;
}

RoutingFile::ServerInfo RoutingFile::GetServerInfo(const Version& clientVersion,
                                                   std::string_view clientGamemodelVersion, bool bypassMaintenance,
                                                   std::string_view environmentOverride) const {
  if (const std::optional<ServerInfo> chosen = FindOverride(Rules, environmentOverride)) return *chosen;
  if (clientVersion.IsDevVersion()) return FindDevelopmentServer(Rules);

  const RoutingRule* rule = FindBestRule(Rules, clientVersion);
  if (!rule) return {RoutingError::TOO_OLD_CLIENT};
  if (!clientGamemodelVersion.empty() && clientGamemodelVersion != rule->GameModelVersion) {
    return {RoutingError::GAMEMODEL_VERSION_MISMATCH};
  }
  if (rule->IsInMaintenance()) {
    if (!bypassMaintenance) return {RoutingError::MAINTENANCE};
    Log::Warning("[RoutingFile] Bypassing maintenance mode on {}", rule->Id);
  }
  return {.Id = rule->Id, .Url = rule->Url};
}

bool RoutingFile::IsValidVersionRule(std::string_view versionRule) {
  return HasVersionParts(versionRule, [](std::string_view part) { return part == "*" || IsVersionNumber(part); });
}

int RoutingFile::GetVersionScore(const Version& clientVersion, std::string_view versionRule) {
  if (!IsValidVersionRule(versionRule)) {
    Log::Error("Version rule '{}' is not valid, treating as non-match.", versionRule);
    return 0;
  }
  const std::array numbers = {clientVersion.Major, clientVersion.Minor, clientVersion.Patch, clientVersion.Build};
  const std::vector<std::string_view> parts = Split(versionRule, '.');
  int score = 1;
  for (size_t i = 0; i < parts.size(); ++i) {
    if (parts[i] == "*") continue;
    if (ParseNumber<int32_t>(parts[i]) != numbers[i]) return 0;
    ++score;
  }
  return score;
}

}  // namespace game
