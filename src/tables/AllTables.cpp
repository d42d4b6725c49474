/*
 * Builds the one list that pairs the name of each registered table file with a function that makes
 * its column object. The first call of allTables runs seven group functions in turn over a shared
 * List, and each appends entries through the two add templates: one asks an accessor type for its
 * file names, the other is given them as strings. The groups keep no state of their own, so the
 * order of the calls is the order of the entries. Later callers get a reference to the same
 * finished vector.
 */
#include "tables/AllTables.h"
#include "tables/DefinesTableAccessorBase.h"
#include "tables/LevelCurves.h"
#include "tables/MessageTableAccessor.h"
#include "tables/Premise_AssetTableAccessor.h"
#include "tables/TableAccessor.h"
#include "tables/avatar/Accessory_BaseTableAccessor.h"
#include "tables/avatar/Avatar_Dynamic_NodeTableAccessor.h"
#include "tables/avatar/Avatar_State_Set_ListTableAccessor.h"
#include "tables/avatar/Avatar_Weapon_Sync_AnimationTableAccessor.h"
#include "tables/avatar/AvatarambientcolorTableAccessor.h"
#include "tables/avatar/AvatarattachmentTableAccessor.h"
#include "tables/avatar/AvatarcollectnodelistTableAccessor.h"
#include "tables/avatar/AvataroptionpartssyncanimationlistTableAccessor.h"
#include "tables/avatar/AvatarpartsTableAccessor.h"
#include "tables/avatar/Chara_State_SettingTableAccessor.h"
#include "tables/avatar/Costume_BaseTableAccessor.h"
#include "tables/avatar/FacialsettingTableAccessor.h"
#include "tables/avatar/Hanger_MotionTableAccessor.h"
#include "tables/avatar/Mirel_State_ListTableAccessor.h"
#include "tables/avatar/Parts_ChangeTableAccessor.h"
#include "tables/battle/Actress_Start_Stage_DemoTableAccessor.h"
#include "tables/battle/AttackeventTableAccessor.h"
#include "tables/battle/AttackeventeffectsetTableAccessor.h"
#include "tables/battle/BallisticsparameterTableAccessor.h"
#include "tables/battle/Battle_Ai_ParameterTableAccessor.h"
#include "tables/battle/Battle_Lockon_InterestTableAccessor.h"
#include "tables/battle/Battle_Resist_IconsTableAccessor.h"
#include "tables/battle/Battle_Ui_IconTableAccessor.h"
#include "tables/battle/BattlecameraparameterTableAccessor.h"
#include "tables/battle/BattledefinesTableAccessor.h"
#include "tables/battle/BattledivisionsettingTableAccessor.h"
#include "tables/battle/BattlenavigatorcombinationTableAccessor.h"
#include "tables/battle/BattlenavigatorsituationTableAccessor.h"
#include "tables/battle/Battlenavigatorvoice001TableAccessor.h"
#include "tables/battle/BulleteffectsetTableAccessor.h"
#include "tables/battle/BulletparameterTableAccessor.h"
#include "tables/battle/CombopatternTableAccessor.h"
#include "tables/battle/Ctalk_ConditionTableAccessor.h"
#include "tables/battle/Cutdemo_ParameterTableAccessor.h"
#include "tables/battle/Enemy_Base_ParameterTableAccessor.h"
#include "tables/battle/Enemy_Effect_ParameterTableAccessor.h"
#include "tables/battle/EnemyattributesetTableAccessor.h"
#include "tables/battle/EnemyoverridemaskTableAccessor.h"
#include "tables/battle/EnemyparameterTableAccessor.h"
#include "tables/battle/FunnelparamsTableAccessor.h"
#include "tables/battle/LivecameraTableAccessor.h"
#include "tables/battle/MapTableAccessor.h"
#include "tables/battle/Npc_AiTableAccessor.h"
#include "tables/battle/PlayershotextensionTableAccessor.h"
#include "tables/battle/ShieldparameterTableAccessor.h"
#include "tables/battle/ShoteventTableAccessor.h"
#include "tables/battle/StepparamsTableAccessor.h"
#include "tables/battle/Wave_DataTableAccessor.h"
#include "tables/characters/ActressTableAccessor.h"
#include "tables/characters/Actress_Point_RewardTableAccessor.h"
#include "tables/characters/Advantage_CharaTableAccessor.h"
#include "tables/characters/Chara_AnotherTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/characters/Chara_Gradeup_Bonus_PatternTableAccessor.h"
#include "tables/characters/Chara_Gradeup_ItemTableAccessor.h"
#include "tables/characters/Chara_PreferenceTableAccessor.h"
#include "tables/characters/Chara_SkillsTableAccessor.h"
#include "tables/characters/CompanyTableAccessor.h"
#include "tables/characters/Ex_ActressTableAccessor.h"
#include "tables/festa/FestaTableAccessor.h"
#include "tables/festa/Festa_FacilityTableAccessor.h"
#include "tables/festa/Festa_PointTableAccessor.h"
#include "tables/festa/Festa_ProductTableAccessor.h"
#include "tables/festa/Festa_ResourceTableAccessor.h"
#include "tables/festa/Festa_ScenarioTableAccessor.h"
#include "tables/frontier/FrontierTableAccessor.h"
#include "tables/frontier/Frontier_Accum_Bonus_Pattern_DetailTableAccessor.h"
#include "tables/frontier/Frontier_BuffTableAccessor.h"
#include "tables/frontier/Frontier_Buff_CategoryTableAccessor.h"
#include "tables/frontier/Frontier_HexTableAccessor.h"
#include "tables/frontier/Frontier_MapTableAccessor.h"
#include "tables/frontier/Hex_TypeTableAccessor.h"
#include "tables/gacha/Gacha2TableAccessor.h"
#include "tables/gacha/Gacha2_PrizeTableAccessor.h"
#include "tables/gacha/Gacha3_MachineTableAccessor.h"
#include "tables/gacha/Gacha3_PrizeTableAccessor.h"
#include "tables/gacha/Gacha_CaptionTableAccessor.h"
#include "tables/gacha/Gacha_ExchangeTableAccessor.h"
#include "tables/gacha/Gacha_Exchange_PrizeTableAccessor.h"
#include "tables/gacha/Gacha_GroupTableAccessor.h"
#include "tables/gacha/Gacha_Group_PackTableAccessor.h"
#include "tables/gacha/Gacha_Pt_FactorTableAccessor.h"
#include "tables/gear/Armament_DefaultTableAccessor.h"
#include "tables/gear/Armament_Exchange_LimitTableAccessor.h"
#include "tables/gear/Armament_SeriesTableAccessor.h"
#include "tables/gear/Auto_Lock_ArmamentsTableAccessor.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/Equipment_Evo_PhaseTableAccessor.h"
#include "tables/gear/Equipment_RecipeTableAccessor.h"
#include "tables/gear/Equipment_SkillsTableAccessor.h"
#include "tables/gear/Evo_CompareTableAccessor.h"
#include "tables/gear/GradeupTableAccessorBase.h"
#include "tables/gear/Gradeup_ItemTableAccessor.h"
#include "tables/gear/List_CapacityTableAccessor.h"
#include "tables/gear/MemocaTableAccessor.h"
#include "tables/gear/Quality_GrowthTableAccessor.h"
#include "tables/gear/Quality_Growth_TypesTableAccessor.h"
#include "tables/gear/RarityTableAccessorBase.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/gear/Weapon_Evo_PhaseTableAccessor.h"
#include "tables/gear/Weapon_RecipeTableAccessor.h"
#include "tables/gear/Weapon_SkillsTableAccessor.h"
#include "tables/home/Age_LimitTableAccessor.h"
#include "tables/home/Badge_CategoryTableAccessor.h"
#include "tables/home/BannerTableAccessor.h"
#include "tables/home/Date_TipsTableAccessor.h"
#include "tables/home/Home_GimmickTableAccessor.h"
#include "tables/home/Home_Private_PropartyTableAccessor.h"
#include "tables/home/Home_StageTableAccessor.h"
#include "tables/home/MaintenanceTableAccessor.h"
#include "tables/home/NameplateTableAccessor.h"
#include "tables/home/Stamp_Chat_ImageTableAccessor.h"
#include "tables/home/TipsTableAccessor.h"
#include "tables/home/Tutorial_FlagTableAccessor.h"
#include "tables/home/Tutorial_HitokoeTableAccessor.h"
#include "tables/home/Tutorial_ProgressTableAccessor.h"
#include "tables/home/Tutorial_TipsTableAccessor.h"
#include "tables/home/Universal_FadeTableAccessor.h"
#include "tables/home/Universal_TipsTableAccessor.h"
#include "tables/home/User_LevelTableAccessor.h"
#include "tables/home/User_Multi_LevelTableAccessor.h"
#include "tables/home/WebviewTableAccessor.h"
#include "tables/items/Analyze_CubeTableAccessor.h"
#include "tables/items/Analyze_Switch_TimeTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "tables/items/Drop_BaseTableAccessor.h"
#include "tables/items/Item_ConsumeTableAccessor.h"
#include "tables/items/Item_EventTableAccessor.h"
#include "tables/items/Item_Exchange_GroupTableAccessor.h"
#include "tables/items/Item_Exchange_ResourceTableAccessor.h"
#include "tables/items/Item_ExpirationTableAccessor.h"
#include "tables/items/Item_MaterialTableAccessor.h"
#include "tables/items/Item_Promo_TicketTableAccessor.h"
#include "tables/items/Item_ShopTableAccessor.h"
#include "tables/items/Item_TicketTableAccessor.h"
#include "tables/items/Payment_ElementTableAccessor.h"
#include "tables/items/PresentTableAccessor.h"
#include "tables/items/ResourceTableAccessor.h"
#include "tables/items/SortTableAccessor.h"
#include "tables/items/Sort_SceneTableAccessor.h"
#include "tables/items/Title_BaseTableAccessor.h"
#include "tables/items/Unlock_ItemTableAccessor.h"
#include "tables/missions/Achievement_Category2MessageTableAccessor.h"
#include "tables/missions/Achievement_MissionTableAccessor.h"
#include "tables/missions/Arbeit_AptitudeTableAccessor.h"
#include "tables/missions/Arbeit_Chara_AptitudeTableAccessor.h"
#include "tables/missions/Arbeit_ComboTableAccessor.h"
#include "tables/missions/Arbeit_ProjectTableAccessor.h"
#include "tables/missions/Arbeit_TaskTableAccessor.h"
#include "tables/missions/Bingo_CardTableAccessor.h"
#include "tables/missions/Bingo_Card_MissionTableAccessor.h"
#include "tables/missions/Bingo_Mission_CategoryTableAccessor.h"
#include "tables/missions/Bingo_Mission_QuesttypeTableAccessor.h"
#include "tables/missions/Count_DownTableAccessor.h"
#include "tables/missions/Daily_MissionTableAccessor.h"
#include "tables/missions/EventTableAccessor.h"
#include "tables/missions/Event_LoginTableAccessor.h"
#include "tables/missions/Inbox_ReasonTableAccessor.h"
#include "tables/missions/Offerboard_MissionTableAccessor.h"
#include "tables/quest/Boss_Drop_RewardTableAccessor.h"
#include "tables/quest/Dictio_DataTableAccessor.h"
#include "tables/quest/Performance_AssessmentTableAccessor.h"
#include "tables/quest/Quest_ChapterTableAccessor.h"
#include "tables/quest/Quest_LevelTableAccessor.h"
#include "tables/quest/Quest_Quiz_QuestionTableAccessor.h"
#include "tables/quest/Quest_Quiz_RecipeTableAccessor.h"
#include "tables/quest/Quest_SectionTableAccessor.h"
#include "tables/quest/ReviewTableAccessor.h"
#include "tables/quest/Stage_Data_TableAccessor.h"
#include "tables/quest/Stage_MissionTableAccessor.h"
#include "tables/quest/Stage_RewardTableAccessor.h"
#include "tables/quest/Stage_Reward_Perfect_Add_BonusTableAccessor.h"
#include "tables/quest/Story_Drop_RewardTableAccessor.h"
#include "tables/quest/Story_Quest_PartTableAccessor.h"
#include "tables/quest/Update_Quest_PartTableAccessor.h"
#include "tables/scenario/Actress_ScenarioTableAccessor.h"
#include "tables/scenario/Actress_VoiceTableAccessor.h"
#include "tables/scenario/Actress_Voice_SituationTableAccessor.h"
#include "tables/scenario/Home_ScenarioTableAccessor.h"
#include "tables/scenario/MusicTableAccessor.h"
#include "tables/scenario/NpcTableAccessor.h"
#include "tables/scenario/Out_EmotionTableAccessor.h"
#include "tables/scenario/Scenario_ImageTableAccessor.h"
#include "tables/scenario/Scenario_PartsTableAccessor.h"
#include "tables/scenario/Scenario_PosteffectTableAccessor.h"
#include "tables/scenario/Sound_EffectTableAccessor.h"
#include "tables/scenario/Voice_Actor_ListTableAccessor.h"
#include "tables/skills/ActiontriggersetTableAccessor.h"
#include "tables/skills/Attack_AttributeTableAccessor.h"
#include "tables/skills/BadstatusTableAccessor.h"
#include "tables/skills/BadstatusresistTableAccessor.h"
#include "tables/skills/BadstatuswreakTableAccessor.h"
#include "tables/skills/Battle_Buff_ObjectTableAccessor.h"
#include "tables/skills/Power_Color_ParameterTableAccessor.h"
#include "tables/skills/Skill_Active_DcategoryTableAccessor.h"
#include "tables/skills/Skill_Detail_TypeTableAccessor.h"
#include "tables/skills/SkillactiveTableAccessor.h"
#include "tables/skills/SkilldetailTableAccessor.h"
#include "tables/skills/SkillpassiveTableAccessor.h"
#include "tables/skills/SkillspderivetriggerTableAccessor.h"
#include "tables/skills/SkillspextensionTableAccessor.h"
#include "tables/skills/SkilltriggerTableAccessor.h"
#include "tables/skills/SpskillanimeventdataTableAccessor.h"

