/*
 * Declares the controls at the bottom of the hangar: a menu of buttons, two skill buttons with a
 * name panel each, and a root that refers to them and holds the character. What the player taps
 * leaves through the callbacks given at setup, so nothing here needs to know the page. Whether a
 * part shows is state that others set through public flags, which the parts combine with their own
 * conditions.
 */
#pragma once
#include "tables/items/CatalogTableAccessor.h"
#include "ui/motion/FadeIORootBase.h"
#include <optional>

namespace Common {
namespace HideUIButton {
// Named here without their headers, since this file holds such types only through references,
// engine::Ref or pointers. Code that calls their members must include the full headers itself.
class Body;
}
namespace UI::BtmCatHolder {
class Handler;
class Root;
}
}
namespace TexClusterForImage {
class ImageWithTexCluster;
class ManagerRoot;
}
namespace UI {
class UIButtonEx;
class UITextEx;
}
namespace UserData {
class Chara;
class Equip;
}
namespace engine {
class Animator;
}

// What the player can do with the character in the hangar.
namespace Pages::Frame::Hanger::Footer {

using CharaPtr = std::shared_ptr<UserData::Chara>;
using Action = std::function<void()>;

class Menu : public ComponentEx {
public:
    struct Actions {
        // One action for each button below, in the same order. Whoever fills this without naming
        // the members depends on that order.
        Action back, arma, cos, skl, chara;
    };
    void setup(const Actions& actions);
    void update();
    // Two separate reasons to hide can be set and cleared without overwriting each other. As vis1
    // starts false, the menu counts as hidden until it is set.
    bool Visible() const { return vis1 && vis2; }
    bool vis1 = false, vis2 = true;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UIButtonEx> backBtn_, armaBtn_, cosBtn_, sklBtn_, charaBtn_;
    engine::Ref<engine::CanvasGroup> rootCG_;
    engine::Ref<engine::Animator> mainAnim_;
    bool lastVis_ = false;
};

// Shows a skill's name for a moment.
class SkillPanel : public ::Common::PageLayout::FadeIORootBase {
public:
    struct Fades {
        // The first two are the lengths of the way and the last two the lengths of time, as the
        // overrides below hand them to the base.
        float fILen = 50, fOLen = 50, fITLen = 0.5f, fOTLen = 0.5f;
    };
    void setup(float visMaxTLen, const Fades& fades); // hidden
    void show();
    void hide();
    void setSkillId(base::Hash skill);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

protected:
    float FadeInLength() const override { return fades_.fILen; }
    float FadeOutLength() const override { return fades_.fOLen; }
    float FadeInTimeLength() const override { return fades_.fITLen; }
    float FadeOutTimeLength() const override { return fades_.fOTLen; }
    engine::Vector2 FadeDirection() const override { return {1, 0}; }
    bool UseMask() const override { return false; }
    // The panel has to outlive hiding, because Side keeps one and show() may be called on it
    // again.
    bool DestroyWhenHidden() const override { return false; }

private:
    engine::Ref<::UI::UITextEx> nameLbl_;
    Fades fades_;
    float visMaxTLen_ = 1, visTCnt_ = 0;
};

// Opens and closes her gear.
class SkillBtn : public ComponentEx {
public:
    void setup(TexClusterForImage::ManagerRoot* texMngr, const Action& onTappedEA, const Action& onTappedEL);
    void setCharaData(const CharaPtr& chara);
    void update();
    bool Visible() const { return vis1 && vis2; }
    bool vis1 = false, vis2 = true;
    void fields(engine::Fields& f) override;

private:
    struct Side { // arm or leg
        engine::Ref<::UI::UIButtonEx> btn;
        engine::Ref<SkillPanel> panel;
        engine::Ref<TexClusterForImage::ImageWithTexCluster> icon;
        base::Hash id;
        void reset(const std::shared_ptr<UserData::Equip>& piece);
    };
    engine::Ref<engine::Animator> anim_;
    Side arm_, leg_;
    float pnlVisMaxTLen_ = 1;
    SkillPanel::Fades fades_;
    CharaPtr chara_;
};

class Root : public ComponentEx {
public:
    using TexManager = TexClusterForImage::ManagerRoot;
    using Category = CatalogTableAccessor::Category;
    struct Callbacks {
        Action onTappedBack, onChangeData;
        // Takes the id alone, unlike the handler MainPage gives its UIRoot, which also gets a
        // function to run once the figure has loaded.
        std::function<void(base::Hash id)> onChangeChara;
        Action onSubmit, onTappedSklEA, onTappedSklEL;
    };

    void setup(TexManager* texMngr, const Callbacks& callbacks);
    void setChara(base::Hash id);
    void update(float dt);
    // Empty while no list is open, so test it before reading the value. Comparing an empty one
    // with a Category gives false.
    std::optional<Category> SelCategory() const; // of the open list
    bool visible = true;                         // false while another character comes
    void fields(engine::Fields& f) override;

private:
    ::Common::UI::BtmCatHolder::Root& strip() const;
    bool updateHideBtn(float dt); // whether the menu is unfolded
    void showArmament();
    void showCostume();
    void showSkill();
    void showCharacters();
    void submit(bool isChanged);
    void cancel(bool isChanged);

    engine::Ref<Menu> menu_;
    engine::Ref<SkillBtn> sklBtn_;
    engine::Ref<::Common::UI::BtmCatHolder::Handler> catSelecter_;
    engine::Ref<::Common::HideUIButton::Body> hideBtn_; // newcomers have none
    float hideBtnVisMinAliveTimeCnt_ = 2, aliveTimeCnt_ = 0;
    // A plain pointer doesn't keep the manager alive, so it has to outlive this component.
    TexManager* texMngr_ = nullptr;
    CharaPtr chara_;
    Callbacks callbacks_;
    bool menuVis_ = true; // false while what it opened is there
};

}
