#include "engine/text/font.h"

#include <fmt/format.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include <hb.h>
#include <unicode/uchar.h>
#include <unicode/utf16.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <stdexcept>

#include "base/files.h"
#include "base/text.h"
#include "base/yaml.h"
#include "engine/assets/bundle.h"
#include "engine/text/unicode.h"

namespace game {
namespace {

/// Where the system and the user keep fonts, by the convention of Linux desktops.
std::vector<std::filesystem::path> ListFontFolders() {
  const char* setting = std::getenv("XDG_DATA_DIRS");
  const std::string dataFolders = fmt::format("{}:/usr/local/share:/usr/share", setting ? setting : "");
  std::vector<std::filesystem::path> folders;
  for (const std::string_view dataFolder : Split(dataFolders, ':')) {
    std::error_code missing;
    for (const auto& entry : std::filesystem::directory_iterator(dataFolder, missing)) {
      // Some packages have a folder of their own beside "fonts".
      if (entry.path().filename().string().starts_with("fonts") && entry.is_directory()) folders.push_back(entry);
    }
  }
  return folders;
}

hb_feature_t ReadFontFeature(const YamlNode& node) {
  hb_feature_t feature;
  if (!hb_feature_from_string(node.AsText().c_str(), -1, &feature)) {
    node.Fail(fmt::format("'{}' is no OpenType feature", node.AsText()));
  }
  return feature;
}

struct OutlinePen {
  Vector2 operator()(const FT_Vector* point) const { return Vector2(point->x, point->y) * Unit; }

  Outline Drawn;
  float Unit;
};

constexpr FT_Outline_Funcs OUTLINE_STEPS = {
    [](const FT_Vector* to, void* user) {
      OutlinePen& pen = *static_cast<OutlinePen*>(user);
      pen.Drawn.MoveTo(pen(to));
      return 0;
    },
    [](const FT_Vector* to, void* user) {
      OutlinePen& pen = *static_cast<OutlinePen*>(user);
      pen.Drawn.LineTo(pen(to));
      return 0;
    },
    [](const FT_Vector* control, const FT_Vector* to, void* user) {
      OutlinePen& pen = *static_cast<OutlinePen*>(user);
      pen.Drawn.CurveTo(pen(control), pen(to));
      return 0;
    },
    [](const FT_Vector* first, const FT_Vector* second, const FT_Vector* to, void* user) {
      OutlinePen& pen = *static_cast<OutlinePen*>(user);
      pen.Drawn.CurveTo(pen(first), pen(second), pen(to));
      return 0;
    },
    0,
    0,
};

}  // namespace

/// The font's file, and what HarfBuzz and FreeType make of it.
struct Font::Libraries {
  ~Libraries() {
    hb_font_destroy(Shaper);
    if (FreeType) FT_Done_FreeType(FreeType);  // closes the face too
  }

