/*
 * Checks the sandbox tools one by one: walking blends, a ring turned by dragging, figures saved by
 * name, viewer settings, a debug battle's start and a purchase. The ring gets its inner fields
 * through a Fields visitor and its drags as made-up pointer events. The purchase is played by
 * clicking on texts that the GUI has just shown, with world frames in between.
 */
#include "app/Configs.h"
#include "debug/DebugBattleStartSetting.h"
#include "debug/sandbox/CircleList.h"
#include "debug/sandbox/HomeMoveTest.h"
#include "debug/viewers/ModelSetting.h"
#include "debug/viewers/ViewerConfig.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/files/Template.h"
#include "engine/widgets/Gui.h"
#include "platform/PurchaseUtility.h"
#include "tests/engine/Page.h"
#include <cmath>
#include <gtest/gtest.h>

using namespace engine;
using namespace Sandbox::MirelViewer;

TEST(SandboxTest, ASlantedWayCountsByItsRatio) {
    World world;
    auto* model = Object::create("Model")->add<HomeMoveTestModel>();
    // The ratios apply only where both axes are in use: 0.5 when y is positive, 2 when it is
    // negative. So {1, -1} becomes {2, -2}, while straight ways stay as they are.
    model->setRatio(0.5f, 2);
    const struct {
        Vector2 way, blend;
    } cases[] = {{{1, 1}, {0.5f, 0.5f}}, {{0, 1}, {0, 1}}, {{1, -1}, {2, -2}}, {{-1, 0}, {-1, 0}}};
    for (const auto& [way, blend] : cases) {
        EXPECT_FLOAT_EQ(model->calcBlend(way.x, way.y).x, blend.x);
        EXPECT_FLOAT_EQ(model->calcBlend(way.x, way.y).y, blend.y);
    }
}

TEST(SandboxTest, ARingTurnsByDragsUpwards) {
    World world;
    Object* root = Object::create("Ring");
    // Kept inactive until the fields are filled, so that the ring starts with its items and centre
    // in place.
    root->setActive(false);
    auto* ring = root->add<CircleList>();
    struct Setter : Fields {
        std::vector<Ref<Object>> items;
        Ref<Object> centre;
        void field(const char* name, void* value, const FieldType&, const FieldNote&) override {
            // The value comes without its type, so each cast must match the type that the ring
            // declares for the field of that name.
            if (std::string_view(name) == "listItem_") *static_cast<std::vector<Ref<Object>>*>(value) = items;
            if (std::string_view(name) == "center_") *static_cast<Ref<Object>*>(value) = centre;
        }
        ~Setter() = default;
    } setter;
    for (int i = 0; i < 7; ++i) setter.items.emplace_back(Object::create("Item", root->transform()));
    setter.centre = Object::create("Centre", root->transform());
    ring->fields(setter);
    root->setActive(true);
    world.frame();
    const auto angle = [&](size_t i) {
        const Vector3 at = setter.items[i]->transform()->localPosition();
        // Radians into degrees.
        return std::atan2(at.y, at.x) * 57.29578f;
    };
    EXPECT_NEAR(angle(0), 0, 0.01f);
    // 360 / 7 is 51.43, and the part after the point is dropped.
    EXPECT_NEAR(angle(1), 51, 0.01f); // in whole degrees
    // Item 0 stands to the right of the centre and its right axis points left, back towards the
    // centre.
    EXPECT_NEAR(std::abs(setter.items[0]->transform()->right().x + 1), 0, 0.01f);

    PointerEvent event;
    event.position = {10, 10};
    ring->pointerDown(event);
    event.position = {300, 10};
    ring->drag(event);
    // 290 to the side turns nothing. The 100 upwards that follow turn the ring by 10 degrees, a
    // tenth of a degree for each unit.
    EXPECT_NEAR(angle(0), 0, 0.01f);
    event.position = {300, 110};
    ring->drag(event);
    EXPECT_NEAR(angle(0), 10, 0.01f);
}

TEST(SandboxTest, AFigureIsKeptUnderItsName) {
    ModelSetting setting;
    ModelSetting::DataSet ako, mio;
    ako.bodyId = "ako";
    mio.bodyId = "mio";
    const auto names = [&] {
        std::string all;
        for (const auto& [name, data] : setting.DataMap()) all += name + ":" + data.bodyId + " ";
        return all;
    };
    setting.save("a", ako, false);
    setting.save("b", ako, false);
    // Without the last flag a name that is taken keeps its old figure. With it the entry is
    // replaced and moves to the end.
    setting.save("a", mio, false);
    EXPECT_EQ(names(), "a:ako b:ako ");
    setting.save("a", mio, true);
    EXPECT_EQ(names(), "b:ako a:mio ");
    // An unknown name is passed over.
    setting.delete_("c");
    setting.delete_("b");
    EXPECT_EQ(names(), "a:mio ");
}

TEST(SandboxTest, TheViewerAnswersWithoutAPlayer) {
    Sandbox::MirelViewer::ConfigsParameters parameters;
    EXPECT_EQ(parameters.SleepTimeOut(), -2);
    EXPECT_EQ(parameters.Language(), "");
    parameters.setLanguage(Configs::LanguageType::DE);
    EXPECT_EQ(parameters.Language(), "de");
    EXPECT_EQ(parameters.LanguageId(), Configs::LanguageType::DE);
}

TEST(SandboxTest, ABattleOfASectionIsNeverAPreset) {
    BattleStartSetting from;
    from.isPresetBattle = true;
    from.level = {1, 2, 3, 4};
    const DebugBattleStartSetting setting(from, "section_001", 7);
    EXPECT_FALSE(setting.isPresetBattle);
    // The 7 arrives as the quest's level. std::get throws if questInfo holds another kind of
    // quest.
    EXPECT_EQ(std::get<BattleStartSetting::QuestNmlInfo>(setting.questInfo).level, 7);
    EXPECT_EQ(setting.BossRound(), 4);
}

struct StoreByHand : Page {
    void press(const std::string& text) {
        for (const Gui::Shown& shown : Gui::shown())
            if (shown.text == text) return click({shown.rect.centre().x, 1280 - shown.rect.centre().y});
        ADD_FAILURE() << text << " isn't shown";
    }
};

TEST_F(StoreByHand, APurchaseEndsWithoutItsScene) {
    Object* scene = Object::create("Store");
    scene->addComponent(*ClassInfo::find("Sandbox.PurchaseTest.PurchaseTest"));
    world.frames(2);
    // The labels must equal the scene's own: log in, ok, buy.
    press("ログイン");
    press("ok");
    press("購入");
    for (int i = 0; i < 100; ++i) world.frame();
    press("ゲーム側の処理中等..."); // it waits for a hand
    // The scene goes while the purchase is under way. The shared PurchaseUtility outlives it and
    // must finish alone, with a result that it can't know.
    destroy(scene);
    for (int i = 0; i < 10; ++i) world.frame();
    const auto& store = SocialService::PurchaseUtility::Instance();
    EXPECT_FALSE(store.IsRunning());
    EXPECT_EQ(store.ErrorState(), SocialService::PurchaseUtility::ErrorStatus::CompleteUnknown);
}
