/*
 * Shows the treasures of a battle in a list and opens the window with an item's details. An Elem
 * is filled from its ElemInfo in reset(); from then on it pulls its cover along in each update,
 * while ScrollHolder lets the marks for perfect stages follow their treasures. Neither covers nor
 * marks are children of the treasures, which is why positions are copied again and again.
 * setupBonusView() looks for elements that have an object, so it comes after the pushes.
 */
#include "screens/result/ChestHolder.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "screens/shop/ItemWin.h"
#include "sound/Player.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"

namespace Pages::Frame::StageResult::SubPages::Reward {

// The window opened last, and the only one that closeItemDetail() can reach.
static engine::Ref<Sub::UI::SimpleWindow::SimpleWindow> detail_g;

void closeItemDetail() {
    if (detail_g) detail_g->close();
}

void openItemDetail(base::Hash id, int amount) {
    // Climbs from the window root as long as the parent has a rect, so the window hangs under the
    // outermost one of that row. Without a window root nothing opens.
    engine::Transform* top = FramePageController::WindowRoot();
    while (top && top->parent() && top->parent()->object()->rect()) top = top->parent();
    if (top)
        detail_g = Common::ItemWin::RewardItemDetailWindow::create(top->object()->rect(), id,
                                                                   "ITEM_WINDOW_MSG_DETAIL_TITLE", amount, nullptr);
}

namespace ChestHolder {

COMPONENT(Elem)
COMPONENT(PerfectBonus)
COMPONENT(ScrollHolder)

ElemInfo::ElemInfo(const std::string& idText, int amount, int type, base::Hash advantageCharaId, ChestCovers::Elem elem,
                   int bonusCount)
    : id(StrId::cnv(idText)),
      amount(amount),
      type(type),
      advantageCharaId(advantageCharaId),
      elem(std::move(elem)),
      bonusCount(bonusCount) {
    // An id without a line in the catalogue keeps the priority 0.
    if (const auto* line = CatalogTableAccessor::lineOf(id)) sortPriority = line->sortPriority;
}

// --- a treasure

void Elem::fields(engine::Fields& f) {
    BaseHolders::Elem<ElemInfo>::fields(f);
    f("amount_", amount_);
    f("advCharaIcon_", advCharaIcon_);
}

void Elem::firstInitialize(BaseHolders::SlidableDirectionType slidableDirection,
                           BaseHolders::TexManager* texClusterManager) {
    BaseHolders::Elem<ElemInfo>::firstInitialize(slidableDirection, texClusterManager);
    if (advCharaIcon_) advCharaIcon_->setup(texClusterManager);
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const BaseHolders::Entry& info) {
    BaseHolders::Elem<ElemInfo>::reset(parent, info);
    amount_->setText(std::to_string(Info()->amount));
    // The element may just have got another treasure, so that one's cover is fetched now and not
    // only at the next update.
    moveCover();
}

void Elem::update(float dt) {
    BaseHolders::Elem<ElemInfo>::update(dt);
    moveCover();
}

void Elem::moveCover() {
    // A local position is copied as it stands, so cover and treasure meet only while their parents
    // agree in origin and scale.
    if (Info() && Info()->elem.anim) Info()->elem.anim->transform()->setLocalPosition(transform()->localPosition());
}

void Elem::setVisibleImage(bool visible) {
    BaseHolders::Elem<ElemInfo>::setVisibleImage(visible);
    if (!Info() || !advCharaIcon_) return;
    const base::Hash chara = Info()->advantageCharaId;
    advCharaIcon_->object()->setActive(chara.value != 0);
    // Without a character there is no icon to look up: the name stays empty, and the call below
    // gets false whatever the caller asked for, so nothing is shown for it.
    const std::string icon = chara.value ? Singleton<Chara_BaseTableAccessor>::Instance()->getMiniIcon(chara) : "";
    setVisibleImageCore(*advCharaIcon_, icon, icon, visible && chara.value);
}

void Elem::onFreed() {
    BaseHolders::Elem<ElemInfo>::onFreed();
    // The icon is an image that this class adds to those of the base, so it has to be let go here
    // as well.
    if (advCharaIcon_) advCharaIcon_->forceRelease();
}

// --- the bonus for perfect stages

void PerfectBonus::fields(engine::Fields& f) {
    f("root_", root_);
    f("text_", text_);
}

void PerfectBonus::show(engine::Object& target, int count) {
    root_->object()->setActive(true);
    // Only the treasure to follow is noted here; the mark takes its place at the next update().
    target_ = target.rect();
    text_->setText(base::format(Configs::getMessageStr("P_RESULT_MSG_PERFECT_BONUS"), count));
}

void PerfectBonus::hide() {
    root_->object()->setActive(false);
    // With no target, update() leaves the hidden mark alone.
    target_ = nullptr;
    text_->setText("");
}

void PerfectBonus::update() {
    // Anchored positions are relative to the parent, so bonusRoot_ has to be laid out like the
    // parent of the treasures.
    if (target_ && root_) root_->setAnchoredPosition(target_->anchoredPosition());
}

// --- the list

void ScrollHolder::fields(engine::Fields& f) {
    PrizeList::fields(f);
    f("elementTemplate_", elementTemplate_);
    f("perfectBonusTemplate_", perfectBonusTemplate_);
    f("bonusRoot_", bonusRoot_);
}

void ScrollHolder::setup(BaseHolders::TexManager* texManager) {
    // Designated initialisers must keep the order in which the fields are declared; a field that
    // isn't named here keeps its default.
    setupCore({.texMngr = texManager,
               .elementPrefab = elementTemplate_,
               .blankElementAlign = BlanckElementAlignType::BottomXBottomY,
               .defaultElemLocalScale = 0.85f,
               .defaultElementWidth = 240,
               .defaultLineCount = 5,
               .slidableDirection = BaseHolders::SlidableDirectionType::BothUpDown});
}

void ScrollHolder::setupBonusView() {
    size_t i = 0;
    for (auto* each = firstElemData(); each; each = each->NextElem(), i++) {
        const int count = infoOf(each)->bonusCount;
        // show() takes the object by reference, so an element that has none at the moment must be
        // passed over.
        if (!each->ElemObj() || count <= 0) continue;
        if (i >= perfectBonusList_.size()) {
            perfectBonusList_.push_back(engine::instantiate(perfectBonusTemplate_, bonusRoot_));
            perfectBonusList_.back()->show(*each->ElemObj()->object(), count);
        } else {
            perfectBonusList_[i]->show(*each->ElemObj()->object(), count);
        }
    }
    for (; i < perfectBonusList_.size(); i++) perfectBonusList_[i]->hide();
}

void ScrollHolder::eachUpdate() {
    PrizeList::eachUpdate();
    // The marks come after the base has had its turn, so they copy the positions it leaves for
    // this frame.
    for (const auto& bonus : perfectBonusList_) bonus->update();
}

}

}
