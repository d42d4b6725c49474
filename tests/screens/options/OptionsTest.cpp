/*
 * Checks the option rows from the catalogue down to the buttons that show them. The rows are made
 * from the OptionParameters singleton, whose FolderId decides which folders are open. A row's
 * onChange writes the choice back into the singleton and replies with the value taken, and a
 * Choice widget waits for that reply before it shows anything new. The fixture gives each test the
 * same starting options.
 */
#include "engine/World.h"
#include "net/webapi/records/CommonPlayer.h"
#include "screens/options/OptionCatalogue.h"
#include "screens/options/OptionWidgets.h"
#include "tests/FieldOf.h"
#include "tests/tools/TestParameters.h"
#include "ui/controls/UIButtonEx.h"
#include <gtest/gtest.h>

using namespace Common::OptionWin;
using Config::OptionParameters;
using Type = ScrollHolder::ElemInfo::Type;
using Quality = OptionParameters::QualityType;

namespace {

struct OptionRows : testing::Test {
    engine::World world;
    Body* window = engine::Object::createRect("Window")->add<Body>();
    Singleton<OptionParameters>::Pointer options = Singleton<OptionParameters>::Instance();

    // Stored options are deleted before setup() is given a default record, so nothing kept from an
    // earlier test shows in the rows.
    void SetUp() override {
        useTestParameters();
        OptionParameters::deleteAll();
        options->setup(WebApi::Decoder::CommonSettingType());
    }
    void TearDown() override { Singleton<OptionParameters>::clear(); }

    // A new Catalogue is made for each call, so the rows show the options as they are at that
    // moment. Rows fetched earlier don't tell about later changes.
    Body::Catalogue::Rows rows(Body::Mode mode = Body::Mode::All) { return Body::Catalogue(*window).rows(mode); }
    // Looks only at rows that are there now: one in a closed folder isn't found, and the exception
    // fails the test.
    ScrollHolder::Row row(const std::string& caption) {
        for (const auto& each : rows())
            if (each->label == "OPTION_MSG_LBL_" + caption) return each;
        throw std::runtime_error("no row " + caption);
    }
};

}

TEST_F(OptionRows, AreThereAsTheirFoldersSay) {
    EXPECT_EQ(rows().size(), 59u);
    EXPECT_EQ(rows(Body::Mode::Battle).size(), 15u);
    // 127 sets all seven lower bits and so opens every folder. 128 alone leaves just the rows
    // outside folders, and adding one folder's bit to it brings back the rows of that folder.
    options->FolderId = 127; // the last bit closes
    EXPECT_EQ(rows().size(), 72u);
    options->FolderId = 128;
    const auto closed = rows();
    EXPECT_EQ(closed.size(), 8u + 8u + 4u);
    for (const auto& each : closed) EXPECT_EQ(each->inFolderId, 0);
    options->FolderId = 128 | Body::FolderId::HOME;
    EXPECT_EQ(row("HOME_AVATAR_COUNT")->inFolderId, Body::FolderId::HOME);
}

// Buttons are found by reading the value as a place and then as a value.
TEST_F(OptionRows, HaveChoicesThatAreTheirOwnInverse) {
    options->FolderId = 127;
    int choices = 0;
    for (const auto& each : rows()) {
        const auto& buttons = each->setting;
        if (each->type == Type::PushButton || buttons.empty()) continue;
        choices++;
        // With ids 2, 1, 0, place 0 holds 2 and place 2 holds 0, so it works both ways. Ids 1, 2,
        // 0 would fail: place 0 leads to place 1, which holds 2. Each id must also be a valid
        // place in the list.
        for (size_t i = 0; i < buttons.size(); i++) EXPECT_EQ(buttons[size_t(buttons[i].id)].id, int(i)) << each->label;
    }
    // Without this count the test would pass even if no row had any buttons.
    EXPECT_EQ(choices, 12);
}

