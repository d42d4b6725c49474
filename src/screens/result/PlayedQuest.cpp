#include "screens/result/PlayedQuest.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "screens/quest/QuestType.h"
#include "tables/frontier/FroMessageTableAccessor.h"
#include "tables/frontier/Frontier_HexTableAccessor.h"
#include "tables/quest/Quest_SectionTableAccessor.h"

namespace Pages::Frame::StageResult {

PlayedQuest::PlayedQuest(int questType, const BattleStartSetting::QuestInfo& quest) {
    if (const auto* hex = std::get_if<BattleStartSetting::QuestFroInfo>(&quest)) {
        if (hex->mapId.empty()) return;
        const Frontier_HexTableAccessor hexes(hex->mapId + "_hex");
        const std::string key = std::to_string(hex->hexIdx);
        name =
            Singleton<FroMessageTableAccessor>::Instance()->getMessage(hexes.getName(key), base::hashName(hex->mapId));
        afterScriptId = hexes.getAfterScriptId(key);
        tips = hexes.getTips(key);
    } else if (const auto* section = std::get_if<BattleStartSetting::QuestNmlInfo>(&quest)) {
        const auto* type = QuestTop::QuestType::getFromIndex(questType);
        const auto sections = type ? type->SecTbl() : nullptr;
        if (!sections || !sections->getHashFromKey(section->secId).value) return;
        name = Configs::getMessageStr(sections->getName(section->secId));
        afterScriptId = sections->getAfterScriptId(section->secId);
        tips = sections->getTips(section->secId);
    }
}

}
