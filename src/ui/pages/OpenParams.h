#pragma once
#include "base/Hash.h"
#include "ui/pages/PageBase.h"

namespace UserData {
class Chara;
}

// What the leaf pages are opened with. Their classes repeat the names:
//
//     class MainPage : public PageBase {
//     public:
//         using MainPageOpenParam = Laboratory::MainPageOpenParam;
namespace Pages::Frame {

namespace HomeTop {
struct MainPageOpenParam : PageBase::OpenParamBase {
    explicit MainPageOpenParam(bool isDressView) : isDressView(isDressView) {}
    bool isDressView; // the view for dressing up, in place of the top
};
}

namespace QuestTop {
enum class FirstPageType {
    StoryTop,
    StorySecList,
    EventChapList,
    EventSecList,
    UpdateTop,
    StoryBriefing,
    UpdateSecList,
    UpdateBriefing,
    FrontierMap,
    FestaTop
};
struct BootupPageOpenParam : PageBase::OpenParamBase {
    FirstPageType firstPage = FirstPageType::StoryTop;
    bool recycleHistory = false; // back leads through the sub pages of the last visit
    bool isViewReward = false;   // after a battle
    bool fromBtl = false;
    base::Hash partId, chapId; // partId: with FestaTop the festa's
};
}

namespace ArmamentTop {
enum class FirstPageType { CharacterList, ScenarioList };
enum class BackPage { Home, HomeDresser, Party };
struct BootupPageOpenParam : PageBase::OpenParamBase {
    static std::shared_ptr<BootupPageOpenParam> charaList(bool isBack, BackPage backPage);
    static std::shared_ptr<BootupPageOpenParam> scenaList(base::Hash charaId, bool isBack, BackPage backPage);

    FirstPageType firstPageType = FirstPageType::CharacterList;
    BackPage firstPageBackType = BackPage::Home; // where back leads from the first sub page
    bool isBack = false;                         // the list keeps its selection
    std::shared_ptr<UserData::Chara> charaData;  // whose scenarios; null for the list of characters
};
}

namespace GachaTop {
enum class FirstPageBackType { Home, FestaTop };
struct MainPageOpenParam : PageBase::OpenParamBase {
    MainPageOpenParam(base::Hash gachaId, bool viaMenu, FirstPageBackType backType)
        : gachaId(gachaId), viaMenu(viaMenu), backType(backType) {}
    base::Hash gachaId; // 0: the menu
    bool viaMenu;       // back leads to the menu
    FirstPageBackType backType;
};
}

namespace Hanger {
enum class PageBackType { Home, Party, CharaList };
struct MainPageOpenParam : PageBase::OpenParamBase {
    MainPageOpenParam(base::Hash charaId, PageBackType pageBackType) : charaId(charaId), pageBackType(pageBackType) {}
    base::Hash charaId; // 0: nobody is chosen
    PageBackType pageBackType;
};
}

namespace Laboratory {
enum class FirstPageType { Top, Strengthen, Remodel, Inheritance, Memoca, Sale };
struct MainPageOpenParam : PageBase::OpenParamBase {
    explicit MainPageOpenParam(FirstPageType firstPage) : firstPage(firstPage) {}
    FirstPageType firstPage;
};
}

}
