/*
 * Checks the viewers' list windows, the reader for table files and the rules that name animation
 * clips. A Tool component draws each list, clicks and wheel turns go to the places where the GUI
 * showed its texts, and the choices are heard through the list's observable. The table tests read
 * lines written to a temporary file, and the clip rules work on small game tables set up in the
 * test.
 */
#include "debug/viewers/AnimationRuleEditor.h"
#include "debug/viewers/GuiLists.h"
#include "debug/viewers/ViewerTables.h"
#include "engine/files/Files.h"
#include "tests/engine/Page.h"
#include "tests/tables/GameTables.h"

using namespace engine;
using namespace Sandbox;

namespace {

struct Tool : Component {
    std::function<void()> draw;
    void immediateGui() override {
        if (draw) draw();
    }
};

struct ViewersTest : Page {
    void show(GUIWindowBase& window) {
        // The Tool keeps drawing for the rest of the test and holds the window by reference, so
        // the window must outlive the last frame.
        Object::create("Tool")->add<Tool>()->draw = [&window] { window.onGUI(); };
        world.frame();
        world.frame();
    }
    static bool isShown(const std::string& text) {
        return std::ranges::any_of(Gui::shown(), [&](const Gui::Shown& shown) { return shown.text == text; });
    }
    Vector2 placeOf(const std::string& text) {
        for (const Gui::Shown& shown : Gui::shown())
            if (shown.text == text) return {shown.rect.centre().x, 1280 - shown.rect.centre().y};
        ADD_FAILURE() << text << " isn't shown";
        return {};
    }
    static std::vector<NamedElem> numbered(int count) {
        std::vector<NamedElem> all;
        for (int i = 0; i < count; ++i) all.emplace_back("e" + std::to_string(i), "name " + std::to_string(i));
        return all;
    }
};

TEST_F(ViewersTest, ALongListDrawsFewRows) {
    GUISelectScrollWindow<std::string> list({0, 0, 200, 400}, "", numbered(10'000));
    show(list);
    // The same bounds hold before and after scrolling: of 10,000 rows, only those within the
    // window's height are drawn.
    for (int turns = 0; turns < 3; ++turns) {
        EXPECT_LE(Gui::shown().size(), 28) << "the rows, and the box behind them";
        EXPECT_GE(Gui::shown().size(), 19);
        // 1100 from the bottom is 180 from the top, which lies inside the list, so the wheel
        // reaches it.
        Input::feedMouse({100, 1100});
        Input::feedWheel(-20);
        for (int i = 0; i < 3; ++i) world.frame();
    }
    EXPECT_FALSE(isShown("e0")) << "the wheel has moved it";
}

TEST_F(ViewersTest, AListTellsWhatIsChosen) {
    GUISelectScrollWindow<std::string> list({0, 0, 200, 400}, "List", numbered(3), {.useSurch = true});
    std::vector<std::string> heard;
    const auto subscription =
        list.onChangedAsObservable().subscribe([&](const std::string& chosen) { heard.push_back(chosen); });
    show(list);
    click(placeOf("e2"));
    click(placeOf("e2"));
    list.forceSelect("nobody");
    list.forceSelect("e1");
    // The first entry is announced without a click. The second click on e2 and the unknown name
    // add nothing.
    EXPECT_EQ(heard, (std::vector<std::string>{"e0", "e2", "e1"}));
    list.showNames(true);
    world.frame();
    EXPECT_TRUE(isShown("name 1"));
    // An empty list must draw its current choice too, though there is none.
    GUISelectScrollWindow<std::string> empty({0, 0, 200, 400}, "", numbered(0), {.showCurrent = true});
    show(empty);
    EXPECT_EQ(empty.value(), "");
}

TEST_F(ViewersTest, SeveralAreChosen) {
    GUIMultiSelectScrollWindow list({0, 0, 200, 400}, "", numbered(3), {.showCurrent = true});
    std::vector<size_t> heard;
    const auto subscription = list.onChangedAsObservable().subscribe(
        [&](const std::vector<std::string>& chosen) { heard.push_back(chosen.size()); });
    show(list);
    click(placeOf("e1"));
    click(placeOf("e0"));
    list.forceSelect({});
    list.forceSelect({});
    // The sizes of the choice: none at the start, one and two after the clicks, then two
    // clearings. Unlike the single choice, a repeated one is announced again.
    EXPECT_EQ(heard, (std::vector<size_t>{0, 1, 2, 0, 0})) << "also where nothing has changed";
}

TEST(ViewerTables, FieldsKeepTheirSigns) {
    using Fields = std::vector<std::string>;
    EXPECT_EQ(ViewerTables::fieldsOf(""), Fields{""});
    // A comma at the end opens one more, empty field, and even an empty text has one field.
    EXPECT_EQ(ViewerTables::fieldsOf("a,,b,"), (Fields{"a", "", "b", ""}));
    // Commas within quotes or brackets don't split. The quotes, doubled ones included, and the
    // brackets stay in the field.
    EXPECT_EQ(ViewerTables::fieldsOf("\"a,\"\"b\",[c,d],e"), (Fields{"\"a,\"\"b\"", "[c,d]", "e"}));
    // The open quote then counts as an ordinary sign, and the comma splits again.
    EXPECT_EQ(ViewerTables::fieldsOf("\"a,b"), (Fields{"\"a", "b"})) << "it is never closed";
}

TEST(ViewerTables, ReadsWhatIsWhole) {
    const std::string file = Files::temporaryPath() + "/parts.csv";
    const auto read = [&](std::string_view text) {
        Files::write(file, text);
        return ViewerTables::parts(file);
    };
    // A whole line has ten commas; p3 has nine and is left out. Both kinds of line end are
    // accepted, and the empty name of p2 is replaced by the word for unknown.
    const auto rows = read("p1,腕,,,2,,m,,,,\r\np2,,,,3,,m,,,,\np3,腕,,,2,,m,,,\np1,手,,,2,,m,,,,");
    ASSERT_EQ(rows.size(), 2) << "the third line is cut";
    EXPECT_EQ(rows.at("p1").name, "手") << "the later one counts";
    EXPECT_EQ(rows.at("p2").name, "不明");
    // The heading line isn't taken for a part, and a file that doesn't exist gives an empty table
    // instead of an error.
    EXPECT_TRUE(read("id,jp_name,name,desc,category,priority,modelName,attachID,partsCategory,interlockId,\n").empty());
    EXPECT_TRUE(ViewerTables::parts(file + ".none").empty());
}

TEST(AnimationRuleEditor, NamesClipsByWhatIsWorn) {
    GameTables tables;
    tables.set("mirel_state_list", R"({"a01": {"categoryName": "longWeapon"}, "e01": {"categoryName": "spAttack"},
        "s01": {"categoryName": "spCombo"},
        "r03": {"categoryName": "armSkillLoop"}, "b18": {"categoryName": "common"}, "n12": {"categoryName": "homeCommon"}})");
    tables.set("avatarAttachment", R"({"gun": {"animationType": 5}, "sp": {"animationType": 3, "animationType2": 2}})");
    tables.set("avatarParts", R"({"arm": {"modelName": "arm1_007_01"}, "leg": {"modelName": "leg1_008_01"},
                                  "odd": {"modelName": "odd"}})");
    MirelViewer::AnimationRuleEditorManager rules;
    const Common::Avatar::AnimationRule::Ids ids{{}, "chr1_005_01_001", "arm", "leg", "", "gun", "sp"};
    const auto clips = rules.getBattleMode({"a01", "e01", "r03", "b18", "v04", "w04", "x99"}, ids);
    EXPECT_EQ(clips.size(), 15);
    EXPECT_EQ(clips.at("anim_a01_chr"), "anim_a01_005_chr_001");
    // The number in the middle follows what is worn: sp has the types 3 and 2, giving 003_02, the
    // arm's model name holds 007 and the leg's 008.
    EXPECT_EQ(clips.at("anim_e01_arm"), "anim_e01_003_02_arm_001");
    EXPECT_EQ(clips.at("anim_r03_leg"), "anim_r03_007_leg_001");
    EXPECT_EQ(clips.at("anim_w04_chr"), "anim_w04_008_chr_001");
    const auto hangar = rules.getOptimaizeMode({"e01", "s01"}, ids);
    EXPECT_EQ(hangar.at("anim_e01_chr"), "anim_e01_001_02_chr_001") << "no attack of her own there";
    EXPECT_EQ(hangar.at("anim_s01_chr"), "anim_s01_003_02_chr_001") << "the last battle's";
    // The last argument goes into the clip's name as it is.
    EXPECT_EQ(rules.getHomeMode({"n12"}, ids.body, "007_03").at("anim_n12_hom"), "anim_n12_007_03_hom_001");
    // A body id without numbers is an error, whereas an arm model without one, as below, falls
    // back to 000.
    EXPECT_ANY_THROW(rules.getHomeMode({"n12"}, "ako", "001"));
    EXPECT_EQ(rules.getBattleMode({"r03"}, {{}, ids.body, "odd", "leg"}).at("anim_r03_arm"), "anim_r03_000_arm_001");
    using States = std::vector<std::string>;
    // These states come back as they went in, in the same order and with nothing added.
    EXPECT_EQ(MirelViewer::AnimationSelectorViewer::addCustomHomeLoopViewer({"aa05", "ab05", "z1"}),
              (States{"aa05", "ab05", "z1"}));
}

}
