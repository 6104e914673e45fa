/*
 * Tests how a routing file in JSON is read and how a server is chosen from its rules by client
 * version, game model version, maintenance and a named override. One table runs many clients
 * against the same rules, and the second test covers input that has to be refused with an
 * exception.
 */
#include "client/connection/routing_file.h"

#include <gmock/gmock.h>

#include <string>
#include <vector>

#include "base/log.h"

namespace game {
namespace {

TEST(RoutingFileTest, ChoosesTheServer) {
  const RoutingFile routing = RoutingFile::FromJson(R"({"unknown": 1, "rules": [
      {"id": "dev3",   "url": "dev3.host",   "gameModelVersion": "sim", "version": ["9"]},
      {"id": "any1",   "url": "any1.host",   "gameModelVersion": "sim", "version": ["1.2.x", "1.2.0.45.1", "1.*"]},
      {"id": "first",  "url": "first.host",  "gameModelVersion": "sim", "version": ["1.2"], "maintenance": {"ends": ""}},
      {"id": "second", "url": "second.host", "gameModelVersion": "sim", "version": ["1.2.*"], "maintenance": null},
      {"id": "build",  "url": "build.host",  "gameModelVersion": "sim", "version": ["1.2.*.45"]},
      {"id": "closed", "url": "closed.host", "gameModelVersion": "sim", "version": ["3"], "maintenance": {"ends": "9"}},
      {"id": "other",  "url": "other.host",  "version": ["4"], "maintenance": {"ends": "9"}},
      {"id": "bare"}]})");
  using enum RoutingFile::RoutingError;
  const struct {
    const char* Client;
    RoutingFile::RoutingError Error;
    const char* Url = "";
    const char* Override = "";
    bool Bypass = false;
  } cases[] = {
      {"1.5.0.7", NONE, "any1.host"},
      {"1.2.0.44", NONE, "first.host"},
      {"1.2.7.45", NONE, "build.host"},
      {"2.0.0.1", TOO_OLD_CLIENT},
      {"3", MAINTENANCE},
      {"3", NONE, "closed.host", "", true},
      {"4", GAMEMODEL_VERSION_MISMATCH},
      {"0.0.0.12", NONE, "any1.host"},
      {"2", NONE, "other.host", "other"},
      {"0.0.0", NONE, "localhost", "localhost"},
      {"1.5", NONE, "any1.host", "no such rule"},
  };
  std::vector<std::string> log;
  const LogRedirect capture([&](LogType, const std::string& text) { log.push_back(text); });
  for (const auto& each : cases) {
    const auto server = routing.GetServerInfo(RoutingFile::Version(each.Client), "sim", each.Bypass, each.Override);
    EXPECT_EQ(server.Error, each.Error) << each.Client;
    EXPECT_EQ(server.Url, each.Url) << each.Client;
  }
  // A bad pattern costs only itself: the same rule still matches through its "1.*".
  EXPECT_THAT(log, testing::Contains("Version rule '1.2.x' is not valid, treating as non-match."));
}

TEST(RoutingFileTest, RefusesWhatIsMalformed) {
  for (const char* json : {"", "<html>", "[]", R"({"rules": 3})", R"({"rules": [{"version": "1"}]})"}) {
    EXPECT_ANY_THROW(RoutingFile::FromJson(json)) << json;
  }
  const std::string nested = std::string(400'000, '[') + std::string(400'000, ']');  // too deep for the stack
  // Nesting this deep has to end in an exception; unlimited recursion would bring down the whole
  // test program.
  EXPECT_ANY_THROW(RoutingFile::FromJson(R"({"rules": [{"url": )" + nested + "}]}"));
  // A client's version is one to four plain numbers. The star is allowed in the patterns of rules
  // but not here, and the last number does not fit in 32 bits.
  for (const char* version : {"", "1.", "1.a", "1.*", "-1", "1.2.3.4.5", "99999999999"}) {
    EXPECT_THROW(RoutingFile::Version{version}, std::invalid_argument) << version;
  }
  // Version 0 would take the first rule other than dev3, and here there is none.
  const RoutingFile onlyDev3 = RoutingFile::FromJson(R"({"rules": [{"id": "dev3"}]})");
  EXPECT_ANY_THROW(onlyDev3.GetServerInfo(RoutingFile::Version("0"), "", false, ""));
}

}  // namespace
}  // namespace game
