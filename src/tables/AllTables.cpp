#include "tables/AllTables.h"
#include "tables/Accessory_BaseTableAccessor.h"
#include "tables/Achievement_Category2MessageTableAccessor.h"
#include "tables/Achievement_MissionTableAccessor.h"
#include "tables/ActiontriggersetTableAccessor.h"
#include "tables/ActressTableAccessor.h"
#include "tables/Actress_Point_RewardTableAccessor.h"
#include "tables/Actress_ScenarioTableAccessor.h"
#include "tables/Actress_Start_Stage_DemoTableAccessor.h"
#include "tables/Actress_VoiceTableAccessor.h"
#include "tables/Actress_Voice_SituationTableAccessor.h"
#include "tables/Advantage_CharaTableAccessor.h"
#include "tables/Age_LimitTableAccessor.h"
#include "tables/Analyze_CubeTableAccessor.h"
#include "tables/Analyze_Switch_TimeTableAccessor.h"
#include "tables/Arbeit_AptitudeTableAccessor.h"
#include "tables/Arbeit_Chara_AptitudeTableAccessor.h"
#include "tables/Arbeit_ComboTableAccessor.h"
#include "tables/Arbeit_ProjectTableAccessor.h"
#include "tables/Arbeit_TaskTableAccessor.h"
#include "tables/Armament_DefaultTableAccessor.h"
#include "tables/Armament_Exchange_LimitTableAccessor.h"
#include "tables/Armament_SeriesTableAccessor.h"
#include "tables/Attack_AttributeTableAccessor.h"
#include "tables/AttackeventTableAccessor.h"
#include "tables/AttackeventeffectsetTableAccessor.h"
#include "tables/Auto_Lock_ArmamentsTableAccessor.h"
#include "tables/Avatar_Dynamic_NodeTableAccessor.h"
#include "tables/Avatar_State_Set_ListTableAccessor.h"
#include "tables/Avatar_Weapon_Sync_AnimationTableAccessor.h"
#include "tables/AvatarambientcolorTableAccessor.h"
#include "tables/AvatarattachmentTableAccessor.h"
#include "tables/AvatarcollectnodelistTableAccessor.h"
#include "tables/AvataroptionpartssyncanimationlistTableAccessor.h"
#include "tables/AvatarpartsTableAccessor.h"
#include "tables/Badge_CategoryTableAccessor.h"
#include "tables/BadstatusTableAccessor.h"
#include "tables/BadstatusresistTableAccessor.h"
#include "tables/BadstatuswreakTableAccessor.h"
#include "tables/BallisticsparameterTableAccessor.h"
#include "tables/BannerTableAccessor.h"
#include "tables/Battle_Ai_ParameterTableAccessor.h"
#include "tables/Battle_Buff_ObjectTableAccessor.h"
#include "tables/Battle_Lockon_InterestTableAccessor.h"
#include "tables/Battle_Resist_IconsTableAccessor.h"
#include "tables/Battle_Ui_IconTableAccessor.h"
#include "tables/BattlecameraparameterTableAccessor.h"
#include "tables/BattledefinesTableAccessor.h"
#include "tables/BattledivisionsettingTableAccessor.h"
#include "tables/BattlenavigatorcombinationTableAccessor.h"
#include "tables/BattlenavigatorsituationTableAccessor.h"
#include "tables/Battlenavigatorvoice001TableAccessor.h"
#include "tables/Bingo_CardTableAccessor.h"
#include "tables/Bingo_Card_MissionTableAccessor.h"
#include "tables/Bingo_Mission_CategoryTableAccessor.h"
#include "tables/Bingo_Mission_QuesttypeTableAccessor.h"
#include "tables/Boss_Drop_RewardTableAccessor.h"
#include "tables/BulleteffectsetTableAccessor.h"
#include "tables/BulletparameterTableAccessor.h"
#include "tables/CatalogTableAccessor.h"
#include "tables/Chara_AnotherTableAccessor.h"
#include "tables/Chara_BaseTableAccessor.h"
#include "tables/Chara_Gradeup_Bonus_PatternTableAccessor.h"
#include "tables/Chara_Gradeup_ItemTableAccessor.h"
#include "tables/Chara_PreferenceTableAccessor.h"
#include "tables/Chara_SkillsTableAccessor.h"
#include "tables/Chara_State_SettingTableAccessor.h"
#include "tables/CombopatternTableAccessor.h"
#include "tables/CompanyTableAccessor.h"
#include "tables/Costume_BaseTableAccessor.h"
#include "tables/Count_DownTableAccessor.h"
#include "tables/Ctalk_ConditionTableAccessor.h"
#include "tables/Cutdemo_ParameterTableAccessor.h"
#include "tables/Daily_MissionTableAccessor.h"
#include "tables/Date_TipsTableAccessor.h"
#include "tables/DefinesTableAccessorBase.h"
#include "tables/Dictio_DataTableAccessor.h"
#include "tables/Drop_BaseTableAccessor.h"
#include "tables/Enemy_Base_ParameterTableAccessor.h"
#include "tables/Enemy_Effect_ParameterTableAccessor.h"
#include "tables/EnemyattributesetTableAccessor.h"
#include "tables/EnemyoverridemaskTableAccessor.h"
#include "tables/EnemyparameterTableAccessor.h"
#include "tables/Equipment_BaseTableAccessor.h"
#include "tables/Equipment_Evo_PhaseTableAccessor.h"
#include "tables/Equipment_RecipeTableAccessor.h"
#include "tables/Equipment_SkillsTableAccessor.h"
#include "tables/EventTableAccessor.h"
#include "tables/Event_LoginTableAccessor.h"
#include "tables/Evo_CompareTableAccessor.h"
#include "tables/Ex_ActressTableAccessor.h"
#include "tables/FacialsettingTableAccessor.h"
#include "tables/FestaTableAccessor.h"
#include "tables/Festa_FacilityTableAccessor.h"
#include "tables/Festa_PointTableAccessor.h"
#include "tables/Festa_ProductTableAccessor.h"
#include "tables/Festa_ResourceTableAccessor.h"
#include "tables/Festa_ScenarioTableAccessor.h"
#include "tables/FrontierTableAccessor.h"
#include "tables/Frontier_Accum_Bonus_Pattern_DetailTableAccessor.h"
#include "tables/Frontier_BuffTableAccessor.h"
#include "tables/Frontier_Buff_CategoryTableAccessor.h"
#include "tables/Frontier_HexTableAccessor.h"
#include "tables/Frontier_MapTableAccessor.h"
#include "tables/FunnelparamsTableAccessor.h"
#include "tables/Gacha2TableAccessor.h"
#include "tables/Gacha2_PrizeTableAccessor.h"
#include "tables/Gacha3_MachineTableAccessor.h"
#include "tables/Gacha3_PrizeTableAccessor.h"
#include "tables/Gacha_CaptionTableAccessor.h"
#include "tables/Gacha_ExchangeTableAccessor.h"
#include "tables/Gacha_Exchange_PrizeTableAccessor.h"
#include "tables/Gacha_GroupTableAccessor.h"
#include "tables/Gacha_Group_PackTableAccessor.h"
#include "tables/Gacha_Pt_FactorTableAccessor.h"
#include "tables/GradeupTableAccessorBase.h"
#include "tables/Gradeup_ItemTableAccessor.h"
#include "tables/Hanger_MotionTableAccessor.h"
#include "tables/Hex_TypeTableAccessor.h"
#include "tables/Home_GimmickTableAccessor.h"
#include "tables/Home_Private_PropartyTableAccessor.h"
#include "tables/Home_ScenarioTableAccessor.h"
#include "tables/Home_StageTableAccessor.h"
#include "tables/Inbox_ReasonTableAccessor.h"
#include "tables/Item_ConsumeTableAccessor.h"
#include "tables/Item_EventTableAccessor.h"
#include "tables/Item_Exchange_GroupTableAccessor.h"
#include "tables/Item_Exchange_ResourceTableAccessor.h"
#include "tables/Item_ExpirationTableAccessor.h"
#include "tables/Item_MaterialTableAccessor.h"
#include "tables/Item_Promo_TicketTableAccessor.h"
#include "tables/Item_ShopTableAccessor.h"
#include "tables/Item_TicketTableAccessor.h"
#include "tables/LevelCurves.h"
#include "tables/List_CapacityTableAccessor.h"
#include "tables/LivecameraTableAccessor.h"
#include "tables/MaintenanceTableAccessor.h"
#include "tables/MapTableAccessor.h"
#include "tables/MemocaTableAccessor.h"
#include "tables/MessageTableAccessor.h"
#include "tables/Mirel_State_ListTableAccessor.h"
#include "tables/MusicTableAccessor.h"
#include "tables/NameplateTableAccessor.h"
#include "tables/NpcTableAccessor.h"
#include "tables/Npc_AiTableAccessor.h"
#include "tables/Offerboard_MissionTableAccessor.h"
#include "tables/Out_EmotionTableAccessor.h"
#include "tables/Parts_ChangeTableAccessor.h"
#include "tables/Payment_ElementTableAccessor.h"
#include "tables/Performance_AssessmentTableAccessor.h"
#include "tables/PlayershotextensionTableAccessor.h"
#include "tables/Power_Color_ParameterTableAccessor.h"
#include "tables/Premise_AssetTableAccessor.h"
#include "tables/PresentTableAccessor.h"
#include "tables/Quality_GrowthTableAccessor.h"
#include "tables/Quality_Growth_TypesTableAccessor.h"
#include "tables/Quest_ChapterTableAccessor.h"
#include "tables/Quest_LevelTableAccessor.h"
#include "tables/Quest_Quiz_QuestionTableAccessor.h"
#include "tables/Quest_Quiz_RecipeTableAccessor.h"
#include "tables/Quest_SectionTableAccessor.h"
#include "tables/RarityTableAccessorBase.h"
#include "tables/ResourceTableAccessor.h"
#include "tables/ReviewTableAccessor.h"
#include "tables/Scenario_ImageTableAccessor.h"
#include "tables/Scenario_PartsTableAccessor.h"
#include "tables/Scenario_PosteffectTableAccessor.h"
#include "tables/ShieldparameterTableAccessor.h"
#include "tables/ShoteventTableAccessor.h"
#include "tables/Skill_Active_DcategoryTableAccessor.h"
#include "tables/Skill_Detail_TypeTableAccessor.h"
#include "tables/SkillactiveTableAccessor.h"
#include "tables/SkilldetailTableAccessor.h"
#include "tables/SkillpassiveTableAccessor.h"
#include "tables/SkillspderivetriggerTableAccessor.h"
#include "tables/SkillspextensionTableAccessor.h"
#include "tables/SkilltriggerTableAccessor.h"
#include "tables/SortTableAccessor.h"
#include "tables/Sort_SceneTableAccessor.h"
#include "tables/Sound_EffectTableAccessor.h"
#include "tables/SpskillanimeventdataTableAccessor.h"
#include "tables/Stage_Data_TableAccessor.h"
#include "tables/Stage_MissionTableAccessor.h"
#include "tables/Stage_RewardTableAccessor.h"
#include "tables/Stage_Reward_Perfect_Add_BonusTableAccessor.h"
#include "tables/Stamp_Chat_ImageTableAccessor.h"
#include "tables/StepparamsTableAccessor.h"
#include "tables/Story_Drop_RewardTableAccessor.h"
#include "tables/Story_Quest_PartTableAccessor.h"
#include "tables/TableAccessor.h"
#include "tables/TipsTableAccessor.h"
#include "tables/Title_BaseTableAccessor.h"
#include "tables/Tutorial_FlagTableAccessor.h"
#include "tables/Tutorial_HitokoeTableAccessor.h"
#include "tables/Tutorial_ProgressTableAccessor.h"
#include "tables/Tutorial_TipsTableAccessor.h"
#include "tables/Universal_FadeTableAccessor.h"
#include "tables/Universal_TipsTableAccessor.h"
#include "tables/Unlock_ItemTableAccessor.h"
#include "tables/Update_Quest_PartTableAccessor.h"
#include "tables/User_LevelTableAccessor.h"
#include "tables/User_Multi_LevelTableAccessor.h"
#include "tables/Voice_Actor_ListTableAccessor.h"
#include "tables/Wave_DataTableAccessor.h"
#include "tables/Weapon_BaseTableAccessor.h"
#include "tables/Weapon_Evo_PhaseTableAccessor.h"
#include "tables/Weapon_RecipeTableAccessor.h"
#include "tables/Weapon_SkillsTableAccessor.h"
#include "tables/WebviewTableAccessor.h"

