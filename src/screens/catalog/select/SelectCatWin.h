#pragma once
#include "engine/Math.h"
#include "screens/catalog/CalcArmaList.h"
#include "screens/catalog/CatalogSortList.h"
#include "ui/windows/FullscreenWindow.h"

namespace Common {
namespace AttrIcon {
class Handler;
}
namespace CatalogHolder {
class ScrollHoldersRootHandler;
}
namespace StrongWeapon {
class Handler;
}
namespace UI {
class TwoStateBtn;
}
}
namespace TexClusterForImage {
class ManagerRoot;
}
namespace UI::NumericText {
class Root;
}
namespace UserData {
class BaseWithLvData;
}

// The window in which the player chooses a character for a party, a piece for a character or a memory card for a piece.
namespace Common::SelectCatWin {

class InfoView;
namespace Holder {
struct ElemInfo;
}

class Body : public FullscreenWindow::BodyBaseT<Body, engine::Unit> {
public:
    enum class ListType { Character, WeaponS, WeaponL, EquipA, EquipL, Costume, Accessory1, Accessory2, Memoca };
    using TexManager = TexClusterForImage::ManagerRoot;
    using Info = std::shared_ptr<Holder::ElemInfo>;

    struct Options {
        ListType lType = ListType::Character;
        // A character's id, or 0 for nobody. A piece is worn by then, and a memory card is in its place.
        std::function<void(base::Hash catId)> onSubmit = nullptr;
        std::function<void()> onClose = nullptr; // in any case
        // Who is there now, or wears it. For a memory card the piece.
        std::shared_ptr<UserData::BaseWithLvData> data = nullptr;
        std::function<CatStatus::Ptr(const UserData::Chara& chara)> getStatus = nullptr; // none: all may be chosen
        bool canDetach = false;                                                          // nobody can be chosen, too
        int idx = -1; // which party; of a memory card the place
    };
    static FullscreenWindow::RootFrame* show(TexManager* texMngr, Options options);
    void setup(TexManager* texMngr, const Options& options);
    void fields(engine::Fields& f) override;

private:
    struct Header {
        static constexpr int ICON_NONE = -1, ICON_ACTRESS = 0, ICON_ARMAMENT = 1, ICON_OTHER = 2;
        engine::Ref<::UI::UITextEx> name_;
        engine::Ref<engine::Object> rareBase_;
        std::vector<engine::Ref<engine::Object>> rare_, icon_;
        engine::Ref<engine::Object> costObject_;
        engine::Ref<::UI::NumericText::Root> totalCost_, limitCost_;
        engine::Ref<engine::Object> strongPoint_;
        engine::Ref<StrongWeapon::Handler> strongWeapon_;
        engine::Ref<AttrIcon::Handler> strongAttr_;

        void setupIcon(int index);
        void setupForChar(int partyId);
        void setupForArm(base::Hash cbId, ListType type);
        void setupForMemoca(base::Hash armId);
        void showRarity(base::Hash id);
        void fields(engine::Fields& f);
    };

    // --- for all kinds
    bool isArmamentMode() const { return lType_ >= ListType::WeaponS && lType_ <= ListType::EquipL; }
    CatalogTableAccessor::Category slot() const;
    std::unique_ptr<SortFilterWin::SaveData> saveData() const;
    std::vector<Info> makeEntries();
    void setCatHolder(); // fills the list anew, and stays where it was
    void showSortLabel();
    void openSort();
    void onTapped(const Info& info);
    void showViews();
    void showTotalCost();
    void showWarning();
    void decide();

    // --- pieces
    void refreshArmaments(); // after one was raised or remodelled
    void remodel(const Gear::ArmaPtr& piece);
    void raise(const std::shared_ptr<UserData::BaseWithLvData>& data);
    void fitMemoca();
    void askForArmament();
    void submitArmament(const CatStatus::ArmaAlreadyUsing::Charas& dupChara);
    void warnOfSeries(const UserData::Arma& piece);

    Header header_;
    engine::Ref<InfoView> srcIView_, dstIView_;
    engine::Ref<::UI::UIButtonEx> decideButton_, sortButton_;
    engine::Ref<::UI::UITextEx> sortType_, sortAscDsc_;
    engine::Ref<UI::TwoStateBtn> fesAdvButton_;
    engine::Ref<::UI::UITextEx> warnDiffGear_, invReasonLbl_;
    engine::Ref<CatalogHolder::ScrollHoldersRootHandler> holder_;
    engine::Ref<::UI::UITextEx> noItems_;
    engine::Colour okColor_ = engine::Colour::white(), errorColor_{1, 0, 0, 1};

    TexManager* texMngr_ = nullptr;
    Options options_;
    ListType lType_ = ListType::Character;
    Gear::CharaPtr charaData_; // whose place it is, or who is there now
    Gear::ArmaPtr armData_;    // whose memory card
    Info lastSelInfo_, firstSelInfo_;
    bool isSelected_ = false; // the player has tapped one
    SortFilterWin::SortList sortList_;
    CalcArmaList::Result calRes_;
};

}
