/*
 * Checks how the keys of the battle buttons are stored as JSON in an option and read again. A
 * Manager takes its keys from that text, lets them be changed through find() and setup(), and
 * writes them back with save(). Texts that are empty, partial or broken are tried as well.
 */
#include "app/OptionParameters.h"
#include "base/Json.h"
#include "battle/hud/buttons/BattleInput.h"
#include "battle/hud/buttons/KeyBindManager.h"
#include "core/Singleton.h"
#include "tests/battle/Field.h"

using BattleUI::KeyBind::Manager;
using engine::Key;
using Type = BattleUI::BattleInput::ButtonType;

class KeyBind : public Field {
protected:
    // A new Manager for each question, so the answer comes from the stored text and not from one
    // that was changed in memory.
    Key keyOf(Type button) { return Manager().getAssignedParam(int(button)).keyboard.code; } // as after a restart
    Singleton<Config::OptionParameters>::Pointer options = Singleton<Config::OptionParameters>::Instance();
};

TEST_F(KeyBind, KeepsTheUsualKeysAtFirst) {
    options->BattleKeyBind = "";
    Manager manager;
    // Making the manager is enough to fill an empty option.
    const base::Value stored = base::readJson(options->BattleKeyBind.value());
    EXPECT_EQ(stored.size(), 14u);
    EXPECT_TRUE(base::Value::alike(stored["2"],
                                   base::Value::map({{"joy", 0}, {"key", 119}, {"axis", ""}, {"axisValue", 0.0}})));
    EXPECT_EQ(keyOf(Type::SkillButtom), Key::D);
    EXPECT_EQ(keyOf(Type::Pause), Key::None);
}

TEST_F(KeyBind, AKeyMovesToAnotherButton) {
    options->BattleKeyBind = "";
    Manager manager;
    manager.load();
    EXPECT_EQ(manager.checkAssignedKeyCode(Key::D), std::vector{int(Type::SkillButtom)});
    // D is taken from its old button before the new one gets it, so no two buttons hold it at
    // once.
    manager.find(int(Type::SkillButtom))->setup({}, Key::None);
    manager.find(int(Type::Combat))->setup({}, Key::D);
    manager.save();
    EXPECT_EQ(keyOf(Type::Combat), Key::D);
    EXPECT_EQ(keyOf(Type::SkillButtom), Key::None);
    EXPECT_EQ(manager.find(int(Type::Pause)), nullptr) << "it has no place in the list";
}

TEST_F(KeyBind, AButtonThatIsNewHasItsUsualKeysIfTheyAreFree) {
    // Only button 11 is stored, and it holds D. S is free for SkillTop, but SkillButtom finds its
    // usual D taken and gets none.
    options->BattleKeyBind = R"({"11": {"joy": 0, "key": 100, "axis": "", "axisValue": 0}})"; // D strikes
    EXPECT_EQ(keyOf(Type::Combat), Key::D);
    EXPECT_EQ(keyOf(Type::SkillTop), Key::S);
    EXPECT_EQ(keyOf(Type::SkillButtom), Key::None);
}

TEST_F(KeyBind, ABrokenTextGivesTheUsualKeys) {
    for (const char* text : {"[", R"({"2": 5})", R"({"two": {"joy": 0, "key": 97, "axis": "", "axisValue": 0}})",
                             R"({"2": {"key": 97}})"}) {
        options->BattleKeyBind = text;
        EXPECT_EQ(keyOf(Type::Lock_L), Key::W) << text;
        // Reading leaves the broken text as it was.
        EXPECT_EQ(options->BattleKeyBind.value(), text);
    }
}
