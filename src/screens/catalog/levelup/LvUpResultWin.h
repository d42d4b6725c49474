/*
 * Declares the window shown after a level-up and the list of gained skills inside it. A caller
 * fills a Result with the raised data and the values from before and hands it to create; setup
 * then compares the two. The Holder types carry one skill id each from the window to a row.
 */
#pragma once
#include "base/Hash.h"
#include "ui/lists/ScrollHolder.h"
#include "ui/windows/SimpleWindow.h"

namespace UI {
class UITextEx;
}
namespace UserData {
class BaseWithLvData;
}

namespace Common::LvUpUpgWindow {

class ParamView;

// The passive skills that are new.
namespace Holder {

struct ElemInfo : PageLayout::BaseHolders::ElemInfo {
    explicit ElemInfo(base::Hash id) : id(id) {}
    base::Hash id;
};

class Elem : public PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    void fields(engine::Fields& f) override;

protected:
    void firstInitialize(PageLayout::BaseHolders::SlidableDirectionType slidableDirection,
                         PageLayout::BaseHolders::TexManager* texMngr) override;
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& info) override;
    // The list slides up and down, so this width is the row's extent along y: a row of 40 with a
    // text of 55 gives 95.
    float calcWidth() override { return baseRectSize_.y + textSize_.y; }

private:
    engine::Ref<::UI::UITextEx> nameLbl_, descLbl_;
    engine::Vector2 baseRectSize_{1, 1}, textSize_{1, 1};
};

class ScrollHolder : public PageLayout::BaseHolders::RowList<ElemInfo, Elem, PageLayout::BaseHolders::ElementTmpl> {
public:
    void setup(PageLayout::BaseHolders::TexManager* texMngr, std::function<void(const Info&)> onTapped);
    void push(const Info& info) { pushBack(info); }
    bool LinkSel2CatIcon() const override { return false; }
};

}

// What a thing is after it was made better, and what it has gained.
class LvUpResultWin : public Sub::UI::SimpleWindow::BodyBase {
public:
    using TexManager = TexClusterForImage::ManagerRoot;
    struct Result {
        std::shared_ptr<UserData::BaseWithLvData> data; // as it is now
        int64_t srcRes = 0;                             // and as it was
        int srcLv = 1, srcQual = 0;
        // Has to be copied before the change, since data already holds the new list.
        std::vector<base::Hash> srcPsvSkills = {};
        // Both are keys that setup looks up, not finished text.
        std::string title, cautionStr = {}; // messages; the second may be empty
        // Shows the remodel button; toRemodel is run by that button and may be null.
        bool isToRemodel = false;
        std::function<void()> toRemodel = nullptr;
    };
    static void create(TexManager* texMngr, engine::RectTransform* parent, Result result); // null: over the page
    using BodyBase::setup;
    void setup(TexManager* texMngr, const Result& result);
    static std::vector<base::Hash> newSkills(std::span<const base::Hash> now, const std::vector<base::Hash>& before);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> title_, cautionLbl_;
    engine::Ref<engine::RectTransform> root_;
    engine::Ref<ParamView> prmViewTmpl_;
    engine::Ref<engine::RectTransform> prmViewRoot_;
    engine::Ref<engine::Object> newSkillRoot_;
    engine::Ref<Holder::ScrollHolder> holder_;
    engine::Ref<::UI::UIButtonEx> closeBtn_, remodelBtn_;
    // The last is added to either of the other two when there is a caution.
    float nonNewSkillHeight_ = 620, withNewSkillHeight_ = 860, withCautionLblDeltaHeight_ = 60;
};

}
