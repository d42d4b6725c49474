/*
 * Turns the bytes of a font asset into a typeface and measures text with it. Loading has two
 * steps: the outer function copies the name and bytes, since the function it returns may run after
 * the source is gone, and that second one parses them and makes the font. Measures come from the
 * regular typeface per unit of size and are scaled here; without one they are 0.
 */
#include "engine/widgets/Font.h"
#include "base/Log.h"
#include "engine/files/Bundle.h"
#include "engine/widgets/Typeface.h"

namespace engine {

// Faces are opened on the main thread, which draws their glyphs.
static const AssetKind fontKind{"font", typeid(Font), [](const AssetBytes& from) -> AssetKind::Finish {
                                    return [name = from.name,
                                            bytes = std::vector<uint8_t>(from.bytes.begin(), from.bytes.end())] {
                                        return new Font(name, Typeface::read(bytes));
                                    };
                                }};

Font::Font(std::string name, std::shared_ptr<Typeface> regular, std::shared_ptr<Typeface> bold, int size)
    : Asset(std::move(name)), regular_(std::move(regular)), bold_(std::move(bold)), size_(size) {}

Font* Font::standard() {
    static Ref<Font>* font = new Ref<Font>; // lives as long as the program
    static bool missing = false;
    // After a failed search the reference is still null, so this returns null without searching or
    // logging again.
    if (*font || missing) return *font;
    if (auto regular = Typeface::standard()) return *font = new Font("MPlus", regular, Typeface::standard(700));
    missing = true;
    base::logError("no font: neither fonts-mplus nor fonts-vlgothic is installed");
    return nullptr;
}

float Font::advance(char32_t character) const {
    // Control characters such as tabs and line breaks take no width.
    if (character < 0x20 || !regular_) return 0;
    return regular_->glyph(character).advance * float(size_);
}

float Font::lineHeight() const { return regular_ ? regular_->lineHeight() * float(size_) : 0; }

}
