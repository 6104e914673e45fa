/*
 * Steps text and image animations through frames of a chosen length and checks what is shown in
 * between, at the end and after an interruption. Most tests build a small scene, start an
 * animation, advance the clock with Frames and read the label or image. The sequence tests share a
 * fixture that records events in one string and sums up three typewriters in another.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/toolkit/displays/animated_progress.h"
#include "client/toolkit/text/counting_number.h"
#include "client/toolkit/text/text_gradient_switcher.h"
#include "client/toolkit/text/type_writers.h"
#include "client/toolkit/unused/animate_image_fill.h"
#include "client/toolkit/unused/playable_sequence.h"
#include "engine/canvas/image.h"
#include "tests/client/toolkit/text/text_app.h"

namespace game {
namespace {

TEST(AnimatedProgressBar, RoundsItsNumberButNotItsFill) {
  TextApp app("use: kit/progress_bar.yaml");
  // The number is rounded, with 2.5 going to 2, but the fill isn't. 9.96 and 9.94 both show 10,
  // yet just the first counts as full. A maximum of 0 leaves the fill empty but counts as full,
  // and above the maximum the fill stops at 1 while the number goes on.
  const std::tuple<float, float, const char*, float, bool> cases[] = {{9.96f, 10, "10/10", 0.996f, true},
                                                                      {9.94f, 10, "10/10", 0.994f, false},
                                                                      {2.5f, 10, "2/10", 0.25f, false},
                                                                      {3, 0, "3/0", 0, true},
                                                                      {2500, 1000, "2,500/1,000", 1, true}};
  for (const auto& [value, max, text, fill, isFull] : cases) {
    app.Get<AnimatedProgressBar>().SetProgress(value, max);
    EXPECT_EQ(app.Text("Amount"), text);
    EXPECT_FLOAT_EQ(app.Get<Image>("Fill").FillAmount(), fill);
    EXPECT_EQ(app.Subject->FindChild("Full")->IsActive(), isFull) << value;
  }
  app.SetLanguage("de");
  EXPECT_EQ(app.Text("Amount"), "2.500/1.000");
}

TEST(AnimatedProgressBar, EndsOnTheRightNumberWhenItIsInterrupted) {
  TextApp app("use: kit/progress_bar.yaml");
  auto& bar = app.Get<AnimatedProgressBar>();
  bar.SetProgressAnimated(0, 100, 100, 2);
  app.Frames(1, 0.5);
  // Setting a value directly must stop the running animation, or five seconds later it would have
  // reached 100.
  bar.SetProgress(7, 100);
  app.Frames(1, 5);
  EXPECT_EQ(app.Text("Amount"), "7/100");

  bar.SetProgressAnimated(0, 80, 100);  // still takes two seconds
  app.Frames(1, 1);
  EXPECT_EQ(app.Text("Amount"), "40/100");
  // Deactivation jumps to the target, as an inactive bar can't go on counting. An animation
  // requested while inactive ends at once for the same reason.
  app.Subject->SetActive(false);
  EXPECT_EQ(app.Text("Amount"), "80/100");
  bar.SetProgressAnimated(80, 90, 100);
  EXPECT_EQ(app.Text("Amount"), "90/100");
}

TEST(AnimateImageFill, FinishesUnlessItIsCancelled) {
  TextApp app("Image: {type: Filled}\nAnimateImageFill: {}");
  auto& fill = app.Get<AnimateImageFill>();
  fill.StartAnimation(0.2f, 1, 2);
  // One of the two seconds counts, so the fill is halfway: 0.2 + 0.8 / 2 = 0.6. Cancelling puts it
  // back to its start and doesn't count as finishing.
  app.Frames(2, 1);
  EXPECT_FLOAT_EQ(app.Get<Image>().FillAmount(), 0.6f);
  fill.CancelAnimation();
  app.Frames(3, 1);
  EXPECT_EQ(app.Get<Image>().FillAmount(), 0.2f);
  EXPECT_FALSE(fill.IsFinished);
  fill.StartAnimation(0, 1, 2);
  app.Frames(3, 1);
  EXPECT_TRUE(fill.IsFinished);
}

TEST(CountingNumber, CountsOnFromWhatItShows) {
  TextApp app("Label: {}\nCountingNumber: {duration: 1}");
  auto& number = app.Get<CountingNumber>();
  // The first number is shown at once, as there is nothing to count from.
  number.SetData(1000);
  EXPECT_EQ(app.Text(), "1,000");
  number.SetData(2000);
  app.Frames(1, 0.5);
  number.SetData(2000);  // doesn't start again
  // Counting slows down towards the end: after 0.9 of the time, 1 - 0.1 * 0.1 = 0.99 of the way is
  // done, which gives 1,990.
  app.Frames(1, 0.4);
  EXPECT_EQ(app.Text(), "1,990");
  number.SetData(0);
  EXPECT_EQ(app.Text(), "1,990");
  app.Subject->SetActive(false);
  EXPECT_EQ(app.Text(), "0");
}

TEST(TextGradientSwitcher, FollowsAClipAndIgnoresIndicesWithoutAGradient) {
  TextApp app(R"(
Label: {}
ClipPlayer: {clip: other.yaml}
TextGradientSwitcher: {textGradients: [styles/gradients/gold.yaml, styles/gradients/red.yaml]})",
              "AnimationClip: {tracks: {.: {TextGradientSwitcher.animatedGradientIndex: {linear: [[0, 0], [4, 4]]}}}}");
  auto& switcher = app.Get<TextGradientSwitcher>();
  for (const int index : {-1, 2}) switcher.SetGradientIndex(index);
  // The clip's value equals its time in seconds. At 0.8 it is truncated to index 0, and by 3.8 it
  // has passed 2 and 3, which have no gradient, so the switcher stays at 1.
  app.Frames(8, 0.1);
  EXPECT_EQ(switcher.GradientIndex(), 0);
  app.Frames(30, 0.1);
  EXPECT_EQ(switcher.GradientIndex(), 1);
}

TEST(RichTextTypeWriter, KeepsTheRestOfAFrameAndGoesOnAfterBeingHidden) {
  TextApp app("Label: {text: <b>0123456789</b>}\nRichTextTypeWriter: {delay: 1}\nAnimatedRichTextTypeWriter: {}");
  auto& writer = app.Get<RichTextTypeWriter>();
  int finishCount = 0;
  writer.Finished().Subscribe(&app, [&] { ++finishCount; });
  const auto shownAfter = [&](double seconds) {
    app.Frames(1, seconds);
    return app.Get<Label>().MaxVisibleCharacters();
  };

  writer.Play();
  writer.Stop();
  EXPECT_EQ(shownAfter(2), 0u);
  writer.Play();
  // The delay of one second ends with the first character. Two more in 0.12 seconds mean that each
  // takes over 0.04, so the fourth can come only because the rest of the previous frame is kept.
  EXPECT_EQ(shownAfter(1), 1u);
  EXPECT_EQ(shownAfter(0.12), 3u);
  EXPECT_EQ(shownAfter(0.04), 4u);
  app.Subject->SetActive(false);
  EXPECT_EQ(shownAfter(5), 4u);
  app.Subject->SetActive(true);
  app.Frames(3, 1);
  // The text has already finished by itself, so skipping must not raise Finished again.
  writer.SkipToEnd();
  EXPECT_EQ(finishCount, 1);
  EXPECT_FALSE(writer.IsPlaying());

  // Tags don't count: a quarter of ten characters is 2.5, shown as 2.
  app.Get<AnimatedRichTextTypeWriter>().SetProgress(0.25f);
  EXPECT_EQ(app.Get<Label>().MaxVisibleCharacters(), 2u);
}

class PlayableSequenceTest : public testing::Test {
 protected:
  PlayableSequenceTest() {
    sequence.CurrentPlayableChanged.Subscribe(&app, [&] { events += std::to_string(sequence.CurrentPlayableIndex()); });
    sequence.Finished().Subscribe(&app, [&] { events += "!"; });
  }

  /// For each step, "#" if all its text is shown and "." if none is, followed by ">" if it is playing.
  std::string Steps() {
    std::string steps;
    for (int i = 0; i < 3; ++i) {
      const size_t shown = sequence[i].GetComponent<Label>()->MaxVisibleCharacters();
      // The text has four characters, and any higher limit also shows all of it. A plus sign marks
      // a step that is partly shown.
      steps += shown == 0 ? "." : shown >= 4 ? "#" : "+";
      if (sequence[i].IsPlaying()) steps += ">";
    }
    return steps;
  }

  TextApp app{R"(
PlayableSequence: {playableObjects: [A, B, C]}
/A: &line {RectTransform: {}, Label: {text: abcd}, RichTextTypeWriter: {}}
/B: {<<: *line, RichTextTypeWriter: {playAutomatically: true}}
/C: *line)"};
  // Must come after app, which it is taken from while the members are initialized.
  PlayableSequence& sequence = app.Get<PlayableSequence>();
  std::string events;
};

TEST_F(PlayableSequenceTest, AdvancesOnceForEachStepThatFinishes) {
  app.Frames(3);  // B starts by itself, and has to be taken back
  EXPECT_EQ(Steps(), "...");
  sequence.Play();
  app.Frames(100);
  // At the end Next does nothing: the events hold two index changes and one finish. The sequence
  // still counts as playing, although none of its steps is.
  sequence.Next();
  EXPECT_EQ(events, "12!");
  EXPECT_EQ(Steps(), "###");
  EXPECT_TRUE(sequence.IsPlaying());
}

TEST_F(PlayableSequenceTest, JumpsWithOnlyOneStepPlaying) {
  sequence.Play();
  app.Frames(3);
  sequence.Next();
  EXPECT_EQ(Steps(), "#.>.");
  // Going back clears the later step and restarts the first. The second call has nowhere to go and
  // raises no event.
  sequence.PlayPrevious();
  sequence.PlayPrevious();
  EXPECT_EQ(Steps(), ".>..");
  sequence.SetCurrentPlayableIndex(2);
  // An index out of range is logged and changes nothing. The jump to 2 before it has completed the
  // skipped steps.
  sequence.SetCurrentPlayableIndex(3);
  EXPECT_THAT(app.TakeErrors(), testing::ElementsAre(testing::HasSubstr("at index 3")));
  EXPECT_EQ(Steps(), "##.>");
  // On the last step Next finishes the sequence, which adds the "!" before Rewind returns to 0.
  sequence.Next();
  sequence.Stop();
  sequence.Rewind();
  EXPECT_EQ(Steps(), "...");
  EXPECT_EQ(events, "102!0");
}

}  // namespace
}  // namespace game
