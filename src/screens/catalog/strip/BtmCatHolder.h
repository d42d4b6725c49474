#pragma once
#include "screens/catalog/strip/HolderArea.h"

namespace Common::UI::TabButton {
class Root;
}
namespace InputSystem {
class SystemButtonListener;
}
namespace UI {
class UIButtonEx;
}
namespace engine {
class Animator;
class Material;
class Sprite;
}

// The strip at the bottom of home and of the hangar, in which the player picks what a character wears, a present or
// another character. What is picked is worn at once; cancelled, all is as before. The strip tells no server: whoever
// opened it learns whether something has changed.
namespace Common::UI::BtmCatHolder {

class AcsCostView;
class AcsListView;
class CostView;
class WarningArea;

class RootBase : public ComponentEx {
public:
    using Category = CatalogTableAccessor::Category;
    using Info = HolderArea::Info;
    using Infos = std::vector<Info>;
    using TexManager = HolderArea::TexManager;
    struct ElemList { // a tab
        Category category;
        std::function<Infos()> getList; // each time it is shown
    };
    struct Behaviour {
        std::function<void(const Infos& all, const Info& info)> onSelect;
        std::function<bool()> onSubmit; // whether the strip goes
        std::function<void()> onCancel;
        std::function<bool()> isSubmitable, isCancelable; // each frame
    };

    virtual void setup(TexManager* texMngr);
    virtual void update(); // each frame, by its owner
    void hide();
    bool Visible() const { return visible_; }
    Category CurCategory() const { return curCategory_; } // of the tab that was shown last
    void fields(engine::Fields& f) override;

protected:
    void show(std::vector<ElemList> elemInfos, TabButton::Root* tab, Behaviour behaviour); // not while it is open
    HolderArea* CurHolder() const { return holders_.at(size_t(curHAIdx_)); }
    virtual void onTabChanged(Category) {}

private:
    void showHolder(bool isImmediate, bool fadeDirSign, int tab, std::optional<HolderArea::Division> division);
    void changeTab(int from, int to);
    void setSortLabel(const SortFilterWin::SortSetting& setting);
    void openSort(TexManager* texMngr);
    void cancel();

    engine::Ref<engine::Animator> mainAnim_;
    engine::Ref<::UI::UIButtonEx> cancelBtn_, submitBtn_;
    engine::Ref<engine::RectTransform> catalogArea_;
    engine::Ref<HolderArea> holderTmpl_;
    engine::Ref<engine::RectTransform> holderRoot_;
    engine::Ref<WarningArea> warningArea_;
    engine::Ref<::UI::UIButtonEx> sortBtn_;
    engine::Ref<::UI::UITextEx> sortType_, sortAscDsc_;
    engine::Ref<InputSystem::SystemButtonListener> sbLstnr_;

    Category curCategory_{};
    Behaviour behaviour_;
    bool visible_ = false;
    std::vector<ElemList> elemInfos_;
    std::vector<engine::Ref<HolderArea>> holders_;
    int curHAIdx_ = 0;
};

class Root : public RootBase {
public:
    enum class BGMode { Home = 1, Hanger = 2 };
    using CharaPtr = std::shared_ptr<UserData::Chara>;
    using OnSelect = std::function<void(const Info& info, bool isChanged)>; // null: an accessory was taken off
    using OnEnd = std::function<void(bool isChanged)>;

    void setup(TexManager* texMngr) override;
    void update() override;
    void setBGMode(BGMode mode);

    void showArmament(CharaPtr chara, OnSelect onSelect, OnEnd onSubmit, OnEnd onCancel);
    void showCostume(CharaPtr chara, OnSelect onSelect, OnEnd onSubmit, OnEnd onCancel);
    void showSpSkill(base::Hash charaId, OnSelect onSelect, OnEnd onSubmit, OnEnd onCancel);
    void showPresent(base::Hash cbaseId, std::function<void(base::Hash itemId, int amount)> onSubmit,
                     std::function<void()> onCancel);
    void showCharacter(base::Hash charaId, std::function<void(CharaPtr)> onSubmit, std::function<void()> onCancel);

    // Who else wears her pieces, by place as in Gear::Slots.
    static std::array<std::vector<CharaPtr>, 4> getDupArmaCharaList(const UserData::Chara& tgt);
    // Puts an accessory on: off goes what shares its place, then the oldest ones until all together cost little enough.
    // False: alone it costs too much, and nothing has changed.
    static bool wearAccessory(UserData::Chara& chara, base::Hash id);
    void fields(engine::Fields& f) override;

protected:
    void onTabChanged(Category category) override;

private:
    struct BGVisObj {
        engine::Ref<engine::Object> target;
        engine::Ref<engine::Sprite> sprite; // may be missing
        engine::Ref<engine::Material> mat;  // may be missing
        void fields(engine::Fields& f);
    };
    struct BGVisObjs {
        std::vector<BGVisObj> list;
        void fields(engine::Fields& f);
    };
    TabButton::Root* showTabOnly(TabButton::Root* tab);
    void begin(const CharaPtr& costTarget);

    engine::Ref<TabButton::Root> costumeTab_, armamentTab_;
    std::vector<BGVisObjs> bgVisList_; // by mode
    engine::Ref<CostView> costView_;
    engine::Ref<AcsCostView> acsCostView_;
    engine::Ref<AcsListView> acsListView_;
    BGMode bgMode_ = BGMode::Home;
    CharaPtr acsTarget_; // whose accessories are chosen
};
ENUM_NAMES(Root::BGMode, {"Home", 1}, {"Hanger", 2})

// Stands where the strip is to be.
class Handler : public ComponentEx {
public:
    void setup(HolderArea::TexManager* texMngr); // once
    void update() {
        if (body_) body_->update();
    }
    Root* Body() const { return body_; }
    void eachUpdate() override; // in a wide window it stands at the right, and hides nobody's legs
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Root> rootTmpl_, body_;
};

}
