/*
 * Checks links between two objects, which can be broken or taken over from either end, and a set
 * that links to many. Each link gets its owner's address when built, so Target and Targets give
 * back owners and not links.
 */
#include "core/containers/LinkedSetMulti.h"
#include <gmock/gmock.h>

namespace {
struct Icon;
struct Place {
    Container::LinkedSet<Place, Icon> link{this};
};
struct Icon {
    Container::LinkedSet<Icon, Place> link{this};
};
struct Group {
    Container::LinkedSetMulti<Group, Icon> links{this};
};
}

TEST(LinkedSet, EitherSideBreaksThePairing) {
    Place a;
    Icon b, c;
    a.link.connect(&b.link);
    EXPECT_EQ(a.link.Target(), &b);
    EXPECT_EQ(b.link.Target(), &a);
    a.link.connect(&c.link);
    EXPECT_EQ(b.link.Target(), nullptr);
    c.link.disconnect();
    EXPECT_EQ(a.link.Target(), nullptr);
}

TEST(LinkedSet, AThiefLeavesTheFormerPartnerNaming) {
    Place a, thief;
    auto b = std::make_unique<Icon>();
    a.link.connect(&b->link);
    // The second connect rewrites only b's side: b names thief, while a still names b. Destroying
    // b must clear both.
    thief.link.connect(&b->link);
    EXPECT_EQ(b->link.Target(), &thief);
    EXPECT_EQ(a.link.Target(), b.get());
    b.reset(); // `a` named it without being named
    EXPECT_EQ(a.link.Target(), nullptr);
    EXPECT_EQ(thief.link.Target(), nullptr);
}

TEST(LinkedSetMulti, HoldsManyPartners) {
    Icon one, two;
    Container::LinkedSet<Icon, Group> first(&one), second(&two);
    {
        Group group;
        group.links.connect(&first);
        auto before = group.links.Targets();
        group.links.connect(&first);
        group.links.connect(&second);
        EXPECT_THAT(before, testing::ElementsAre(&one));
        EXPECT_THAT(group.links.Targets(), testing::ElementsAre(&one, &two));
        first.disconnect();
        // The link has already left the group from its own side, so this call must leave the group
        // as it is.
        group.links.disconnect(&first);
        EXPECT_THAT(group.links.Targets(), testing::ElementsAre(&two));
    }
    EXPECT_EQ(second.Target(), nullptr);
}
