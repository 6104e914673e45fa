
#include "client/platform/analytics.h"
#include "client/platform/close_engine_service.h"
#include "client/platform/links/community_functions.h"
#include "client/platform/links/link_opener.h"
#include "client/platform/reports/crash_log_reporting_service.h"
#include "client/platform/reports/memory_manager_service.h"
#include "client/platform/unused/send_analytics_event.h"
#include "tests/client/platform/platform_app.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

TEST(CrashLog, KeepsTheLastFiftyLines) {
  PlatformApp app;
  Services::Get<CrashLogReportingService>();
  for (int i = 0; i < 60; ++i) Log::Warning("line {}", i);
  app->SetPaused(true);
  const std::vector<std::string> lines = Analytics::GetLogs();
  ASSERT_EQ(lines.size(), 50);
  EXPECT_THAT(lines.front(), EndsWith(": Warning - line 11 STs: 1 "));
  EXPECT_THAT(lines.back(), EndsWith(": OnApplicationPause: True"));
  EXPECT_EQ(app.StandIns().CrashReporter.Calls().back(), "Log(" + lines.back() + ")");
}

TEST(MemoryManagerService, ReportsOnlyARunThatWasKilled) {
  PlatformApp app;
  CrashReporterStandIn& reporter = app.StandIns().CrashReporter;
  Services::Get<MemoryManagerService>();
  Analytics::Log("last words");
  for (int i = 0; i < 11; ++i) app->ReportLowMemory();
  // What a killed process leaves on the disk.
  const SettingsStore left(ListFiles(app->GetDevice().Folders().Settings).at(0));
  const std::string warnings = left.GetString("MEMORY_WARNING_LOG");
  EXPECT_EQ(std::ranges::count(warnings, '['), 9);

  const auto restart = [&](const std::optional<std::string>& logsOfKilledRun) {
    Services::ResetAll();
    if (logsOfKilledRun) app.Stored().SetString("MEMORY_WARNING_LOG", warnings);
    if (logsOfKilledRun) app.Stored().SetString("OOM_ATTACHED_LOGS", *logsOfKilledRun);
    reporter.ClearCalls();
    Services::Get<MemoryManagerService>();
    EXPECT_FALSE(app.Stored().Has("MEMORY_WARNING_LOG"));
    return reporter.Calls();
  };
  const auto exception = StartsWith("RecordException(Memory warnings after OOM");
  EXPECT_THAT(restart(std::nullopt), IsEmpty());
  EXPECT_THAT(restart(left.GetString("OOM_ATTACHED_LOGS")),
              ElementsAre(HasSubstr("logs start"), HasSubstr("last words"), HasSubstr("logs end"), exception));
  EXPECT_THAT(restart(R"({"Logs": [1)"), ElementsAre(exception));
}

TEST(AnalyticsService, AddsTheMemoryToAReport) {
  PlatformApp app;
  Services::Get<AnalyticsService>().SendMemoryReport("menu", {{"context", "old"}, {"own", "1"}});
  ASSERT_EQ(app.Sent.size(), 1);
  EXPECT_THAT(app.Sent[0].Properties,
              ElementsAre(testing::Pair("context", "menu"), testing::Key("own"),
                          testing::Pair("used_memory", testing::MatchesRegex("[1-9][0-9]{0,4}"))));
}

TEST(AnalyticsService, SendsTheEventOfAComponent) {
  PlatformApp app({{"lesson.yaml", "SendAnalyticsEvent: {eventName: lesson_read}"}});
  app.Spawn("lesson")->GetComponent<SendAnalyticsEvent>()->Execute();
  EXPECT_THAT(app.Sent, ElementsAre(PlatformApp::SentEvent{"lesson_read", {}}));
}

TEST(LinkOpener, StopsAtTheLinkThatLeavesTheGame) {
  PlatformApp app;
  SystemStandIn& system = app.StandIns().System;
  LinkOpener::TryOpenLink({"a", "b", "c"});
  LinkOpener::TryOpenLink({"ignored"});
  app.Frames(7, 0.1);
  app->SetFocus(false);
  app.Frames(20, 0.1);
  EXPECT_THAT(system.Calls(), ElementsAre("OpenLink(a)", "OpenLink(b)"));

  system.ClearCalls();
  system.Works = false;
  LinkOpener::TryOpenLink({"a", "b"});
  EXPECT_THAT(system.Calls(), ElementsAre("OpenLink(a)", "OpenLink(b)"));
}

TEST(CommunityFunctions, UseTheGamesContent) {
  PlatformApp app;
  const auto functions = SceneObject::Create("Buttons")->AddComponent<CommunityFunctions>();
  functions->RatePressed();
  functions->InvitePressed();
  EXPECT_THAT(app.StandIns().System.Calls(),
              ElementsAre(testing::MatchesRegex(R"(OpenLink\(market://details\?id=.+\))"),
                          testing::MatchesRegex(R"(Share\(.+, .+\))")));
}

TEST(CloseEngineService, LeavesNoServicesAndNoObjects) {
  PlatformApp app;
  SceneObject::Create("Kept")->KeepAcrossScenes();
  Services::Get<CloseEngineService>().CloseEngine();
  app.Frames(2);
  EXPECT_FALSE(Services::Find<ResourceManagerService>());
  EXPECT_THAT(CurrentScene().Roots(), IsEmpty());
}

}  // namespace
}  // namespace game
