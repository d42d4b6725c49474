/*
 * Reads fonts through FreeType and supplies advances in ems and coverage pictures in pixels. open,
 * read and standard all build a typeface by way of `of`, which puts its own face first in faces_;
 * fallbacks stay mere paths until find needs them. The header's glyph answers from pages_ and
 * calls find only for characters not yet known. A Glyph holds an index into faces_, so raster must
 * get it from the same typeface.
 */
#include "engine/widgets/Typeface.h"
#include <cmath>
#include <cstring>
#include <ft2build.h>
#include <stdexcept>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

namespace engine {
namespace {

FT_Library library() {
    // Never closed: typefaces may outlive every static object.
    static FT_Library* library = [] {
        auto* made = new FT_Library;
        if (FT_Init_FreeType(made)) throw std::runtime_error("FreeType doesn't start");
        return made;
    }();
    return *library;
}

}

// Owns one FreeType face. A face opened from memory goes on reading `file`, so the bytes have to
// stay until the face is closed.
struct Typeface::Face {
    std::vector<uint8_t> file;
    FT_Face face = nullptr;
    int pixels = 0;

    explicit Face(std::vector<uint8_t> bytes) : file(std::move(bytes)) {
        check(FT_New_Memory_Face(library(), file.data(), FT_Long(file.size()), 0, &face));
    }
    // Of a large file only what is looked at comes into memory.
    explicit Face(const std::string& path) { check(FT_New_Face(library(), path.c_str(), 0, &face)); }
    // When this throws, the constructor hasn't finished and the destructor won't run, so the face
    // is closed here. Fonts with nothing but bitmaps are refused too, since they have no outlines
    // to scale.
    void check(FT_Error error) {
        if (!error && FT_IS_SCALABLE(face)) return;
        if (face) FT_Done_Face(face);
        throw std::runtime_error("no font that can be scaled");
    }
    ~Face() { FT_Done_Face(face); }
    // 500 units in a font with 1000 to the em are 0.5.
    float em(FT_Long units) const { return float(units) / float(face->units_per_EM); }
};

Typeface::Typeface() {
    static int last = 0;
    id_ = ++last;
}
Typeface::~Typeface() = default;

std::shared_ptr<Typeface> Typeface::open(const std::string& path, std::vector<std::string> fallbacks) {
    return of(std::make_unique<Face>(path), std::move(fallbacks));
}

std::shared_ptr<Typeface> Typeface::read(std::vector<uint8_t> file, std::vector<std::string> fallbacks) {
    return of(std::make_unique<Face>(std::move(file)), std::move(fallbacks));
}

std::shared_ptr<Typeface> Typeface::of(std::unique_ptr<Face> face, std::vector<std::string> fallbacks) {
    std::shared_ptr<Typeface> typeface(new Typeface);
    typeface->faces_.push_back(std::move(face));
    typeface->fallbacks_ = std::move(fallbacks);
    const Face& own = *typeface->faces_[0];
    typeface->ascent_ = own.em(own.face->ascender);
    // FreeType gives the descender as a negative number below the baseline. With its sign turned,
    // lineHeight is a plain sum: 880 and -120 of 1000 make 0.88 + 0.12 = 1.
    typeface->descent_ = own.em(-own.face->descender);
    return typeface;
}

std::shared_ptr<Typeface> Typeface::standard(int weight) {
    static const std::string GOTHIC = "/usr/share/fonts/truetype/vlgothic/VL-PGothic-Regular.ttf";
    // Weak, so a weight is shared while somebody holds it and opened anew after that. A failure
    // isn't remembered; the next call tries again.
    static std::unordered_map<int, std::weak_ptr<Typeface>> open;
    auto& known = open[weight];
    if (auto typeface = known.lock()) return typeface;
    const char* name = weight >= 800 ? "ExtraBold" : weight >= 600 ? "Bold" : weight >= 500 ? "Medium" : "Regular";
    std::shared_ptr<Typeface> typeface;
    try {
        typeface = Typeface::open(std::string("/usr/share/fonts/opentype/mplus/Mplus1-") + name + ".otf", {GOTHIC});
    } catch (const std::exception&) {
        try {
            typeface = Typeface::open(GOTHIC);
        } catch (const std::exception&) {
            return nullptr;
        }
    }
    known = typeface;
    return typeface;
}

const Typeface::Glyph& Typeface::find(char32_t character) {
    static const Glyph NOTHING;
    if (character >= 0x30000) return NOTHING;
    auto& page = pages_[character >> 8];
    // Pages of 256 slots are made on first use: U+3042 is slot 0x42 of page 0x30. They are never
    // moved or freed while the typeface lives, so returned references stay valid.
    if (!page) page.reset(new Slot[256]);
    Slot& slot = page[character & 255];
    // Set before the search, so that a character no face has is remembered as well.
    slot.known = true;
    for (size_t i = 0; i <= fallbacks_.size(); ++i) {
        if (i == faces_.size()) { // fallbacks are opened when a character needs them
            try {
                faces_.push_back(std::make_unique<Face>(fallbacks_[i - 1]));
            } catch (const std::exception&) {
                // A fallback that doesn't open is dropped together with those behind it. It isn't
                // tried again for later characters, and faces_[i] keeps matching fallbacks_[i -
                // 1].
                fallbacks_.resize(i - 1);
                break;
            }
        }
        const Face& face = *faces_[i];
        if (FT_UInt index = FT_Get_Char_Index(face.face, character)) {
            FT_Load_Glyph(face.face, index, FT_LOAD_NO_SCALE | FT_LOAD_IGNORE_GLOBAL_ADVANCE_WIDTH);
            slot.glyph = {face.em(face.face->glyph->metrics.horiAdvance), index, uint8_t(i)};
            return slot.glyph;
        }
    }
    // What no font has takes the room of the box that is drawn for it.
    FT_Load_Glyph(faces_[0]->face, 0, FT_LOAD_NO_SCALE);
    slot.glyph = {faces_[0]->em(faces_[0]->face->glyph->metrics.horiAdvance), 0, 0};
    return slot.glyph;
}

Typeface::Raster Typeface::raster(const Glyph& glyph, int pixels, bool embolden) {
    Face& face = *faces_[glyph.face];
    // The size belongs to the face and stays set between calls, so it is changed only when it
    // differs.
    if (face.pixels != pixels) FT_Set_Pixel_Sizes(face.face, 0, FT_UInt(pixels)), face.pixels = pixels;
    Raster raster;
    if (FT_Load_Glyph(face.face, glyph.index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP)) return raster;
    // Outlines are measured in 64ths of a pixel, so the strength is a 24th of the em: at 48 pixels
    // 128, which is 2 pixels.
    if (embolden) FT_Outline_Embolden(&face.face->glyph->outline, pixels * 64 / 24);
    if (FT_Render_Glyph(face.face->glyph, FT_RENDER_MODE_NORMAL)) return raster;
    const FT_Bitmap& bitmap = face.face->glyph->bitmap;
    raster.left = face.face->glyph->bitmap_left;
    // bitmap_top is the height of the top edge above the baseline: 10 with 12 rows puts the bottom
    // at -2.
    raster.bottom = face.face->glyph->bitmap_top - int(bitmap.rows);
    raster.width = int(bitmap.width);
    raster.height = int(bitmap.rows);
    raster.coverage.resize(size_t(raster.width) * size_t(raster.height));
    // Copied row by row from the last one, because the raster starts with the lowest row and a
    // bitmap's rows may be padded beyond their width.
    for (int y = 0; y < raster.height; ++y)
        std::memcpy(&raster.coverage[size_t(y) * size_t(raster.width)],
                    bitmap.buffer + ptrdiff_t(raster.height - 1 - y) * bitmap.pitch, size_t(raster.width));
    return raster;
}

}
