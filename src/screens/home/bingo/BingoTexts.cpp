#include "screens/home/bingo/BingoTexts.h"
#include "app/Configs.h"
#include "base/Convert.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "screens/quest/QuestType.h"
#include "tables/characters/ActressTableAccessor.h"
#include "tables/frontier/FrontierTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "tables/missions/Bingo_Mission_CategoryTableAccessor.h"
#include "tables/missions/Bingo_Mission_QuesttypeTableAccessor.h"
#include "tables/quest/Quest_ChapterTableAccessor.h"
#include "tables/quest/Quest_SectionTableAccessor.h"
#include "tables/quest/Story_Quest_PartTableAccessor.h"
#include "tables/quest/Update_Quest_PartTableAccessor.h"
#include <map>

namespace Pages::Frame::HomeTop::BingoWin {

using base::Hash;
using QuestTop::QuestType;
using Text = const std::string&;

static std::string text(Text key) { return key.empty() ? "" : Configs::getMessageStr(key); }
static int number(Text value) { return base::tryParse<int>(value).value_or(-1); }

// A number that no key stands for is shown as it is.
static std::string named(const std::map<int, const char*>& keys, Text value) {
    const auto known = keys.find(number(value));
    return known == keys.end() ? value : text(*known->second ? std::string("BINGO_MSG_") + known->second : "");
}

// --- one value

static std::string createFromActress(Text v) {
    if (v.empty()) return text("BINGO_MSG_ACTRESS_BLANK");
    return base::format(text("BINGO_MSG_ACTRESS_SPECIFY"),
                        text(Singleton<ActressTableAccessor>::Instance()->getName(StrId::cnv(v))));
}
static std::string createFromCondition(Text v) {
    return named({{0, "CONDITION_NONE"}, {1, "CONDITION_NO_SUPPORTER"}, {2, "CONDITION_NODAMAGE"}}, v);
}
static std::string createFromAttr(Text v) {
    return named({{5, "ATTR_THUNDER"},
                  {6, "ATTR_GRAVITY"},
                  {7, "ATTR_FIRE"},
                  {8, "ATTR_ICE"},
                  {9, "ATTR_LIGHT"},
                  {10, "ATTR_COLLAPSE"},
                  {11, "ATTR_THEORY"},
                  {256, "ATTR_ALL"}},
                 v);
}
static std::string createFrontierHex(Text v) {
    return text(Singleton<FrontierTableAccessor>::Instance()->getName(StrId::cnv(v)));
}
static std::string createQuestTypeClear(Text v) {
    return text(Singleton<Bingo_Mission_QuesttypeTableAccessor>::Instance()->getMsgId(base::hashName(v)));
}
static std::string createCatalogName(Text v) {
    const auto* line = CatalogTableAccessor::lineOf(StrId::cnv(v));
    return line ? text(line->getName()) : v;
}

// --- two values

static std::string searchPartName(Hash part) {
    const std::string name = Singleton<Story_Quest_PartTableAccessor>::Instance()->getName(part);
    return name.empty() ? Singleton<Update_Quest_PartTableAccessor>::Instance()->getName(part) : name;
}
static std::string createPartName(Text, Text part) { return text(searchPartName(StrId::cnv(part))); }

static std::string createChapterName(Text type, Text chapter) {
    const QuestType* quests = QuestType::getFromIndex(number(type));
    const auto table = quests ? quests->ChapTbl() : nullptr;
    if (!table) return "";
    const Hash id = StrId::cnv(chapter);
    return text(searchPartName(Hash(table->getPartId(id)))) + text(table->getName(id));
}

static std::string createStageName(Text type, Text section) {
    const QuestType* quests = QuestType::getFromIndex(number(type));
    const auto sections = quests ? quests->SecTbl() : nullptr;
    if (!sections) return "";
    const Hash id = StrId::cnv(section), chapter(sections->getChapterId(id));
    const std::string part = text(searchPartName(Hash(sections->getPartId(id)))), name = text(sections->getName(id));
    const auto chapters = quests->ChapTbl();
    return part + (chapters && chapter.value ? text(chapters->getName(chapter)) : "") + name;
}

static std::string createGearTypeName(Text category, Text type) {
    using Types = std::map<int, const char*>;
    static const std::map<int, Types> gear{
        {50, {{1, "TYPE_SWORD"}, {2, "TYPE_HAMMER"}, {3, "TYPE_SPEAR"}, {4, "TYPE_DAGGER"}, {256, "TYPE_SHORT"}}},
        {55, {{1, "TYPE_RIFLE"}, {2, "TYPE_BAZOOKA"}, {3, "TYPE_MACHINEGUN"}, {4, "TYPE_SNIPER"}, {256, "TYPE_LONG"}}},
        {70, {{1, ""}, {2, ""}, {3, ""}, {256, "TYPE_ARM"}}},
        {75, {{1, "TYPE_LIGHT"}, {2, "TYPE_BALANCE"}, {3, "TYPE_HEAVY"}, {256, "TYPE_LEG"}}}};
    const auto types = gear.find(number(category));
    return types == gear.end() ? type : named(types->second, type);
}

// --- the sentence

std::string createMsg(Hash category, const std::vector<std::string>& values) {
    using One = std::string (*)(Text);
    using Two = std::string (*)(Text, Text);
    static const auto id = [](const char* name) { return StrId::cnv(name); };
    static const std::map<Hash, One> ones{
        {id("ActressID"), createFromActress},  {id("ConditionID"), createFromCondition},
        {id("AttrID"), createFromAttr},        {id("EnemyMessageID"), text},
        {id("FrontierID"), createFrontierHex}, {id("QuestTypeAlone"), createQuestTypeClear},
        {id("CatalogID"), createCatalogName},  {id("MessageID"), text}};
    static const std::map<std::pair<Hash, Hash>, Two> twos{
        {{id("QuestType"), id("SectionID")}, createStageName},
        {{id("QuestType"), id("ChapterID")}, createChapterName},
        {{id("QuestType"), id("PartID")}, createPartName},
        {{id("GearCategoryID"), id("GearTypeID")}, createGearTypeName}};

    const auto& categories = *Singleton<Bingo_Mission_CategoryTableAccessor>::Instance();
    const auto types = categories.getArgTypes(category);
    std::vector<std::string> arguments;
    if (!values.empty()) arguments.push_back(values[0]);
    for (int i = 1; i < std::min(int(values.size()), types.Count()); ++i) {
        const Hash type(types[i]);
        if (const auto one = ones.find(type); one != ones.end()) {
            arguments.push_back(one->second(values[size_t(i)]));
        } else if (i + 1 < types.Count()) {
            const auto two = twos.find({type, Hash(types[i + 1])});
            if (two == twos.end()) continue;
            arguments.push_back(
                two->second(values[size_t(i)], size_t(i) + 1 < values.size() ? values[size_t(i) + 1] : ""));
            ++i;
        }
    }
    arguments.resize(std::max<size_t>(arguments.size(), 6));
    return base::format(text(categories.getMsgId(category)), arguments[0], arguments[1], arguments[2], arguments[3],
                        arguments[4], arguments[5]);
}

}
