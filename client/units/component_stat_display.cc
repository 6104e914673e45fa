#include "client/units/component_stat_display.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/tooltips/tooltip.h"
#include "engine/app/app.h"
#include "engine/canvas/image.h"
#include "engine/localization/number_format.h"
#include "simulation/entities/component.h"

namespace game {
namespace {

constexpr const char* DEFAULT_STAT_UNIT = "Components/statunit_default";
constexpr const char* INFINITE_VALUE = "Components/statunit_infinite";
constexpr double COUNTING_SECONDS = 0.7;

/// What the number is multiplied with, before it is shown in a format such as "0.#" or "0.##%".
double GetScale(const std::string& format) { return format.ends_with('%') ? 100 : 1; }

/// As many as the format allows and the number needs.
int CountDecimals(double value, const std::string& format) {
  auto decimals = static_cast<int>(std::ranges::count(format, '#'));
  while (decimals > 0 && std::llround(value * GetScale(format) * std::pow(10, decimals)) % 10 == 0) --decimals;
  return decimals;
}

/// By the rules of the player's language.
std::string Format(double value, const std::string& format) {
  return FormatNumber(value * GetScale(format), CountDecimals(value, format)) + (format.ends_with('%') ? "%" : "");
}

const ComponentStatBase& GetBase(const ComponentStat& stat) {
  return std::visit([](const auto& each) -> const ComponentStatBase& { return each; }, stat);
}

/// What is listed, whatever its value.
std::string GetSubject(const ComponentStat& stat) {
  const auto* component = std::get_if<ComponentStatComponent>(&stat);
  return component ? GetNameTerm(*component->Value) : GetBase(stat).NameTerm;
}

void SetVisible(const Ref<DynamicLocalize>& label, bool isVisible) {
  if (label) label->Owner().SetActive(isVisible);
}

}  // namespace

void StatStyle::Describe(Fields& fields) {
  LibraryEntry::Describe(fields);
  fields.Add("icon", Icon);
}

void ComponentStatDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("statName", statName_);
  fields.Add("descriptionTooltip", descriptionTooltip_);
  fields.Add("valueLabel", valueLabel_);
  fields.Add("nextLevelValueLabel", nextLevelValueLabel_);
  fields.Add("componentValue", componentValue_);
  fields.Add("styles", styles_);
  fields.Add("icon", icon_);
  fields.Add("grown", grown_);
}

void ComponentStatDisplay::OnDataChanged() {
  counting_.Stop();
  const ComponentStatBase& base = GetBase(data_);
  ShowHead(GetSubject(data_), base.DescriptionTerm);
  if (const auto* fixed = std::get_if<ComponentStatFixed>(&data_)) {
    ShowNumber({static_cast<double>(fixed->Value), static_cast<double>(fixed->NextValue),
                fixed->Value >= Fixed::BigNumber, fixed->ValueFormat, fixed->ValueUnitFormat},
               base.DisplayNextLevel);
  } else if (const auto* whole = std::get_if<ComponentStatInt>(&data_)) {
    ShowNumber({static_cast<double>(whole->Value), static_cast<double>(whole->NextValue), false, whole->ValueFormat,
                whole->ValueUnitFormat},
               base.DisplayNextLevel);
  } else if (const auto* text = std::get_if<ComponentStatText>(&data_)) {
    ShowText(text->Value);
  } else if (const auto* component = std::get_if<ComponentStatComponent>(&data_)) {
    ShowComponent(*component);
  }
}

void ComponentStatDisplay::ShowHead(const std::string& name, const std::string& description) {
  if (statName_) statName_->SetTerm(name);
  SetVisible(statName_, !name.empty());
  if (descriptionTooltip_) {
    descriptionTooltip_->ContentData()->TooltipHeaderTerm = {name};
    descriptionTooltip_->ContentData()->TooltipTextTerm = {description};
    descriptionTooltip_->Owner().SetActive(!description.empty());
  }
  if (!icon_) return;
  const StatStyle* style = styles_->GetEntry(name);
  icon_->SetSprite(style ? style->Icon : nullptr);
  icon_->SetEnabled(style != nullptr);
}

