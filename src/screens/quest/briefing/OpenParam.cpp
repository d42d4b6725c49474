#include "screens/quest/briefing/OpenParam.h"
#include "app/Configs.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "screens/quest/SectionLevel.h"
#include "tables/frontier/FroMessageTableAccessor.h"
#include "tables/frontier/Frontier_HexTableAccessor.h"
#include "tables/frontier/Frontier_MapTableAccessor.h"
#include "tables/quest/Quest_ChapterTableAccessor.h"
#include "tables/quest/Quest_LevelTableAccessor.h"
#include "tables/quest/Quest_SectionTableAccessor.h"

namespace Pages::Frame::QuestTop::SubPages::StoryBriefing {

std::shared_ptr<const OpenParamQuest> OpenParamQuest::create(const QuestType* questType,
                                                             const WebApi::Decoder::CommonQuestSectionType& data,
                                                             Difficulty difficulty) {
    const SectionLevel level(data, difficulty);
    auto param = std::make_shared<OpenParamQuest>();
    param->questType = questType;
    param->stageId = questType->LvTbl()->getQuestId(level.levelId);
    auto missions = level.missions();
    if (std::ranges::none_of(missions, [](const auto& mission) { return mission.idHash == base::Hash(); }))
        param->stageMission = std::move(missions);
    param->chapTitle = Configs::getMessageStr(questType->ChapTbl()->getName(StrId::cnv(data.ChapterId())));
    const auto sections = questType->SecTbl();
    param->secTitle = Configs::getMessageStr(sections->getName(level.sectionId));
    param->beforeScript = sections->getBeforeScriptId(level.sectionId);
    param->expireAt = data.ExpireAt();
    param->data = data;
    param->difficulty = difficulty;
    param->lvData = level.record;
    param->playStatus = PlayStatus(level.record.Status());
    return param;
}

std::shared_ptr<const OpenParamFrontier> OpenParamFrontier::create(const Hex& hex) {
    const base::Hash mapHash = base::hashName(hex.mapId);
    const Frontier_HexTableAccessor hexes(hex.mapId + "_hex");
    const auto& maps = *Singleton<Frontier_MapTableAccessor>::Instance();
    const auto texts = Singleton<FroMessageTableAccessor>::Instance();

    auto param = std::make_shared<OpenParamFrontier>();
    param->questType = hex.questType;
    param->hexId = StrId::cnv(std::to_string(hex.hexIdIndex));
    param->stageId = hexes.getQuestId(param->hexId);
    param->chapTitle = texts->getMessage(maps.getName(mapHash), mapHash);
    param->secTitle = texts->getMessage(hexes.getName(param->hexId), mapHash);
    param->beforeScript = hexes.getBeforeScriptId(param->hexId);
    param->expireAt = hex.expireAt;
    param->playStatus = hex.isClear ? PlayStatus::Clear : PlayStatus::New;
    param->froId = maps.getFrontierId(mapHash);
    param->mapId = hex.mapId;
    param->hexIdIndex = hex.hexIdIndex;
    param->buff = hex.buff;
    param->supType = hexes.getSupportType(param->hexId);
    param->areaEATblId = hexes.getZakoAttr(param->hexId);
    param->bossEATblId = hexes.getBossAttr(param->hexId);
    return param;
}

}
