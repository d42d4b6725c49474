/*
 * Checks the lists on the way to a quest: which sections are complete, what a section for rooms
 * tells, which rewards are shown, and the chain of plates that follows the pages. The first three
 * tests set small tables and ask the list code directly. The last builds a canvas from text and
 * passes whole page histories to SubPageHistory2PCV, which pushes and pops plates on the
 * PageChainView.
 */
#include "engine/World.h"
#include "engine/files/Bundle.h"
#include "engine/files/Template.h"
#include "engine/files/TextForm.h"
#include "engine/widgets/Canvas.h"
#include "screens/quest/PageChainView.h"
#include "screens/quest/StageRewardWin.h"
#include "screens/quest/briefing/StoryBriefing.h"
#include "screens/quest/lists/ChapterList.h"
#include "screens/quest/lists/SectionList.h"
#include "screens/quest/lists/StorySecList.h"
#include "screens/quest/lists/StoryTop.h"
#include "tests/tables/GameTables.h"
#include "tests/tools/TestParameters.h"
#include <gtest/gtest.h>

using namespace Pages::Frame::QuestTop;

TEST(QuestLists, LeaveOutWhatTheTablesTellWrongly) {
    GameTables tables;
    tables.set("story_quest_level", R"({"battle": {"questId": "stage"}, "empty": {}, "story": {"questId": "script"}})");
    struct Case {
        const char *id, *row, *report;
    };
    // A section is whole with both "normal" and "hard", or with "scenario" alone. The last case
    // has both battles, but the level "empty" names no questId.
    const Case cases[] = {
        {"battle", R"("normal": "battle", "hard": "battle")", nullptr},
        {"story", R"("scenario": "story")", nullptr},
        {"nothing", R"("sortPriority": 1.0)", "の値が全てnoneが設定されています。"},
        {"both", R"("normal": "battle", "hard": "battle", "scenario": "story")", "の値が全て設定されています。"},
        {"easyOnly", R"("normal": "battle")", "の値が足りません。"},
        {"noStage", R"("normal": "battle", "hard": "empty")", "のQuestIdが不正です。"},
    };
    std::string rows;
    // Joins the cases into one JSON object: the first row opens the brace, later ones begin with a
    // comma, and the closing brace is added when the table is set.
    for (const Case& c : cases) rows += (rows.empty() ? "{\"" : ", \"") + std::string(c.id) + "\": {" + c.row + "}";
    tables.set("story_quest_section", rows + "}");
    for (const Case& c : cases) {
        SCOPED_TRACE(c.id);
        // Each capture is ended by GetCapturedStderr() in the same round, so the log holds only
        // what this id caused. A whole section must not log anything.
        testing::internal::CaptureStderr();
        EXPECT_EQ(SubPages::SectionList::isWhole(*QuestType::SingleQuest(), base::hashName(c.id)), !c.report);
        const std::string log = testing::internal::GetCapturedStderr();
        EXPECT_TRUE(c.report ? log.find(c.report) != log.npos : log.empty()) << log;
    }
}

// A section for rooms may name a story too: what counts is its battle.
TEST(QuestLists, TakeWhatIsFoughtInRoomsFromTheBattle) {
    using base::Value;
    using SubPages::SectionList::ElemInfo;
    useTestParameters();
    GameTables tables;
    tables.set("update_quest_level", R"({"battle": {"questId": "stage", "recomLv": 40}})");
    tables.set("update_quest_section", R"({"siege": {"normal": "battle", "scenario": "story"}})");
    // The two parts have different statuses, 0 for the story and 3 for the battle, so taking the
    // wrong one would show. The level is found through "normal" as well.
    const ElemInfo section(ElemInfo::Section(Value::map({{"section_id", "siege"},
                                                         {"quest_type", QuestType::MultiQuest()->Index()},
                                                         {"scenario", Value::map({{"status", 0}})},
                                                         {"normal", Value::map({{"status", 3}})}})),
                           Difficulty::Normal);
    EXPECT_EQ(section.playStatus, ElemInfo::PlayStatus::Complete);
    EXPECT_EQ(section.recomLv, 40);
}

