/*
 * Keeps a term with its variables and turns them into the text of a label. The setters mark the
 * text as out of date only if something really changed, and Localize clears that mark and does the
 * work. The translation goes through the pre-processors, then the variables are filled in, each
 * through the decorators, then the post-processors run, and the result goes to the label and to
 * the signal's listeners. A language change while the component is inactive just leaves the mark,
 * and OnEnabled catches up.
 */
#include "client/toolkit/text/dynamic_localize.h"

#include <algorithm>
#include <stdexcept>

#include "base/log.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/core/guard.h"
#include "engine/text/label.h"

namespace game {
namespace {

/// Returns whether that changed the list.
bool StoreVariable(std::vector<LocalizedString::Variable>& variables, LocalizedString::Variable variable) {
  // With canonical keys, "num" and "{NUM}" are the same variable. A known one is replaced where it
  // stands, which matters because FillVariables lets a value contain the keys of later variables.
  variable.Key = CanonizeKey(variable.Key);
  const auto known = std::ranges::find(variables, variable.Key, &LocalizedString::Variable::Key);
  if (known == variables.end()) {
    variables.push_back(std::move(variable));
    return true;
  }
  if (*known == variable) return false;
  *known = std::move(variable);
  return true;
}

template <class Hooks>
bool RemoveHooksOf(const Object* owner, Hooks& hooks) {
  return std::erase_if(hooks, [&](const auto& hook) { return hook.Owner.Target() == owner; }) > 0;
}

template <class Hooks, class... Leading>
std::string RunHooks(const Hooks& hooks, std::string text, const Leading&... leading) {
  // On a copy, because a hook may add or remove others.
  for (const auto& hook : Hooks(hooks)) {
    // Each hook gets the result of the one before it, and a hook whose owner is gone is passed
    // over.
    if (hook.Owner) text = hook.Call(leading..., text);
  }
  return text;
}

}  // namespace

template <>
struct Codec<DynamicLocalize::VariableList> {
  static void Read(const YamlNode& node, DynamicLocalize::VariableList& variables, AssetReader& reader) {
    for (const YamlNode& entry : node.AsMap()) {
      // In {NUM: 3, HOUSE: house_rage}, 3 parses as a whole number and is stored as one, while
      // house_rage doesn't and becomes a term.
      if (const std::optional<int64_t> number = ParseNumber<int64_t>(entry.AsText())) {
        StoreVariable(variables, {entry.Key, *number});
      } else {
        StoreVariable(variables, {entry.Key, reader.ReadTerm(entry), true});
      }
    }
  }
};

void DynamicLocalize::Describe(Fields& fields) {
  fields.Add("term", term_);
  fields.Add("variables", variables_);
}

void DynamicLocalize::SetTerm(const std::string& term) {
  if (!term.empty() && term != term_.Key) {
    term_.Key = term;
    isOutOfDate_ = true;
  }
  // Outside the condition above, so that it also applies changes that SetLocalizedString or a
  // deferred SetVariable has left behind, even when the term stays the same.
  if (isOutOfDate_) Localize();
}

void DynamicLocalize::SetLocalizedString(const LocalizedString& text) {
  VariableList variables;
  for (const Variable& variable : text.Variables) StoreVariable(variables, variable);
  // The mark is added to, never cleared here, or a deferred change would be lost. The comparison
  // includes the order, so the same variables in another order count as a change.
  isOutOfDate_ |= variables != variables_;
  variables_ = std::move(variables);
  SetTerm(text.Term);
}

void DynamicLocalize::SetVariable(Variable variable, bool applyLocalization) {
  // Without applyLocalization the mark stays set, so several variables can be set in a row and the
  // last call makes the text once.
  isOutOfDate_ |= StoreVariable(variables_, std::move(variable));
  if (isOutOfDate_ && applyLocalization) Localize();
}

void DynamicLocalize::UnsetVariable(std::string_view key) {
  const std::string canonical = CanonizeKey(key);
  if (std::erase_if(variables_, [&](const Variable& variable) { return variable.Key == canonical; }) > 0) Localize();
}

void DynamicLocalize::AddPreProcessor(Object* owner, PostProcessor processor, bool applyLocalization) {
  preProcessors_.push_back({owner, std::move(processor)});
  if (applyLocalization) Localize();
}

void DynamicLocalize::AddPostProcessor(Object* owner, PostProcessor processor, bool applyLocalization) {
  postProcessors_.push_back({owner, std::move(processor)});
  if (applyLocalization) Localize();
}

bool DynamicLocalize::RemovePostProcessor(const Object* owner, bool applyLocalization) {
  bool wasPresent = RemoveHooksOf(owner, preProcessors_);
  // Both lists must be cleaned, so the calls are joined with |= and not with ||, which would skip
  // the second after a hit in the first.
  wasPresent |= RemoveHooksOf(owner, postProcessors_);
  if (wasPresent && applyLocalization) Localize();
  return wasPresent;
}

void DynamicLocalize::AddVariableDecorator(Object* owner, VariableDecorator decorator) {
  variableDecorators_.push_back({owner, std::move(decorator)});
}

void DynamicLocalize::RemoveVariableDecorator(const Object* owner) { RemoveHooksOf(owner, variableDecorators_); }

void DynamicLocalize::Localize() {
  // Cleared before the work, so a missing translation or a throwing processor isn't tried again at
  // each enabling, but only after the next change or call.
  isOutOfDate_ = false;
  if (term_.Key.empty()) return;
  Guard(this, "localising", [&] {
    const std::optional<std::string> translation = App::Current().GetTranslations().Translate(term_.Key);
    if (!translation) {
      // A term without variables fails silently and the label keeps its text; with variables, the
      // failure is logged.
      if (!variables_.empty()) Log::Error("[DynamicLocalize] No text for the term '{}' at {}", term_.Key, DebugName());
      return;
    }
    // Pre-processors still see keys such as {NAME}, while post-processors see the finished text.
    // The label is touched only after all of them have returned, so an exception leaves its old
    // text.
    const std::string text = RunHooks(postProcessors_, ReplaceVariables(RunHooks(preProcessors_, *translation)));
    Target().SetText(text);
    LocalizationUpdated.Raise(text);
  });
}

Label& DynamicLocalize::Target() {
  if (!target_) target_ = GetComponent<Label>();
  if (!target_) throw std::logic_error("[DynamicLocalize] Its object has no Label");
  return *target_;
}

void DynamicLocalize::OnCreated() {
  // If it got its text while it was inactive, the language may have changed since.
  isOutOfDate_ = true;
  App::Current().TranslationsChanged.Subscribe<&DynamicLocalize::OnTranslationsChanged>(this);
}

void DynamicLocalize::OnEnabled() {
  if (isOutOfDate_) Localize();
}

void DynamicLocalize::OnTranslationsChanged() {
  isOutOfDate_ = true;
  if (IsActiveAndEnabled()) Localize();
}

std::string DynamicLocalize::ReplaceVariables(const std::string& text) {
  return FillVariables(text, variables_, [this](const Variable& variable) {
    // A literal is already escaped for a rich text label when the decorators get it, so tags that
    // they put around it still work.
    return RunHooks(variableDecorators_, GetVariableText(variable, Target().IsRichText()), variable.Key);
  });
}

}  // namespace game
