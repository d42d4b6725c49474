/*
 * Joins what the server says of a section with the rows of the local tables for one difficulty.
 * The constructor finds the type, the record and the level id; missions then walks the level's row
 * and pairs each mission with its cleared flag by place. Without a known type or a section table
 * the level id stays empty, and so does the list.
 */
#include "screens/quest/SectionLevel.h"
#include "app/Configs.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "tables/quest/Quest_LevelTableAccessor.h"
#include "tables/quest/Quest_SectionTableAccessor.h"
#include "tables/quest/Stage_MissionTableAccessor.h"

namespace Pages::Frame::QuestTop {

SectionLevel::SectionLevel(const Section& section, Difficulty difficulty)
    : questType(QuestType::getFromIndex(section.QuestType())), sectionId(StrId::cnv(section.SectionId())) {
    const bool isHard = difficulty == Difficulty::Hard;
    if (!isHard && difficulty != Difficulty::Normal)
        Diagnostics::Error::stop("invalid difficulty:" + std::to_string(int(difficulty)));
    record = isHard ? section.Hard() : section.Normal();
    const auto sections = questType ? questType->SecTbl() : nullptr;
    if (sections) levelId = StrId::cnv(isHard ? sections->getHard(sectionId) : sections->getNormal(sectionId));
}

std::vector<BattleStartSetting::Mission> SectionLevel::missions() const {
    std::vector<BattleStartSetting::Mission> all;
    const auto levels = questType ? questType->LvTbl() : nullptr;
    if (!levels || levelId == base::Hash()) return all;
    const auto& table = *Singleton<Stage_MissionTableAccessor>::Instance();
    const std::vector<bool> cleared = record.Missions();
    for (base::Hash id : levels->getStageMission(levelId)) {
        // The size so far is the place of this mission, so empty places must be pushed too. With
        // three ids and flags for two, the third counts as not cleared.
        const bool isCleared = all.size() < cleared.size() && cleared[all.size()];
        all.push_back({id, id == base::Hash() ? "" : Configs::getMessageStr(table.getName(id)), isCleared});
    }
    return all;
}

}
