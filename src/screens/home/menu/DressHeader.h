/*
 * Declares the header of the dressing view, made of a name plate and a love point view under one
 * Root, and a separate button for the favourite. Root needs setup before the first show, and
 * update in each frame, as the parts pass their visibility to their animators only there. Root
 * also keeps apart whether the header is wanted and whether something holds it back for now.
 */
#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include "engine/Curve.h"

namespace Common::CatalogName {
class Handler;
}
namespace TexClusterForImage {
class ImageWithTexCluster;
class ManagerRoot;
}
namespace UI {
class UIButtonEx;
class UITextEx;
namespace NumericText {
class CountUpFx;
}
}
namespace UserData {
class Actress;
}
namespace engine {
class Animator;
}

// Who is being dressed, and how fond she is of the player.
namespace Pages::Frame::HomeTop::Menu::DressHeader {

using TexMngr = TexClusterForImage::ManagerRoot;

class NamePlate : public ComponentEx {
public:
    void setup(TexMngr* texMngr);
    void show(base::Hash chrId);
    void hide() { visible_ = false; }
    void update();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> mainAnim_;
    engine::Ref<Common::CatalogName::Handler> label_;
    std::vector<engine::Ref<engine::Object>> stars_;
    // Guards show as well: while it is true, a new id is ignored.
    bool visible_ = false;
};

// Counts love points up, and says by how many they have risen.
class LPView : public ComponentEx {
public:
    // resetCnt makes the label start from zero; without it the number goes on from where it stood.
    void show(base::Hash actId, bool resetCnt);
    void hide() { visible_ = false; }
    void update(float dt);
    void fields(engine::Fields& f) override;

private:
    void openTitles();

    engine::Ref<engine::Animator> mainAnim_;
    engine::Ref<::UI::NumericText::CountUpFx> label_;
    engine::Ref<::UI::UITextEx> upLbl_;
    float upAnimTLen_ = 2;
    engine::Curve upAnimACrv_, upAnimPosCrv_; // over the share of that time
    engine::Ref<::UI::UIButtonEx> titleBtn_;
    bool visible_ = false, isSetupTitleBtn_ = false;
    // Shared with the user's list, so points changed there are seen in the next update.
    std::shared_ptr<UserData::Actress> tgtAct_;
    // Starts far beyond upAnimTLen_, so nothing is shown before the first rise.
    float upAnimTCnt_ = 9999;
    // The points at the last update, against which a rise is measured.
    int64_t lastLP_ = 0;
};

// Makes a character the favourite one.
class FavoriteButton : public ComponentEx {
public:
    void setup(TexMngr* texMngr, std::function<base::Hash()> onTapped); // gives the new favourite
    void show(base::Hash chrId);
    void hide() { visible_ = false; }
    void update();
    // Takes the favourite's id, and changes only the icon, not lastFavoId_.
    void setStatus(base::Hash id);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> mainAnim_;
    engine::Ref<::UI::UIButtonEx> button_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> icon_;
    bool visible_ = false;
    base::Hash showCharaId_, lastFavoId_;
};

class Root : public ComponentEx {
public:
    void setup(TexMngr* texMngr) { namePlate_->setup(texMngr); }
    void show(base::Hash chrId);
    void reshow(); // whoever was shown last
    void hide();
    // The top view has no header; any other view shows the given character.
    void begin(bool isTopView, base::Hash chrId) { isTopView ? hide() : show(chrId); }
    void update(float dt, bool forceHide);
    void fields(engine::Fields& f) override;

private:
    void showCore(base::Hash chrId, bool isReshow);

    engine::Ref<NamePlate> namePlate_;
    engine::Ref<LPView> lpView_;
    // Both true: shown. Only vis_: hidden by forceHide, and back when that ends. Both false:
    // hidden until the next show or reshow.
    bool vis_ = false, fixVis_ = false; // wanted; and it isn't held back
    // Outlives hide, which is what lets reshow work.
    base::Hash lastChrId_;
};

}
