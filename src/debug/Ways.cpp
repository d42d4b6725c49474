#include "app/Game.h"
#include "battle/Battle.h"
#include "battle/BattleStartSetting.h"
#include "battle/ProgressManager.h"
#include "net/webapi/caller/Home.h"
#include "net/webapi/records/Home.h"
#include "scenario/ScenarioPlayer.h"
#include "screens/home/scene/HomeStageManager.h"
#include "screens/home/scene/ScenarioPlayerHome.h"
#include "tables/Stage_Data_TableAccessor.h"
#include "ui/WebViewManager.h"
#include "ui/pages/Way.h"
#include "user/UserStatus.h"

// Battles, rooms and pages at once, which players reach by the way there.
namespace Pages {

template <class Table = Stage_Data_StoryTableAccessor>
static void play(const std::string& stageCode, bool isCleared = true) { // tips are for who hasn't
    auto setting = std::make_shared<BattleStartSetting>();
    setting->stageCode = stageCode;
    setting->stageTable = std::make_shared<Table>();
    setting->isCleared = isCleared;
    setting->questInfo = BattleStartSetting::QuestNmlInfo{"section_001", 1};
    UserStatus::Instance()->battleSetting = setting;
    Game::Instance()->createBattle();
}

static const Way battle{"Battle", [] { play("stage_001"); }};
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
static const Way hunt{"Hunt", [] { play<Stage_Data_FrontierTableAccessor>("fro_stage_001"); }};
static const Way lighthouse{"Lighthouse", [] { play<Stage_Data_FrontierTableAccessor>("fro_stage_003"); }};
static const Way festa{"Stalls", [] { play<Stage_Data_Update_Ev_SglTableAccessor>("stage_festa"); }};
static const Way golden{"Golden embers", [] { play<Stage_Data_Update_Ev_SglTableAccessor>("stage_festa_gold"); }};
static const Way closing{"Closing time", [] { play<Stage_Data_Update_Ev_SglTableAccessor>("stage_festa_close"); }};
static const Way shields{"Shields", [] { play<Stage_Data_Update_Ev_SglTableAccessor>("stage_festa_shield"); }};
static const Way copies{"Two copies", [] { play<Stage_Data_Update_Ev_SglTableAccessor>("stage_festa_copy"); }};
static const Way wader{"Wader", [] { play<Stage_Data_Update_Ev_SglTableAccessor>("stage_festa_giant"); }};
static const Way nests{"Two nests", [] { play<Stage_Data_Update_Ev_SglTableAccessor>("stage_event_nests"); }};
static const Way dawn{"Until dawn", [] { play<Stage_Data_Update_Ev_SglTableAccessor>("stage_event_dawn"); }};
static const Way holdOut{"Hold out", [] { play<Stage_Data_Update_Ev_SglTableAccessor>("stage_004"); }};
static const Way roomGiant{"Room's giant", [] { play<Stage_Data_UpdateTableAccessor>("stage_101"); }};
// In the moment in which its display is made.
static const Way lostRoom{"Lose the room", [] {
                              play("stage_001");
                              const auto progress = [] {
                                  return Battle::Instance() ? Battle::Instance()->ProgressMan() : nullptr;
                              };
                              engine::untilTrue([=] {
                                  return progress() && progress()->AreaInfo().areaNum > 0;
                              }).then([] {
                                    return engine::oneFrame();
                                }).subscribe([=](engine::Unit) {
                                  if (progress()) progress()->requestDisconnect();
                              });
                          }};
static const Way tour{"Tour", [] { play("stage_tour_001"); }};
static const Way rules{"Try all rules", [] { play("stage_sample"); }};
static const Way lounge{"Try the lounge", [] {
                            const auto home = Scenario::Home::HomeStageManager::InstanceOrNull();
                            if (home) home->request(*home->HomePlayer(), "homemain_sample", nullptr);
                        }};
static const Way miniGame{"Mini game", [] { play("stage_game_001"); }};
static const Way result{"Result", [] { Game::Instance()->createForceTopSingleStageResultPage(); }};
static const Way battleStarting{"Battle starting", [] { Game::Instance()->createForceTopBattleStartingPage(); }};
static const Way story{"Story", [] {
                           engine::Object* game = Game::Instance()->object();
                           auto* player = game->get<Scenario::ScenarioPlayer>();
                           if (!player) player = game->add<Scenario::ScenarioPlayer>();
                           player->request(
                               {.scriptId = "story_roof", .isFade = true, .layouterParent = game, .isComeback = true});
                       }};
static const Way askServer{"Ask the server", [] { WebApi::Caller::api_home_top({}).subscribe(); }};
static const Way news{"News", [] { WebView::Manager::create("news", nullptr); }};

}
