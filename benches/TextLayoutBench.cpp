/*
 * Measures and lays out 10,000 short texts in English and Japanese with the engine's TextLayout,
 * beside HarfBuzz, which only shapes them. Both sides go through the same list in each run, and
 * they reuse one layout and one buffer for all texts.
 */
#include "benches/Bench.h"
#include "engine/widgets/TextLayout.h"
#include "engine/widgets/Typeface.h"
#include <cstdio>
#include <harfbuzz/hb.h>
#include <vector>

using namespace engine;

// Measuring and laying out short texts, beside shaping alone.
BENCH(text) {
    std::vector<std::u16string> texts;
    for (int i = 0; i < 10000; ++i) {
        std::u16string text = i % 2 ? u"攻撃力が上がる " : u"Attack power up ";
        // The number makes each text different, so that no result can serve twice: text 3 is the
        // Japanese one with 23757.
        for (char c : std::to_string(i * 7919)) text += char16_t(c);
        texts.push_back(text);
    }
    auto face = Typeface::standard();
    hb_blob_t* blob = hb_blob_create_from_file("/usr/share/fonts/opentype/mplus/Mplus1-Regular.otf");
    hb_face_t* hbFace = hb_face_create(blob, 0);
    hb_font_t* font = hb_font_create(hbFace);
    hb_buffer_t* buffer = hb_buffer_create();
    TextLayout layout;
    bench::compare("text",
                   [&] {
                       for (const auto& text : texts) {
                           TextSettings settings;
                           settings.regular = face.get();
                           settings.width = 120;
                           bench::keep(preferredWidth(text, settings));
                           layout.set(text, settings);
                           bench::keep(layout.units);
                       }
                   },
                   {{"harfbuzz", [&] {
                         for (const auto& text : texts) {
                             // Shaping has replaced the characters with glyphs, so the buffer has
                             // to be emptied before the next text.
                             hb_buffer_clear_contents(buffer);
                             hb_buffer_add_utf16(buffer, reinterpret_cast<const uint16_t*>(text.data()),
                                                 int(text.size()), 0, -1);
                             // Script and direction have to be set before shaping, and clearing
                             // the buffer has dropped them. Neighbouring texts differ in script,
                             // so they are found anew for each.
                             hb_buffer_guess_segment_properties(buffer);
                             // The value 0 turns kerning and ligatures off, and the range from 0
                             // to ~0u covers the whole text.
                             const hb_feature_t features[] = {{HB_TAG('k', 'e', 'r', 'n'), 0, 0, ~0u},
                                                              {HB_TAG('l', 'i', 'g', 'a'), 0, 0, ~0u}};
                             hb_shape(font, buffer, features, 2);
                             bench::keep(hb_buffer_get_length(buffer));
                         }
                     }}});
    hb_buffer_destroy(buffer);
    hb_font_destroy(font);
    hb_face_destroy(hbFace);
    hb_blob_destroy(blob);
}