  std::string Bytes;
  hb_font_t* Shaper = nullptr;
  std::vector<hb_feature_t> Features;
  FT_Library FreeType = nullptr;
  FT_Face Face = nullptr;
};

Font::Font() = default;
Font::~Font() = default;

// The built file is the source, a zero byte, and the font's file.
std::string Font::Build(const AssetSource& source) {
  const YamlNode root = LoadYaml(source.Path());
  for (const YamlNode& entry : root.AsMap()) {
    constexpr std::string_view KEYS[] = {"file", "package", "bold", "features", "fallbacks"};
    if (std::ranges::count(KEYS, entry.Key) == 0) entry.Fail(fmt::format("a font has no '{}'", entry.Key));
  }
  const YamlNode* file = root.Find("file");
  const YamlNode* package = root.Find("package");
  if (!file || !package) root.Fail("a font needs a 'file' and a 'package'");

  for (const std::filesystem::path& folder : ListFontFolders()) {
    for (const std::filesystem::path& path : ListFiles(folder)) {
      if (path.filename() == file->AsText()) return ReadFile(source.Path()) + '\0' + ReadFile(path);
    }
  }
  file->Fail(
      fmt::format("'{}' is not among the system's fonts: install the package {}", file->AsText(), package->AsText()));
}

Owned<Asset> Font::Load(const AssetFile& file) {
  const size_t sourceSize = file.Bytes.find('\0');
  if (sourceSize == std::string::npos) throw std::runtime_error("[Font] The file holds no font.");
  const YamlNode source = ParseYaml(file.Bytes.substr(0, sourceSize), file.Name);

  Owned<Font> font = CreateAsset<Font>();
  font->id_ = static_cast<uint32_t>(std::hash<std::string>()(file.Name) + file.Bytes.size());
  font->libraries_ = std::make_unique<Libraries>();
  Libraries& libraries = *font->libraries_;
  const std::string& bytes = libraries.Bytes = file.Bytes.substr(sourceSize + 1);
  if (FT_Init_FreeType(&libraries.FreeType) != 0 ||
      FT_New_Memory_Face(libraries.FreeType, reinterpret_cast<const FT_Byte*>(bytes.data()),
                         static_cast<FT_Long>(bytes.size()), 0, &libraries.Face) != 0 ||
      !FT_IS_SCALABLE(libraries.Face)) {
    throw std::runtime_error("[Font] The file holds no font with outlines.");
  }
  hb_blob_t* blob =
      hb_blob_create(bytes.data(), static_cast<unsigned>(bytes.size()), HB_MEMORY_MODE_READONLY, nullptr, nullptr);
  hb_face_t* face = hb_face_create(blob, 0);
  libraries.Shaper = hb_font_create(face);
  hb_face_destroy(face);
  hb_blob_destroy(blob);

  font->unit_ = 1.0f / libraries.Face->units_per_EM;
  font->weight_ = hb_style_get_value(libraries.Shaper, HB_STYLE_TAG_WEIGHT);
  font->capHeight_ = font->GetInk(font->FindGlyph('H')).Max().y;

  // Optional ligatures would not follow letter spacing, nor appear letter by letter.
  libraries.Features = {{HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END}};
  if (const YamlNode* features = source.Find("features")) {
    for (const YamlNode& feature : features->AsList()) libraries.Features.push_back(ReadFontFeature(feature));
  }
  const auto link = [&](const YamlNode& name) {
    if (!name.AsText().ends_with(".font")) name.Fail(fmt::format("'{}' is no font", name.AsText()));
    const Bundle::Location location = file.Holder.Locate(name.AsText(), name.Source);
    return Link{location.Holder, location.Name, nullptr};
  };
  if (const YamlNode* bold = source.Find("bold")) font->bold_ = link(*bold);
  if (const YamlNode* fallbacks = source.Find("fallbacks")) {
    for (const YamlNode& fallback : fallbacks->AsList()) font->fallbacks_.push_back(link(fallback));
  }
  return font;
}

Font* Font::Link::Open() {
  if (!Loaded && Holder) Loaded = Holder->Load<Font>(Name);
  return Loaded.Get();
}

Font& Font::Bold() { return bold_.Open() ? *bold_.Loaded : *this; }

Font& Font::FindFontFor(std::u16string_view character, bool isBold) {
  Font& first = isBold ? Bold() : *this;
  // If no font has it with all its accents, one that has the letter will do.
  const std::u16string_view letter = character.substr(0, U16_IS_LEAD(character[0]) ? 2 : 1);
  for (const std::u16string_view wanted : {character, letter}) {
    if (first.Has(wanted)) return first;
    for (Link& fallback : fallbacks_) {
      if (Font* font = fallback.Open(); font && font->Has(wanted)) return *font;
    }
  }
  return first;
}

bool Font::Has(std::u16string_view character) const {
  for (size_t i = 0; i < character.size();) {
    const char32_t codePoint = ReadCodePoint(character, &i);
    if (FindGlyph(codePoint) == 0 &&
        !u_hasBinaryProperty(static_cast<UChar32>(codePoint), UCHAR_DEFAULT_IGNORABLE_CODE_POINT)) {
      return false;
    }
  }
  return true;
}

float Font::Shape(hb_buffer_t* buffer) const {
  const std::vector<hb_feature_t>& features = libraries_->Features;
  hb_shape(libraries_->Shaper, buffer, features.data(), static_cast<unsigned>(features.size()));
  return unit_;
}

uint16_t Font::FindGlyph(char32_t codePoint) const {
  hb_codepoint_t glyph = 0;
  hb_font_get_nominal_glyph(libraries_->Shaper, codePoint, &glyph);
  return static_cast<uint16_t>(glyph);
}

float Font::GetAdvance(uint16_t glyph) const {
  return static_cast<float>(hb_font_get_glyph_h_advance(libraries_->Shaper, glyph)) * unit_;
}

Rect Font::GetInk(uint16_t glyph) const {
  hb_glyph_extents_t extents{};
  hb_font_get_glyph_extents(libraries_->Shaper, glyph, &extents);
  const Vector2 topLeft = Vector2(extents.x_bearing, extents.y_bearing) * unit_;
  const Vector2 size = Vector2(extents.width, -extents.height) * unit_;
  return {topLeft.x, topLeft.y - size.y, size.x, size.y};
}

Outline Font::GetOutline(uint16_t glyph) {
  OutlinePen pen{{}, unit_};
  if (FT_Load_Glyph(libraries_->Face, glyph, FT_LOAD_NO_SCALE) == 0) {
    FT_Outline_Decompose(&libraries_->Face->glyph->outline, &OUTLINE_STEPS, &pen);
  }
  return std::move(pen.Drawn);
}

}  // namespace game
