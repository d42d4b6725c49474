#pragma once
#include "screens/catalog/ScrollHolder_Old.h"
#include "screens/gacha/movie/Movie.h"

namespace Common::CatalogName {
class Handler;
}
namespace UI {
class UIButtonEx;
namespace NumericText {
class CountUpFx;
}
}
namespace engine {
class Animator;
}

namespace Pages::Frame::GachaTop::SubPages::Movie {

namespace TktCounter {
class Handler;
}
namespace TktFlash {
class Handler;
}

// All prizes, with what each of them did to what the player has.
namespace RewardHolder {

struct ElemInfo : Common::CatalogHolder::ElemInfo {
    static std::shared_ptr<ElemInfo> create(const ResultInfo& result);
    const ResultInfo* ResInfo = nullptr;

private:
    using Common::CatalogHolder::ElemInfo::ElemInfo;
};

class ElemAttachment : public Common::CatalogHolder::ElemAttachment {
public:
    using ShowMode = Common::CatalogHolder::ShowMode;
    void reset(Common::CatalogHolder::Elem* parent,
               const std::shared_ptr<Common::CatalogHolder::ElemInfo>& info) override;
    void update(float dt, ShowMode showMode) override;
    void refreshShowMode(ShowMode showMode) override;
    void fields(engine::Fields& f) override;

private:
    struct Marks { // new, better than before, as good as can be
        engine::Ref<engine::Object> isNew, isUpgraded, isMost;
    };
    void refreshView(ShowMode showMode, bool isImmediate);

    engine::Ref<TktFlash::Handler> tktFlash_;
    engine::Ref<engine::RectTransform> tfRootDefault_, tfRootDetail_; // where the flashes are
    Marks def_, edr_;                                                 // of icons, of panels
    ShowMode showMode_ = ShowMode::Simple;
};

class ScrollHolder : public Common::CatalogHolder::ScrollHolder_Old {
public:
    void push(const std::shared_ptr<ElemInfo>& info) { pushAll({info}); } // in the order of the draw
};

}

// Over a character who came again: she got better, or can't.
namespace UpgFx {

class Body : public ComponentEx {
public:
    void show(bool isUpgMax);
    void hide(bool isImmediate);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> mainAnim_;
};

class Handler : public ComponentEx {
public:
    void show(bool isUpgMax) { body()->show(isUpgMax); }
    void hide(bool isImmediate) { body()->hide(isImmediate); }
    void fields(engine::Fields& f) override;

private:
    Body* body();
    engine::Ref<Body> template_, body_;
};

}

// What was won. A tap on a prize brings it back onto the stage.
class ViewResult : public ViewBase {
public:
    struct NameLbl {
        engine::Ref<engine::Animator> anim;
        std::vector<engine::Ref<engine::Object>> rarityStars;
        engine::Ref<Common::CatalogName::Handler> nameLbl;
        engine::Ref<engine::Object> isNewRoot;
        engine::Ref<::UI::NumericText::CountUpFx> lvLbl;
        void fields(engine::Fields& f);
    };
    struct MultiPanel {
        engine::Ref<engine::Animator> anim;
        engine::Ref<engine::Object> root;
        engine::Ref<RewardHolder::ScrollHolder> holder;
        void fields(engine::Fields& f);
    };
    struct Show {
        int resultIdx;
        std::function<void()> onBack, onRetry; // the latter only where the player may draw again
        bool isTutorial;
    };
    void show(Main* parent, TexClusterForImage::ManagerRoot* texMngr, Stage* stage, ResultInfos results,
              const Show& show);
    ::UI::UIButtonEx* BackBtn() const { return backBtn_; } // inactive where the player may draw again
    void update(float) override {}
    void fields(engine::Fields& f) override;

private:
    using Item = std::shared_ptr<RewardHolder::ElemInfo>;
    void leave(const std::function<void()>& way);
    void askRetry();
    void askSubmit();
    void onTapped(const Item& item);
    void present(const ResultInfo& result);
    void showNamePlate(const ResultInfo& result);
    void checkUpgrade(const GachaManager::Result::Prize& prize);

    engine::Ref<engine::Animator> mainAnim_;
    engine::Ref<::UI::UIButtonEx> backBtn_, retryBtn_, submitBtn_;
    NameLbl nameLbl_;
    MultiPanel multiPanel_;
    float stageAvtHOfs_ = -0.2f;
    engine::Ref<TktCounter::Handler> tktCounter_;
    Show show_;
    std::string gachaName_;
    Item lastSel_;
    bool isEnded_ = false; // the player has chosen her way out
};

}
