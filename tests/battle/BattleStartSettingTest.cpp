/*
 * Checks that party members keep the slots they ask for, and that the supporter, led by the AI,
 * gets the lowest free one of the four.
 */
#include "battle/BattleStartSetting.h"
#include "tests/Errors.h"
#include "user/Unit.h"
#include <gtest/gtest.h>

TEST(BattleStartSetting, GivesTheSupporterTheFirstFreeSlot) {
    auto ako = std::make_shared<UserData::Chara>(), supporter = std::make_shared<UserData::Chara>();
    struct Case {
        std::vector<int> slots;
        int supporterSlot; // -1: nowhere
    } cases[] = {{{0, 1}, 2}, {{0, 2, 3}, 1}, {{0, 1, 2, 3}, -1}, {{}, 0}};
    BattleStartSetting setting;
    for (auto& c : cases) {
        BattleStartSetting::Characters party;
        for (int slot : c.slots) party.emplace_back(slot, ako);
        // One setting serves all cases, so each call has to clear what the last one left: after
        // the full party, the empty one may fill slot 0 only.
        setting.updateBattleStartSettingParty(party, supporter);
        size_t filled = 0;
        for (int slot = 0; slot < 4; slot++) {
            auto& unit = setting.playerSettings[size_t(slot)];
            if (!unit) continue;
            filled++;
            EXPECT_EQ(unit->Character() == supporter, slot == c.supporterSlot) << slot;
            EXPECT_EQ(unit->IsAi(), slot == c.supporterSlot) << slot;
        }
        EXPECT_EQ(filled, c.slots.size() + (c.supporterSlot >= 0));
    }
    expectError("no party has a slot 4");
    // Slots run from 0 to 3. The member is left out, and without a supporter all four stay empty.
    setting.updateBattleStartSettingParty({{4, ako}}, nullptr);
    EXPECT_EQ(setting.playerSettings, decltype(setting.playerSettings)(4));
}
