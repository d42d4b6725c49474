/*
 * Declares the window that grades a thing up for items, the icons it offers for this and the
 * window that shows the result. The two windows share the thing's record through a shared pointer
 * and are opened through their static create(), which leads to setup().
 */
#pragma once
#include "base/Hash.h"
#include "engine/Math.h"
#include "ui/windows/SimpleWindow.h"

namespace Common::CatalogIcon {
class AutoHandler;
}
namespace TexClusterForImage {
class ManagerRoot;
}
namespace UI {
class UITextEx;
namespace NumericText {
class CountUpFx;
}
}
namespace UserData {
class BaseWithLvData;
}

namespace Common::LvUpUpgWindow {

class ParamView;
class UpgFxRoot;

// An item that a grade-up takes, with how many are needed and there.
class UpgItemIcon : public ComponentEx {
public:
    // onTapped is used only if the player has at least reqNum of the item.
    void setup(TexClusterForImage::ManagerRoot* texMngr, base::Hash itemId, int reqNum, std::function<void()> onTapped);
    // To be called each frame by the window; it renews only the number the player has.
    void update();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<CatalogIcon::AutoHandler> icon_;
    engine::Ref<::UI::UIButtonEx> button_;
    engine::Ref<::UI::UITextEx> reqNumLabel_;
    engine::Ref<::UI::NumericText::CountUpFx> haveNumLabel_;
    engine::Colour validLblCol_ = engine::Colour::white(), invalidLblCol_{1, 0, 0, 1};
    base::Hash itemId_;
};

// Grades a thing up for items. No server is told: the player's own records say so until they come anew.
class UpgWin : public Sub::UI::SimpleWindow::BodyBase {
public:
    using TexManager = TexClusterForImage::ManagerRoot;
    using Data = std::shared_ptr<UserData::BaseWithLvData>;
    static void create(TexManager* texMngr, Data data, std::function<void()> onSubmit);
    using BodyBase::setup;
    void setup(TexManager* texMngr, Data data, std::function<void()> onSubmit);
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    // One item that pays for a grade-up, and how many of it that takes.
    struct Need {
        int rarity = 0, amount = 0;
        base::Hash itemId;
    };
    static std::vector<Need> needsOf(const UserData::BaseWithLvData& data);
    void ask(const Need& need);
    // Expects that the player has agreed and has enough; it checks neither itself.
    void upgrade(const Need& need);

    engine::Ref<ParamView> prmViewTmpl_;
    engine::Ref<engine::RectTransform> prmViewRoot_, ItemIconsRoot_;
    engine::Ref<UpgItemIcon> ItemIconTmpl_;
    engine::Ref<::UI::UIButtonEx> closeBtn_;
    engine::Ref<UpgFxRoot> upgFxRoot_;
    // Shared with whoever opened the window, so a grade-up shows there too.
    Data data_;
    TexManager* texMngr_ = nullptr;
    std::function<void()> onSubmit_;
    std::vector<engine::Ref<UpgItemIcon>> itemIcons_;
};

// Shows the record as it stands after the grade-up, with the gain since srcUpgCnt. It changes
// nothing itself.
class UpgResultWin : public Sub::UI::SimpleWindow::BodyBase {
public:
    static void create(UpgWin::TexManager* texMngr, UpgWin::Data data, int srcUpgCnt);
    using BodyBase::setup;
    void setup(UpgWin::TexManager* texMngr, const UpgWin::Data& data, int srcUpgCnt);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<ParamView> prmViewTmpl_;
    engine::Ref<engine::RectTransform> prmViewRoot_;
    engine::Ref<::UI::UIButtonEx> closeBtn_;
};

}
