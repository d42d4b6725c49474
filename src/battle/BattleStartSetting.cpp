/*
 * Fills the slots of a battle with units, answers questions about its stage and carries a party's
 * condition from one battle to the next. For that, march keeps one record per filled slot: init()
 * makes the records, pushPlayerUnitStatus() copies hit points and skill counts out of the battle's
 * units, refresh() alters them, and popPlayerUnitStatus() writes them back into units. Records and
 * units are matched by character id, so the units must exist when push and pop run.
 */
#include "battle/BattleStartSetting.h"
#include "battle/hud/buttons/SkillType.h"
#include "battle/skills/ActiveSkill.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/sync/Synchronizer2.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Diagnostics.h"
#include "screens/frontier/BuffData.h"
#include "tables/battle/Actress_Start_Stage_DemoTableAccessor.h"
#include "tables/quest/Stage_Data_TableAccessor.h"
#include "user/Unit.h"
#include <algorithm>

static std::shared_ptr<UserData::Unit> unitOf(std::shared_ptr<UserData::Chara> character, bool isAi) {
    auto unit = std::make_shared<UserData::Unit>(std::move(character), isAi);
    // Without a room, playerId keeps what the constructor gave it.
    if (const auto* room = Synchronizer2::Instance()) unit->playerId = room->UserNameId();
    return unit;
}

void BattleStartSetting::updateBattleStartSettingParty(const Characters& party,
                                                       std::shared_ptr<UserData::Chara> supporter) {
    // Emptied first, so that nobody from an earlier party stays in a slot that the new one leaves
    // out.
    std::fill(playerSettings.begin(), playerSettings.end(), nullptr);
    for (auto& [slot, chara] : party) {
        if (slot >= 0 && slot < int(playerSettings.size()))
            playerSettings[size_t(slot)] = unitOf(chara, false);
        else
            Diagnostics::Error::stop("no party has a slot " + std::to_string(slot));
    }
    auto free = std::find(playerSettings.begin(), playerSettings.end(), nullptr);
    // With slots 0 and 1 taken the supporter gets slot 2, as an AI unit. With no slot free, the
    // supporter is left out.
    if (supporter && free != playerSettings.end()) *free = unitOf(std::move(supporter), true);
}

bool BattleStartSetting::IsPractice() const { return StageTable().isPractice(stageCode); }

const std::vector<base::Hash>* BattleStartSetting::buffParams() const {
    const auto* quest = std::get_if<QuestFroInfo>(&questInfo);
    // Points into the buff that questInfo shares, so it must not be kept beyond a change of
    // questInfo.
    return quest && quest->buff ? &quest->buff->hashes : nullptr;
}

int BattleStartSetting::getMotionType(int playerSlot) const {
    const bool isSlot = playerSlot >= 0 && playerSlot < int(playerSettings.size());
    const auto& unit = isSlot ? playerSettings[size_t(playerSlot)] : nullptr;
    if (!unit || !ActressDemoTable().isSpecialDemo(unit->Character()->ExActressId())) return 0;
    // The bool becomes 1 or 0: offline only slot 0 can have its own start, online any slot whose
    // actress has one.
    return playerSlot == 0 || isOnlineMode;
}

const Stage_Data_TableAccessor& BattleStartSetting::StageTable() const {
    // Made on first use and then kept; a table set beforehand is used as it is.
    if (!stageTable) stageTable = std::make_shared<Stage_Data_TableAccessor>();
    return *stageTable;
}
const Actress_Start_Stage_DemoTableAccessor& BattleStartSetting::ActressDemoTable() const {
    if (!actressDemoTable) actressDemoTable = std::make_shared<Actress_Start_Stage_DemoTableAccessor>();
    return *actressDemoTable;
}

// --- battles in a row

BattleStartSetting::MarchData BattleStartSetting::march;

// Her full hit points are those that her unit has in the battle.
static UnitBase* unitInBattle(base::Hash charaId) {
    if (const auto* units = UnitManager::Instance())
        for (const engine::Ref<UnitBase>& unit : units->getPlayerSortList())
            if (unit && unit->charaBaseId == charaId) return unit;
    return nullptr;
}

