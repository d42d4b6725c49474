#pragma once
#include "engine/drawing/Texture.h"
#include "engine/files/DataAsset.h"
#include "engine/widgets/Graphic.h"
#include "engine/widgets/Text.h"
#include <optional>

// Numbers whose digits are pictures.
namespace UI::NumericText {

// The pictures of one set of digits. They come to lie on one texture.
class FontSetting : public engine::DataAsset {
public:
    using Picture = engine::Ref<engine::Sprite>;

    const std::array<Picture, 10>& SpriteNum() const { return spriteNum_; }
    const Picture& SpritePeriod() const { return spritePeriod_; }
    const Picture& Sprite1000Sep() const { return sprite1000Sep_; }
    const Picture& SpriteNone() const { return spriteNone_; }
    engine::Material* Material() const { return material_; }
    engine::Vector2 TexSize() const { return texSize_; }
    float BaseFontScale() const { return baseFontScale_; }
    float DefaultSpacing() const { return defaultSpacing_; }
    float DecimalScale() const { return decimalScale_; }
    float DecimalAlign() const { return decimalAlign_; }
    bool PrecedeLeft() const { return precedeLeft_; }

    void loaded() override;
    void fields(engine::Fields& f) override;

private:
    std::array<Picture, 10> spriteNum_;
    Picture spritePeriod_, sprite1000Sep_;
    Picture spriteNone_; // in place of each digit where there is no value
    engine::Ref<engine::Material> material_;
    engine::Vector2 texSize_{1, 1};
    float baseFontScale_ = 1;
    float defaultSpacing_ = 0; // texels behind each glyph
    float decimalScale_ = 1;
    float decimalAlign_ = 0; // of decimals within the height of the others: 0 bottom … 1 top
    bool precedeLeft_ = true;
};

// One picture of a number.
struct CharaSp {
    enum class ChrMode { Int, Decimal, Period, Sep1000 };

    ChrMode Mode = ChrMode::Int;
    bool WithZeroFill = false; // a leading zero, or a separator behind one
    FontSetting::Picture Sprite;
    engine::Vector2 SpriteSize; // a digit of another size is stretched to that of the 0
    engine::Vector2 Pos;        // its centre
    float Scale = 1;
};

// Where the number stands in its rectangle, and how it is drawn.
class RootBase : public engine::Graphic {
public:
    using TextAnchor = engine::TextAlignment;

    bool forceCutoffRaycast = true; // fingers reach what lies below

    NumericText::FontSetting* FontSetting() const { return fontSetting_; }
    void setFontSetting(NumericText::FontSetting* setting);
    TextAnchor Anchor() const { return anchor_; }
    void setAnchor(TextAnchor anchor);
    bool ForceFitRect() const { return forceFitRect_; } // the rectangle follows the number
    void setForceFitRect(bool fit);
    engine::Material* OverwriteMaterial() const { return overwriteMaterial_; }
    void setOverwriteMaterial(engine::Material* material); // in place of the font's

    virtual void fitRect() = 0;
    void tryFitRect() {
        if (forceFitRect_) fitRect();
    }

    engine::Texture* mainTexture() const override;
    engine::Vector2 nativeSize() const override { return rectTransform()->size(); }
    void setMaterial(engine::Material* material) override;
    bool isHit(engine::Vector2 screen, const engine::Camera* camera) const override;
    void created() override;
    void fields(engine::Fields& f) override;

protected:
    engine::Vector2 getTextAnchorPivot() const;
    void changed() { tryFitRect(), markVertices(); }

private:
    void chooseMaterial();

    engine::Ref<NumericText::FontSetting> fontSetting_;
    TextAnchor anchor_ = TextAnchor::MiddleCentre;
    bool forceFitRect_ = false;
    engine::Ref<engine::Material> overwriteMaterial_;
};

// A number of so many digits at most. One that is too large shows all nines.
class Root : public RootBase {
public:
    void setValue(std::optional<double> value, bool isImmediate = false); // none shows placeholders
    std::optional<double> Value() const { return isNone_ ? std::nullopt : std::optional(value_); }

    void setFontScale(float scale);
    void setAdditionalSpacing(float spacing);
    void setFillZero(bool fill);
    void setUse1000Sep(bool use);
    void setDigitNum(int intDigitNum, int dcmDigitNum);
    void setOverwriteDecimalScale(bool overWrite, float value);
    void setOverwriteDecimalArrange(bool overWrite, float value);
    void setFillZeroCol(std::optional<engine::Colour> colour); // none: as the others

    float FontScale() const { return fontScale_; }
    float AdditionalSpacing() const { return additionalSpacing_; }
    bool OverwriteDcmScale() const { return overwriteDcmScale_; }
    float OverwriteDcmScaleVal() const { return overwriteDcmScaleVal_; }
    bool OverwriteDcmAlign() const { return overwriteDcmAlign_; }
    float OverwriteDcmAlignVal() const { return overwriteDcmAlignVal_; }
    int IntDigitNum() const { return intDigitNum_; }
    int DcmDigitNum() const { return dcmDigitNum_; }
    bool FillZero() const { return fillZero_; }
    bool Use1000Sep() const { return use1000Sep_; }
    std::optional<engine::Colour> FillZeroCol() const {
        return useFillZeroCol_ ? std::optional(fillZeroCol_) : std::nullopt;
    }

    void rebuildCharaSp();
    const std::vector<CharaSp>& Glyphs() const { return glyphs_; } // as they were last built, from left to right
    void fitRect() override;
    void fields(engine::Fields& f) override;

protected:
    void fillMesh(engine::MeshFill& fill) override;

private:
    static constexpr int DIGITS = 64; // integers and decimals together

    void add(CharaSp::ChrMode mode, std::optional<int> digit, bool withZeroFill);
    float place(); // sets the glyphs' scales, and gives the width

    double value_ = 0;
    bool isNone_ = false;
    float fontScale_ = 1, additionalSpacing_ = 0;
    bool overwriteDcmScale_ = false, overwriteDcmAlign_ = false;
    float overwriteDcmScaleVal_ = 1, overwriteDcmAlignVal_ = 0;
    int intDigitNum_ = 3, dcmDigitNum_ = 0;
    bool fillZero_ = false, useFillZeroCol_ = false, use1000Sep_ = false;
    engine::Colour fillZeroCol_{1, 1, 1, 1};
    std::vector<CharaSp> glyphs_;
};

}
