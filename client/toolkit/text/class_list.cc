#include "client/toolkit/text/class_list.h"

#include "client/toolkit/text/counting_number.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/gain_text.h"
#include "client/toolkit/text/localized_string_display.h"
#include "client/toolkit/text/localized_time_remaining.h"
#include "client/toolkit/text/mixed_text.h"
#include "client/toolkit/text/player_name_display.h"
#include "client/toolkit/text/rich_text_formatter.h"
#include "client/toolkit/text/text_gradient_switcher.h"
#include "client/toolkit/text/timer_displays.h"
#include "client/toolkit/text/type_writers.h"

namespace game {

void RegisterTextWidgets(ClassRegistry& classes) {
  classes.Register<AnimatedRichTextTypeWriter>("AnimatedRichTextTypeWriter");
  classes.Register<CountdownTimer>("CountdownTimer");
  classes.Register<CountingNumber>("CountingNumber");
  classes.Register<DynamicLocalize>("DynamicLocalize");
  classes.Register<GainText>("GainText");
  classes.Register<LocalizedStringDisplay>("LocalizedStringDisplay");
  classes.Register<LocalizedTimeRemaining>("LocalizedTimeRemaining");
  classes.Register<MixedText>("MixedText");
  classes.Register<MixedTextSettings>("MixedTextSettings");
  classes.Register<PlayerNameDisplay>("PlayerNameDisplay");
  classes.Register<RichTextFormatter>("RichTextFormatter");
  classes.Register<RichTextFormattingGroup>("RichTextFormattingGroup");
  classes.Register<RichTextTypeWriter>("RichTextTypeWriter");
  classes.Register<TextGradientSwitcher>("TextGradientSwitcher");
  classes.Register<TimeLocalizations>("TimeLocalizations");
  classes.Register<TimestampDisplay>("TimestampDisplay");
}

}  // namespace game
