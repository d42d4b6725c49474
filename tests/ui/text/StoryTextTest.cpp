#include "engine/World.h"
#include "engine/widgets/Text.h"
#include "ui/text/AutoLineFeedForUITextEx.h"
#include "ui/text/CountUpFx.h"
#include "ui/text/NumericText.h"
#include "ui/text/StoryRubyPlayer.h"
#include "ui/text/StoryTextPlayer.h"
#include <gtest/gtest.h>

using namespace engine;

namespace {

struct StoryText : testing::Test {
    World world;
    Text* text = nullptr;
    UI::StoryRubyPlayer* rubies = nullptr;
    UI::StoryTextPlayer* player = nullptr;

    void SetUp() override {
        Object* object = Object::createRect("Message");
        text = object->add<Text>();
        rubies = object->add<UI::StoryRubyPlayer>();
        player = object->add<UI::StoryTextPlayer>();
        player->streamingDelaySec = 0.0165f; // a character in each frame
        world.frame();
    }
    std::string after(int frames) {
        world.frames(frames);
        return text->text();
    }
};

}

TEST_F(StoryText, WritesItselfWithColoursAndReadings) {
    std::string told;
    player->onWriting = [&](const std::string& message) { told += message + "|"; };
    player->Text("<ruby><rb>漢字</rb><rt>かんじ</rt></ruby>を<color=#ff0000ff>読む</color>人\n");
    EXPECT_EQ(player->Text(), "漢字を読む人\n");
    EXPECT_EQ(told, "漢字を読む人|");
    ASSERT_EQ(rubies->RubyObjects().size(), 1u);
    EXPECT_EQ(rubies->RubyObjects()[0].BodyLength(), 2);
    EXPECT_TRUE(rubies->RubyObjects()[0].isOpenIndex(0));
    EXPECT_EQ(after(3), "漢字を");
    EXPECT_EQ(after(1), "漢字を<color=#ff0000ff>読</color>") << "what is still to come doesn't count";
    EXPECT_EQ(after(2), "漢字を<color=#ff0000ff>読む</color>人");
}

TEST_F(StoryText, WaitsAtAReturnAndCanBeFlushed) {
    player->Text("一二\r三四五六");
    EXPECT_EQ(after(10), "一二");
    EXPECT_TRUE(player->IsPaused());
    player->flushUIText();
    EXPECT_FALSE(player->IsFlushed()) << "the player hasn't gone on yet";
    player->IsPaused(false);
    EXPECT_EQ(after(1), "一二\r三");
    player->flushUIText();
    EXPECT_EQ(text->text(), "一二\r三四五六");
    EXPECT_TRUE(player->IsFlushed());

    // Marks that don't pair leave the message readable.
    player->IsPaused(false);
    player->Text("<color=#00ff00ff>a<color=#ff0000ff>b</color>");
    world.frames(100);
    EXPECT_NE(text->text().find('b'), std::string::npos);
}

TEST_F(StoryText, LinesBreakWhereJapaneseMayBeBroken) {
    auto* breaker = text->object()->add<UI::AutoLineFeedForUITextEx>();
    std::string pieces;
    for (const std::string& piece : breaker->getWordList("価格は「1,000円」です。")) pieces += piece + "/";
    EXPECT_EQ(pieces, "価/格/は/「/1,000/円」/で/す。/");
    breaker->setEnabled(false);
}

TEST_F(StoryText, NumbersCountUp) {
    Object* object = Object::createRect("Number");
    auto* number = object->add<UI::NumericText::Root>();
    auto* effect = object->add<UI::NumericText::CountUpFx>();
    effect->setTargetValue(0, true);
    effect->setTargetValue(1000);
    world.frames(12);
    EXPECT_NEAR(number->Value().value_or(0), 500, 60);
    world.frames(13);
    EXPECT_EQ(number->Value(), 1000);
}
