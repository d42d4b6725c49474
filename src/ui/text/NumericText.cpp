/*
 * Draws a number as a row of pictures in a single mesh. When the mesh is filled, the value is
 * first turned into glyphs (digits, separators, period), then these are scaled and their widths
 * added up, and at last each gets a quad, aligned in the rectangle by the anchor. Fitting the
 * rectangle takes the same first two steps. The font setting supplies pictures and measures; its
 * digit 0 stands for all digits in size and for the whole font in texture, so nothing is drawn
 * without it.
 */
#include "ui/text/NumericText.h"
#include "core/Diagnostics.h"
#include "engine/Object.h"
#include "engine/drawing/Material.h"
#include <cmath>

COMPONENT(UI::NumericText::Root)
DATA_ASSET(UI::NumericText::FontSetting)

namespace UI::NumericText {

using engine::Sprite;
using engine::Vector2;
using Mode = CharaSp::ChrMode;

// --- font

void FontSetting::fields(engine::Fields& f) {
    f("spriteNum_", spriteNum_);
    f("spritePeriod_", spritePeriod_);
    f("sprite1000Sep_", sprite1000Sep_);
    f("spriteNone_", spriteNone_);
    f("material_", material_);
    f("texSize_", texSize_);
    f("baseFontScale_", baseFontScale_);
    f("defaultSpacing_", defaultSpacing_);
    f("decimalScale_", decimalScale_);
    f("decimalAlign_", decimalAlign_);
    f("precedeLeft_", precedeLeft_);
}

// A number is one mesh, so its pictures have to lie on one texture.
void FontSetting::loaded() {
    std::vector<Picture*> pictures;
    for (Picture& digit : spriteNum_) pictures.push_back(&digit);
    pictures.insert(pictures.end(), {&spritePeriod_, &sprite1000Sep_, &spriteNone_});
    // Empty pictures go first: they have no texture to ask for, and places[i] below must belong to
    // pictures[i].
    std::erase_if(pictures, [](const Picture* picture) { return !*picture; });
    std::vector<engine::Texture2D*> textures;
    for (const Picture* picture : pictures) textures.push_back((*picture)->texture());
    // Searches for two neighbours on different textures. If there are none, all pictures share one
    // already, or there are no pictures, and nothing has to be packed.
    if (std::adjacent_find(textures.begin(), textures.end(), std::not_equal_to()) == textures.end()) return;

    engine::Ref<engine::Texture2D> all = new engine::Texture2D(engine::Picture(1, 1), name(), true);
    all->setShared(true);
    std::vector<engine::Rect> places = all->pack(textures, 4, 1024);
    const Vector2 size(float(all->width()), float(all->height()));
    for (size_t i = 0; i < pictures.size(); i++) {
        const engine::Rect& place = places[i];
        // The packed places are fractions of the texture, while the sprite takes texels: 0.25 of a
        // width of 512 becomes 128.
        engine::Rect texels{place.x * size.x, place.y * size.y, place.width * size.x, place.height * size.y};
        engine::Ref<Sprite> sprite = new Sprite(all, texels);
        sprite->setShared(true);
        *pictures[i] = sprite;
    }
}

// --- base

void RootBase::fields(engine::Fields& f) {
    Graphic::fields(f);
    f("fontSetting_", fontSetting_);
    f("anchor_", anchor_);
    f("forceFitRect_", forceFitRect_);
    f("overwriteMaterial_", overwriteMaterial_);
    f("forceCutoffRaycast", forceCutoffRaycast);
}

void RootBase::created() {
    Graphic::created();
    chooseMaterial();
}

void RootBase::chooseMaterial() {
    engine::Material* ofFont = fontSetting_ ? fontSetting_->Material() : nullptr;
    // Calls the base class by name, since the setter of this class only warns and would leave the
    // material as it was.
    Graphic::setMaterial(overwriteMaterial_ ? overwriteMaterial_.get() : ofFont);
}

void RootBase::setFontSetting(NumericText::FontSetting* setting) {
    if (fontSetting_ == setting) return;
    fontSetting_ = setting;
    chooseMaterial();
    tryFitRect();
    markAll();
}

void RootBase::setAnchor(TextAnchor anchor) {
    if (std::exchange(anchor_, anchor) != anchor) changed();
}

void RootBase::setForceFitRect(bool fit) {
    // Switching it off leaves the rectangle at its last size, as tryFitRect then does nothing.
    if (std::exchange(forceFitRect_, fit) != fit) tryFitRect();
}

void RootBase::setOverwriteMaterial(engine::Material* material) {
    if (overwriteMaterial_ == material) return;
    overwriteMaterial_ = material;
    chooseMaterial();
}

void RootBase::setMaterial(engine::Material*) { Diagnostics::Error::warn("this setter is disabled"); }

engine::Texture* RootBase::mainTexture() const {
    // The picture of the 0 answers for the others, which loaded() has brought onto the same
    // texture. Null here also tells fitRect and fillMesh to stop before they read the size of the
    // 0.
    Sprite* zero = fontSetting_ ? fontSetting_->SpriteNum()[0].get() : nullptr;
    return zero ? zero->texture() : nullptr;
}

bool RootBase::isHit(Vector2 screen, const engine::Camera* camera) const {
    return !forceCutoffRaycast && Graphic::isHit(screen, camera);
}

Vector2 RootBase::getTextAnchorPivot() const {
    const int anchor = int(anchor_);
    if (anchor < 0 || anchor > 8) {
        Diagnostics::Error::warn("invalid anchor type:" + std::to_string(anchor));
        return {};
    }
    // The nine anchors run in rows of three from the top left. Number 5 is column 2 of row 1,
    // which gives (1, 0.5): right edge, middle height.
    return {float(anchor % 3) / 2, 1 - float(anchor / 3) / 2};
}

// --- root

void Root::fields(engine::Fields& f) {
    RootBase::fields(f);
    f("value_", value_);
    f("isNone_", isNone_);
    f("fontScale_", fontScale_);
    f("additionalSpacing_", additionalSpacing_);
    f("overwriteDcmScale_", overwriteDcmScale_);
    f("overwriteDcmScaleVal_", overwriteDcmScaleVal_);
    f("overwriteDcmAlign_", overwriteDcmAlign_);
    f("overwriteDcmAlignVal_", overwriteDcmAlignVal_);
    f("intDigitNum_", intDigitNum_);
    f("dcmDigitNum_", dcmDigitNum_);
    f("fillZero_", fillZero_);
    f("useFillZeroCol_", useFillZeroCol_);
    f("fillZeroCol_", fillZeroCol_);
    f("use1000Sep_", use1000Sep_);
}

void Root::setValue(std::optional<double> value, bool) {
    // Written as a negation so that NaN is caught too and becomes 0.
    if (value && !(*value >= 0)) {
        Diagnostics::Error::warn("value cant be minus : " + std::to_string(*value));
        value = 0;
    }
    // Compared with Value() rather than value_, because none is stored as 0 and must still differ
    // from a real 0.
    if (value == Value()) return;
    value_ = value.value_or(0);
    isNone_ = !value;
    changed();
}

void Root::setFontScale(float scale) {
    if (std::exchange(fontScale_, scale) != scale) changed();
}
void Root::setAdditionalSpacing(float spacing) {
    if (std::exchange(additionalSpacing_, spacing) != spacing) changed();
}
void Root::setFillZero(bool fill) {
    if (std::exchange(fillZero_, fill) != fill) changed();
}
void Root::setUse1000Sep(bool use) {
    if (std::exchange(use1000Sep_, use) != use) changed();
}

void Root::setDigitNum(int intDigitNum, int dcmDigitNum) {
    if (intDigitNum_ == intDigitNum && dcmDigitNum_ == dcmDigitNum) return;
    intDigitNum_ = intDigitNum;
    dcmDigitNum_ = dcmDigitNum;
    markVertices();
}

void Root::setOverwriteDecimalScale(bool overWrite, float value) {
    if (overwriteDcmScale_ == overWrite && overwriteDcmScaleVal_ == value) return;
    overwriteDcmScale_ = overWrite;
    overwriteDcmScaleVal_ = value;
    markVertices();
}

void Root::setOverwriteDecimalArrange(bool overWrite, float value) {
    if (overwriteDcmAlign_ == overWrite && overwriteDcmAlignVal_ == value) return;
    overwriteDcmAlign_ = overWrite;
    overwriteDcmAlignVal_ = value;
    markVertices();
}

void Root::setFillZeroCol(std::optional<engine::Colour> colour) {
    if (colour == FillZeroCol()) return;
    useFillZeroCol_ = colour.has_value();
    if (colour) fillZeroCol_ = *colour;
    markVertices();
}

void Root::add(Mode mode, std::optional<int> digit, bool withZeroFill) {
    const NumericText::FontSetting& font = *FontSetting();
    auto sizeOf = [](const FontSetting::Picture& picture) { return picture ? picture->size() : Vector2(); };
    CharaSp& glyph = glyphs_.emplace_back();
    glyph.Mode = mode;
    glyph.WithZeroFill = withZeroFill;
    glyph.Sprite = mode == Mode::Period    ? font.SpritePeriod()
                   : mode == Mode::Sep1000 ? font.Sprite1000Sep()
                   : digit                 ? font.SpriteNum()[size_t(*digit)]
                                           : font.SpriteNone();
    // Digits and placeholders take the size of the 0, so that the number doesn't jitter while its
    // digits change. The comparison relies on Int and Decimal standing first in ChrMode.
    glyph.SpriteSize = sizeOf(mode <= Mode::Decimal ? font.SpriteNum()[0] : glyph.Sprite);
}

// So many in front of the period and behind it, rounded.
static void readDigits(double value, int ints, int decimals, int* digits) {
    constexpr double MostExact = 1e15;
    if (decimals == 0 && value < MostExact && value == std::floor(value)) { // nearly all numbers of a battle
        uint64_t rest = uint64_t(value);
        for (int i = ints; i-- > 0; rest /= 10) digits[i] = int(rest % 10);
        // Something left over means too few places: 1234 in three places leaves 1 and becomes 999.
        if (rest > 0) std::fill_n(digits, ints, 9);
        return;
    }
    double rounding = 0.5;
    // Half of the last place shown is added, so that cutting off afterwards rounds: 0.05 for one
    // decimal.
    for (int i = 0; i < decimals; i++) rounding /= 10;
    double rest = value + rounding;
    // Moves the first digit in front of the point, from where the loop below takes one digit after
    // another. 12.34 with three integers and one decimal is 12.39 after rounding, then 0.1239, and
    // gives 0, 1, 2, 3.
    for (int i = 1; i < ints; i++) rest /= 10;
    const bool isTooLarge = rest >= 10;
    for (int i = 0; i < ints + decimals; i++) {
        // A rest that is too large is never converted to int, where it might not fit. The limits
        // here and below catch small floating point errors, which could otherwise yield a 10 or a
        // negative rest.
        digits[i] = isTooLarge ? 9 : std::min(int(rest), 9);
        rest = std::max(0., rest * 10 - digits[i] * 10);
    }
}

void Root::rebuildCharaSp() {
    glyphs_.clear();
    if (!FontSetting()) return;
    // The decimals get only what the integers leave of DIGITS, so both together fit the array.
    const int ints = std::clamp(intDigitNum_, 0, DIGITS), decimals = std::clamp(dcmDigitNum_, 0, DIGITS - ints);
    int digits[DIGITS];
    readDigits(value_, ints, decimals, digits);

    auto digit = [&](int i) { return isNone_ ? std::nullopt : std::optional(digits[i]); };
    bool isLeading = true;
    for (int i = 0; i < ints; i++) {
        // The last integer is never a leading zero, so the value 0 still shows one digit. The same
        // holds for none, which setValue stores as 0: one placeholder, or all places with
        // fillZero_.
        isLeading = isLeading && digits[i] == 0 && i < ints - 1;
        if (isLeading && !fillZero_) continue;
        add(Mode::Int, digit(i), isLeading);
        // True where a multiple of three digits follows: with seven places, behind the first (7 %
        // 3 == 1) and the fourth (4 % 3 == 1). Behind a skipped leading zero it isn't reached.
        if (use1000Sep_ && i < ints - 1 && (ints - i) % 3 == 1) add(Mode::Sep1000, {}, isLeading);
    }
    if (decimals == 0) return;
    add(Mode::Period, {}, false);
    for (int i = ints; i < ints + decimals; i++) add(Mode::Decimal, digit(i), false);
}

float Root::place() {
    const NumericText::FontSetting& font = *FontSetting();
    const float scale = fontScale_ * font.BaseFontScale();
    const float ofDecimals = overwriteDcmScale_ ? overwriteDcmScaleVal_ : font.DecimalScale();
    float width = 0;
    for (CharaSp& glyph : glyphs_) {
        glyph.Scale = glyph.Mode == Mode::Decimal ? scale * ofDecimals : scale;
        // Spacing is scaled with its glyph and counted behind the last one too; fillMesh has to
        // advance by the same amounts, or the alignment would be off.
        width += glyph.Scale * (glyph.SpriteSize.x + font.DefaultSpacing() + additionalSpacing_);
    }
    return width;
}

void Root::fitRect() {
    if (!FontSetting() || !mainTexture()) return;
    rebuildCharaSp();
    const float width = place();
    engine::RectTransform* rect = rectTransform();
    // Both anchors are brought together first, so that the size set next is the full size and not
    // an addition to a stretched one.
    rect->setAnchorMin(rect->anchorMax());
    rect->setSizeDelta({width, fontScale_ * FontSetting()->BaseFontScale() * FontSetting()->SpriteNum()[0]->size().y});
}

void Root::fillMesh(engine::MeshFill& fill) {
    fill.clear();
    if (!mainTexture()) return;
    // Built again here, since fitRect only runs when the rectangle is to follow the number.
    rebuildCharaSp();
    const NumericText::FontSetting& font = *FontSetting();
    const float width = place(), height = font.SpriteNum()[0]->size().y;
    const float scale = fontScale_ * font.BaseFontScale();
    const float decimalScale = overwriteDcmScale_ ? overwriteDcmScaleVal_ : font.DecimalScale();
    const float decimalAlign = overwriteDcmAlign_ ? overwriteDcmAlignVal_ : font.DecimalAlign();
    const engine::Rect rect = pixelAdjustedRect();
    const Vector2 pivot = getTextAnchorPivot();
    // The same relative point of number and rectangle meet. A number 60 wide in a rectangle from
    // -50 to 50 starts at -30 when centred and at -10 when on the right.
    float x = rect.x + pivot.x * rect.width - width * pivot.x;
    const float y = rect.y + pivot.y * rect.height + (0.5f - pivot.y) * scale * height;
    for (CharaSp& glyph : glyphs_) {
        const float half = glyph.Scale * (glyph.SpriteSize.x + font.DefaultSpacing() + additionalSpacing_) / 2;
        // Shift of the centre against that of a full digit, before scaling. With height 40,
        // decimals at scale 0.5 and alignment 0 go down by 10, so their lower edge meets that of
        // the integers; alignment 1 joins the upper edges. Periods and separators stand on the
        // lower edge.
        const float up = glyph.Mode == Mode::Decimal ? (1 - decimalScale) * (decimalAlign - 0.5f) * height
                                                     : (glyph.SpriteSize.y - height) / 2;
        glyph.Pos = {x + half, y + scale * up};
        x += 2 * half;
        // Left out only after x has moved on, so a digit without a picture leaves a gap of its
        // width.
        if (!glyph.Sprite) continue;
        const Vector2 size = glyph.SpriteSize * glyph.Scale;
        fill.quad({glyph.Pos.x - size.x / 2, glyph.Pos.y - size.y / 2, size.x, size.y}, glyph.Sprite->uv(),
                  engine::Colour32(glyph.WithZeroFill && useFillZeroCol_ ? fillZeroCol_ : colour()));
    }
}

}
