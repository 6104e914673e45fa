#include "engine/graphics/shader.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <memory>
#include <optional>

#include "base/log.h"
#include "base/text.h"
#include "engine/assets/bundle.h"
#include "engine/graphics/gpu.h"

namespace game {
namespace {

constexpr size_t MAX_SHADER_KEYWORDS = 8;

/// The pieces between any of the separators, without empty ones.
std::vector<std::string_view> SplitShaderWords(std::string_view text, std::string_view separators = " \t\r") {
  std::vector<std::string_view> words;
  for (size_t start = text.find_first_not_of(separators); start != text.npos;) {
    // For the last word this is npos. `substr` then stops at the end of the text, and the next
    // search starts past it, finds nothing and ends the loop.
    const size_t end = text.find_first_of(separators, start);
    words.push_back(text.substr(start, end - start));
    start = text.find_first_not_of(separators, end);
  }
  return words;
}

void ApplyPassOption(std::string_view option, Shader::Pass* pass, const SourceLine& where) {
  using enum BlendFactor;
  // Options apply from left to right to a default state, so of two that set the same thing the
  // later one wins.
  RenderState& state = pass->State;
  const auto blend = [&](BlendFactor source, BlendFactor destination) {
    state.Source = source;
    state.Destination = destination;
  };
  // clang-format off
  if (option == "manual") pass->IsManual = true;
  else if (option == "cull=back") state.Culls = Cull::Back;
  else if (option == "cull=front") state.Culls = Cull::Front;
  else if (option == "cull=off") state.Culls = Cull::Off;
  else if (option == "blend=off") blend(One, Zero);
  else if (option == "blend=alpha") blend(SourceAlpha, OneMinusSourceAlpha);
  else if (option == "blend=premultiplied") blend(One, OneMinusSourceAlpha);
  else if (option == "blend=add") blend(One, One);
  else if (option == "blend=multiply") blend(DestinationColor, Zero);
  else if (option == "test=on") state.DepthTest = Comparison::LessOrEqual;
  else if (option == "test=off") state.DepthTest = Comparison::Always;
  else if (option == "test=behind") state.DepthTest = Comparison::Greater;
  else if (option == "write=on") state.WritesDepth = true;
  else if (option == "write=off") state.WritesDepth = false;
  else where.Fail(fmt::format("a pass has no option '{}'", option));
  // clang-format on
}

int ReadShaderQueue(std::string_view word, const SourceLine& where) {
  if (word == "background") return BACKGROUND_QUEUE;
  if (word == "opaque") return OPAQUE_QUEUE;
  if (word == "transparent") return TRANSPARENT_QUEUE;
  if (word == "overlay") return OVERLAY_QUEUE;
  const std::optional<int> number = ParseNumber<int>(word);
  if (!number) where.Fail(fmt::format("there is no queue '{}'", word));
  return *number;
}

/// Drivers differ, but all write the number of the source, which is 0, before the line: "0:12" or "0(12)".
std::optional<size_t> FindLineNumberInMessage(std::string_view message) {
  // npos is the largest value, so the minimum is whichever form was found, or the earlier of both.
  // In "ERROR: 0:12: syntax" the rest is "12: syntax", which gives 12.
  const size_t start = std::min(message.find("0:"), message.find("0("));
  if (start == message.npos) return std::nullopt;
  const std::string_view rest = message.substr(start + 2);
  return ParseNumber<size_t>(rest.substr(0, rest.find_first_not_of("0123456789")));
}

}  // namespace

Owned<Asset> Shader::Load(const AssetFile& file) {
  Owned<Shader> shader = CreateAsset<Shader>();
  shader->ReadFile(file.Holder, file.Name, file.Bytes);
  // Added only after the whole file and its includes are read, since any of them may define
  // passes.
  if (shader->passes_.empty()) shader->passes_.push_back({"Main", {}});
  return shader;
}

void Shader::ReadFile(Bundle& holder, const std::string& name, std::string_view text) {
  // Noted before the lines are read, so that a file that includes itself, directly or through
  // others, finds its name here and isn't read again.
  files_.push_back(name);
  SourceLine where{std::make_shared<const std::string>(name), 0};
  for (const std::string_view line : Split(text, '\n')) {
    ++where.Line;
    // The comment goes first, so that directives and defaults can be followed by one.
    const std::string_view code = line.substr(0, line.find("//"));
    // With quotes as separators, `#include "a.glsl"` gives two words, the second without its
    // quotes.
    const std::vector<std::string_view> words = SplitShaderWords(code, " \t\r\"");
    if (words.empty()) continue;
    if (words[0] == "#include" && words.size() == 2) {
      const Bundle::Location file = holder.Locate(words[1], where);
      // Each file is read once for a shader. Its lines land where the first include stands, so
      // what they declare is known to the lines after it.
      if (std::ranges::count(files_, file.Name) == 0)
        ReadFile(*file.Holder, file.Name, file.Holder->ReadBytes(file.Name));
    } else if (words[0] == "#pragma") {
      ReadPragma(words, where);
    } else {
      // One line goes into `code_` for one entry in `lines_`, so line n of the code comes from
      // `lines_[n - 1]`. Whatever adds to one has to add to the other. Blank lines and directives
      // add to neither.
      code_ += words[0] == "uniform" ? ReadUniform(code, where) : std::string(code);
      code_ += '\n';
      lines_.push_back(where);
    }
  }
}

void Shader::ReadPragma(const std::vector<std::string_view>& words, const SourceLine& where) {
  // With fewer than three words the kind stays empty, which leads to the error at the end. The
  // branches can therefore rely on `words[2]`.
  const std::string_view kind = words.size() > 2 ? words[1] : "";
  if (kind == "queue") {
    queue_ = ReadShaderQueue(words[2], where);
  } else if (kind == "keywords") {
    keywords_.insert(keywords_.end(), words.begin() + 2, words.end());
    keywordIds_.insert(keywordIds_.end(), words.begin() + 2, words.end());
    if (keywords_.size() > MAX_SHADER_KEYWORDS)
      where.Fail(fmt::format("a shader has at most {} keywords", MAX_SHADER_KEYWORDS));
  } else if (kind == "pass") {
    // The order of these lines is the pass number that `GetProgram` takes.
    passes_.push_back({std::string(words[2]), {}});
    for (size_t i = 3; i < words.size(); ++i) ApplyPassOption(words[i], &passes_.back(), where);
  } else {
    where.Fail("#pragma expects queue, keywords or pass, and a name");
  }
}

std::string Shader::ReadUniform(std::string_view line, const SourceLine& where) {
  const size_t equals = line.find('=');
  // Without a default, the uniform stays as it is and doesn't become a property.
  if (equals == line.npos) return std::string(line);
  const std::string_view declaration = line.substr(0, equals);
  // In "uniform vec4 _Color " the last word is the name.
  const std::string_view name = SplitShaderWords(declaration).back();
  // "vec4(1, 0, 0, 1);" becomes vec4, 1, 0, 0, 1. The type is dropped below, which leaves the
  // numbers.
  std::vector<std::string_view> values = SplitShaderWords(line.substr(equals + 1), " \t\r(),;");
  if (values.size() == 1 && values[0] == "white") {
    defaults_.SetTexture(name, nullptr);
    // The cut at the equals sign also took the semicolon, so it is put back.
    return std::string(declaration) + ';';
  }
  if (!values.empty() && values[0].starts_with("vec")) values.erase(values.begin());
  const auto isNumber = [](std::string_view value) { return ParseNumber<float>(value).has_value(); };
  if (values.empty() || values.size() > 4 || !std::ranges::all_of(values, isNumber)) {
    where.Fail("the default of a uniform is a number, a vector of numbers, or white");
  }
  // The first number fills all four components, then the others replace theirs: 0.5 becomes (0.5,
  // 0.5, 0.5, 0.5), and vec2(1, 2) becomes (1, 2, 1, 1).
  Vector4 numbers(*ParseNumber<float>(values[0]));
  for (size_t i = 1; i < values.size(); ++i) numbers[static_cast<int>(i)] = *ParseNumber<float>(values[i]);
  defaults_.SetVector(name, numbers);
  return std::string(declaration) + ';';
}

GpuProgram* Shader::GetProgram(Gpu& gpu, int pass, uint32_t keywordMask) const {
  // A variant that failed is found here too, with a null program, so it is neither compiled nor
  // logged again.
  for (const Variant& variant : variants_) {
    if (variant.Pass == pass && variant.KeywordMask == keywordMask) return variant.Program;
  }
  // The pass "Main" defines PASS_MAIN. A pass number out of range throws in `at`.
  std::string macros = "#define PASS_";
  for (const char c : passes_.at(static_cast<size_t>(pass)).Name) {
    macros += static_cast<char>(std::toupper(static_cast<unsigned char>(c)));
  }
  macros += '\n';
  for (size_t i = 0; i < keywords_.size(); ++i) {
    // A mask of 5, binary 101, defines keywords 0 and 2.
    if (keywordMask >> i & 1) macros += fmt::format("#define {}\n", keywords_[i]);
  }
  GpuProgram* program = &gpu.Compile(macros, code_);
  if (!program->Errors().empty()) {
    Log::Error("[Shader] '{}' doesn't compile.{}", Name(), LocateMessages(program->Errors()));
    program = nullptr;
  }
  variants_.push_back({pass, keywordMask, program});
  return program;
}

std::string Shader::LocateMessages(const std::string& log) const {
  std::string located;
  for (const std::string_view message : SplitShaderWords(log, "\n")) {
    // Lines count from 1, so 0 can stand for a message without a number. Such a message, or one
    // with a line beyond the code, gets the shader's name instead of a place.
    const size_t line = FindLineNumberInMessage(message).value_or(0);
    located +=
        fmt::format("\n{}: {}", line >= 1 && line <= lines_.size() ? lines_[line - 1].ToString() : Name(), message);
  }
  return located;
}

}  // namespace game
