/*
 * Keeps what is known of each treasure apart from the element that shows it. Elem reads its
 * ElemInfo anew in reset(), so all that must last belongs into the info. The cover in it is made
 * by ChestCovers and is merely moved from here. PerfectBonus is tied to an object on the screen,
 * not to an info.
 */
#pragma once
#include "screens/result/ChestCovers.h"
#include "screens/result/PrizeList.h"

namespace UI {
class UITextEx;
}

// The treasures of a battle.
namespace Pages::Frame::StageResult::SubPages::Reward {

namespace ChestHolder {

using namespace Common::PageLayout;

struct ElemInfo : BaseHolders::ElemInfo {
    ElemInfo(const std::string& idText, int amount, int type, base::Hash advantageCharaId, ChestCovers::Elem elem,
             int bonusCount);
    base::Hash CatId() const override { return id; }

    base::Hash id;
    // Filled from the catalogue by the constructor; 0 also stands for an id that has no line
    // there.
    float sortPriority = 0;
    int amount, type;
    base::Hash advantageCharaId; // whose advantage brought it; 0: nobody's
    ChestCovers::Elem elem;      // may be none
    int bonusCount;              // of a bonus for so many perfect stages; 0: none
};

class Elem : public BaseHolders::Elem<ElemInfo> {
public:
    void setVisibleImage(bool visible) override;
    void firstInitialize(BaseHolders::SlidableDirectionType slidableDirection,
                         BaseHolders::TexManager* texClusterManager) override;
    void fields(engine::Fields& f) override;

protected:
    void onFreed() override;
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const BaseHolders::Entry& info) override;
    void update(float dt) override;

private:
    // Called by reset() and update(); does nothing for a treasure without a cover.
    void moveCover();

    engine::Ref<::UI::UITextEx> amount_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> advCharaIcon_; // may be missing
};

// Lies on a treasure, and moves with it.
class PerfectBonus : public ComponentEx {
public:
    void show(engine::Object& target, int count);
    void hide();
    void update();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::RectTransform> root_;
    engine::Ref<::UI::UITextEx> text_;
    // Set by show() and cleared by hide(); while it is null, update() moves nothing.
    engine::Ref<engine::RectTransform> target_;
};

class ScrollHolder : public PrizeList<ElemInfo> {
public:
    void setup(BaseHolders::TexManager* texManager);
    void push(const Info& info) { pushBack(info); }
    void setupBonusView(); // after the treasures were pushed

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Elem> elementTemplate_;
    engine::Ref<PerfectBonus> perfectBonusTemplate_;
    engine::Ref<engine::RectTransform> bonusRoot_;
    // The marks made so far. They are hidden and not destroyed, so the list can grow but doesn't
    // shrink.
    std::vector<engine::Ref<PerfectBonus>> perfectBonusList_;
};

}

}
