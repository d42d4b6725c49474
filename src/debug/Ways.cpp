/*
 * Shortcuts for debugging, each a label with a lambda that goes straight to a battle, a scenario,
 * a page or a server call. Battles go through play, which fills a BattleStartSetting, leaves it in
 * UserStatus and then has Game create the battle; playHex adds a place on a frontier map to that.
 * The remaining lambdas call Game, the home stage, the scenario player, the web API or the web
 * view themselves. A stage code and its table are chosen separately, so a new battle outside the
 * story table has to name both.
 */
#include "app/Game.h"
#include "battle/Battle.h"
#include "battle/BattleStartSetting.h"
#include "battle/ProgressManager.h"
#include "net/webapi/caller/Home.h"
#include "net/webapi/records/Home.h"
#include "scenario/ScenarioPlayer.h"
#include "screens/frontier/BuffData.h"
#include "screens/home/scene/HomeStageManager.h"
#include "screens/home/scene/ScenarioPlayerHome.h"
#include "tables/quest/Stage_Data_TableAccessor.h"
#include "ui/pages/Way.h"
#include "ui/windows/WebViewManager.h"
#include "user/UserStatus.h"

// Battles, rooms and pages at once, which players reach by the way there.
namespace Pages {

// The template argument picks the stage table and the last parameter the quest info, and neither
// follows from the other. With the defaults, play("stage_001") is a cleared stage of the story
// table in section_001. Nothing here checks that the table holds the code.
template <class Table = Stage_Data_StoryTableAccessor>
static void play(const std::string& stageCode, bool isCleared = true, // tips are for who hasn't
                 BattleStartSetting::QuestInfo quest = BattleStartSetting::QuestNmlInfo{"section_001", 1}) {
    auto setting = std::make_shared<BattleStartSetting>();
    setting->stageCode = stageCode;
    setting->stageTable = std::make_shared<Table>();
    setting->isCleared = isCleared;
    // Frontier quest info needs the matching questType; with QuestNmlInfo the field keeps the
    // value BattleStartSetting gave it.
    if (std::holds_alternative<BattleStartSetting::QuestFroInfo>(quest))
        setting->questType = WebApi::QuestKind::FrontierQuest;
    setting->questInfo = std::move(quest);
    // createBattle takes no arguments, so the setting has to lie in UserStatus before the call.
    UserStatus::Instance()->battleSetting = setting;
    Game::Instance()->createBattle();
}

// The hex and the stage are given side by side and not compared: fro_stage_004 serves both hex 2
// of fro_map_002 and hex 7 of fro_map_102. Without buffs the quest still gets a BuffData, made
// from an empty list, and not a null pointer.
static void playHex(const std::string& map, int64_t hex, const std::string& stage, std::vector<base::Hash> buffs = {}) {
    play<Stage_Data_FrontierTableAccessor>(
        stage, true,
        BattleStartSetting::QuestFroInfo{
            base::hashName("fro_std_001"), map, hex,
            std::make_shared<Frame::QuestTop::SubPages::FrontierMap::BuffData>(std::move(buffs))});
}

static const Way battle{"Battle", [] { play("stage_001"); }};
// The same stage as the way above; only isCleared differs.
static const Way firstBattle{"Newcomer", [] { play("stage_001", false); }};
static const Way firstPier{"Newcomer at the pier", [] { play("stage_002", false); }};
static const Way pier{"Pier", [] { play("stage_002"); }};
static const Way giant{"Giant", [] { play("stage_003"); }};
static const Way stars{"Stars", [] { play("stage_005"); }};
static const Way noise{"Noise", [] { play("stage_006"); }};
static const Way tide{"Tide", [] { play("stage_007"); }};
static const Way hardGiant{"Hard giant", [] { play("stage_003_hard"); }};
static const Way hardBattle{"Hard battle", [] { play("stage_001_hard"); }};
static const Way hardPier{"Hard pier", [] { play("stage_002_hard"); }};
static const Way hardStars{"Hard stars", [] { play("stage_005_hard"); }};
static const Way hardNoise{"Hard noise", [] { play("stage_006_hard"); }};
static const Way hardTide{"Hard tide", [] { play("stage_007_hard"); }};
// Only the table changes here. The quest info stays the default QuestNmlInfo, so questType isn't
// set to FrontierQuest as it is through playHex.
static const Way hunt{"Hunt", [] { play<Stage_Data_FrontierTableAccessor>("fro_stage_001"); }};
static const Way lighthouse{"Lighthouse", [] { play<Stage_Data_FrontierTableAccessor>("fro_stage_007"); }};
static const Way shoals{"Shoals", [] { playHex("fro_map_002", 2, "fro_stage_004"); }};
static const Way horizon{"Horizon", [] { playHex("fro_map_002", 6, "fro_stage_008"); }};
static const Way tunnel{"Tunnel",
                        [] { playHex("fro_map_102", 4, "fro_stage_006", {base::hashName("fro_buff_calm")}); }};
static const Way crossing{"Crossing",
                          [] { playHex("fro_map_102", 7, "fro_stage_004", {base::hashName("fro_buff_rage")}); }};
static const Way yard{"Yard", [] { playHex("fro_map_102", 9, "fro_stage_005", {base::hashName("fro_buff_calm")}); }};
static const Way festa{"Stalls", [] { play<Stage_Data_Update_Ev_SglTableAccessor>("stage_festa"); }};
static const Way golden{"Golden embers", [] { play<Stage_Data_Update_Ev_SglTableAccessor>("stage_festa_gold"); }};
static const Way closing{"Closing time", [] { play<Stage_Data_Update_Ev_SglTableAccessor>("stage_festa_close"); }};
static const Way shields{"Shields", [] { play<Stage_Data_Update_Ev_SglTableAccessor>("stage_festa_shield"); }};
static const Way copies{"Two copies", [] { play<Stage_Data_Update_Ev_SglTableAccessor>("stage_festa_copy"); }};
static const Way wader{"Wader", [] { play<Stage_Data_Update_Ev_SglTableAccessor>("stage_festa_giant"); }};
static const Way nests{"Two nests", [] { play<Stage_Data_Update_Ev_SglTableAccessor>("stage_event_nests"); }};
static const Way dawn{"Until dawn", [] { play<Stage_Data_Update_Ev_SglTableAccessor>("stage_event_dawn"); }};
// The code reads like one of the story stages, but it is paired with the event table, so the
// template argument must stay.
static const Way holdOut{"Hold out", [] { play<Stage_Data_Update_Ev_SglTableAccessor>("stage_004"); }};
static const Way roomGiant{"Room's giant", [] { play<Stage_Data_UpdateTableAccessor>("stage_101"); }};
// In the moment in which its display is made.
static const Way lostRoom{"Lose the room", [] {
                              play("stage_001");
                              // Looked up anew at each call, because the battle may not exist yet
                              // just after play, and may be gone again by the time of the
                              // disconnect. It captures nothing, so the copies in the lambdas
                              // below stay valid after this one has returned.
                              const auto progress = [] {
                                  return Battle::Instance() ? Battle::Instance()->ProgressMan() : nullptr;
                              };
                              // Waits for the first area: areaNum 0 keeps waiting, 1 lets it go
                              // on.
                              engine::untilTrue([=] {
                                  return progress() && progress()->AreaInfo().areaNum > 0;
                              }).then([] {
                                    // One frame more, so that the disconnect falls after the frame
                                    // in which the area number was first seen.
                                    return engine::oneFrame();
                                }).subscribe([=](engine::Unit) {
                                  // Asked once more, since a frame has passed since the last
                                  // check.
                                  if (progress()) progress()->requestDisconnect();
                              });
                          }};
static const Way tour{"Tour", [] { play("stage_tour_001"); }};
static const Way rules{"Try all rules", [] { play("stage_sample"); }};
static const Way lounge{"Try the lounge", [] {
                            const auto home = Scenario::Home::HomeStageManager::InstanceOrNull();
                            // Works only while a home stage exists; elsewhere the way does
                            // nothing.
                            if (home) home->request(*home->HomePlayer(), "homemain_sample", nullptr);
                        }};
static const Way miniGame{"Mini game", [] { play("stage_game_001"); }};
// Opens the page without a battle before it, and unlike play sets no battleSetting.
static const Way result{"Result", [] { Game::Instance()->createForceTopSingleStageResultPage(); }};
static const Way battleStarting{"Battle starting", [] { Game::Instance()->createForceTopBattleStartingPage(); }};
static const Way story{"Story", [] {
                           engine::Object* game = Game::Instance()->object();
                           auto* player = game->get<Scenario::ScenarioPlayer>();
                           // The player stays on the game's object, so a second visit finds the
                           // first one's player and doesn't add another.
                           if (!player) player = game->add<Scenario::ScenarioPlayer>();
                           player->request(
                               {.scriptId = "story_roof", .isFade = true, .layouterParent = game, .isComeback = true});
                       }};
// Subscribed without handlers: the call is made for its own sake, and its answer isn't used here.
static const Way askServer{"Ask the server", [] { WebApi::Caller::api_home_top({}).subscribe(); }};
static const Way news{"News", [] { WebView::Manager::create("news", nullptr); }};

}