void BattleStartSetting::StockCharaData::init(const UserData::Unit& unit) {
    *this = {};
    charaBaseHash = unit.Character()->Id();
    // Without a unit in the battle both stay 0, and refresh() can't raise them from there.
    if (const UnitBase* fighter = unitInBattle(charaBaseHash)) hp = maxHp = fighter->getMaxHitPoint();
}

void BattleStartSetting::StockCharaData::refresh(float rate, int count) {
    // The rate is a share of the maximum, not of what is left: 300 of 1000 with a rate of 0.5
    // becomes 800, and 800 becomes 1000, not 1300.
    hp = std::clamp(hp + maxHp * rate, 0.f, maxHp);
    // Uses never fall below zero: 3 less 2 leaves 1, and 1 less 2 leaves 0.
    for (int* uses : {&topSkillCount, &bottomSkillCount, &SPSkillCount}) *uses = std::max(0, *uses - count);
}

BattleStartSetting::StockCharaData* BattleStartSetting::PartyData::getStockData(int index) {
    // Null for an index out of range and for an empty slot alike. The pointer holds only until
    // MarchData::init() makes the stock anew.
    return index >= 0 && index < int(stock.size()) && stock[size_t(index)] ? &*stock[size_t(index)] : nullptr;
}

BattleStartSetting::StockCharaData* BattleStartSetting::PartyData::searchStockData(base::Hash charaId) {
    for (auto& each : stock)
        if (each && each->charaBaseHash == charaId) return &*each;
    return nullptr;
}

void BattleStartSetting::MarchData::init(const BattleStartSetting& setting) {
    // An index in stock is the slot in playerSettings, so an empty slot keeps its place without a
    // record.
    party.stock.assign(setting.playerSettings.size(), std::nullopt);
    for (size_t i = 0; i < party.stock.size(); i++)
        if (setting.playerSettings[i]) party.stock[i].emplace().init(*setting.playerSettings[i]);
}

using BattleUI::SkillType;
// Pairs each skill with the field that counts its uses. Push and pop both walk this list, so an
// entry added here is saved and restored alike.
static const std::pair<SkillType, int BattleStartSetting::StockCharaData::*> skillCounts[] = {
    {SkillType::Special, &BattleStartSetting::StockCharaData::SPSkillCount},
    {SkillType::First, &BattleStartSetting::StockCharaData::topSkillCount},
    {SkillType::Second, &BattleStartSetting::StockCharaData::bottomSkillCount},
};

void BattleStartSetting::MarchData::pushPlayerUnitStatus() {
    for (auto& data : party.stock) {
        const UnitBase* unit = data ? unitInBattle(data->charaBaseHash) : nullptr;
        // Whoever has no unit in this battle keeps the numbers from before.
        if (!unit) continue;
        data->hp = unit->getHitPoint();
        for (const auto& [type, count] : skillCounts)
            if (const auto* skill = unit->SkillCtrl() ? unit->SkillCtrl()->getActiveSkill(type) : nullptr)
                (*data).*count = skill->ActivateCount();
    }
}

void BattleStartSetting::MarchData::popPlayerUnitStatus() {
    for (auto& data : party.stock) {
        UnitBase* unit = data ? unitInBattle(data->charaBaseHash) : nullptr;
        if (!unit) continue;
        unit->setHitPoint(data->hp);
        for (const auto& [type, count] : skillCounts)
            if (auto* skill = unit->SkillCtrl() ? unit->SkillCtrl()->getActiveSkill(type) : nullptr)
                skill->setUsageConditions((*data).*count);
    }
}

void BattleStartSetting::MarchData::resetPlayerUnitStatus(const BattleStartSetting& setting) {
    // Resets only characters who already have a record and adds nobody. init() sets the skill
    // counts to 0 and takes full hit points from the unit in the battle.
    for (const auto& unit : setting.playerSettings)
        if (StockCharaData* data = unit ? searchStockData(unit->Character()->Id()) : nullptr) data->init(*unit);
}

void BattleStartSetting::MarchData::refresh(float rate, int count) {
    for (auto& data : party.stock)
        if (data) data->refresh(rate, count);
}