void ComponentStatDisplay::ShowNumber(const Number& number, bool hasNextLevel) {
  Owner().SetActive(number.Value != 0);
  const bool hasGrown = shown_ && shown_->Value != number.Value && Owner().IsActive();
  if (hasGrown) {
    grown_.Raise();
    counting_ = Start(CountTo(number, hasNextLevel));
  } else {
    WriteValue(number);
    WriteNextLevel(number, hasNextLevel);
  }
}

Routine ComponentStatDisplay::CountTo(Number number, bool hasNextLevel) {
  const double from = shown_->Value;
  const double start = Time().UnscaledTime();
  const double steps = GetScale(number.Format) * std::pow(10, CountDecimals(number.Value, number.Format));
  Number between = number;
  for (double passed = 0; passed < COUNTING_SECONDS; passed = Time().UnscaledTime() - start) {
    between.Value = std::round(std::lerp(from, number.Value, passed / COUNTING_SECONDS) * steps) / steps;
    WriteValue(between);
    co_await NextFrame();
  }
  WriteValue(number);
  WriteNextLevel(number, hasNextLevel);
}

void ComponentStatDisplay::OnCreated() {
  App::Current().TranslationsChanged.Subscribe(this, [this] {
    if (shown_) Redraw();  // decimals are written differently
  });
}

void ComponentStatDisplay::WriteValue(const Number& number) {
  shown_ = number;
  if (!valueLabel_) return;
  const std::string unit = number.Unit.empty() ? DEFAULT_STAT_UNIT : number.Unit;
  valueLabel_->SetLocalizedString({number.IsInfinite ? INFINITE_VALUE : unit,
                                   {{"ARG0", number.IsInfinite ? "" : Format(number.Value, number.Format)}}});
  SetVisible(valueLabel_, true);
}

void ComponentStatDisplay::WriteNextLevel(const Number& number, bool hasNextLevel) {
  const double gain = number.NextValue - number.Value;
  SetVisible(nextLevelValueLabel_, hasNextLevel && gain != 0);
  if (!nextLevelValueLabel_ || !hasNextLevel || gain == 0) return;
  nextLevelValueLabel_->SetLocalizedString({number.Unit.empty() ? DEFAULT_STAT_UNIT : number.Unit,
                                            {{"ARG0", (gain > 0 ? "+" : "") + Format(gain, number.Format)}}});
}

void ComponentStatDisplay::ShowText(const std::string& term) {
  Owner().SetActive(!term.empty());
  if (valueLabel_) valueLabel_->SetTerm(term);
  SetVisible(valueLabel_, true);
  SetVisible(nextLevelValueLabel_, false);
}

void ComponentStatDisplay::ShowComponent(const ComponentStatComponent& stat) {
  SetVisible(valueLabel_, false);
  SetVisible(nextLevelValueLabel_, false);
  const auto* described = ComponentAs<IComponentDescription>(stat.Value.get());
  Owner().SetActive(componentValue_ && described);
  if (!componentValue_ || !described) return;
  std::vector<ComponentStat> stats = described->GetDescription(stat.OwnerLevel, -1).ComponentStats;
  for (ComponentStat& each : stats) {
    std::visit([&](auto& row) { row.DisplayNextLevel = stat.DisplayNextLevel; }, each);
  }
  componentValue_->ShowStats(std::move(stats));
}

void ComponentStatCollectionDisplay::ShowStats(std::vector<ComponentStat> stats) {
  const bool isSameList = data_ && std::ranges::equal(*data_, stats, {}, GetSubject, GetSubject);
  List<ComponentStat> list = MakeList(std::move(stats));
  if (isSameList && Owner().IsActive()) {
    Start(UpdateData(std::move(list)));
  } else {
    SetData(std::move(list));
  }
}

}  // namespace game
