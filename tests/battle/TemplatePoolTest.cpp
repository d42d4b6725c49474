/*
 * Checks the store of ready-made enemies: a family parks copies of one template and hands them out
 * again, and the pool manager does so by name, after loading what was requested. Loading takes
 * frames, so the tests request first, wait for IsReady() and only then take copies. They tell the
 * copies apart by their parent: one from the stock has one, while one made because the stock was
 * empty has none.
 */
#include "assets/AssetDataBase.h"
#include "battle/TemplatePoolManager.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/ServiceLocator.h"
#include "core/Singleton.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "tests/Errors.h"
#include "tests/assets/AssetWorld.h"
#include "tests/tables/GameTables.h"
#include <gtest/gtest.h>

using engine::Object;

TEST(TemplateFamily, HandsOutWhatHasBeenParkedLongest) {
    engine::World world;
    Object* source = nullptr;
    {
        // What is created while this lives is a template and not a part of the running world. The
        // braces end that before the family is made.
        engine::World::MakingTemplates making;
        source = Object::create("enemy");
    }
    auto family = Common::TemplateFamily::create();
    EXPECT_EQ(family->addFreeTemplate(), nullptr);
    family->init(source);
    family->setup(2);
    Object* first = family->getReleasedTemplate();
    Object* second = family->getReleasedTemplate();
    Object* third = family->getReleasedTemplate(); // none was left
    EXPECT_EQ(third->parent(), nullptr);
    EXPECT_EQ(first->name(), "enemy");
    // Takes the copy away from its parent and moves it, so that the position found at the next
    // handing out shows that it was reset.
    first->transform()->setParent(nullptr, false);
    first->transform()->setLocalPosition({1, 2, 3});

    EXPECT_TRUE(family->releaseTemplate(first));
    EXPECT_TRUE(family->releaseTemplate(first)); // changes nothing: nobody else gets it, too
    EXPECT_TRUE(family->releaseTemplate(second));
    // The source is what copies are made from, not one of them, so it can't be parked.
    EXPECT_FALSE(family->releaseTemplate(source));
    EXPECT_FALSE(first->isActive());
    EXPECT_EQ(family->getReleasedTemplate(), first);
    EXPECT_TRUE(first->isActive());
    EXPECT_EQ(first->transform()->localPosition(), engine::Vector3());
    EXPECT_EQ(family->getReleasedTemplate(), second);
    // Both parked copies are out, so this has to be a new one.
    EXPECT_NE(family->getReleasedTemplate(), first);

    // A Ref turns null when its object is destroyed; `first` itself would only dangle. Copies go
    // with their family, even those handed out, but the source doesn't and is destroyed below.
    engine::Ref<Object> copy = first;
    engine::destroyNow(family->object());
    world.frame();
    EXPECT_FALSE(copy);
    engine::destroyNow(source);
}

const AssetWorld::Brought enemies[] = {{"bundles/ene1001/ene1001.template", "ene1001\n"},
                                       {"bundles/ene1002/ene1002.template", "ene1002\n"}};

struct TemplatePool : AssetWorld {
    TemplatePool() {
        begin();
        run(Singleton<IO::AssetDataBase>::Instance()->setupDefaultAsync());
    }
    ~TemplatePool() override { end(); }
};

TEST_F(TemplatePool, IsReadyWhenTheLastRequestIsDone) {
    auto pool = ServiceLocator<Common::TemplatePoolManager>::Instance();
    EXPECT_FALSE(pool->IsReady());
    pool->requestPreloadTemplate("ene1001", 2);
    pool->requestPreloadTemplate({{"ene1001", 1}, {"ene1002", 1}});
    pool->requestPreloadTemplate("", 1);
    EXPECT_FALSE(pool->IsReady());
    ASSERT_TRUE(framesUntil([&] { return pool->IsReady(); }));
    EXPECT_TRUE(pool->isLoadedTemplate("ene1002"));
    // A name that was never requested gives null; nothing is loaded on the spot.
    EXPECT_EQ(pool->staticInstantiate("ene1003"), nullptr);
    // Requests for the same name add up: 2 and 1 make three copies in stock, and the fourth is
    // made when it is asked for.
    for (int i = 0; i < 3; i++) EXPECT_NE(pool->staticInstantiate("ene1001")->parent(), nullptr);
    engine::Ref<Object> fourth = pool->staticInstantiate("ene1001");
    EXPECT_EQ(fourth->parent(), nullptr);
    // The extra copy is taken back like the others. From then on the pool owns it, so it is gone,
    // too, after unloadAllTemplate().
    EXPECT_TRUE(pool->releaseTemplate(fourth));

    pool->requestPreloadTemplate("ene1002", 1);
    // The open request must not keep the pool waiting for good: it still has to become ready.
    pool->unloadAllTemplate(); // while it is being prepared
    EXPECT_FALSE(pool->isLoadedTemplate("ene1001"));
    ASSERT_TRUE(framesUntil([&] { return pool->IsReady(); }));
    EXPECT_FALSE(fourth);
}

