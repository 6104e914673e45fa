/*
 * Turns an SVG file into a sprite in two steps. BuildSprite has rsvg-convert draw a PNG, checks
 * our attributes and returns one line of text with the border and the tiling flag, followed by the
 * PNG. LoadSprite reads those bytes back, premultiplies the colours and creates the sprite. Both
 * have to agree on the order within that line and on SVG_PIXELS_PER_UNIT.
 */
#include "engine/canvas/sprite_file.h"

#include <fmt/format.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <locale>
#include <memory>
#include <sstream>
#include <stdexcept>
#include <system_error>
#include <vector>

#include "base/files.h"
#include "base/scope_exit.h"
#include "base/text.h"
#include "base/yaml.h"
#include "engine/canvas/sprite.h"

namespace game {
namespace {

constexpr int SVG_PIXELS_PER_UNIT = 2;

/// A file without a name that takes a program's output. Unlike a pipe it never fills up.
class CapturedOutput {
 public:
  CapturedOutput() : file_(std::tmpfile()) {
    if (!file_) throw std::system_error(errno, std::generic_category(), "no temporary file");
  }
  // A copy would close the same file twice.
  CapturedOutput(const CapturedOutput&) = delete;
  CapturedOutput& operator=(const CapturedOutput&) = delete;
  ~CapturedOutput() { std::fclose(file_); }

  int Descriptor() const { return fileno(file_); }
  std::string Read() const {
    // The program writes through a duplicate that shares this file's position, so reading would
    // otherwise begin at the end.
    std::rewind(file_);
    std::string bytes;
    char block[16384];
    while (const size_t count = std::fread(block, 1, sizeof block, file_)) bytes.append(block, count);
    return bytes;
  }

 private:
  std::FILE* file_;
};

/// The line that a message of the rasteriser names, or 1.
int FindReportedLine(std::string_view message) {
  constexpr std::string_view MARK = " on line ";
  const size_t mark = message.find(MARK);
  if (mark == std::string_view::npos) return 1;
  return ParseNumber<int>(Split(message.substr(mark + MARK.size()), ' ')[0]).value_or(1);
}

/// Returns a PNG.
std::string RasterizeSvg(const std::filesystem::path& file, SourceLine where) {
  const CapturedOutput png, errors;
  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  const ScopeExit destroyActions([&] { posix_spawn_file_actions_destroy(&actions); });
  posix_spawn_file_actions_adddup2(&actions, png.Descriptor(), STDOUT_FILENO);
  posix_spawn_file_actions_adddup2(&actions, errors.Descriptor(), STDERR_FILENO);

  std::string program = "rsvg-convert", zoom = fmt::format("--zoom={}", SVG_PIXELS_PER_UNIT);
  // An absolute path can't be mistaken for an option, as a name that begins with a dash could.
  std::string path = std::filesystem::absolute(file).string();
  char* const arguments[] = {program.data(), zoom.data(), path.data(), nullptr};
  pid_t process = 0;
  // The error is returned, not left in errno.
  if (const int error = posix_spawnp(&process, arguments[0], &actions, nullptr, arguments, environ)) {
    throw std::system_error(error, std::generic_category(), "rsvg-convert can't be started");
  }
  // The start value isn't 0, so a wait that fails for another reason than a signal counts as a
  // failed run.
  int status = -1;
  while (waitpid(process, &status, 0) < 0 && errno == EINTR) continue;
  if (status == 0) return png.Read();

  const std::string messages = errors.Read();
  where.Line = FindReportedLine(messages);
  where.Fail(fmt::format("rsvg-convert failed: {}", Split(messages, '\n')[0]));
}

SpriteBorder ReadSpriteBorder(std::string_view text, Vector2 size, const SourceLine& where) {
  std::vector<float> numbers;
  // A word that isn't a number becomes -1 and fails the same check as a negative one.
  for (const std::string_view word : Split(text, ' ')) numbers.push_back(ParseNumber<float>(word).value_or(-1));
  const size_t count = numbers.size();
  if (count == 3 || count > 4 || !std::ranges::all_of(numbers, [](float number) { return number >= 0; })) {
    where.Fail("data-border takes 1, 2 or 4 numbers, none of them negative");
  }
  // The remainder repeats short lists: 26 goes to all four edges, and 10 4 becomes 10 4 10 4 for
  // left, bottom, right and top.
  const SpriteBorder border{numbers[0], numbers[1 % count], numbers[2 % count], numbers[3 % count]};
  if (border.Sum().x > size.x || border.Sum().y > size.y) where.Fail("data-border is larger than the picture");
  return border;
}

/// Reads our attributes from the root element of a well-formed SVG.
Sprite::Options ReadSpriteOptions(std::string_view svg, Vector2 size, SourceLine where) {
  Sprite::Options options;
  const size_t root = std::min(svg.find("<svg"), svg.size());
  // Kept from the start of the file, not from the root, so that the line breaks counted below give
  // lines of the file.
  const std::string_view head = svg.substr(0, svg.find('>', root));
  for (size_t start = head.find("data-", root); start != std::string_view::npos;) {
    where.Line = 1 + static_cast<int>(std::ranges::count(head.substr(0, start), '\n'));
    const std::string_view name = head.substr(start, head.find_first_of("= ", start) - start);
    const size_t open = head.find_first_of("\"'", start);
    // The closing quote has to be of the same kind as the opening one, so the value may contain
    // the other.
    const size_t close = open == std::string_view::npos ? open : head.find(head[open], open + 1);
    if (close == std::string_view::npos) break;
    const std::string_view value = head.substr(open + 1, close - open - 1);
    if (name == "data-border") {
      options.Border = ReadSpriteBorder(value, size, where);
    } else if (name == "data-repeats") {
      if (value != "true" && value != "false") where.Fail("data-repeats is true or false");
      options.Repeats = value == "true";
    } else {
      where.Fail(fmt::format("a sprite has no attribute '{}'", name));
    }
    // Goes on after the value, so that "data-" within it isn't taken for another attribute.
    start = head.find("data-", close);
  }
  return options;
}

}  // namespace

std::string BuildSprite(const AssetSource& source) {
  const SourceLine where{std::make_shared<const std::string>(source.Path().string()), 1};
  const std::string png = RasterizeSvg(source.Path(), where);
  // In canvas units, like the border that is checked against it: 192 pixels are 96 units.
  const Vector2 size = DecodePng(png).Size / SVG_PIXELS_PER_UNIT;
  const Sprite::Options options = ReadSpriteOptions(ReadFile(source.Path()), size, where);
  const SpriteBorder& border = options.Border;
  return fmt::format("{} {} {} {} {:d}\n{}", border.Left, border.Bottom, border.Right, border.Top, options.Repeats,
                     png);
}

Owned<Asset> LoadSprite(const AssetFile& file) {
  const size_t lineEnd = file.Bytes.find('\n');
  std::istringstream line(file.Bytes.substr(0, lineEnd));
  // The decimal point has to be read as it was written, whatever the program's global locale.
  line.imbue(std::locale::classic());
  Sprite::Options options{SVG_PIXELS_PER_UNIT};
  SpriteBorder& border = options.Border;
  if (!(line >> border.Left >> border.Bottom >> border.Right >> border.Top >> options.Repeats)) {
    throw std::runtime_error(fmt::format("[Sprite] '{}' is damaged.", file.Name));
  }
  Picture picture = DecodePng(std::string_view(file.Bytes).substr(lineEnd + 1));
  // A PNG's colours aren't premultiplied, but Sprite::Create needs them to be.
  Premultiply(&picture);
  return Sprite::Create(std::move(picture), options);
}

}  // namespace game
