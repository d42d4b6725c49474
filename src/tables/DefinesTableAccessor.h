/*
 * Copies the game's constants into const members while the object is being constructed. The base
 * opens the table, then the member initializers read their rows in the order of declaration, and
 * the constructor's body releases the table last. Code that uses the constants afterwards works on
 * these copies, not on the table. A read goes through a small Row object, which converts itself to
 * the type of the member that it initializes.
 */
#pragma once
#include "tables/DefinesTableAccessorBase.h"

// The constants of the game that are set without a new build. They are read once, and the table file is given back.
class DefinesTableAccessor : public MsgPackTable::DefinesTableAccessorBase {
public:
    // The body runs after all the member initializers, which is what makes it right to release
    // here. A constant therefore has to be read in its initializer and not on a later call.
    DefinesTableAccessor() : Defines("defines", false) { release(); }

    // Fixed in the code: the table has no say in this one.
    const int16_t qualityMax = 99;
    // The type of the member decides how the row is read and checked, so changing the type here
    // also changes what the table must hold.
    const std::string officialSiteURL = read("officialSiteURL");
    const int32_t playerMaxLevel = read("playerMaxLevel");
    const int32_t playerNameMaxLength = read("playerNameMaxLength");
    const int32_t playerCommentMaxLength = read("playerCommentMaxLength");
    const int32_t roomCommentMaxLength = read("roomCommentMaxLength");
    const int32_t privateMessageMaxLength = read("privateMessageMaxLength");
    const int32_t charaArmaMaxLevel = read("charaArmaMaxLevel");
    const uint8_t charaArmaMaxRarity = read("charaArmaMaxRarity");
    const int32_t charaArmaMaxUpgNum = read("charaArmaMaxUpgNum");
    const int32_t surplusExpConvertPercentage = read("surplusExpConvertPercentage");
    const int32_t gachaTicketPrice = read("gachaTicketPrice");
    // As a date, this needs a text that parses, and a missing row goes to stop() and not just to a
    // warning.
    const base::DateTime gachaEndOfSsn = read("gachaEndOfSsn");
    const int32_t frontierKeyKindMaxAmount = read("frontierKeyKindMaxAmount");
    const int64_t frontierGiveupPrice = read("frontierGiveupPrice");
    const int32_t frontierPerfectBonusStackMax = read("frontierPerfectBonusStackMax");
    const int32_t battleScoreUnitHPBonus = read("battleScoreUnitHPBonus");
    const int32_t battleScoreQuestTimeBonus = read("battleScoreQuestTimeBonus");
    const float battleScoreHPBonusPenalty = read("battleScoreHPBonusPenalty");
    const float battleScoreAttackHitFactor = read("battleScoreAttackHitFactor");
    const float battleScoreAttackHitLevelRate = read("battleScoreAttackHitLevelRate");
    const float battleScoreMagnificationMin = read("battleScoreMagnificationMin");
    const float battleScoreMagnificationMax = read("battleScoreMagnificationMax");
    const float battleScoreReasonDefeat = read("battleScoreReasonDefeat");
    const float battleScoreReasonMelleHit = read("battleScoreReasonMelleHit");
    // Lists are as strict as dates: without the row, stop() is called.
    const std::vector<double> battleScoreReasonFastBreak = read("battleScoreReasonFastBreak");
    const float battleScoreReasonErased = read("battleScoreReasonErased");
    const float battleScoreReasonChained = read("battleScoreReasonChained");
    const float battleScoreReasonEscape = read("battleScoreReasonEscape");
    const float battleScoreReasonHitDamage = read("battleScoreReasonHitDamage");
    const float battleScoreReasonZeroStamina = read("battleScoreReasonZeroStamina");
    const float battleScoreReasonHitBulletRatio = read("battleScoreReasonHitBulletRatio");
    const float multiResultTimeLimit = read("multiResultTimeLimit");
    const int32_t analyzeMinutePerPrice = read("analyzeMinutePerPrice");
    const int32_t analyzeMinutePerTicket = read("analyzeMinutePerTicket");
    const int32_t analyzeSellWaitMinute = read("analyzeSellWaitMinute");
    const int64_t analyzeSellPrice = read("analyzeSellPrice");
    const int32_t battleContinueCostSingle = read("battleContinueCostSingle");
    const int32_t battleContinueCostMulti = read("battleContinueCostMulti");
    const int32_t familySafetyLockMaxLimit = read("familySafetyLockMaxLimit");
    const float materialExpRate = read("materialExpRate");
    const int32_t missionRecentAchievement = read("missionRecentAchievement");
    const uint8_t customKitEquipAmount = read("customKitEquipAmount");
    // Each element is read as int64_t and then narrowed, so the table's numbers have to fit 0 to
    // 255.
    const std::vector<uint8_t> analyzeBulkBonus = read("analyzeBulkBonus");
    const std::string gameTitle = read("gameTitle");
    const std::string gameTitleCallId = read("gameTitleCallId");
    const std::vector<double> actressPointScalesByRarity = read("actressPointScalesByRarity");
    const float battleResistAttr1st = read("battleResistAttr1st");
    const float battleResistAttr2nd = read("battleResistAttr2nd");
    // The row's name differs from the member's: look for battleResistAttrWeapon in the table.
    const float battleResistWeapon = read("battleResistAttrWeapon");
    const std::vector<uint8_t> tutorialGachaLotCountByRarity = read("tutorialGachaLotCountByRarity");
    const int32_t suggestReverseEquipmentAttr = read("suggestReverseEquipmentAttr");
    const int32_t suggestSameEquipmentAttr = read("suggestSameEquipmentAttr");
    const int32_t suggestOtherEquipmentAttr = read("suggestOtherEquipmentAttr");
    const int32_t suggestGoodWeaponGear = read("suggestGoodWeaponGear");
    const int32_t suggestGoodWeaponAttr = read("suggestGoodWeaponAttr");
    const float suggestPrivateRatio = read("suggestPrivateRatio");
    const float suggestQualityRatio = read("suggestQualityRatio");
    // Bypasses read(), whose conversion isn't instantiated for bool. Only a 1 gives true; a 2
    // gives false, and so does a missing row, which reads as 0 without the warning that read()
    // would give.
    const bool isNewStageClearDemo = getLong("isNewStageClearDemo") == 1;
    // Kept as a text, so it isn't checked to be a date when it is read.
    const std::string cfgDefaultBirthday = read("cfgDefaultBirthday");
    const int32_t accessoryCostLimit = read("accessoryCostLimit");
    // Both ends of the event are rows with a date, held here as seconds, so they can be compared
    // as plain numbers.
    const int64_t aprilFoolEventStart = seconds("aprilFoolEventStart");
    const int64_t aprilFoolEventEnd = seconds("aprilFoolEventEnd");
    const float spSkillMusicFadeDefaultTime = read("spSkillMusicFadeDefaultTime");
    const float spSkillMusicFadeStopTime = read("spSkillMusicFadeStopTime");
    const float spSkillMusicForceStopTime = read("spSkillMusicForceStopTime");

private:
    // The row of this name, as the type that is asked for.
    struct Row {
        // Both pointers are borrowed. A Row is meant to be converted at once, while the table is
        // still open, and not to be stored.
        const DefinesTableAccessor* table;
        const char* name;
        // T is deduced from what the Row is assigned to. With auto there would be no conversion,
        // and the variable would hold the Row itself.
        template <class T>
        operator T() const;
    };
    // Looks nothing up yet: the lookup, the checks and the reports happen in the conversion.
    Row read(const char* name) const { return {this, name}; }
    int64_t seconds(const char* name) const; // since 1970, of a date
};
