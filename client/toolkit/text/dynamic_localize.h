// Shows a term's translation on the `Label` of its object, and keeps it in the current language.
//
//     Label: {style: fonts/title.yaml, size: 32}
//     DynamicLocalize: {term: army_title}
//
// A template can give it variables too, each a number or a term: `variables: {NUM: 3, HOUSE: house_rage}`.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "client/toolkit/text/localization.h"
#include "engine/core/signal.h"
#include "engine/scene/scene_component.h"

namespace game {

class Label;

/// A change takes effect at once, also on an inactive object. Setting what it has already does nothing.
///
///     label->SetVariable("NAME", player.name());   // literally, whatever the player wrote
///     label->SetVariable("NUM", 12500);            // "12,500" or "12.500"
///     label->SetVariable("HOUSE", Term{"house_rage"});
///     label->SetLocalizedString({"gift_from", {{"NAME", player.name()}, {"NUM", 3}}});
class DynamicLocalize final : public SceneComponent {
 public:
  using Variable = LocalizedString::Variable;
  using PostProcessor = std::function<std::string(const std::string& text)>;
  using VariableDecorator = std::function<std::string(const std::string& key, const std::string& replacement)>;

  /// In the order in which they were first set, and with canonical keys.
  struct VariableList : std::vector<Variable> {};

  void Describe(Fields& fields) override;

  const std::string& GetTerm() const { return term_.Key; }
  /// An empty term is ignored.
  void SetTerm(const std::string& term);
  /// Replaces the term, unless the new one is empty, and all variables.
  void SetLocalizedString(const LocalizedString& text);

  const std::vector<Variable>& Variables() const { return variables_; }
  void SetVariable(Variable variable, bool applyLocalization = true);
  /// The value is a text, a whole number, a `Term` or `Markup`.
  template <class Value>
  void SetVariable(std::string key, Value value) {
    if constexpr (std::is_same_v<Value, Term>) {
      SetVariable(Variable(std::move(key), std::move(value.Key), true));
    } else {
      SetVariable(Variable(std::move(key), std::move(value)));
    }
  }
  void UnsetVariable(std::string_view key);

  // Other components can rewrite the text and the variables. What they add ends with them.

  /// Runs on the translation before its variables are filled in, so it never sees what a player wrote.
  void AddPreProcessor(Object* owner, PostProcessor processor, bool applyLocalization);
  void AddPostProcessor(Object* owner, PostProcessor processor, bool applyLocalization);
  /// Removes the owner's processors of both kinds, and returns whether there were any.
  bool RemovePostProcessor(const Object* owner, bool applyLocalization);
  void AddVariableDecorator(Object* owner, VariableDecorator decorator);
  void RemoveVariableDecorator(const Object* owner);

  /// Makes the text anew. If the term has no translation or a processor throws, the label stays as it is.
  void Localize();
  /// Throws if its object has none.
  Label& Target();

  /// With the final text, after every localisation.
  Signal<const std::string&> LocalizationUpdated;

 private:
  template <class Function>
  struct Hook {
    Ref<Object> Owner;
    Function Call;
  };

  void OnCreated() override;
  void OnEnabled() override;
  void OnTranslationsChanged();
  std::string ReplaceVariables(const std::string& text);

  Term term_;
  VariableList variables_;
  Ref<Label> target_;
  std::vector<Hook<PostProcessor>> preProcessors_;
  std::vector<Hook<PostProcessor>> postProcessors_;
  std::vector<Hook<VariableDecorator>> variableDecorators_;
  bool isOutOfDate_ = true;
};

}  // namespace game
