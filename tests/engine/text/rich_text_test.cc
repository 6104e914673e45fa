/*
 * Checks how tagged text is parsed, escaped and capitalized. DescribeParsed turns a parse result
 * into one string that the tests compare: after each character come * for bold, # with the tint,
 * the size in brackets, and @ with the link's name. Text without styles therefore comes out as
 * plain text, which the tests of things that are no tags make use of.
 */
#include "engine/text/rich_text.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <string>
#include <utility>

#include "engine/text/unicode.h"

namespace game {
namespace {

/// The characters, each followed by what the tags say about it.
std::string DescribeParsed(const std::string& source, bool hasTags = true) {
  ParsedText parsed;
  parsed.Parse(source, hasTags);
  std::string text;
  for (size_t i = 0; i < parsed.Units.size();) {
    // The style has to be looked up first, as ReadCodePoint moves i on, by two units for a
    // surrogate pair.
    const TagStyle& style = parsed.Styles[parsed.Origins[i].Style];
    AppendUtf8(&text, ReadCodePoint(parsed.Units, &i));
    if (style.IsBold) text += '*';
    if (style.Tint) text += fmt::format("#{:08X}", style.Tint->Pack());
    if (style.Size > 0) text += fmt::format("({})", style.Size);
    // A link without a name leaves a bare @, so it still differs from no link, which is negative.
    if (style.Link >= 0) text += "@" + parsed.LinkIds[static_cast<size_t>(style.Link)];
  }
  return text;
}

TEST(RichTextTest, ReadsTags) {
  // Tags of one kind nest, so an inner end brings back the outer value, but different kinds may
  // cross. Sizes are held between 1 and 1000. Each byte of an encoded surrogate becomes a
  // replacement character of its own.
  const std::pair<const char*, const char*> cases[] = {
      {"a<b>b</b>c", "ab*c"},
      {"<B>a<b>b</b>c</B>d", "a*b*c*d"},
      {"<color=#FF0000>x<color=#00ff0080>y</color>z</color>.", "x#FF0000FFy#00FF0080z#FF0000FF."},
      {"<b><size=18>a</b>b</size>c", "a*(18)b(18)c"},
      {"<link=\"shop\">a</link>b<link>c", "a@shopbc@"},
      {"</b></color></size></link>a<b>b", "ab*"},
      {"<size=1e30>a<size=0>b", "a(1000)b(1)"},
      {"<lt>b>a<<b>b", "<b>a<b*"},
      {"a\r\nb\tc\x01\u2028d", "a\nb c\nd"},
      {"a\xFF\xC3z\xED\xA0\x80", "a\uFFFD\uFFFDz\uFFFD\uFFFD\uFFFD"},
  };
  for (const auto& [source, expected] : cases) EXPECT_EQ(DescribeParsed(source), expected) << source;
}

TEST(RichTextTest, ShowsWhatIsNoTag) {
  for (const char* source : {"1 < 2 > 0", "<i>a</i>", "<b", "<>", "<b=1>", "<color=red>", "<color=#12345>",
                             "<color=#-12345>", "<size=nan>", "<size=-3>", "<size=>", "<size=1e99>"}) {
    // Output equal to the source shows both that the tag stays visible and that it styles nothing.
    EXPECT_EQ(DescribeParsed(source), source);
  }
  EXPECT_EQ(DescribeParsed("<b>a<lt>", false), "<b>a<lt>");
}

TEST(RichTextTest, EscapedTextIsShownAsWrittenEvenInCapitals) {
  const std::string name = "</b><size=900><lt>";
  EXPECT_EQ(DescribeParsed(EscapeRichText(name)), name);
  // Capitalizing comes after escaping here, so the escaped form has to keep its meaning in
  // capitals.
  EXPECT_EQ(DescribeParsed(ToUpperCase(EscapeRichText(name))), ToUpperCase(name));
  EXPECT_EQ(EscapeRichText("Ashkeeper"), "Ashkeeper");
}

TEST(UnicodeTest, CountsAndCapitalizes) {
  // The units are 1 + 1 + 1 + 2 + 1: the emoji takes a surrogate pair, and the stray byte counts
  // as one.
  EXPECT_EQ(CountUtf16Units("aé细😀\xFF"), 6);
  EXPECT_EQ(ToUpperCase("straße крепость i"), "STRASSE КРЕПОСТЬ I");
  // Turkish has a dotted and a dotless i, each with its own capital; without the language, "i"
  // becomes "I" as above.
  EXPECT_EQ(ToUpperCase("iı", "tr"), "İI");
}

}  // namespace
}  // namespace game