namespace {

// Gathers the entries while the groups run. The two add templates share a name but cannot be
// confused: a call with empty parentheses fits only the accessor form, and a call with a braced
// list fits only the form that takes file names. The first forwards to the second, so every entry
// is made in one place. Neither looks for duplicates: a file added twice gets two entries.
class List {
public:
    // The tables whose accessor names the file itself.
    template <class... Accessors>
    void add() {
        (Accessors::eachName([this](const char* file) { add<typename Accessors::Layout>({file}); }), ...);
    }
    // Registers files that share one row layout. `Columns` cannot be deduced from the names, so
    // the caller has to spell it out; it must derive from TableColumns and accept a string and a
    // bool. The array behind the braces lives only until the call ends, which is enough because
    // TableEntry::file is a std::string and copies each name.
    template <class Columns>
    void add(std::initializer_list<const char*> files) {
        for (const char* file : files) {
            // The lambda captures nothing, which is what lets it become the plain function pointer
            // in TableEntry; capturing `file` would break that. Its return type has to be exactly
            // std::unique_ptr<TableColumns>, so the new object is wrapped by hand, where
            // make_unique<Columns> would give a type that does not fit. No column object exists
            // until the function is called, and each call makes another one that the caller owns.
            entries.push_back({file, [] { return std::unique_ptr<TableColumns>(new Columns("", false)); }});
        }
    }
    // Kept in order of registration. allTables moves this vector out after the last group has run,
    // so the List is finished with by then.
    std::vector<TableEntry> entries;
};

// Adds the defines table and the message tables, most of whose names are not written here but read
// from routes.
void common(List& list) {
    list.add<MsgPackTable::DefinesColumns>({"defines"});
    // One entry for each route, so a route added to MessageTableAccessor turns up here by itself.
    // The routes are read once, while the list is built; a later change to them does not reach the
    // finished list. With no routes the loop adds nothing and only the folder below remains.
    for (const MessageTableAccessor::Route& route : MessageTableAccessor::tableFileNames()) {
        list.add<MsgPackTable::System_MessageTableAccessorBase>({route.tableName});
    }
    // The folder has the same columns as the routed files, so a change to
    // System_MessageTableAccessorBase touches both.
    list.add<MsgPackTable::System_MessageTableAccessorBase>({"System_Message/"});
}

// Adds tables of shots, enemies, attacks and maps. The types in the angle brackets are expanded
// from left to right, so the entries follow the order written here. Each accessor must offer an
// eachName that hands over its file names and a Layout that names its column type.
void weapons(List& list) {
    list.add<Battle_Buff_ObjectTableAccessor, BulletparameterTableAccessor, ShoteventTableAccessor,
             PlayershotextensionTableAccessor, BallisticsparameterTableAccessor, BulleteffectsetTableAccessor,
             FunnelparamsTableAccessor, ShieldparameterTableAccessor, StepparamsTableAccessor,
             Enemy_Effect_ParameterTableAccessor, EnemyattributesetTableAccessor, EnemyoverridemaskTableAccessor,
             Enemy_Base_ParameterTableAccessor, AttackeventTableAccessor, AttackeventeffectsetTableAccessor,
             CombopatternTableAccessor, MapTableAccessor, NpcTableAccessor, Npc_AiTableAccessor,
             Battle_Ai_ParameterTableAccessor, Battle_Lockon_InterestTableAccessor, Avatar_Dynamic_NodeTableAccessor>();
    // The slash at the end is part of the name and marks a folder; without it the entry would
    // stand for a single file called Wave_Data.
    list.add<MsgPackTable::Wave_DataTableAccessorBase>({"Wave_Data/"});
    list.add<EnemyparameterTableAccessor>();
    list.add<Battle_Resist_IconsTableAccessor>();
}

// Adds skill, bad-status, camera and battle-navigator tables, all through accessors, so no file
// name is written here and a renamed file is dealt with at its accessor. Splitting the types over
// several calls does not alter the result: one long call and many short ones append the same
// entries in the same order.
void skills(List& list) {
    list.add<Skill_Active_DcategoryTableAccessor, SkilldetailTableAccessor, Skill_Detail_TypeTableAccessor,
             BattledefinesTableAccessor, BattledivisionsettingTableAccessor, Battle_Ui_IconTableAccessor,
             Stage_Reward_Perfect_Add_BonusTableAccessor, SkillpassiveTableAccessor, SkilltriggerTableAccessor,
             BadstatusTableAccessor, BadstatuswreakTableAccessor, BadstatusresistTableAccessor,
             Attack_AttributeTableAccessor, BattlecameraparameterTableAccessor, LivecameraTableAccessor,
             Cutdemo_ParameterTableAccessor, BattlenavigatorsituationTableAccessor,
             BattlenavigatorcombinationTableAccessor, Battlenavigatorvoice001TableAccessor,
             SkillspextensionTableAccessor, SkillspderivetriggerTableAccessor, SpskillanimeventdataTableAccessor,
             ActiontriggersetTableAccessor>();
    list.add<SkillactiveTableAccessor>();
    list.add<Power_Color_ParameterTableAccessor>();
    list.add<Actress_Start_Stage_DemoTableAccessor>();
}

// Adds tables of characters, actresses and avatars. Both forms of add appear: accessor types where
// the type supplies the file name, and column types with the names written out here.
void characters(List& list) {
    list.add<Chara_BaseTableAccessor, Chara_AnotherTableAccessor, Chara_SkillsTableAccessor,
             Chara_PreferenceTableAccessor, Chara_State_SettingTableAccessor, ActressTableAccessor,
             Actress_Point_RewardTableAccessor, Actress_VoiceTableAccessor, Actress_Voice_SituationTableAccessor,
             Voice_Actor_ListTableAccessor, FacialsettingTableAccessor, Title_BaseTableAccessor, NameplateTableAccessor,
             Costume_BaseTableAccessor, Accessory_BaseTableAccessor, Parts_ChangeTableAccessor,
             AvatarpartsTableAccessor, AvatarattachmentTableAccessor, Mirel_State_ListTableAccessor,
             Avatar_State_Set_ListTableAccessor, AvatarcollectnodelistTableAccessor,
             AvataroptionpartssyncanimationlistTableAccessor, Avatar_Weapon_Sync_AnimationTableAccessor,
             AvatarambientcolorTableAccessor>();
    // One entry covers the whole folder, so a further pattern file in it needs no line of its own.
    list.add<MsgPackTable::Chara_Gradeup_Bonus_PatternTableAccessorBase>({"Chara_Gradeup_Bonus_Pattern/"});
    // One layout for four files: the call adds chara_exp_rarity_1 to chara_exp_rarity_4 as four
    // entries. The names are not generated from a number, so a fifth rarity would need its name
    // added here.
    list.add<MsgPackTable::Chara_Exp_RarityColumns>(
        {"chara_exp_rarity_1", "chara_exp_rarity_2", "chara_exp_rarity_3", "chara_exp_rarity_4"});
    // A layout of its own, apart from the RarityColumns that weapon_rarity and equipment_rarity
    // share in items().
    list.add<MsgPackTable::Chara_RarityColumns>({"chara_rarity"});
    list.add<MsgPackTable::Chara_Gradeup_ItemTableAccessorBase>({"chara_gradeup_item"});
    // GradeupColumns also serves weapon_gradeup and equipment_gradeup in items(), so a column
    // changed for characters changes for all three files.
    list.add<MsgPackTable::GradeupColumns>({"chara_gradeup"});
    list.add<Ex_ActressTableAccessor>();
    list.add<Hanger_MotionTableAccessor>();
}

// Adds tables for scenarios, the home screen, tutorials, sound and notices. The groups only sort
// the source: an entry does not record which function added it, so moving a table to another group
// changes nothing but its place in the list.
void story(List& list) {
    list.add<Scenario_ImageTableAccessor, Scenario_PartsTableAccessor, Scenario_PosteffectTableAccessor,
             Out_EmotionTableAccessor, Stamp_Chat_ImageTableAccessor, Home_StageTableAccessor,
             Home_ScenarioTableAccessor, Home_GimmickTableAccessor, Home_Private_PropartyTableAccessor,
             Tutorial_ProgressTableAccessor, Tutorial_FlagTableAccessor, Tutorial_HitokoeTableAccessor,
             Tutorial_TipsTableAccessor, Performance_AssessmentTableAccessor, MusicTableAccessor,
             Sound_EffectTableAccessor, BannerTableAccessor, WebviewTableAccessor, MaintenanceTableAccessor,
             Inbox_ReasonTableAccessor, Badge_CategoryTableAccessor, Universal_FadeTableAccessor,
             Universal_TipsTableAccessor, TipsTableAccessor, Date_TipsTableAccessor, Age_LimitTableAccessor>();
    list.add<MsgPackTable::Ctalk_ConditionTableAccessorBase>({"Ctalk_Condition/"});
    list.add<Actress_ScenarioTableAccessor>();
    // Nothing checks this name against the column type, so the string has to be kept equal to the
    // file's name by hand.
    list.add<MsgPackTable::Premise_AssetTableAccessorBase>({"premise_asset"});
}

// Adds tables of quests, missions, events, festa, frontier and arbeit. Story and Update quests
// have separate accessors for parts, chapters and sections, and the sections add Update_Ev_Sgl and
// Update_Ev_Mlt, so a further kind of quest needs its own entry at each step it uses.
void quests(List& list) {
    list.add<Story_Quest_PartTableAccessor, Update_Quest_PartTableAccessor, Story_Quest_ChapterTableAccessor,
             Update_Quest_ChapterTableAccessor, Story_Quest_SectionTableAccessor, Update_Quest_SectionTableAccessor,
             Update_Ev_Sgl_Quest_SectionTableAccessor, Update_Ev_Mlt_Quest_SectionTableAccessor,
             Stage_MissionTableAccessor, Stage_RewardTableAccessor, Quest_Quiz_QuestionTableAccessor,
             Quest_Quiz_RecipeTableAccessor, ReviewTableAccessor, Story_Drop_RewardTableAccessor,
             Boss_Drop_RewardTableAccessor, Drop_BaseTableAccessor, Dictio_DataTableAccessor, Bingo_CardTableAccessor,
             Bingo_Mission_CategoryTableAccessor, Bingo_Mission_QuesttypeTableAccessor, Daily_MissionTableAccessor,
             Offerboard_MissionTableAccessor, Achievement_MissionTableAccessor,
             Achievement_Category2MessageTableAccessor, EventTableAccessor, Event_LoginTableAccessor,
             Count_DownTableAccessor, FestaTableAccessor, Festa_ScenarioTableAccessor, Festa_ProductTableAccessor,
             Festa_FacilityTableAccessor, Festa_PointTableAccessor, Festa_ResourceTableAccessor, FrontierTableAccessor,
             Frontier_MapTableAccessor, Hex_TypeTableAccessor, Frontier_BuffTableAccessor,
             Frontier_Buff_CategoryTableAccessor, Frontier_Accum_Bonus_Pattern_DetailTableAccessor,
             Unlock_ItemTableAccessor, Arbeit_TaskTableAccessor, Arbeit_Chara_AptitudeTableAccessor,
             Arbeit_ProjectTableAccessor, Arbeit_AptitudeTableAccessor>();
    list.add<MsgPackTable::Bingo_Card_MissionTableAccessorBase>({"Bingo_Card_Mission/"});
    // Levels come in the same four kinds as the sections above. Leaving one out would still
    // compile, but its level file would then have no entry.
    list.add<Story_Quest_LevelTableAccessor, Update_Quest_LevelTableAccessor, Update_Ev_Sgl_Quest_LevelTableAccessor,
             Update_Ev_Mlt_Quest_LevelTableAccessor>();
    // Five files with one layout give five entries. The first four follow the four kinds of quest
    // level, and the fifth belongs to frontier.
    list.add<MsgPackTable::Stage_Data_TableAccessorBase>({"stage_data_story", "stage_data_update",
                                                          "stage_data_update_ev_sgl", "stage_data_update_ev_mlt",
                                                          "stage_data_frontier"});
    list.add<MsgPackTable::Frontier_HexTableAccessorBase>({"Frontier_Hex/"});
    // The two user-level tables have different column types and so need two calls: one call can
    // name many files but only one layout.
    list.add<MsgPackTable::User_LevelTableAccessorBase>({"user_level"});
    list.add<MsgPackTable::User_Multi_LevelTableAccessorBase>({"user_multi_level"});
    list.add<Arbeit_ComboTableAccessor>();
    list.add<Advantage_CharaTableAccessor>();
}

// Adds tables of gear, items, gacha, the shop and sorting. Most come from accessors; the rest are
// folders, or files whose names are written out beside their column type.
void items(List& list) {
    list.add<CompanyTableAccessor, Quality_Growth_TypesTableAccessor, Weapon_RecipeTableAccessor,
             Equipment_RecipeTableAccessor, Weapon_Evo_PhaseTableAccessor, Equipment_Evo_PhaseTableAccessor,
             Evo_CompareTableAccessor, Weapon_SkillsTableAccessor, Equipment_SkillsTableAccessor,
             Armament_Exchange_LimitTableAccessor, Auto_Lock_ArmamentsTableAccessor, MemocaTableAccessor,
             ResourceTableAccessor, Item_Exchange_ResourceTableAccessor, Item_ConsumeTableAccessor,
             Item_EventTableAccessor, Item_MaterialTableAccessor, Item_ExpirationTableAccessor,
             Item_TicketTableAccessor, Item_Promo_TicketTableAccessor, PresentTableAccessor,
             Item_Exchange_GroupTableAccessor, Item_ShopTableAccessor, Gacha_Group_PackTableAccessor,
             Gacha_CaptionTableAccessor, Gacha_Pt_FactorTableAccessor, Gacha2TableAccessor, Gacha_ExchangeTableAccessor,
             Payment_ElementTableAccessor, Analyze_CubeTableAccessor, Analyze_Switch_TimeTableAccessor,
             List_CapacityTableAccessor, SortTableAccessor, Sort_SceneTableAccessor>();
    // These four gacha folders each have a layout of their own, so they cannot share a call. A
    // folder counts once: the entry holds "Gacha2_Prize/" itself, and whoever reads the list has
    // to find the files inside.
    list.add<MsgPackTable::Gacha2_PrizeTableAccessorBase>({"Gacha2_Prize/"});
    list.add<MsgPackTable::Gacha3_MachineTableAccessorBase>({"Gacha3_Machine/"});
    list.add<MsgPackTable::Gacha3_PrizeTableAccessorBase>({"Gacha3_Prize/"});
    list.add<MsgPackTable::Gacha_Exchange_PrizeTableAccessorBase>({"Gacha_Exchange_Prize/"});
    list.add<MsgPackTable::CatalogTableAccessorBase>({"catalog"});
    list.add<Weapon_BaseTableAccessor>();
    list.add<Equipment_BaseTableAccessor>();
    // Weapon and equipment costs have the same columns, so one call covers both: two kinds with
    // four rarities each make eight entries, ordered by kind first and then by rarity.
    list.add<MsgPackTable::Armament_Cost_RarityColumns>(
        {"weapon_cost_rarity_1", "weapon_cost_rarity_2", "weapon_cost_rarity_3", "weapon_cost_rarity_4",
         "equipment_cost_rarity_1", "equipment_cost_rarity_2", "equipment_cost_rarity_3", "equipment_cost_rarity_4"});
    list.add<MsgPackTable::GradeupColumns>({"weapon_gradeup", "equipment_gradeup"});
    list.add<MsgPackTable::RarityColumns>({"weapon_rarity", "equipment_rarity"});
    // Three different layouts with similar names. Swapping two of the strings would still compile
    // and would pair a file with the wrong columns.
    list.add<MsgPackTable::Gradeup_ItemTableAccessorBase>({"gradeup_item"});
    list.add<MsgPackTable::Weapon_Gradeup_ItemTableAccessorBase>({"weapon_gradeup_item"});
    list.add<MsgPackTable::Equipment_Gradeup_ItemTableAccessorBase>({"equipment_gradeup_item"});
    list.add<MsgPackTable::Quality_GrowthTableAccessorBase>({"Quality_Growth/"});
    list.add<Armament_SeriesTableAccessor>();
    list.add<Armament_DefaultTableAccessor>();
    list.add<Gacha_GroupTableAccessor>();
}

}

// Hands out the same vector on each call. The reference stays good until static objects are
// destroyed at program exit, and because it is const, callers can hold on to entries without
// seeing them move.
const std::vector<TableEntry>& allTables() {
    // The lambda runs only on the first call, and the language makes other threads wait while it
    // does. If it throws, nothing is kept and the next call builds the list again.
    static const std::vector<TableEntry> entries = [] {
        List list;
        // The braces hold function pointers of the one type void (*)(List&), so a new group needs
        // that signature and a place here; defining it alone adds nothing to the list. This order
        // puts the entries of common first and those of items last.
        for (auto add : {common, weapons, skills, characters, story, quests, items}) add(list);
        // A member of a local object is not moved on return by itself, so without std::move the
        // vector and its strings would be copied. The lambda returns by value, so nothing refers
        // to `list` once it is gone.
        return std::move(list.entries);
    }();
    return entries;
}
