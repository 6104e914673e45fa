/*
 * Tests that MethodRunner calls its callbacks once per frame, copes with changes made during the
 * calls, and leaves nothing in the scene once its list is empty. Callbacks are shared pointers, so
 * the pointer passed to Run also serves to Stop it.
 */
#include "engine/animation/method_runner.h"

#include <gtest/gtest.h>

#include <string>

#include "tests/engine/test_app.h"

namespace game {
namespace {

MethodRunner::Callback MakeCallback(std::function<void()> function) {
  return std::make_shared<std::function<void()>>(std::move(function));
}

TEST(MethodRunnerTest, CallsEachCallbackOncePerFrameWhileTheListChanges) {
  TestApp app;
  std::string trace;
  const MethodRunner::Callback second = MakeCallback([&] { trace += 'b'; });
  const MethodRunner::Callback added = MakeCallback([&] { trace += 'c'; });
  // Capturing itself by reference works because it runs only after its initialization. Frame one
  // gives "abc", as the added callback joins at once and removing this one doesn't skip the next;
  // frame two gives "bc". The empty callback is ignored.
  const MethodRunner::Callback first = MakeCallback([&] {
    trace += 'a';
    MethodRunner::Run(added);
    MethodRunner::Stop(first);
  });
  for (const MethodRunner::Callback& callback : {first, second, {}}) MethodRunner::Run(callback);
  app.Frames(2);
  EXPECT_EQ(trace, "abcbc");
}

TEST(MethodRunnerTest, ExistsOnlyWhileItHasCallbacks) {
  TestApp app;
  int calls = 0;
  const MethodRunner::Callback count = MakeCallback([&] { ++calls; });
  MethodRunner::Stop(count);
  EXPECT_FALSE(MethodRunner::IsActive());
  MethodRunner::Run(count);
  MethodRunner::Stop(count);
  EXPECT_TRUE(CurrentScene().Roots().empty());
  MethodRunner::Run(count);
  app.Frames(2);
  EXPECT_TRUE(MethodRunner::IsActive());
  EXPECT_EQ(calls, 2);
}

}  // namespace
}  // namespace game
