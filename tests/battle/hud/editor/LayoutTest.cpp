/*
 * Checks how the places and sizes of the display's buttons are kept in numbered slots of a JSON
 * option. build() moves the elements to where the chosen slot has them, or to the usual places,
 * and apply() writes the elements back into the chosen slot. Elements are matched by name, and the
 * tests therefore work with two of them, "Arm" and "Leg". Limits of scale and screen act on what
 * is shown; a place that was only held inside the screen is stored as it was meant.
 */
#include "app/OptionParameters.h"
#include "base/Json.h"
#include "battle/hud/editor/BuilderBody.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "tests/FieldOf.h"
#include "tests/battle/Field.h"

using BattleUI::Builder::Body;
using engine::RectTransform, engine::Vector2;

// The places of the display's buttons, as the player has moved them.
class Layout : public Field {
protected:
    Layout() {
        places_ = engine::instantiate(findTemplate("hud/BattleUIEdit")->findPath("Places"));
        body = engine::Object::create("Body")->add<Body>();
        // The list is filled by hand before setup(), which then finds both elements in it.
        for (const char* name : {"Arm", "Leg"}) fieldOf<Body::Elements>(*body, "uiList_").push_back(at(name));
        body->setup();
    }
    // Each element has a holder of its own, such as "AtArm/Arm", so a local position of 0, 0 is
    // its usual place.
    RectTransform* at(const std::string& name) { return places_->findPath("At" + name + "/" + name)->rect(); }
    // Parsed anew from the option each time, so it shows what is stored.
    base::Value slot(int index) { return base::readJson(options->BattleUIArrange.value())["data"][index]; }
    void build(int slot) {
        options->BattleUIArrangeIdx = slot;
        body->build(false);
    }

    Singleton<Config::OptionParameters>::Pointer options = Singleton<Config::OptionParameters>::Instance();
    Body* body = nullptr;

    engine::Object* places_ = nullptr;
};

TEST_F(Layout, PutsEachElementWhereItsSlotHasIt) {
    // Slot 0 leaves out posY and both scales, which stay as usual, and names an element that
    // doesn't exist, which is passed over.
    options->BattleUIArrange = R"({"data": [{"Arm": {"posX": 5}, "Nobody": {"posX": 9}}, {},
        {"Arm": {"posX": 1, "posY": -2, "scaleX": 5, "scaleY": 0.1}, "Leg": {"scaleX": -1, "scaleY": 1.5}}]})";
    const struct {
        int slot;
        Vector2 arm, armScale, leg, legScale;
    } cases[] = {{0, {5, 0}, {1, 1}, {0, 0}, {1, 1}},
                 {2, {1, -2}, {1.8f, 0.6f}, {0, 0}, {1, 1}}, // held in the element's limits; below 0 it is as usual
                 {1, {0, 0}, {1, 1}, {0, 0}, {1, 1}},
                 {7, {0, 0}, {1, 1}, {0, 0}, {1, 1}}};
    for (const auto& c : cases) {
        build(c.slot);
        EXPECT_EQ(at("Arm")->localPosition().xy(), c.arm) << c.slot;
        EXPECT_EQ(at("Arm")->localScale().xy(), c.armScale) << c.slot;
        EXPECT_EQ(at("Leg")->localPosition().xy(), c.leg) << c.slot;
        EXPECT_EQ(at("Leg")->localScale().xy(), c.legScale) << c.slot;
    }
    build(2);
    body->build(true);
    EXPECT_EQ(at("Arm")->localScale().xy(), Vector2(1, 1)) << "the usual places";
}

