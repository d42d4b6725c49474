#pragma once
#include "engine/Math.h"
#include "screens/catalog/CatStatus.h"
#include "screens/catalog/ScrollHolders.h"
#include "ui/motion/FadeIORootBase.h"

namespace UI::NumericText {
class CountUpFx;
class Root;
}

// What stands around the strip's lists. Each view follows a character, or hides.
namespace Common::UI::BtmCatHolder {

using CharaPtr = std::shared_ptr<UserData::Chara>;
using TexManager = PageLayout::BaseHolders::TexManager;

// What all pieces weigh, of what she can carry.
class CostView : public ComponentEx {
public:
    void setup() { animRoot_->setActive(false); }
    void setTarget(const CharaPtr& chara);
    void refresh(bool isImmediate);
    void update() {
        if (tgt_) refresh(false);
    }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Object> animRoot_;
    engine::Ref<::UI::NumericText::Root> curLbl_, maxLbl_;
    engine::Colour invalidCol_{1, 0, 0, 1}, validCol_ = engine::Colour::white();
    CharaPtr tgt_;
};

class StripFade : public PageLayout::FadeIORootBase {
public:
    void fields(engine::Fields& f) override;

protected:
    engine::RectTransform* AnimRoot() const override { return animRoot_; }
    float FadeInLength() const override { return fadePLen_; }
    float FadeOutLength() const override { return fadePLen_; }
    float FadeInTimeLength() const override { return fadeTLen_; }
    float FadeOutTimeLength() const override { return fadeTLen_; }
    engine::Vector2 FadeDirection() const override { return {1, 0}; }
    bool UseMask() const override { return false; }
    bool DestroyWhenHidden() const override { return false; }

private:
    engine::Ref<engine::RectTransform> animRoot_;
    float fadePLen_ = 50, fadeTLen_ = 0.4f;
};

// The same for accessories, which share a limit.
class AcsCostView : public StripFade {
public:
    void setup() { hideCore(true, true, 0); }
    void setTarget(const CharaPtr& chara);
    void refresh(bool isImmediate);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::NumericText::CountUpFx> curLbl_;
    engine::Ref<::UI::NumericText::Root> maxLbl_;
    CharaPtr tgt_;
};

// The accessories that she wears. A tap takes one off.
class AcsListView : public StripFade {
public:
    std::function<void()> onChanged;
    void setup(TexManager* texMngr);
    void setTarget(const CharaPtr& chara);
    void refresh();
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

protected:
    engine::Vector2 FadeDirection() const override { return {-1, 0}; }

private:
    engine::Ref<CatalogHolder::ScrollHolderSmpl> holder_;
    engine::Ref<CatalogHolder::ElemSmpl> elemTmpl_;
    engine::Ref<CatalogHolder::ScrollbarBase> scrollbar_;
    engine::Ref<::UI::UIGraphicPointerInsideChecker> ptrInChkr_;
    float elemScale_ = 0.6f;
    CharaPtr tgt_;
    std::vector<std::shared_ptr<CatalogHolder::ElemInfo>> elemInfos_;
};

class WarningArea : public StripFade {
public:
    using Status = SelectCatWin::CatStatus::Ptr;
    void setup() { hideCore(true, true, 0); }
    void show(const Status& status); // of what may be chosen nothing is said
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> label_;
};

}
