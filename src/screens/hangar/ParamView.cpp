/*
 * Shows a character's figures together with how far each has moved from a remembered starting
 * point. Body keeps two snapshots, srcPrm_ to compare against and dstPrm_ for the present, and
 * while the panel is not hidden it hands the lines the present figures and the differences. A Line
 * sets its figure as a target to count towards, and its RLabel fades the difference in or out
 * along the curves of LineVisInfo. TopView reads the character itself, not the snapshots.
 * Body::setup() has to come first, because lines and top views keep a pointer to its look
 * settings.
 */
#include "screens/hangar/ParamView.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include "engine/widgets/Canvas.h"
#include "screens/catalog/Gear.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "ui/marks/Attributes.h"
#include "ui/text/CountUpFx.h"
#include "ui/text/UITextEx.h"
#include "user/Chara.h"
#include <cmath>

namespace Pages::Frame::Hanger::ParamView {

COMPONENT(Line)
COMPONENT(LineWithAttr)
COMPONENT(TopView)
COMPONENT(Body)

void LineVisInfo::fields(engine::Fields& f) {
    f("posCol_", posCol_);
    f("negCol_", negCol_);
    f("rLblPosInAC_", rLblPosInAC_);
    f("rLblPosOutAC_", rLblPosOutAC_);
    f("rLblAlhInAC_", rLblAlhInAC_);
    f("rLblAlhOutAC_", rLblAlhOutAC_);
}

// --- how much a figure has changed

void Line::RLabel::fields(engine::Fields& f) {
    f("val", val);
    f("posMk", posMk);
    f("negMk", negMk);
    f("animRoot", animRoot);
    f("rootCG", rootCG);
}

void Line::RLabel::update(float dt, const LineVisInfo& look, int value) {
    // vis_ still holds the answer of the last update here, so the count restarts only when the
    // difference becomes zero or stops being zero. Going from 5 to 8 keeps the count, and the
    // label does not fade in again.
    tCnt_ = vis_ == (value != 0) ? tCnt_ + dt : 0;
    vis_ = value != 0;
    // The sign is dropped because posMk and negMk show it; zero goes with the positive look.
    val->setTargetValue(std::abs(value));
    val->setColor(value < 0 ? look.negCol_ : look.posCol_);
    posMk->setActive(value >= 0);
    negMk->setActive(value < 0);
    animate(look);
}

// Only x follows the curve; y is read back and written unchanged.
void Line::RLabel::animate(const LineVisInfo& look) const {
    rootCG->setAlpha((vis_ ? look.rLblAlhInAC_ : look.rLblAlhOutAC_).evaluate(tCnt_));
    animRoot->setAnchoredPosition(
        {(vis_ ? look.rLblPosInAC_ : look.rLblPosOutAC_).evaluate(tCnt_), animRoot->anchoredPosition().y});
}

// vis_ decides which pair of curves is ended, so update() must have seen the present difference
// before, as Body::forceEndAnim() arranges.
void Line::RLabel::forceEndAnim(const LineVisInfo& look) {
    val->reset(true);
    tCnt_ = 10000;
    animate(look);
}

// vis_ and tCnt_ are left alone, so the next update() takes the alpha from the curves again.
void Line::RLabel::reset() {
    val->setTargetValue(0, true);
    rootCG->setAlpha(0);
}

// --- a figure

void Line::fields(engine::Fields& f) {
    f("lVal_", lVal_);
    f("rLbl_", rLbl_);
}
void Line::setup(const LineVisInfo* visInfo) {
    visInfo_ = visInfo;
    // The call is virtual, so a LineWithAttr clears its attribute part here too.
    reset();
}
void Line::reset() {
    lVal_->setTargetValue(0, true);
    rLbl_.reset();
}
void Line::update(float dt, int value, int change) {
    lVal_->setTargetValue(value);
    rLbl_.update(dt, *visInfo_, change);
}
void Line::forceEndAnim() {
    lVal_->reset(true);
    rLbl_.forceEndAnim(*visInfo_);
}

void LineWithAttr::fields(engine::Fields& f) {
    Line::fields(f);
    f("attrLVal_", attrLVal_);
    f("attrRLbl_", attrRLbl_);
    f("attrLValIcon_", attrLValIcon_);
}
void LineWithAttr::reset() {
    Line::reset();
    attrLVal_->setTargetValue({}, true);
    attrRLbl_.reset();
}
// Covers the attribute only; the main figure needs its own update() call. A value of 0 means no
// attribute: the figure is emptied at once instead of counting down and the icon gets index -1,
// yet the change label can still tell what was lost.
void LineWithAttr::updateAttr(float dt, int value, int change, int attribute) {
    if (value != 0)
        attrLVal_->setTargetValue(value);
    else
        attrLVal_->setTargetValue({}, true);
    attrRLbl_.update(dt, *visInfo_, change);
    attrLValIcon_->setIdx(value != 0 ? attribute : -1);
}
void LineWithAttr::forceEndAnim() {
    Line::forceEndAnim();
    attrLVal_->reset(true);
    attrRLbl_.forceEndAnim(*visInfo_);
}

// --- cost and strong points

void TopView::fields(engine::Fields& f) {
    f("curCostLbl_", curCostLbl_, 0);
    f("maxCostLbl_", maxCostLbl_, 0);
    f("costSlash_", costSlash_, 0);
    f("attrIcon_", attrIcon_, 0);
    f("wepIcon_", wepIcon_, 0);
}

void TopView::setTarget(const CharaPtr& chara) {
    // Gear changed on the same character does not get past this line; the regular refresh() calls
    // pick that up.
    if (tgt_ == chara) return;
    tgt_ = chara;
    refresh(true);
}

void TopView::refresh(bool isImmediate) {
    if (!tgt_) return;
    if (curCostLbl_ && maxCostLbl_) {
        const int cost = ::Common::Gear::totalCostOf(tgt_.get()), most = ::Common::Gear::capacityOf(tgt_.get());
        // A cost of 12 against a capacity of 10 turns the labels to negCol_, while 10 against 10
        // stays white.
        const engine::Colour colour = most < cost ? visInfo_->negCol_ : engine::Colour::white();
        for (const auto& label : {curCostLbl_, maxCostLbl_}) label->setColor(colour);
        if (costSlash_) costSlash_->setColour(colour);
        curCostLbl_->setTargetValue(cost, isImmediate);
        maxCostLbl_->setTargetValue(most, isImmediate);
    }
    // The icons depend on the character's id alone, so the tables are read only when it changes.
    // The cost above is worked out on every call, since gear can change under the same id.
    if (lastTgtId_ == tgt_->Id()) return;
    lastTgtId_ = tgt_->Id();
    const auto charas = Singleton<Chara_BaseTableAccessor>::Instance();
    // Table numbers are shifted to icon indexes: an attribute of 4 gives index 0, and a weapon of
    // 1 gives 0 below.
    if (attrIcon_) attrIcon_->setIdx(charas->getGoodAttr(lastTgtId_) - 4);
    if (wepIcon_) wepIcon_->setIcon(charas->getGoodLWeapon(lastTgtId_) - 1, charas->getGoodSWeapon(lastTgtId_) - 1);
}

// --- all of them

void Body::fields(engine::Fields& f) {
    f("lineVisInfo_", lineVisInfo_);
    f("mainAnim_", mainAnim_, "Panel");
    f("topView_", topView_, 1);
    f("lineHp_", lineHp_);
    f("lineDef_", lineDef_);
    f("lineSpd_", lineSpd_);
    f("lineSAtk_", lineSAtk_);
    f("lineLAtk_", lineLAtk_);
}

// Fractions are cut off before anything is compared, so a difference always fits the whole numbers
// on show: 10.6 to 11.2 reads as 10 to 11, a change of 1.
Body::ParamCache::ParamCache(const Parameter& now)
    : hp(int(now.Hp().Total())),
      lAtk(int(now.LAtk().Total())),
      sAtk(int(now.SAtk().Total())),
      def(int(now.Def().Total())),
      spd(int(now.Spd().Total())),
      lAttr{now.WepLAttr().infoL.index, int(now.WepLAttr().infoL.value)},
      sAttr{now.WepSAttr().infoS.index, int(now.WepSAttr().infoS.value)} {}

std::vector<Line*> Body::lines() const { return {lineHp_, lineSAtk_, lineLAtk_, lineDef_, lineSpd_}; }

// The look goes out first because resetChara() already refreshes the top views, which may need
// negCol_. The snapshots follow, and the animations are ended last, on the final values.
void Body::setup(const CharaPtr& chara) {
    for (const auto& view : topView_) view->setup(&lineVisInfo_);
    for (Line* line : lines()) line->setup(&lineVisInfo_);
    resetChara(chara);
    resetSrcParam();
    forceEndAnim();
}

// The snapshots stay those of the previous character until onChangeParam() or resetSrcParam() is
// called.
void Body::resetChara(const CharaPtr& chara) {
    chara_ = chara;
    for (const auto& view : topView_) view->setTarget(chara);
}

void Body::onChangeParam() { dstPrm_ = chara_ ? std::make_shared<const ParamCache>(Parameter(chara_)) : nullptr; }
void Body::resetSrcParam() {
    onChangeParam();
    // Both now share one snapshot, which makes every difference zero.
    srcPrm_ = dstPrm_;
}

void Body::update(float dt) {
    // On opening, the figures stand at their final values instead of counting up from old ones.
    if (visible && !lastVis_) forceEndAnim();
    lastVis_ = visible;
    mainAnim_->setFlag("Visible", visible);
    // A closing panel is still refreshed until its animator reaches Hidden, so the labels do not
    // freeze on the way out.
    if (visible || !mainAnim_->current().is("Hidden")) refreshParamCore(dt);
}

void Body::refreshParamCore(float dt) {
    for (const auto& view : topView_) view->refresh(false);
    if (!srcPrm_ || !dstPrm_) return;
    const ParamCache &from = *srcPrm_, &to = *dstPrm_;
    lineHp_->update(dt, to.hp, to.hp - from.hp);
    lineDef_->update(dt, to.def, to.def - from.def);
    lineSpd_->update(dt, to.spd, to.spd - from.spd);
    const auto attack = [dt](LineWithAttr& line, int now, int before, ParamCache::Attribute is,
                             ParamCache::Attribute was) {
        line.update(dt, now, now - before);
        // Amounts are subtracted only within one attribute: 120 to 150 gives 30. A different
        // attribute of 80 counts in full as 80, and losing one of 50 altogether gives -50.
        const int change = is.index == was.index ? is.value - was.value : is.value != 0 ? is.value : -was.value;
        line.updateAttr(dt, is.value, change, is.index);
    };
    attack(*lineSAtk_, to.sAtk, from.sAtk, to.sAttr, from.sAttr);
    attack(*lineLAtk_, to.lAtk, from.lAtk, to.lAttr, from.lAttr);
}

void Body::forceEndAnim() {
    // A step of no time hands over the newest targets first; ending the animations before that
    // would stop them at stale figures.
    refreshParamCore(0);
    for (const auto& view : topView_) view->refresh(true);
    for (Line* line : lines()) line->forceEndAnim();
}

}