TEST_F(TemplatePool, KeepsWhatIsAskedForAgain) {
    auto pool = ServiceLocator<Common::TemplatePoolManager>::Instance();
    pool->requestPreloadTemplate({{"ene1001", 2}, {"ene1002", 1}});
    ASSERT_TRUE(framesUntil([&] { return pool->IsReady(); }));
    const engine::Ref<Object> used = pool->staticInstantiate("ene1001"), other = pool->staticInstantiate("ene1002");
    const engine::Ref<Object> parked = pool->staticInstantiate("ene1001");
    pool->releaseTemplate(parked);

    // Copies that are in use are lost with this. Parked ones stay if their template is requested
    // again before the pool is ready: ene1001 is, so `parked` survives, while ene1002 goes
    // altogether.
    pool->unloadUnusedTemplate();
    EXPECT_FALSE(pool->IsReady());
    pool->requestPreloadTemplate("ene1001", 2);
    ASSERT_TRUE(framesUntil([&] { return pool->IsReady(); }));
    EXPECT_FALSE(used);
    EXPECT_FALSE(other);
    EXPECT_FALSE(pool->isLoadedTemplate("ene1002"));
    EXPECT_EQ(pool->staticInstantiate("ene1001"), parked);
    EXPECT_NE(pool->staticInstantiate("ene1001")->parent(), nullptr); // one more was made
    EXPECT_EQ(pool->staticInstantiate("ene1001")->parent(), nullptr); // and no second
}

TEST_F(TemplatePool, GoesOnWithoutWhatCantBeLoaded) {
    auto pool = ServiceLocator<Common::TemplatePoolManager>::Instance();
    expectError("template ene1009");     // has no bundle
    expectError("template unknownform"); // isn't in its bundle
    pool->requestPreloadTemplate({{"ene1001", 1}, {"ene1009", 1}, {"unknownform", 1}});
    // A template that fails counts as done. Otherwise one bad name would keep the pool from ever
    // being ready.
    ASSERT_TRUE(framesUntil([&] { return pool->IsReady(); }));
    EXPECT_TRUE(pool->isLoadedTemplate("ene1001"));
    EXPECT_FALSE(pool->isLoadedTemplate("ene1009"));
    EXPECT_EQ(pool->staticInstantiate("ene1009"), nullptr);
}

// Another enemy may have brought the models. Without its own actions a part would hang there and do nothing.
TEST_F(TemplatePool, TheActionsOfPartsAreWantedBeforeTheEnemyIsMade) {
    GameTables tables;
    tables.setDefines();
    // The body names its part as a child, and only the part names an action, so act_part can be
    // found only by following childIds.
    tables.set("enemyParameter", R"({"enemy_body": {"model": "ene1001", "childIds": ["enemy_part"]},
                                     "enemy_part": {"model": "ene1002", "actionMain": ["act_part"]}})");
    auto pool = ServiceLocator<Common::TemplatePoolManager>::Instance();
    // With both models loaded beforehand, the actions are all that is left to look for.
    pool->requestPreloadTemplate({{"ene1001", 1}, {"ene1002", 1}});
    ASSERT_TRUE(framesUntil([&] { return pool->IsReady(); }));
    auto* units = Object::create("Units")->add<UnitManager>();
    UnitManager::GenerateEnemyInfo info;
    info.enemyId = "enemy_body";
    info.groupId = "1";
    // The expected error is the proof: it can come only if the action of the part was asked for.
    expectError("there is no act_part"); // it was looked for
    expectError("enemy enemy_body");     // nobody can be made here
    units->generateEnemy(info, {});
    // Gives the request a few frames to look for the action and go on to the making of the enemy.
    for (int i = 0; i < 3; i++) engine::World::Instance().frame();
    engine::destroyNow(units->object());
}
