/*
 * Lays out a text, measures it and builds its mesh from glyphs in a shared atlas, and reveals it
 * character by character. Setters store a value and mark what must be built again; `settings`
 * gathers font, size and rectangle into the input that `TextLayout` gets for measuring and drawing
 * alike. `fillMesh` then writes one quad for each unit of the shown lines, even where nothing is
 * drawn. `TextAnimator` relies on that when it finds a character by its place in the list of
 * triangles.
 */
#include "engine/widgets/Text.h"
#include "base/Text.h"
#include "engine/Object.h"
#include "engine/Time.h"
#include "engine/widgets/GlyphAtlas.h"
#include "engine/widgets/Typeface.h"
#include <cmath>

namespace engine {

COMPONENT(Text)
COMPONENT(TextAnimator)

Text::Text() : font_(Font::standard()) {}

template <class T>
void Text::change(T& field, const T& value) {
    // An equal value costs no new layout or mesh, so setters may be called every frame.
    if (field == value) return;
    field = value;
    markLayout();
    markVertices();
}

void Text::setText(const std::string& text) { change(text_, text); }
void Text::setFontSize(int size) { change(fontSize_, size); }
void Text::setAlignment(TextAlignment alignment) { change(alignment_, alignment); }
void Text::setLineSpacing(float spacing) { change(lineSpacing_, spacing); }
void Text::setWraps(bool on) { change(wrap_, on); }
void Text::setCut(bool on) { change(cut_, on); }
void Text::setMarkup(bool on) { change(markup_, on); }
Font* Text::font() const { return font_; }
void Text::setFont(Font* font) {
    if (font == font_) return;
    font_ = font;
    markAll();
}

Texture* Text::mainTexture() const { return GlyphAtlas::asTexture(); }

TextSettings Text::settings() const {
    TextSettings settings;
    // Without a font both typefaces stay as `TextSettings` leaves them.
    if (font_) settings.regular = font_->regular(), settings.bold = font_->bold();
    settings.size = float(fontSize_);
    settings.lineSpacing = lineSpacing_;
    if (const RectTransform* rect = object() ? rectTransform() : nullptr) {
        settings.width = rect->size().x;
        settings.height = rect->size().y;
    }
    settings.wrap = wrap_;
    settings.cut = cut_;
    settings.markup = markup_;
    settings.alwaysBold = bold_;
    settings.alwaysItalic = italic_;
    return settings;
}

float Text::preferredHeight() const { return preferredHeightOf(text(), settings().width); }

float Text::preferredWidthOf(const std::string& text) const {
    TextSettings settings = this->settings();
    settings.wrap = settings.cut = false;
    // The settings are part of the key in `measure`. With the rectangle's size zeroed, a text
    // measured before is found again after the rectangle has changed.
    settings.width = settings.height = 0;
    return measure(text, settings).x;
}

float Text::preferredHeightOf(const std::string& text, float width) const {
    TextSettings settings = this->settings();
    settings.cut = false;
    // The width matters only for wrapped text; zero otherwise, so that different widths share one
    // stored measure.
    settings.width = settings.wrap ? width : 0;
    settings.height = 0;
    return measure(text, settings).y;
}

Vector2 Text::measure(const std::string& text, const TextSettings& settings) const {
    for (const Measure& known : measures_) {
        if (known.settings == settings && known.text == text) return known.size;
    }
    // Static, so its storage is used again from call to call. The next call overwrites it, so the
    // size is copied out.
    static TextLayout layout;
    layout.set(base::toUtf16(text), settings);
    // Keeps four measures at most and drops the one stored first, even if it was just used.
    if (measures_.size() >= 4) measures_.erase(measures_.begin());
    measures_.push_back({text, settings, {layout.width, layout.height}});
    return measures_.back().size;
}

std::vector<int> Text::lineStarts(const std::string& text) const {
    static TextLayout layout;
    TextSettings settings = this->settings();
    // Lines below the rectangle are wanted too, so nothing is cut.
    settings.cut = false;
    layout.set(base::toUtf16(text), settings);
    std::vector<int> starts;
    for (const TextLine& line : layout.lines) starts.push_back(line.start);
    return starts;
}

// Glyphs are drawn at the size that they have on the screen, unless the text itself is shrunk for a while.
float Text::pixelsPerUnit() const {
    Canvas* canvas = this->canvas();
    if (!canvas) return 1;
    canvas = canvas->root();
    float width = canvas->object()->rect()->size().x;
    // A canvas 800 units wide on 1600 pixels gives 2. A canvas in the world, or one without width,
    // counts one pixel for a unit.
    float pixels = canvas->mode() == CanvasMode::World || width <= 0 ? 1 : canvas->pixels().x / width;
    float above = canvas->transform()->scale().y;
    float own = above > 0 ? std::abs(transform()->scale().y) / above : 1;
    // The text's own scale, relative to the root canvas, counts only from 1 to 4. A text shrunk to
    // 0.5 keeps the glyphs of its full size, so shrinking doesn't ask the atlas for new sizes.
    return pixels * std::clamp(own, 1.f, 4.f);
}

void Text::fillMesh(MeshFill& fill) {
    if (!font_ || !font_->regular()) return;
    static TextLayout layout;
    Rect rect = pixelAdjustedRect();
    TextSettings settings = this->settings();
    layout.set(base::toUtf16(text()), settings);

    float scale = pixelsPerUnit();
    // The alignments are numbered row by row, three to a row: MiddleRight is 5, so column 2 and
    // row 1.
    int column = int(alignment_) % 3, row = int(alignment_) / 3;
    float shownHeight = layout.height;
    // When lines are cut off, the text ends where the first hidden line would begin; with no line
    // shown it has no height.
    if (layout.shownLines < int(layout.lines.size()))
        shownHeight = layout.shownLines ? layout.lines[size_t(layout.shownLines)].top : 0;
    // Rows 0, 1 and 2 put none, half or all of the spare height above the text: 40 shown in 100
    // starts 30 below the top in the middle row.
    float top = rect.y + rect.height - float(row) * 0.5f * (rect.height - shownHeight);
    size_t shownUnits = layout.shownLines ? size_t(layout.lines[size_t(layout.shownLines) - 1].end) : 0;
    fill.vertices.reserve(shownUnits * 4);
    fill.indices.reserve(shownUnits * 6);

    Colour32 own = colour();
    GlyphAtlas& atlas = GlyphAtlas::instance();
    for (int l = 0; l < layout.shownLines; ++l) {
        const TextLine& line = layout.lines[size_t(l)];
        float left = rect.x + float(column) * 0.5f * (rect.width - line.width);
        float base = top - line.top - settings.regular->ascent() * line.size;
        for (int i = line.start; i < line.end; ++i) {
            const TextUnit& unit = layout.units[size_t(i)];
            Colour32 colour = own;
            if (unit.coloured) {
                // The colour is packed with red in the lowest byte and alpha in the highest.
                Colour32 c(uint8_t(unit.colour), uint8_t(unit.colour >> 8), uint8_t(unit.colour >> 16),
                           uint8_t(unit.colour >> 24));
                // Markup replaces the colour, but the alphas are multiplied, so fading the whole
                // text fades its coloured parts too. 128 and 128 give 64.
                colour = Colour32(c.r, c.g, c.b, uint8_t(c.a * own.a / 255));
            }
            float x = left + unit.x;
            const GlyphAtlas::Place* place = nullptr;
            float s = 0;
            if (unit.character) {
                // Glyphs come in whole pixel sizes from 4 to 200, and `s` brings them back to
                // units. Size 24 at scale 1.5 asks for 36 pixels, and `s` is 24 / 36.
                int pixels = std::clamp(int(std::lround(unit.size * scale)), 4, 200);
                Typeface& face = unit.bold && settings.bold ? *settings.bold : *settings.regular;
                // The last argument is true when bold is wanted but the font has no bold typeface;
                // the regular one is used then.
                place = atlas.find(face, unit.character, pixels, unit.bold && !settings.bold);
                s = unit.size / float(pixels);
            }
            if (!place) {
                // An empty quad holds the unit's place. Without it, later characters would move up
                // in the mesh and `TextAnimator` would reveal the wrong ones.
                fill.quad({x, base, 0, 0}, {}, colour);
                continue;
            }
            Rect box{x + place->left * s, base + place->bottom * s, (place->right - place->left) * s,
                     (place->top - place->bottom) * s};
            fill.quad(box, Rect::between({place->u0, place->v0}, {place->u1, place->v1}), colour);
            if (unit.italic) {
                size_t first = fill.vertices.size() - 4;
                // Slants the quad just added by moving its corners in proportion to their height
                // above the baseline: 10 units up goes 2 to the right, and what hangs below goes
                // left.
                for (size_t k = first; k < first + 4; ++k)
                    fill.vertices[k].position.x += (fill.vertices[k].position.y - base) * 0.2f;
            }
        }
    }
}

void Text::fields(Fields& f) {
    Graphic::fields(f);
    f("text", text_);
    f("font", font_);
    f("fontSize", fontSize_);
    f("alignment", alignment_);
    f("lineSpacing", lineSpacing_);
    f("wrap", wrap_);
    f("cut", cut_);
    f("markup", markup_);
    f("bold", bold_);
    f("italic", italic_);
}

// --- reveals characters

void TextAnimator::setProgress(float progress) {
    progress = clamp01(progress);
    if (progress == progress_) return;
    progress_ = progress;
    if (Graphic* g = graphic()) g->markVertices();
}

void TextAnimator::play() {
    waited_ = 0;
    waiting_ = startDelay_ > 0;
    playing_ = !waiting_;
    // Hides the text at once, also while the start delay is still running.
    setProgress(0);
}

void TextAnimator::stop() { playing_ = waiting_ = false; }

void TextAnimator::eachUpdate() {
    if (waiting_) {
        waited_ += Time::delta();
        if (waited_ < startDelay_) return;
        waiting_ = false;
        playing_ = true;
        // The reveal starts with the next update, so the frame that ends the delay already counts
        // as playing but shows nothing yet.
        return;
    }
    if (!playing_) return;
    // Stops one update after the end is reached, so even an empty text is seen playing for a
    // frame.
    if (progress_ >= 1) return stop();
    auto* text = get<Text>();
    size_t length = text ? base::toUtf16(text->text()).size() : 0;
    // Dividing by the length makes the speed one of characters, not of the whole text: 20 units at
    // speed 1 gain 0.05 in 0.1 seconds, which is one character. An empty text is finished at once.
    setProgress(length ? progress_ + Time::delta() * speed_ * 10 / float(length) : 1);
}

void TextAnimator::changeMesh(std::vector<UiVertex>& triangles) {
    size_t units = triangles.size() / 6;
    // Counts the characters shown, with a fraction for the one now appearing. Half of 5 units is
    // 2.5: two are full, the third has half its alpha, and the last two have none.
    float shown = progress_ * float(units);
    for (size_t i = 0; i < units; ++i) {
        float alpha = clamp01(shown - float(i));
        if (alpha >= 1) continue;
        for (size_t k = i * 6; k < i * 6 + 6; ++k)
            triangles[k].colour.a = uint8_t(float(triangles[k].colour.a) * alpha);
    }
}

void TextAnimator::enabled() {
    // The base goes first; `play` then resets the progress, so the text is hidden again each time
    // it is enabled.
    MeshEffect::enabled();
    if (playOnEnable_) play();
}

void TextAnimator::fields(Fields& f) {
    f("progress", progress_);
    f("speed", speed_);
    f("startDelay", startDelay_);
    f("playOnEnable", playOnEnable_);
}

}
