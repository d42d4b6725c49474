#include "ui/pages/PageTypes.h"

namespace Pages {

namespace {

struct Row {
    const char* name;
    PageType parent, defaultChild; // of a leaf: itself
};

using enum PageType;

constexpr Row rows[] = {
    {"PageRoot", PageRoot, FramePage},
    {"FramePage", PageRoot, BootupPage},
    {"Frame_HomeTopPage", FramePage, HomeTop_MainPage},
    {"Frame_HangerPage", FramePage, Hanger_MainPage},
    {"Frame_PartyTopPage", FramePage, PartyTop_BootupPage},
    {"Frame_QuestTopPage", FramePage, QuestTop_BootupPage},
    {"Frame_BootupPage", FramePage, BootupPage},
    {"Frame_ArmamentTopPage", FramePage, ArmamentTop_BootupPage},
    {"Frame_StageResultPage", FramePage, StageResult_BootupPage},
    {"Frame_BattleRoomPage", FramePage, BattleRoom_MainPage},
    {"Frame_GachaTopPage", FramePage, GachaTop_MainPage},
    {"Frame_ConfigPage", FramePage, Config_MainPage},
    {"Frame_DummyPage", FramePage, DummyPage},
    {"Frame_RecyclePage", FramePage, Recycle_MainPage},
    {"Frame_TutorialPage", FramePage, Tutorial_MainPage},
    {"Frame_LaboratoryPage", FramePage, Laboratory_MainPage},
    {"Frame_HomeTop_MainPage", HomeTopPage, HomeTop_MainPage},
    {"Frame_Hanger_MainPage", HangerPage, Hanger_MainPage},
    {"Frame_PartyTop_BootupPage", PartyTopPage, PartyTop_BootupPage},
    {"Frame_QuestTop_BootupPage", QuestTopPage, QuestTop_BootupPage},
    {"Frame_ArmamentTop_BootupPage", ArmamentTopPage, ArmamentTop_BootupPage},
    {"Frame_StageResult_BootupPage", StageResultPage, StageResult_BootupPage},
    {"Frame_BattleRoom_MainPage", BattleRoomPage, BattleRoom_MainPage},
    {"Frame_GachaTop_MainPage", GachaTopPage, GachaTop_MainPage},
    {"Frame_Config_MainPage", ConfigPage, Config_MainPage},
    {"Frame_Recycle_MainPage", RecyclePage, Recycle_MainPage},
    {"Frame_Tutorial_MainPage", TutorialPage, Tutorial_MainPage},
    {"Frame_Laboratory_MainPage", LaboratoryPage, Laboratory_MainPage},
};
static_assert(std::size(rows) == size_t(Laboratory_MainPage) + 1);

const Row& rowOf(PageType type) {
    if (size_t(type) >= std::size(rows))
        throw std::runtime_error("ページ遷移エラー。遷移先が不明です。 : " + std::to_string(int(type)));
    return rows[size_t(type)];
}

}

PageType parentOf(PageType type) { return rowOf(type).parent; }

PageType defaultLeafOf(PageType type) {
    const PageType child = rowOf(type).defaultChild;
    return child == type ? type : defaultLeafOf(child);
}

bool isAbove(PageType type, PageType other) {
    const PageType parent = parentOf(other);
    return other != PageType::PageRoot && (parent == type || isAbove(type, parent));
}

std::string prefabNameOf(PageType type) { return std::string("Pages_") + rowOf(type).name; }

}