TEST_F(OptionRows, KeepWhatIsChosen) {
    const struct {
        const char* caption;
        int before, wanted;
        std::function<bool()> isKept;
    } cases[] = {
        {"TAP_EFFECT", 1, 0, [&] { return !options->IsTapEffect; }},
        {"SMPL_GP_WIN", 0, 1, [&] { return !options->IsShowGPWin; }},
        {"GRAPHICS_HOME_FPS", 1, 0, [&] { return options->HomeFpsType == Quality::Hi; }},
        {"GRAPHICS_BATTLE_FPS", 0, 1, [&] { return options->BattleFpsType == Quality::Low; }},
        {"GRAPHICS_HOME_QUALITY", 1, 2, [&] { return options->HomeQuality == Quality::Hi; }},
        {"POSTFILTER_QUALITY", 0, 1, [&] { return options->PostFilterType == Quality::Auto; }},
        {"BATTLE_CAMERA_RANGE", 0, 2, [&] { return options->BattleCameraSetting.value() == 2; }},
        {"HOME_AVATAR_COUNT", 3, 1, [&] { return options->HomeAvatarCapacity.value() == 1; }},
        {"BATTLE_LAYOUT", 0, 3,
         [&] {
             return options->BattleUILayout.value() == 1 && options->IsTapTargetBtnPos && !options->IsBattleUIArrange;
         }},
    };
    for (const auto& c : cases) {
        const auto changed = row(c.caption);
        EXPECT_EQ(changed->id, c.before) << c.caption;
        int answer = -1;
        changed->onChange(c.wanted, [&](int value) { answer = value; });
        // Other rows must reply before onChange returns. For a SelectNumber row the reply isn't
        // looked at, only what is stored.
        if (changed->type != Type::SelectNumber) EXPECT_EQ(answer, c.wanted) << c.caption;
        EXPECT_TRUE(c.isKept()) << c.caption;
        EXPECT_EQ(row(c.caption)->id, c.wanted) << c.caption << " is shown otherwise the next time";
    }
    options->HomeQuality = Quality::Mid;
    EXPECT_EQ(row("GRAPHICS_HOME_QUALITY")->id, 1) << "there is no button for it";
}

TEST_F(OptionRows, ChoicesTakeWhatIsStoredAsTheFirstWhereNoButtonHasIt) {
    auto* choice = engine::Object::createRect("Choice")->add<Choice>();
    // A reference to the widget's own list, so the buttons pushed here belong to the Choice before
    // initialize() is called.
    auto& buttons = fieldOf<std::vector<engine::Ref<UI::UIButtonEx>>>(*choice, "button_");
    for (int i = 0; i < 5; i++)
        buttons.push_back(engine::Object::createRect("Button", choice->transform())->add<UI::UIButtonEx>());
    // One sign for each button: "-" is hidden because the row has no choice for it, "o" can be
    // pressed, and "X" is the chosen one, which can't be pressed again.
    const auto chosen = [&] {
        std::string all;
        for (const auto& button : buttons)
            all += !button->object()->isActive() ? '-' : button->interactableFlag() ? 'o' : 'X';
        return all;
    };
    const struct {
        int stored;
        const char* expected;
    } cases[] = {{0, "ooX--"}, {1, "oXo--"}, {2, "Xoo--"}, {7, "ooX--"}, {-1, "ooX--"}};
    for (const auto& c : cases) {
        auto row = std::make_shared<ScrollHolder::ElemInfo>(Type::SelectButton);
        row->setting = {{2, "far"}, {1, "middle"}, {0, "near"}};
        row->id = c.stored;
        ScrollHolder::ElemInfo::Reply answer;
        int wanted = -1;
        row->onChange = [&](int value, const auto& reply) { wanted = value, answer = reply; };
        // The same widget serves all cases, and each case leaves the middle button chosen, so
        // setup() has to draw every button anew.
        choice->initialize();
        choice->setup(row);
        EXPECT_EQ(chosen(), c.expected) << c.stored;
        buttons[1]->forcePress();
        if (c.stored == 1) continue;
        EXPECT_EQ(wanted, 1);
        EXPECT_EQ(chosen(), c.expected) << "before the answer";
        // Only the reply moves the mark and changes the row's id; the press alone just asks for
        // the value.
        answer(1);
        EXPECT_EQ(chosen(), "oXo--");
        EXPECT_EQ(row->id, 1);
    }
}
