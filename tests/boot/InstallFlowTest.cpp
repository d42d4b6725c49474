/*
 * Runs the whole install flow against the sample server: it loads the real screen, starts Install
 * on it, answers its questions by pressing buttons and looks at what was requested and stored. The
 * test goes through the flow twice, and the second pass must find nothing left to fetch.
 */
#include "app/Configs.h"
#include "boot/Install.h"
#include "engine/Pace.h"
#include "engine/files/Bundle.h"
#include "engine/files/Preferences.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Text.h"
#include "tests/assets/AssetWorld.h"
#include "ui/controls/UIButtonEx.h"

using engine::Object;

namespace {

// The install screen with its flow, as far as the game scene.
struct InstallFlowTest : AssetWorld {
    void beginInstallation(NextInstall::InstallType type) {
        begin();
        NextInstall::setInstallType(type);
        engine::Preferences::setInt(Configs::getConnectionSettingSaveKeyName("FULL_INSTALL_SKIP_FALG_KEY"), 12);
        Object* scene = Object::createRect("Scene");
        scene->add<engine::Canvas>();
        auto screen = engine::Resources::load<Object>("jp/install/InstallScreen");
        engine::instantiate(screen.get(), scene->transform())->setName("Screen");
        engine::Object* flow = Object::create("Flow");
        // Kept inactive until installScreen_ is set, so that the flow begins only when it has its
        // screen.
        flow->setActive(false);
        engine::FieldPath field = engine::findField(*flow->add<Install>(), "installScreen_");
        field.type->refer(field.value, Object::find("Screen")->get("InstallScreen"));
        flow->setActive(true);
    }
    // The install type is static and would otherwise carry over into the next test.
    ~InstallFlowTest() override { NextInstall::setInstallType(NextInstall::InstallType::Internal); }

    static bool sees(const std::string& part) {
        for (auto* text : Object::findAll<engine::Text>())
            if (text->text().find(part) != std::string::npos) return true;
        return false;
    }
    // Waits for the question, and answers it.
    static void answer(const std::string& question, const char* button) {
        // A failed ASSERT leaves only this function, and the test itself goes on with its next
        // line.
        ASSERT_TRUE(framesUntil([&] { return sees(question) && Object::find(button); })) << question;
        EXPECT_FALSE(engine::Pace::isHurried()) << question; // she may take her time
        // The Ref turns false when the button is destroyed. Waiting for that keeps the next answer
        // from pressing the Yes of the question just answered.
        engine::Ref<UI::UIButtonEx> pressed = Object::find(button)->get<UI::UIButtonEx>();
        pressed->press();
        ASSERT_TRUE(framesUntil([&] { return !pressed; }));
    }
};

}

TEST_F(InstallFlowTest, OffersWhatIsMissingAndThenNothingMore) {
    write("files/bgm0001.bin", "a plain file");
    beginInstallation(NextInstall::InstallType::Diff);
    answer("先に、データをダウンロードしますか？", "Yes");
    // Reading the requests also empties the record, so the count below begins after the first
    // question.
    requests();
    answer("追加データ（", "Yes");
    ASSERT_TRUE(framesUntil([] { return sees("ダウンロードが終わりました。"); }));
    EXPECT_GE(requests().size(), 11u);
    EXPECT_EQ(storedText("bgm0001.bin"), "a plain file");
    EXPECT_EQ(engine::Preferences::getInt(Configs::getConnectionSettingSaveKeyName("INSTALL_TYPE_KEY")), 3);
    end();

    beginInstallation(NextInstall::InstallType::Diff);
    answer("先に、データをダウンロードしますか？", "Yes");
    ASSERT_TRUE(framesUntil([] { return sees("追加データはありません。"); }));
    // The first pass left everything up to date, so the second asks its question without a single
    // request.
    EXPECT_TRUE(requests().empty());
}