namespace {

class List {
public:
    // The tables whose accessor names the file itself.
    template <class... Accessors>
    void add() {
        (Accessors::eachName([this](const char* file) { add<typename Accessors::Layout>({file}); }), ...);
    }
    template <class Columns>
    void add(std::initializer_list<const char*> files) {
        for (const char* file : files) {
            entries.push_back({file, [] { return std::unique_ptr<TableColumns>(new Columns("", false)); }});
        }
    }
    std::vector<TableEntry> entries;
};

void common(List& list) {
    list.add<MsgPackTable::DefinesColumns>({"defines"});
    for (const MessageTableAccessor::Route& route : MessageTableAccessor::tableFileNames()) {
        list.add<MsgPackTable::System_MessageTableAccessorBase>({route.tableName});
    }
    list.add<MsgPackTable::System_MessageTableAccessorBase>({"System_Message/"});
}

void weapons(List& list) {
    list.add<Battle_Buff_ObjectTableAccessor, BulletparameterTableAccessor, ShoteventTableAccessor,
             PlayershotextensionTableAccessor, BallisticsparameterTableAccessor, BulleteffectsetTableAccessor,
             FunnelparamsTableAccessor, ShieldparameterTableAccessor, StepparamsTableAccessor,
             Enemy_Effect_ParameterTableAccessor, EnemyattributesetTableAccessor, EnemyoverridemaskTableAccessor,
             Enemy_Base_ParameterTableAccessor, AttackeventTableAccessor, AttackeventeffectsetTableAccessor,
             CombopatternTableAccessor, MapTableAccessor, NpcTableAccessor, Npc_AiTableAccessor,
             Battle_Ai_ParameterTableAccessor, Battle_Lockon_InterestTableAccessor, Avatar_Dynamic_NodeTableAccessor>();
    list.add<MsgPackTable::Wave_DataTableAccessorBase>({"Wave_Data/"});
    list.add<EnemyparameterTableAccessor>();
    list.add<Battle_Resist_IconsTableAccessor>();
}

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
    list.add<MsgPackTable::Chara_Gradeup_Bonus_PatternTableAccessorBase>({"Chara_Gradeup_Bonus_Pattern/"});
    list.add<MsgPackTable::Chara_Exp_RarityColumns>(
        {"chara_exp_rarity_1", "chara_exp_rarity_2", "chara_exp_rarity_3", "chara_exp_rarity_4"});
    list.add<MsgPackTable::Chara_RarityColumns>({"chara_rarity"});
    list.add<MsgPackTable::Chara_Gradeup_ItemTableAccessorBase>({"chara_gradeup_item"});
    list.add<MsgPackTable::GradeupColumns>({"chara_gradeup"});
    list.add<Ex_ActressTableAccessor>();
    list.add<Hanger_MotionTableAccessor>();
}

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
    list.add<MsgPackTable::Premise_AssetTableAccessorBase>({"premise_asset"});
}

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
    list.add<Story_Quest_LevelTableAccessor, Update_Quest_LevelTableAccessor, Update_Ev_Sgl_Quest_LevelTableAccessor,
             Update_Ev_Mlt_Quest_LevelTableAccessor>();
    list.add<MsgPackTable::Stage_Data_TableAccessorBase>({"stage_data_story", "stage_data_update",
                                                          "stage_data_update_ev_sgl", "stage_data_update_ev_mlt",
                                                          "stage_data_frontier"});
    list.add<MsgPackTable::Frontier_HexTableAccessorBase>({"Frontier_Hex/"});
    list.add<MsgPackTable::User_LevelTableAccessorBase>({"user_level"});
    list.add<MsgPackTable::User_Multi_LevelTableAccessorBase>({"user_multi_level"});
    list.add<Arbeit_ComboTableAccessor>();
    list.add<Advantage_CharaTableAccessor>();
}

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
    list.add<MsgPackTable::Gacha2_PrizeTableAccessorBase>({"Gacha2_Prize/"});
    list.add<MsgPackTable::Gacha3_MachineTableAccessorBase>({"Gacha3_Machine/"});
    list.add<MsgPackTable::Gacha3_PrizeTableAccessorBase>({"Gacha3_Prize/"});
    list.add<MsgPackTable::Gacha_Exchange_PrizeTableAccessorBase>({"Gacha_Exchange_Prize/"});
    list.add<MsgPackTable::CatalogTableAccessorBase>({"catalog"});
    list.add<Weapon_BaseTableAccessor>();
    list.add<Equipment_BaseTableAccessor>();
    list.add<MsgPackTable::Armament_Cost_RarityColumns>(
        {"weapon_cost_rarity_1", "weapon_cost_rarity_2", "weapon_cost_rarity_3", "weapon_cost_rarity_4",
         "equipment_cost_rarity_1", "equipment_cost_rarity_2", "equipment_cost_rarity_3", "equipment_cost_rarity_4"});
    list.add<MsgPackTable::GradeupColumns>({"weapon_gradeup", "equipment_gradeup"});
    list.add<MsgPackTable::RarityColumns>({"weapon_rarity", "equipment_rarity"});
    list.add<MsgPackTable::Gradeup_ItemTableAccessorBase>({"gradeup_item"});
    list.add<MsgPackTable::Weapon_Gradeup_ItemTableAccessorBase>({"weapon_gradeup_item"});
    list.add<MsgPackTable::Equipment_Gradeup_ItemTableAccessorBase>({"equipment_gradeup_item"});
    list.add<MsgPackTable::Quality_GrowthTableAccessorBase>({"Quality_Growth/"});
    list.add<Armament_SeriesTableAccessor>();
    list.add<Armament_DefaultTableAccessor>();
    list.add<Gacha_GroupTableAccessor>();
}

}

const std::vector<TableEntry>& allTables() {
    static const std::vector<TableEntry> entries = [] {
        List list;
        for (auto add : {common, weapons, skills, characters, story, quests, items}) add(list);
        return std::move(list.entries);
    }();
    return entries;
}
