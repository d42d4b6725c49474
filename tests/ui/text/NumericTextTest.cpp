#include "ui/text/NumericText.h"
#include "tests/engine/Page.h"
#include "ui/GaugeBar.h"

using namespace engine;
using UI::NumericText::CharaSp;
using UI::NumericText::FontSetting;

namespace {

struct NumericTextTest : Page {
    Ref<FontSetting> font = new FontSetting;
    UI::NumericText::Root* number = nullptr;

    void SetUp() override {
        Page::SetUp();
        auto use = [&](const std::string& field, int width) {
            Ref<Texture2D> texture = new Texture2D(width, 30);
            texture->setShared(true);
            Ref<Sprite> sprite = new Sprite(texture);
            sprite->setShared(true);
            FieldPath path = findField(*font, field);
            ASSERT_TRUE(path.type->refer(path.value, sprite.get())) << field;
        };
        for (int i = 0; i < 10; i++) use("spriteNum_." + std::to_string(i), 20);
        use("spritePeriod_", 6);
        use("sprite1000Sep_", 8);
        use("spriteNone_", 20);
        font->loaded();
        number = make<UI::NumericText::Root>("number", {100, 100, 200, 50});
        number->setFontSetting(font);
    }

    void TearDown() override {
        destroyNow(font);
        Page::TearDown();
    }

    // The glyphs in their order; leading zeros as "o".
    std::string shown() {
        number->rebuildCharaSp();
        std::string text;
        for (const CharaSp& glyph : number->Glyphs()) {
            if (glyph.Mode == CharaSp::ChrMode::Period)
                text += '.';
            else if (glyph.Mode == CharaSp::ChrMode::Sep1000)
                text += ',';
            else if (glyph.Sprite == font->SpriteNone())
                text += '-';
            else
                for (int i = 0; i < 10; i++)
                    if (glyph.Sprite == font->SpriteNum()[size_t(i)])
                        text += char((glyph.WithZeroFill ? 'o' : '0') + i);
        }
        return text;
    }
};

}

TEST_F(NumericTextTest, ShowsNumbersInTheirDigits) {
    struct Case {
        std::optional<double> value;
        int ints, decimals;
        bool fillsZero, separates;
        const char* text;
    };
    for (const Case& c : std::vector<Case>{{5, 3, 0, false, false, "5"},
                                           {5, 3, 0, true, false, "oo5"},
                                           {0, 3, 0, false, false, "0"},
                                           {0.999, 1, 1, false, false, "1.0"},
                                           {1234.5, 3, 0, false, false, "999"},
                                           {1000, 3, 0, false, false, "999"},
                                           {99.6, 3, 0, false, false, "100"},
                                           {1234567, 9, 0, false, true, "1,234,567"},
                                           {1234567, 9, 0, true, true, "oo1,234,567"},
                                           {{}, 3, 2, false, false, "-.--"},
                                           {{}, 3, 0, true, false, "---"},
                                           {-5, 3, 0, false, false, "0"}}) {
        number->setDigitNum(c.ints, c.decimals);
        number->setFillZero(c.fillsZero);
        number->setUse1000Sep(c.separates);
        number->setValue(c.value);
        EXPECT_EQ(shown(), c.text);
    }
}

TEST_F(NumericTextTest, StandsAtItsAnchorOnOneTexture) {
    for (auto& digit : font->SpriteNum()) EXPECT_EQ(digit->texture(), number->mainTexture());
    number->setDigitNum(2, 0);
    number->setValue(42);
    number->setAnchor(TextAlignment::MiddleRight);
    world.frame();
    EXPECT_EQ(number->Glyphs().back().Pos.x, number->rectTransform()->rect().max().x - 10);
    number->setForceFitRect(true);
    EXPECT_EQ(number->rectTransform()->size(), Vector2(40, 30));
}

TEST_F(NumericTextTest, AGaugeIsAsLongAsItsValue) {
    auto* image = make<Image>("bar", {0, 0, 110, 20});
    auto* bar = image->object()->add<UI::GaugeBar>();
    findField(*bar, "minWidth_").type->assign(findField(*bar, "minWidth_").value, std::vector{10.f}.data());
    bar->setValue(0.25f);
    world.frame();
    EXPECT_EQ(image->rectTransform()->size(), Vector2(35, 20));
    bar->setValue(1.7f);
    EXPECT_EQ(bar->Value(), 1);
    world.frame();
    EXPECT_EQ(image->rectTransform()->size(), Vector2(110, 20));
}
