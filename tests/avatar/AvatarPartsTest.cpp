/*
 * Fills game tables with a few rows and checks what the avatar code derives from them. The first
 * test dresses a costume and looks at the attachments, the custom parts and the costume that come
 * out. The second asks AnimationRule which clips replace the controller's own for given states and
 * equipment. The tables are set before the calls, since the ids handed over mean nothing without
 * their rows.
 */
#include "avatar/AnimationRule.h"
#include "avatar/AvatarBuilder.h"
#include "tests/tables/GameTables.h"
#include <gtest/gtest.h>

using namespace Common::Avatar;
using Names = AvatarBuilder::Names;

namespace {

// Makes setupAccessoryAndCustomParts callable from the test, on a builder constructed with the
// NoSetup tag.
struct Dresser : AvatarBuilder {
    Dresser() : AvatarBuilder(NoSetup()) {}
    using AvatarBuilder::setupAccessoryAndCustomParts;
};

}

TEST(AvatarParts, bringWhatBelongsToACostume) {
    GameTables tables;
    tables.set("costume_base",
               R"({"dress": {"faceId": "face", "hairId": "hair", "defaultAccessories": ["cap", "bow"]}})");
    tables.set("avatarAttachment", R"({"att_cap": {}, "att_bow": {}, "att_crown": {}, "att_wig": {}})");
    tables.set("accessory_base", R"({
        "cap": {"attachmentId": "att_cap", "regionMask": 1},
        "bow": {"attachmentId": "att_bow", "regionMask": 2, "isExcludedBattle": true},
        "crown": {"attachmentId": "att_crown", "regionMask": 1, "sortFlag": 5, "hairId": "up"},
        "wig": {"attachmentId": "att_wig", "regionMask": 4, "sortFlag": 1, "hairId": "short", "faceId": "small"}})");
    // The two lists belong together by position: crown and robe both stand second, and the row
    // that wears the crown is the one that gets robe.
    tables.set("parts_change", R"({"dress": {"accesoryList": ["wig", "crown"], "changeIdList": ["", "robe"]}})");
    struct Case {
        Names worn;
        AvatarModelMode mode;
        std::string costume;
        Names accessories, customParts;
    };
    const Dresser dresser;
    // The second row loses the bow through isExcludedBattle. In the third the crown shares
    // regionMask 1 with the cap and replaces it, while bow (2) and wig (4) find their places free.
    // The result is ordered by sortFlag, not by the order worn: bow without one, wig with 1, crown
    // with 5. So the crown's hair "up" beats the wig's "short", but the wig's face stays because
    // the crown names none.
    for (const Case& c : {
             Case{{}, AvatarModelMode::Home, "dress", {"att_cap", "att_bow"}, {"face", "hair"}},
             {{}, AvatarModelMode::Battle, "dress", {"att_cap"}, {"face", "hair"}},
             // In the place of the cap, with another costume; of two that change her hair the later one counts.
             {{"crown", "wig"}, AvatarModelMode::Home, "robe", {"att_bow", "att_wig", "att_crown"}, {"small", "up"}},
             {{"cap"}, AvatarModelMode::Home, "dress", {"att_cap", "att_bow"}, {"face", "hair"}},
         }) {
        // The list goes in with accessory ids and comes back with attachment ids, the costume's
        // defaults included; customParts starts empty and receives the face before the hair.
        // Wearing the cap, which is a default already, must not bring it twice.
        Names accessories = c.worn, customParts;
        const AvatarSetting setting = AvatarSetting::create(c.mode);
        EXPECT_EQ(dresser.setupAccessoryAndCustomParts("dress", accessories, customParts, setting), c.costume);
        EXPECT_EQ(accessories, c.accessories);
        EXPECT_EQ(customParts, c.customParts);
    }
}

TEST(AvatarParts, chooseTheClipsOfTheirMotions) {
    GameTables tables;
    tables.set("mirel_state_list", R"({
        "a01": {"categoryName": "longWeapon"}, "d01": {"categoryName": "shortWeapon"},
        "e01": {"categoryName": "spAttack"}, "b23": {"categoryName": "common"}, "i01": {"categoryName": "interlockCombat"},
        "r01": {"categoryName": "armSkillOneshot"}, "v01": {"categoryName": "armSkillLoop"},
        "n01": {"categoryName": "homeCommon"}})");
    tables.set("avatarAttachment", R"({
        "gun": {"animationType": 2.9}, "beam": {"animationType": 7, "animationType2": 3}})");
    tables.set("avatarParts",
               R"({"arms": {"modelName": "arm1_012_01", "interlockId": 4}, "legs": {"modelName": "leg1_001_01"}})");
    tables.set("equipment_base", R"({"arms": {"uniqueMotionMask": 1}})");
    tables.set("chara_base", R"({"ako": {"exActressId": "ex"}})");
    tables.set("ex_actress", R"({"ex": {"motionSetting": "lively"}})");
    tables.set("chara_state_setting", R"({"lively": {"n01": ["anim_n01_005"]}})");
    const AnimationRule::Ids ids{base::hashName("ako"), "chr1_005_01_001", "arms", "legs", "", "gun", "beam"};
    const AnimationRule::Param own{AnimationRule::RuleType::ActressNumber};
    struct Case {
        const char *state, *clip, *instead; // null: the controller's own
        const AnimationRule::Param* param = nullptr;
    };
    // The number put into a clip name comes from different tables. For a01 it is the gun's
    // animationType, 2.9 cut to 002; for e01 both types of the beam, 007_03; for i01 the arms'
    // interlockId, 004; for v01 the 012 in the arms' model name. The ActressNumber rule takes 005
    // from chr1_005_01_001.
    for (const Case& c : {
             Case{"a01", "anim_a01_chr", "anim_a01_002_chr_001"},
             {"d01", "anim_d01_leg", "anim_d01_004_leg_001"}, // bare hands
             {"e01", "anim_e01_arm", "anim_e01_007_03_arm_001"},
             {"i01", "anim_i01_chr", "anim_i01_004_chr_001"},
             {"b23", "anim_b23_chr", nullptr},
             {"b23", "anim_b23_chr", "anim_u01_005_chr_001", &own},
             {"r01", "anim_r01_chr", nullptr}, // her arms have a loop of their own
             {"v01", "anim_v01_chr", "anim_v01_012_chr_001"},
             {"nowhere", "anim_nowhere_chr", nullptr},
         }) {
        const auto clips = AnimationRule::getBattleMode({c.state}, ids, c.param);
        // A null result means that no replacement was chosen; it is turned into an empty text so
        // that it can be compared with a null in the table.
        const std::string* found = clips.find(c.clip);
        EXPECT_EQ(found ? *found : "", c.instead ? c.instead : "") << c.state;
    }
    // The way to anim_n01_005 leads from ako to her exActressId, from there to the motionSetting
    // "lively", and then to the entry for n01.
    const auto home = AnimationRule::getHomeMode({"n01", "homeMove"}, ids, nullptr);
    EXPECT_EQ(*home.find("anim_n01_hom"), "anim_n01_005_hom_001");
    EXPECT_EQ(*home.find("anim_z07_hom"), "anim_z11_001_hom_001");
}
