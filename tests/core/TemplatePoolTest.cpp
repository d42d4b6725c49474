#include "core/TemplatePoolManager.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include <gtest/gtest.h>

using engine::Object;

TEST(TemplateFamily, HandsOutWhatHasBeenParkedLongest) {
    engine::World world;
    Object* source = nullptr;
    {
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
    first->transform()->setParent(nullptr, false);
    first->transform()->setLocalPosition({1, 2, 3});

    EXPECT_TRUE(family->releaseTemplate(first));
    EXPECT_TRUE(family->releaseTemplate(first)); // changes nothing: nobody else gets it, too
    EXPECT_TRUE(family->releaseTemplate(second));
    EXPECT_FALSE(family->releaseTemplate(source));
    EXPECT_FALSE(first->isActive());
    EXPECT_EQ(family->getReleasedTemplate(), first);
    EXPECT_TRUE(first->isActive());
    EXPECT_EQ(first->transform()->localPosition(), engine::Vector3());
    EXPECT_EQ(family->getReleasedTemplate(), second);
    EXPECT_NE(family->getReleasedTemplate(), first);

    engine::Ref<Object> copy = first;
    engine::destroyNow(family->object());
    world.frame();
    EXPECT_FALSE(copy);
    engine::destroyNow(source);
}
