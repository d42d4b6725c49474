/*
 * Plays the player's own row of a result page and checks that the character level climbs from 1 to
 * 3 and the experience bar stops at the right share. The tables, the battle answer and the
 * characters before and after are made by hand. The result goes into UserStatus, and only then is
 * the row set up and updated in steps of a sixtieth of a second.
 */
#include "battle/BattleResult.h"
#include "battle/EndBattleData.h"
#include "engine/World.h"
#include "net/webapi/records/CommonUnit.h"
#include "screens/result/PlayerList.h"
#include "tests/FieldOf.h"
#include "tests/user/World.h"
#include "ui/GaugeBar.h"
#include "ui/text/CountUpFx.h"
#include "ui/text/NumericText.h"
#include "user/Unit.h"
#include <gtest/gtest.h>

using namespace Pages::Frame::StageResult::SubPages;
using Number = UI::NumericText::CountUpFx;

// Makes a child object with a number on it, puts it into the owner's field of that name and
// returns it. The child bears the field's name too.
static Number* numberIn(engine::Component& owner, const char* field) {
    engine::Object* object = engine::Object::createRect(field, owner.transform());
    object->add<UI::NumericText::Root>();
    return fieldOf<engine::Ref<Number>>(owner, field) = object->add<Number>();
}

TEST(OwnResultRow, RaisesHerCharacterLevelByLevel) {
    ::World tables;
    ::World::load(::World::property());
    tables.add("defines", R"({"charaArmaMaxLevel":{"value":5},"accessoryCostLimit":{"value":3},
        "cfgDefaultBirthday":{"value":"2001/02/03"},"gachaEndOfSsn":{"value":"2030/01/01"},
        "aprilFoolEventStart":{"value":"2030/04/01"},"aprilFoolEventEnd":{"value":"2030/04/02"},
        "battleScoreReasonFastBreak":{"value":[]},"analyzeBulkBonus":{"value":[]},
        "actressPointScalesByRarity":{"value":[]},"tutorialGachaLotCountByRarity":{"value":[]}})");
    // Each rarity gets the same steps, so the expected bar doesn't depend on which rarity the unit
    // has.
    for (const char* rarity : {"1", "2", "3", "4"})
        tables.add(std::string("chara_exp_rarity_") + rarity,
                   R"({"1": {"exp": 10}, "2": {"exp": 20}, "3": {"exp": 40}, "4": {"exp": 80}})");
    engine::World world;
    auto* row = engine::Object::createRect("Row")->add<Multi::PlayerList::SelfInfo>();
    Number* level = numberIn(*row, "charaLvlValue_");
    for (const char* name : {"actressPoint_", "charaExp_"}) {
        // These gauges get a bar but no number, unlike those of the gauge test.
        auto* gauge = engine::Object::createRect(name, row->transform())->add<Gauge>();
        fieldOf<engine::Ref<Gauge>>(*row, name) = gauge;
        fieldOf<engine::Ref<UI::GaugeBar>>(*gauge, "gauge_") =
            UI::GaugeBar::create(gauge->object()->rect(), nullptr, 100, 0, true);
    }
    const auto charaAt = [](int level, int64_t exp) {
        return std::make_shared<UserData::Chara>(
            WebApi::Decoder::CommonUnitV2Type(::World::unit("ako_01", 1, 2).with("level", level).with("exp", exp)));
    };
    // All gains are zero, so the rise can only come from the two character lists.
    base::Value::Map rewards;
    for (const char* name :
         {"user_exp", "user_multi_exp", "unit_exp", "gold", "energy", "converted_energy", "actress_point"})
        rewards.set(name, 0);
    const base::Value nothing = list({});
    base::Value::Map answer{{"basic_rewards", base::Value(rewards)},
                            {"before", base::Value()},
                            {"after", base::Value()},
                            {"inventory", base::Value::map({{"equipments", nothing}, {"weapons", nothing}})}};
    for (const char* name : {"treasures", "clear_rewards", "complete_rewards", "stage_missions", "modified_sections"})
        answer.set(name, nothing);
    auto end = std::make_shared<EndBattleData>(EndBattleData::Single(base::Value(answer)));
    // The answer holds nothing under before and after, so the two states are entered directly:
    // level 1 without experience, then level 3 with 10.
    end->before.characterList.set(id("ako_01"), charaAt(1, 0));
    end->after.characterList.set(id("ako_01"), charaAt(3, 10));
    auto result = std::make_shared<BattleResult>();
    result->endBattle = end;
    // setup isn't given the result, so it has to be in place here before the row is set up.
    UserStatus::Instance()->btlResult = result;

    row->setup({0, nullptr, std::make_shared<UserData::Unit>(charaAt(1, 0), false), 0});
    EXPECT_EQ(level->TargetValue(), 1);
    // Half a second, in which the level mustn't move yet.
    for (int i = 0; i < 30; i++) row->update(1 / 60.f);
    EXPECT_EQ(level->TargetValue(), 1) << "it waits for the page";
    // Ten more seconds, ample for both levels to be counted.
    for (int i = 0; i < 600; i++) row->update(1 / 60.f);
    EXPECT_EQ(level->TargetValue(), 3);
    auto& bar = fieldOf<engine::Ref<UI::GaugeBar>>(*fieldOf<engine::Ref<Gauge>>(*row, "charaExp_"), "gauge_");
    // Level 3 asks for 40 in the table and she has 10, so the bar ends at 10 / 40 = 0.25.
    EXPECT_NEAR(bar->Value(), 0.25f, 0.01f);
}
