#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/timer_displays.h"
#include "client/toolkit/unused/localized_time_remaining.h"
#include "engine/core/stepwatch.h"
#include "engine/core/timer.h"
#include "tests/client/toolkit/text/text_app.h"

namespace game {
namespace {

using namespace std::chrono_literals;

TEST(TimeLocalizations, ChoosesTheTermByTheLargestUnit) {
  TextApp app("", "TimeLocalizations: {useTotalTime: true}");
  const auto times = app->GetAssets().Load<TimeLocalizations>("styles/time.yaml");
  const std::tuple<TimeSpan, const char*, const char*> cases[] = {
      {48h + 59min, "time_days_exact", "2d"}, {24'000h + 3h, "time_days", "1,000d 3h"},
      {2h, "time_hours_exact", "2h"},         {24h - 1ms, "time_hours", "23h 59m"},
      {60'500ms, "time_minutes_exact", "1m"}, {61s, "time_minutes", "1m 1s"},
      {59'500ms, "time_seconds", "59s"},      {59s, "time_seconds_exact", "59s"},
      {-3h, "time_seconds_exact", "0s"}};
  for (const auto& [span, term, text] : cases) {
    EXPECT_EQ(CountdownTimer::GetTranslationTerm(span), term);
    EXPECT_EQ(times->GetTranslation(span), text);
  }

  const LocalizedString totals = app->GetAssets().Load<TimeLocalizations>("other.yaml")->Translate(90min);
  EXPECT_EQ(totals,
            (LocalizedString{"time_hours", {{"{D}", 0}, {"{H}", 2}, {"{M}", 90}, {"{S}", 5400}, {"{MS}", 5'400'000}}}));
}

TEST(CountdownTimer, LocalisesOnceASecondAndIsDoneOnceForEachEnd) {
  TextApp app("use: kit/countdown.yaml");
  CountdownTimer& countdown = app.Get<CountdownTimer>();
  int doneCount = 0;
  countdown.TimerDone.Subscribe(&app, [&] { ++doneCount; });
  countdown.SetEndTime(Time().UtcNow());
  EXPECT_TRUE(app.Subject->FindChild("Expired")->IsActive());
  EXPECT_EQ(doneCount, 0);

  countdown.SetEndTime(Time().UtcNow() + 61'990ms);
  EXPECT_FALSE(app.Subject->FindChild("Expired")->IsActive());
  std::vector<std::string> texts;
  app.Get<DynamicLocalize>("Time").LocalizationUpdated.Subscribe(&app,
                                                                 [&](const auto& text) { texts.push_back(text); });
  app.Frames(190);
  EXPECT_THAT(texts, testing::ElementsAre("1m", "59s", "58s"));

  app.Frames(3, 60);
  EXPECT_EQ(doneCount, 1);
  EXPECT_FALSE(app.Subject->FindChild("Running")->IsActive());

  // A listener that sets the next end arms it again.
  countdown.TimerDone.Subscribe(&app, [&] { countdown.SetEndTime(Time().UtcNow() + 1s); });
  countdown.SetEndTime(Time().UtcNow() + 1s);
  app.Frames(2, 5);
  EXPECT_EQ(doneCount, 3);
}

TEST(TimestampDisplay, ShowsANewDatumAtOnceAndThenAges) {
  TextApp app("use: kit/labels/timestamp.yaml");
  const std::pair<TimeSpan, const char*> cases[] = {{49h, "2d 1h ago"}, {48h, "2d ago"},   {3h, "3h ago"},
                                                    {90s, "1m ago"},    {20s, "just now"}, {-1h, "just now"},
                                                    {59min, "59m ago"}};
  for (const auto& [age, text] : cases) {
    app.Get<TimestampDisplay>().SetData(Time().UtcNow() - age);
    EXPECT_EQ(app.Text(), text);
  }
  app.Frames(1, 125);
  EXPECT_EQ(app.Text(), "1h 1m ago");
}

TEST(LocalizedTimeRemaining, CountsGameTimeAndSetsEachSecondOnce) {
  TextApp app("Label: {}\nLocalizedTimeRemaining: {timeLocalizations: styles/time.yaml, onTimeSet: [SetText]}");
  auto& remaining = app.Get<LocalizedTimeRemaining>();
  remaining.StartCountdown(100);
  std::vector<std::string> texts;
  remaining.OnTimeSet.Subscribe(&app, [&](const std::string& text) { texts.push_back(text); });
  Time().SetTimeScale(0.5f);
  remaining.StartCountdown(3);
  app.Frames(20, 0.25);
  EXPECT_THAT(texts, testing::ElementsAre("3s", "2s", "1s"));
  app.Frames(20, 0.25);
  app.SetLanguage("de");
  EXPECT_THAT(texts, testing::ElementsAre("3s", "2s", "1s", "0s", "0 s"));
  EXPECT_EQ(app.Text(), "0 s");
}

TEST(Timers, FollowTheirOwnClocks) {
  TestApp app;
  Time().SetTimeScale(0.5f);
  const Timer game(2), real(2, true), none(0);
  EXPECT_TRUE(none.Expired());
  EXPECT_EQ(none.Progress(), 1);
  Stepwatch watch;
  watch.AddTime(7);
  watch.Start();
  app.Frames(1, 3);
  EXPECT_EQ(game.Remaining(), 0.5);
  EXPECT_EQ(real.Remaining(), 0);
  EXPECT_EQ(real.Progress(), 1.5);

  watch.Stop();
  app.Frames(1, 3);
  watch.AddTime(100);
  watch.Start();
  app.Frames(1, 1);
  watch.Start();
  EXPECT_EQ(watch.Elapsed(), 104);
  watch.Reset();
  app.Frames(1, 1);
  EXPECT_EQ(watch.Elapsed(), 1);
}

}  // namespace
}  // namespace game
