/*
 * Shows the outcome of a level-up: the parameters before and after, and a list of the passive
 * skills gained. create opens the window and setup fills it; newSkills compares the old and
 * present skills, and its result decides the height, whether the list shows and what is pushed
 * into it. Each pushed ElemInfo is shown by an Elem, which looks up its texts by the skill's id.
 * The data must be raised beforehand, since setup reads the present values from it.
 */
#include "screens/catalog/levelup/LvUpResultWin.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "screens/catalog/levelup/ParamView.h"
#include "tables/skills/SkillpassiveTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"
#include "user/BaseWithLvData.h"

namespace Common::LvUpUpgWindow {

using base::Hash;
using Sub::UI::SimpleWindow::SimpleWindow;

// --- new skills

namespace Holder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

void Elem::fields(engine::Fields& f) {
    PageLayout::BaseHolders::Elem<ElemInfo>::fields(f);
    f("nameLbl_", nameLbl_);
    f("descLbl_", descLbl_);
}

void Elem::firstInitialize(PageLayout::BaseHolders::SlidableDirectionType slidableDirection,
                           PageLayout::BaseHolders::TexManager* texMngr) {
    PageLayout::BaseHolders::Elem<ElemInfo>::firstInitialize(slidableDirection, texMngr);
    // The row's size as laid out, without a description's height; calcWidth uses it as the fixed
    // part.
    baseRectSize_ = rectTransform()->size();
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& info) {
    // The cast is unchecked, so each entry has to be a Holder::ElemInfo, as the ones pushed by the
    // window are.
    const Hash skill = std::static_pointer_cast<ElemInfo>(info)->id;
    const auto table = Singleton<SkillpassiveTableAccessor>::Instance();
    nameLbl_->setText(Configs::getMessageStr(table->getName(skill)));
    descLbl_->setText(Configs::getMessageStr(table->getDesc(skill)));
    // Measured after the text is set and before the base reset, so that calcWidth already answers
    // for this skill if the base asks.
    textSize_ = descLbl_->calcPreferredSize();
    PageLayout::BaseHolders::Elem<ElemInfo>::reset(parent, info);
}

void ScrollHolder::setup(PageLayout::BaseHolders::TexManager* texMngr, std::function<void(const Info&)> onTapped) {
    setupCore({.texMngr = texMngr,
               .elementPrefab = row_,
               .blankElementAlign = BlanckElementAlignType::BottomXBottomY,
               .holdingMode = PageLayout::BaseHolders::HoldingModeType::NoChange,
               .slidableDirection = PageLayout::BaseHolders::SlidableDirectionType::BothUpDown,
               .onShortTapped = std::move(onTapped)});
}

}

// --- the window

COMPONENT(LvUpResultWin)

void LvUpResultWin::fields(engine::Fields& f) {
    f("title_", title_);
    f("cautionLbl_", cautionLbl_);
    f("root_", root_);
    f("prmViewTmpl_", prmViewTmpl_);
    f("prmViewRoot_", prmViewRoot_);
    f("newSkillRoot_", newSkillRoot_);
    f("holder_", holder_);
    f("closeBtn_", closeBtn_);
    f("remodelBtn_", remodelBtn_);
    f("nonNewSkillHeight_", nonNewSkillHeight_);
    f("withNewSkillHeight_", withNewSkillHeight_);
    f("withCautionLblDeltaHeight_", withCautionLblDeltaHeight_);
}

void LvUpResultWin::create(TexManager* texMngr, engine::RectTransform* parent, Result result) {
    SimpleWindow::create<LvUpResultWin>(parent ? parent : Pages::FramePageController::WindowRoot(), "LvUpResultWin",
                                        {.size = engine::Vector2{678, 694.4f},
                                         .backButtonCallback = SimpleWindow::closing(),
                                         .showCloseButton = false,
                                         .showBodyFrame = false},
                                        [=](LvUpResultWin* body) { body->setup(texMngr, result); });
}

// Takes one entry out of now for each equal entry in before, so copies count: now A, A, B with
// before A leaves A, B, in their order. Skills that were lost are ignored. Default hashes are
// dropped at the end, so they cannot make the list look non-empty.
std::vector<Hash> LvUpResultWin::newSkills(std::span<const Hash> now, const std::vector<Hash>& before) {
    std::vector<Hash> left(now.begin(), now.end());
    for (const Hash old : before)
        if (const auto found = std::ranges::find(left, old); found != left.end()) left.erase(found);
    std::erase(left, Hash());
    return left;
}

void LvUpResultWin::setup(TexManager* texMngr, const Result& result) {
    title_->setText(Configs::getMessageStr(result.title));
    const UserData::LvData& now = result.data->LvData();
    ParamView* view = engine::instantiate(prmViewTmpl_.get(), prmViewRoot_.get());
    view->object()->setActive(true);
    view->setup(texMngr, ParamView::ViewType::Trans, false);
    // The upgrade count is the same on both sides, so a change in it would not show here.
    view->refresh(result.data, {result.srcLv, now.UpgCnt(), result.srcQual}, {now.Lv(), now.UpgCnt(), now.Quality()});

    const std::vector<Hash> skills = newSkills(now.PsvSkills(), result.srcPsvSkills);
    newSkillRoot_->setActive(!skills.empty());
    // With the header's defaults this gives 620 without new skills and 860 with them; a caution
    // adds 60, so both together make 920.
    float height = skills.empty() ? nonNewSkillHeight_ : withNewSkillHeight_;
    const bool hasCaution = !result.cautionStr.empty();
    cautionLbl_->object()->setActive(hasCaution);
    if (hasCaution) {
        cautionLbl_->setText(Configs::getMessageStr(result.cautionStr));
        engine::RectTransform* block = newSkillRoot_->rect();
        // The shift adds to the present position, so a second setup on the same body would move
        // the block again.
        block->setAnchoredPosition(block->anchoredPosition() + engine::Vector2{0, withCautionLblDeltaHeight_});
        height += withCautionLblDeltaHeight_;
    }
    root_->setHeight(height);
    holder_->setup(texMngr, nullptr);
    for (const Hash skill : skills) holder_->push(std::make_shared<Holder::ElemInfo>(skill));

    closeBtn_->onClick.add([this] { close(nullptr, false); });
    confirmBy(closeBtn_);
    remodelBtn_->object()->setActive(result.isToRemodel);
    if (result.isToRemodel) { // beside each other
        const engine::Vector2 place = remodelBtn_->rectTransform()->anchoredPosition();
        // Mirrors the place: a remodel button at x 150 puts the close button at x -150, with the
        // same y.
        closeBtn_->rectTransform()->setAnchoredPosition({-place.x, place.y});
    }
    remodelBtn_->onClick.add([this, toRemodel = result.toRemodel] {
        // The window is told to close before toRemodel runs; with an empty toRemodel the button
        // only closes.
        close();
        if (toRemodel) toRemodel();
    });
}

}
