/*
 * Finds ids in the templates that tutorial.yaml doesn't define, and steps that it defines but no
 * template names. The constructor collects the defined ids with their source lines, Read()
 * compares one template at a time with them, and Finish() adds the unused steps and hands over the
 * list. The calls must come in this order, since Read() judges each reference at once.
 */
#include "client/app/tutorial_check.h"

#include <fmt/format.h>

#include <map>
#include <set>
#include <string_view>

#include "base/files.h"
#include "base/yaml.h"

namespace game {
namespace {

enum class Kind { Chapter, Step, Tip };

// Indexed by the value of Kind, so both must keep the same order.
constexpr const char* NAMES[] = {"chapter", "step", "tip"};

/// The fields of the tutorial's components that hold an id, or a list of them.
const std::map<std::string_view, Kind> REFERENCES = {
    {"chapterID", Kind::Chapter},
    {"doneChapterId", Kind::Chapter},
    {"progressChapters", Kind::Chapter},
    {"chaptersToShowExplanation", Kind::Chapter},
    {"stepID", Kind::Step},
    {"stepsIdsToDeactivate", Kind::Step},
    {"tipId", Kind::Tip},
    {"explanationTipId", Kind::Tip},
};

class TutorialCheck {
 public:
  explicit TutorialCheck(const YamlNode& tutorial) {
    for (const YamlNode& chapter : GetList(tutorial, "tutorialChapters")) {
      Enter(Kind::Chapter, chapter);
      for (const YamlNode& step : GetList(chapter, "tutorialSteps")) Enter(Kind::Step, step);
    }
    // Both lists share one kind, so a reference to a tip may be met by either.
    for (const char* list : {"ingameTips", "inspectionPhaseTips"}) {
      for (const YamlNode& tip : GetList(tutorial, list)) Enter(Kind::Tip, tip);
    }
  }

  // A field is recognized by its key alone, at any depth. A single id is checked itself, and a
  // list element by element: `stepsIdsToDeactivate: [a, b]` leads to two checks for steps. Nodes
  // with other keys are only searched further.
  void Read(const YamlNode& node) {
    if (const auto reference = REFERENCES.find(node.Key); reference != REFERENCES.end()) {
      if (node.IsScalar()) Check(reference->second, node);
      for (const YamlNode& element : node.Children) Check(reference->second, element);
    } else {
      for (const YamlNode& child : node.Children) Read(child);
    }
  }

  // To be called once, at the end, because it moves the mistakes out. Wrong references come first,
  // as they were read, and then the unused steps, sorted by id.
  std::vector<std::string> Finish() {
    for (const auto& [id, line] : lines_[Kind::Step]) {
      if (!usedSteps_.contains(id)) mistakes_.push_back(fmt::format("{}: no screen has the step '{}'", line, id));
    }
    return std::move(mistakes_);
  }

 private:
  static const std::vector<YamlNode>& GetList(const YamlNode& map, std::string_view key) {
    // A missing list counts as an empty one. It is static because the caller gets a reference,
    // which must outlive this call.
    static const std::vector<YamlNode> NOTHING;
    const YamlNode* list = map.Find(key);
    return list ? list->Children : NOTHING;
  }

  void Enter(Kind kind, const YamlNode& entry) {
    // If an id occurs twice, emplace keeps the first line. Entries without an id are left out.
    if (const YamlNode* id = entry.Find("id")) lines_[kind].emplace(id->Scalar, id->Source.ToString());
  }

  void Check(Kind kind, const YamlNode& id) {
    if (kind == Kind::Step) usedSteps_.insert(id.Scalar);
    // An empty id refers to nothing, and isn't a mistake.
    if (id.Scalar.empty() || lines_[kind].contains(id.Scalar)) return;
    mistakes_.push_back(fmt::format("{}: the tutorial has no {} '{}'", id.Source.ToString(),
                                    NAMES[static_cast<size_t>(kind)], id.Scalar));
  }

  std::map<Kind, std::map<std::string, std::string>> lines_;  // of each id
  std::set<std::string> usedSteps_;
  std::vector<std::string> mistakes_;
};

}  // namespace

std::vector<std::string> CheckTutorialReferences(const std::filesystem::path& sources) {
  TutorialCheck check(LoadYaml(sources / "tutorial.yaml"));
  for (const std::filesystem::path& file : ListFiles(sources / "assets")) {
    if (file.extension() == ".yaml") check.Read(LoadYaml(file));
  }
  return check.Finish();
}

}  // namespace game
