/*
 * Declares the monitor of the gacha screen: a common base with a door, a tappable background and a
 * remembered entry, and four roots derived from it. A root is given its parent and the texture
 * manager by setup, the gacha data by show and the passing time by update. Each root overrides
 * just the calls it needs, and Costume changes nothing but the tap. Season and Acs both hold a
 * PrizeLabel for their prize.
 */
#pragma once
#include "core/ComponentEx.h"
#include "screens/gacha/GachaManager.h"
#include "ui/input/FingerInput.h"

namespace TexClusterForImage {
class ManagerRoot;
}
namespace UI {
class UIGraphicPointerInsideChecker;
class UITextEx;
}
namespace engine {
class Animator;
}
namespace Pages::Frame::GachaTop::SubPages::GachaView::CategoryRoot {
class Base;
}

// The screen that the stage is seen on. Its door closes while somebody else comes.
namespace Pages::Frame::GachaTop::SubPages::GachaView::MonitorUI {

class FaceIconsRoot;

class Base : public ComponentEx {
public:
    bool doorIsOpen = false;
    virtual void setup(CategoryRoot::Base* parent, TexClusterForImage::ManagerRoot* texMngr);
    // A derived root can't read lastEntry_, which is private, so the value that this base call
    // returns is what tells it of a change.
    virtual bool show(const GachaManager& gachaMngr); // true: it is another gacha
    virtual void update(float dt);
    virtual void onTappedBg() {}
    void fields(engine::Fields& f) override;

protected:
    // True between the moment doorIsOpen is set and the moment lastDoorIsOpen_ catches up with it.
    // Once both are true it is false again, so ask before the stored state is renewed.
    bool isOpening() const { return doorIsOpen && !lastDoorIsOpen_; }
    engine::Ref<CategoryRoot::Base> parent_;

private:
    engine::Ref<engine::Object> timeSaleRoot_; // may be missing
    engine::Ref<::UI::UITextEx> timeSaleText_;
    engine::Ref<engine::Animator> rootAnim_, doorAnim_;
    engine::Ref<::UI::UIGraphicPointerInsideChecker> bgPIC_;
    InputSystem::FingerInput fingerInput_{false};
    bool lastDoorIsOpen_ = false;
    std::shared_ptr<GachaManager::GachaInfo> lastEntry_;
};

// A prize by its name, with whom it belongs to and its stars.
class PrizeLabel {
public:
    void show(const GachaManager::Pickup* pickup, const char* format); // null: hidden
    // The label isn't a component itself. Its owner passes the two field names, so different roots
    // can store it under names of their own.
    void fields(engine::Fields& f, const char* label, const char* stars);

private:
    engine::Ref<::UI::UITextEx> label_;
    std::vector<engine::Ref<engine::Object>> rarityMark_;
};

namespace Normal {

class ParamPanel;
class SkillPanel;
class NewsTxtLine;

class Root : public Base {
public:
    bool sklPanelVis = false, prmPanelVis = false;
    Root();
    // Has to be defined where NewsTxtLine is a complete type, because the unique_ptr below deletes
    // one and here it is merely declared.
    ~Root() override;
    void setup(CategoryRoot::Base* parent, TexClusterForImage::ManagerRoot* texMngr) override;
    bool show(const GachaManager& gachaMngr) override;
    void update(float dt) override;
    void onTappedBg() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<SkillPanel> skillPanel_;
    engine::Ref<ParamPanel> paramPanel_;
    engine::Ref<::UI::UITextEx> newsLineText_;
    std::shared_ptr<UserData::Chara> chara_;
    std::unique_ptr<NewsTxtLine> newsTxtLine_;
};

}

namespace Season {

class Root : public Base {
public:
    void setup(CategoryRoot::Base* parent, TexClusterForImage::ManagerRoot* texMngr) override;
    bool show(const GachaManager& gachaMngr) override;
    void update(float dt) override;
    void fields(engine::Fields& f) override;

private:
    PrizeLabel prize_;
    engine::Ref<FaceIconsRoot> faceIcons_;
    base::Hash lastPrzId_;
};

}

namespace Acs {

class Root : public Base {
public:
    void setup(CategoryRoot::Base* parent, TexClusterForImage::ManagerRoot* texMngr) override;
    bool show(const GachaManager& gachaMngr) override;
    void onTappedBg() override;
    void fields(engine::Fields& f) override;

private:
    PrizeLabel prize_;
    base::Hash acsId_;
};

}

namespace Costume {

class Root : public Base {
public:
    void onTappedBg() override;
};

}

}
