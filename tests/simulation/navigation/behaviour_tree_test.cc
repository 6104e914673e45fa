#include "simulation/navigation/behaviour_tree.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <string>
#include <vector>

namespace game {
namespace {

/// Follows a script with one letter for each Execute: (f)ail, (s)ucceed, (r)un, or (R)un uninterruptibly. The last
/// letter repeats. Every execution and interruption is logged.
class ScriptedNode final : public BaseNode {
 public:
  ScriptedNode(const char* name, std::string script, std::string* log)
      : BaseNode(name), script_(std::move(script)), log_(log) {}

  bool Interuptable() const override { return last_ != 'R'; }

 private:
  NodeResult DoExecute() override {
    last_ = script_.front();
    if (script_.size() > 1) script_.erase(0, 1);
    *log_ += Name() + std::string(1, last_) + ' ';
    return last_ == 'f' ? NodeResult::Failure : last_ == 's' ? NodeResult::Success : NodeResult::Running;
  }
  void DoInterrupt() override { *log_ += '!' + std::string(Name()) + ' '; }

  std::string script_;
  std::string* log_;
  char last_ = 0;
};

/// Runs a composite with three scripted children and returns the log. Each frame ends with the composite's result.
template <class Composite>
std::string Play(const std::vector<std::string>& scripts, int frames) {
  std::string log;
  ScriptedNode a("a", scripts[0], &log), b("b", scripts[1], &log), c("c", scripts[2], &log);
  Composite composite("", {&a, &b, &c});
  for (int frame = 0; frame < frames; ++frame) {
    const NodeResult result = composite.Execute();
    EXPECT_EQ(composite.IsRunning(), result == NodeResult::Running);
    log += result == NodeResult::Failure ? "= f; " : result == NodeResult::Success ? "= s; " : "= r; ";
  }
  return log;
}

TEST(BehaviourTree, SequencesGoOnWhileTheirChildrenSucceed) {
  EXPECT_EQ(Play<SequenceNode>({"s", "s", "s"}, 1), "as bs cs = s; ");
  EXPECT_EQ(Play<SequenceNode>({"s", "f", "s"}, 1), "as bf = f; ");
  EXPECT_EQ(Play<SequenceNode>({"s", "rs", "s"}, 2), "as br = r; as bs cs = s; ");
  EXPECT_EQ(Play<SequenceNode>({"sf", "s", "r"}, 3), "as bs cr = r; af !c = f; af = f; ");
  EXPECT_EQ(Play<SequenceNode>({"s", "sr", "r"}, 2), "as bs cr = r; as br !c = r; ");
}

TEST(BehaviourTree, SelectorsTakeTheFirstChildThatDoesNotFail) {
  EXPECT_EQ(Play<SelectorNode>({"f", "f", "f"}, 1), "af bf cf = f; ");
  EXPECT_EQ(Play<SelectorNode>({"s", "s", "s"}, 1), "as = s; ");
  EXPECT_EQ(Play<SelectorNode>({"f", "fs", "r"}, 2), "af bf cr = r; af bs !c = s; ");
  EXPECT_EQ(Play<SelectorNode>({"f", "rf", "r"}, 2), "af br = r; af bf cr = r; ");
}

TEST(BehaviourTree, OthersWaitForAChildThatCannotBeInterrupted) {
  EXPECT_EQ(Play<SelectorNode>({"fs", "RRf", "s"}, 3), "af bR = r; bR = r; bf as = s; ");
  EXPECT_EQ(Play<SequenceNode>({"s", "RsR", "s"}, 2), "as bR = r; bs as bR = r; ");
}

TEST(BehaviourTree, InterruptionsReachWhatRuns) {
  std::string log;
  ScriptedNode alarm("alarm", "ffs", &log), done("done", "s", &log), work("work", "r", &log);
  SequenceNode sequence("", {&done, &work});
  InvertNode invert("", &sequence);
  SelectorNode selector("", {&alarm, &invert});

  EXPECT_EQ(selector.Execute(), NodeResult::Running);
  log.clear();
  selector.Interrupt();
  selector.Interrupt();
  EXPECT_EQ(log, "!work ");
  EXPECT_FALSE(selector.IsRunning() || invert.IsRunning() || sequence.IsRunning() || work.IsRunning());

  selector.Execute();
  log.clear();
  selector.Execute();
  EXPECT_EQ(log, "alarms !work ");
}

TEST(BehaviourTree, InvertedNodesSwapSuccessAndFailure) {
  std::string log;
  ScriptedNode child("", "sfr", &log);
  InvertNode invert("", &child);
  EXPECT_EQ(invert.Execute(), NodeResult::Failure);
  EXPECT_EQ(invert.Execute(), NodeResult::Success);
  EXPECT_EQ(invert.Execute(), NodeResult::Running);
}

}  // namespace
}  // namespace game