TEST_F(Layout, KeepsOneSlotAndLeavesTheOthers) {
    options->BattleUIArrange = R"({"data": [{"Arm": {"posX": 5}}, {"Nobody": {"posX": 9}}, {"Arm": {"posX": 7}}]})";
    // Read before apply(), to compare the neighbours with afterwards.
    const base::Value first = slot(0), last = slot(2);
    build(1);
    at("Leg")->setLocalPosition({30, 40, 0});
    at("Leg")->setLocalScale({1.5f, 1.5f, 1});
    body->apply();
    EXPECT_TRUE(base::Value::alike(slot(0), first));
    EXPECT_TRUE(base::Value::alike(slot(2), last));
    EXPECT_EQ(slot(3).size(), 0u);
    // The chosen slot is written from the elements at hand, so a name without an element drops out
    // of it.
    EXPECT_FALSE(slot(1).contains("Nobody"));
    // Another slot in between moves the leg away; only the stored text can bring it back to 30,
    // 40.
    build(0);
    build(1);
    EXPECT_EQ(at("Leg")->localPosition().xy(), Vector2(30, 40));
    EXPECT_EQ(at("Leg")->localScale().x, 1.5f);

    const std::string before = options->BattleUIArrange.value();
    // Slots go from 0 to 3, so applying to 4 must leave the text untouched.
    options->BattleUIArrangeIdx = 4;
    body->apply();
    EXPECT_EQ(options->BattleUIArrange.value(), before) << "there is no such slot";
}

// What was arranged on a wide screen lies inside an upright one, and back on the wide one where it was.
TEST_F(Layout, HoldsEachElementInsideTheScreenWithoutStoringThat) {
    RectTransform* screen = engine::Object::createRect("Screen")->rect();
    places_->transform()->setParent(screen, false);
    // Stretched, the places follow each change of the screen's size below.
    places_->rect()->stretch();
    body = screen->object()->add<Body>();
    fieldOf<Body::Elements>(*body, "uiList_") = {at("Arm"), at("Leg")};
    body->setup();
    options->BattleUIArrange = R"({"data": [{"Arm": {"posX": -1500, "posY": 30}, "Leg": {"posX": -20}}]})";
    // How far the arm's position is from the left edge, in the screen's own units.
    const auto edge = [&] { return screen->pointToLocal(at("Arm")->position()).x - screen->rect().x; };

    screen->setSize({2276, 1280});
    build(0);
    EXPECT_EQ(at("Arm")->localPosition().xy(), Vector2(-1500, 30));
    screen->setSize({720, 1280});
    world.frame();
    // At -1500 the arm would be far outside the narrow screen, so it is moved in until its side
    // meets the edge. The leg at -20 fits and stays.
    EXPECT_NEAR(edge(), 50, 0.01f) << "half of its size";
    EXPECT_NEAR(at("Arm")->localPosition().y, 30, 0.01f);
    EXPECT_EQ(at("Leg")->localPosition().x, -20);
    body->apply();
    // Applied while the arm is held at the edge, yet the stored place is the one on the wide
    // screen.
    EXPECT_EQ(slot(0)["Arm"]["posX"].asFloat(), -1500);
    screen->setSize({2276, 1280});
    world.frame();
    EXPECT_NEAR(at("Arm")->localPosition().x, -1500, 0.01f);
}

TEST_F(Layout, ABrokenTextCountsAsNone) {
    for (const char* text :
         {"{", R"({"data": 5})", R"({"data": [{"Arm": 3}]})", R"({"data": [{"Arm": {"posX": "far"}}]})",
          R"({"data": [{"Arm": {"posX": 5}}, {}, {}, {}, {}]})"}) {
        options->BattleUIArrange = text;
        build(0);
        EXPECT_EQ(at("Arm")->localPosition().x, 0) << text;
    }
}

// An element is known by its name: the editor moves what the battle shows.
TEST_F(Layout, TheEditorHasWhatTheDisplayHas) {
    const auto names = [this](const char* name, const char* path) {
        auto* owner = findTemplate(name)->findPath(path)->get<Body>();
        std::vector<std::string> all;
        for (const auto& element : fieldOf<Body::Elements>(*owner, "uiList_")) {
            all.push_back(element->name());
            // A place set in the template would be lost, since build() takes 0, 0 as the usual
            // one.
            EXPECT_EQ(element->localPosition().xy(), Vector2()) << element->name() << " has no place of its own";
        }
        return all;
    };
    const auto display = names("hud/BattleUICtrl", "Hud/Places");
    // Without the number, two empty lists would pass as equal. The comparison below also covers
    // their order.
    EXPECT_EQ(display.size(), 11u);
    EXPECT_EQ(display, names("hud/BattleUIEdit", "Places"));
}
