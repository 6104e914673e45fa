/*
 * Makes the text components known to a class registry by registering each one by its type. The
 * call passes no names or settings; a component lists its own fields in its Describe method.
 * NumberText isn't in the list, because assets don't ask for it: ShowNumbers adds it to a label's
 * object in code.
 */
#include "client/toolkit/text/class_list.h"

#include "client/toolkit/text/counting_number.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/gain_text.h"
#include "client/toolkit/text/localized_string_display.h"
#include "client/toolkit/text/mixed_text.h"
#include "client/toolkit/text/player_name_display.h"
#include "client/toolkit/text/rich_text_formatter.h"
#include "client/toolkit/text/text_gradient_switcher.h"
#include "client/toolkit/text/timer_displays.h"
#include "client/toolkit/text/type_writers.h"

namespace game {

void RegisterTextWidgets(ClassRegistry& classes) {
  classes.Register<AnimatedRichTextTypeWriter>();
  classes.Register<CountdownTimer>();
  classes.Register<CountingNumber>();
  classes.Register<DynamicLocalize>();
  classes.Register<GainText>();
  classes.Register<LocalizedStringDisplay>();
  classes.Register<MixedText>();
  classes.Register<MixedTextSettings>();
  classes.Register<PlayerNameDisplay>();
  classes.Register<RichTextFormatter>();
  classes.Register<RichTextFormattingGroup>();
  classes.Register<RichTextTypeWriter>();
  classes.Register<TextGradientSwitcher>();
  classes.Register<TimeLocalizations>();
  classes.Register<TimestampDisplay>();
}

}  // namespace game