TEST(StageRewardWin, ListsEachThingOnce) {
    GameTables tables;
    tables.set("stage_reward", R"({"stage": {"catalogIds": ["gold", "none", "gem", "cube"],
        "indexes1": [0.0, 2.0, 0.0, 1.0, 3.0], "ratios1": [1.0, 0.5, 1.0, 1.0, 0.0]}})");
    tables.set("story_drop_reward", R"({"drops": {"catalogIds": ["sword", "gun"],
        "indexes1": [1.0], "ratios1": [1.0], "indexes10": [0.0, 1.0, 7.0], "ratios10": [1.0, 1.0, 1.0]}})");
    using Ids = std::vector<base::Hash>;
    const base::Hash drops = base::hashName("drops");
    // Index 0 is gold and 2 is gem; the second 0 is a repeat, 1 is "none", and 3 has a ratio of 0.
    // That leaves two, in the order of the indexes.
    EXPECT_EQ(StageRewardWin::stageRewards(base::hashName("stage")),
              (Ids{base::hashName("gold"), base::hashName("gem")}));
    // The indexes come back as the table has them, even 7, which has no catalogue id.
    EXPECT_EQ(StageRewardWin::getDropRewardIndex(drops, 10), (std::vector<int>{0, 1, 7}));
    EXPECT_TRUE(StageRewardWin::getDropRewardIndex(drops, 0).empty());
    // The list for 1 gives the gun first, then the list for 10 adds the sword. The gun isn't
    // repeated, and 7 is dropped because there are only two ids.
    EXPECT_EQ(StageRewardWin::dropRewards(drops), (Ids{base::hashName("gun"), base::hashName("sword")}));
}

TEST(PageChainView, FollowsTheHistory) {
    engine::World world;
    const auto tree = engine::TextForm::read(R"(Canvas
    @Canvas
    Chain
        @Pages.Frame.QuestTop.PageChainView
            pages_ = [{root = Part, posY = 1}, {root = Chapter, posY = 2}, {root = Section, posY = 3}, {root = Helper}, {root = Briefing}]
    Part  size=(100, 40)  active=false
    Chapter  size=(60, 40)  active=false
    Section  size=(60, 40)  active=false
    Helper  size=(60, 40)  active=false
    Briefing  size=(60, 40)  active=false
)");
    // Whatever the reader objects to in the template fails the test.
    auto fault = [](auto& place, auto& what) { ADD_FAILURE() << place << ": " << what; };
    engine::Object* canvas = engine::instantiate(engine::TemplateReader(engine::findAsset, fault).read(tree.toValue()));
    auto* chain = canvas->getInChildren<PageChainView>(true);
    std::vector<engine::Object*> plates;
    for (const char* name : {"Part", "Chapter", "Section"}) plates.push_back(canvas->findDeep(name));
    // Gives the first letter of each active plate and "-" for a hidden one, so "PC-" means that
    // the Section plate is gone.
    const auto shown = [&] {
        std::string all;
        for (engine::Object* plate : plates) all += plate->isActive() ? plate->name().substr(0, 1) : "-";
        return all;
    };

    SubPageHistory2PCV history(chain);
    const std::type_index top = typeid(SubPages::StoryTop::Main), chapters = typeid(SubPages::StoryChapList::Main),
                          sections = typeid(SubPages::StorySecList::Main),
                          events = typeid(SubPages::EventChapList::Main);
    history.update({top, chapters, sections});
    EXPECT_EQ(shown(), "PCS");
    // 100 steps of 0.05 make five seconds, time enough for the plates to slide to their places.
    for (int i = 0; i < 100; i++) chain->update(0.05f);
    const engine::Vector2 first = plates[0]->get<engine::RectTransform>()->anchoredPosition();
    // The three widths and two gaps of 20 make 260. The chain is centred, so the first plate
    // begins at -130.
    EXPECT_NEAR(first.x, -(100 + 20 + 60 + 20 + 60) / 2.f, 0.1);
    // The first plate has posY 1 itself but stands at 3, the posY of the last page in the chain.
    EXPECT_NEAR(first.y, 3, 0.1);

    history.update({top, chapters});
    EXPECT_EQ(shown(), "PC-");
    // The chapters go, and the events have no plate to put in their place.
    history.update({top, events});
    EXPECT_EQ(shown(), "P--");
    // The history must remember which pages had a plate: popping one for the events would remove
    // the Part plate, although its page is still open.
    history.update({top}); // the events took no plate with them
    EXPECT_EQ(shown(), "P--");
    history.update({});
    // The empty history has already taken the last plate away, so pop() has to accept an empty
    // chain.
    chain->pop(); // nothing is left to go
    EXPECT_EQ(shown(), "---");
}
