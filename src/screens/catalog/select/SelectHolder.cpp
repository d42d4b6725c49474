/*
 * Fills the rows of the choosing window and runs the festa lines on them. Entries come from the
 * create functions; a row's refreshView lets its catalog base draw first, then picks the look for
 * nobody or somebody and hands the entry's lines to its FestaAdvLine. From then on the row's
 * update drives that line each frame. Icon, text and fade all follow from engine time, so rows
 * keep step without knowing of each other.
 */
#include "screens/catalog/select/SelectHolder.h"
#include "engine/Time.h"
#include "engine/widgets/Canvas.h"
#include "math/NTweener.h"
#include "screens/catalog/Gear.h"
#include "screens/catalog/detail/FestaAdvChara.h"
#include "ui/marks/ResourceIcon.h"
#include "ui/text/UITextEx.h"
#include "user/Chara.h"
#include <cmath>

namespace Common::SelectCatWin::Holder {

COMPONENT(FestaAdvLine)
COMPONENT(ElemDtl)
COMPONENT(ElemSmpl)
COMPONENT(ElemFld)

using base::Hash;

// --- what she earns more

void FestaAdvLine::fields(engine::Fields& f) {
    f("rootCG_", rootCG_);
    f("animCG_", animCG_);
    f("resIcon_", resIcon_);
    f("label_", label_);
}

FestaAdvLine::Datas FestaAdvLine::getLineDatas(Hash charaId) {
    auto lines = std::make_shared<std::vector<Data>>(FestaAdvChara::linesOf(charaId));
    // Null stands for no lines, so update() need test only the pointer, and its modulo never
    // divides by zero.
    return lines->empty() ? nullptr : lines;
}

void FestaAdvLine::refresh(const Datas& datas) {
    // Compares the pointer, not the text: the same list given again runs on undisturbed once it
    // has been drawn. The -1 below makes update() write icon and text even within the same
    // section.
    if (datas == lineDatas_ && lastSecCnt_ != -1) return;
    lineDatas_ = datas;
    lastSecCnt_ = -1;
    update();
}

float FestaAdvLine::alphaAt(double time) {
    // Time 2.7 gives p = 1.3 and left = 0.05, a third of the way through the fade-out; time 3.0
    // gives p = 0.2, between the fades, so 1.
    const float p = float(std::fmod(time, double(SECTION_T_LEN))), left = p - FADE_T_LEN - IDLE_T_LEN;
    if (p < FADE_T_LEN) return PMath::NTweener::easeInOutQuad(0.f, 1.f, p / FADE_T_LEN);
    return left < 0 ? 1 : PMath::NTweener::easeInOutQuad(1.f, 0.f, left / FADE_T_LEN);
}

void FestaAdvLine::update() {
    // The row calls this, so a line whose object was switched off still comes back when the mode
    // is turned on.
    object()->setActive(modeVisible_g);
    const bool isShown = modeVisible_g && lineDatas_;
    rootCG_->setAlpha(isShown ? 1 : 0);
    if (!isShown) return;
    const double now = engine::Time::unscaledTime();
    // A single line stays lit: fading out to return with the same text would only blink.
    animCG_->setAlpha(lineDatas_->size() == 1 ? 1 : alphaAt(now));
    // The section changes just where alphaAt() is at 0, so the swap is not seen. At 4.3 seconds
    // the section is 3, and of two lines the second is shown.
    const auto section = int64_t(now / double(SECTION_T_LEN));
    if (section == lastSecCnt_) return;
    lastSecCnt_ = section;
    const Data& line = (*lineDatas_)[size_t(section) % lineDatas_->size()];
    resIcon_->reset(line.resId);
    label_->setText(line.text);
}

// --- an entry

std::shared_ptr<ElemInfo> ElemInfo::createForDetach() { return std::make_shared<ElemInfo>(CatStatus::Valid::inst_g); }

std::shared_ptr<ElemInfo> ElemInfo::createForChara(std::shared_ptr<UserData::Chara> chara, Status status,
                                                   const Gear::InUse& inUse) {
    // Read before the move below leaves chara null.
    const Hash id = chara->Id();
    auto info = std::make_shared<ElemInfo>(std::move(chara), std::move(status), inUse);
    info->FestaAdvLineDatas = FestaAdvLine::getLineDatas(id);
    return info;
}
std::shared_ptr<ElemInfo> ElemInfo::createForArma(std::shared_ptr<UserData::Arma> piece, Status status,
                                                  const Gear::InUse& inUse) {
    return std::make_shared<ElemInfo>(std::move(piece), std::move(status), inUse);
}
std::shared_ptr<ElemInfo> ElemInfo::createForCostume(Hash id, Status status) {
    return std::make_shared<ElemInfo>(id, -1, std::move(status));
}
std::shared_ptr<ElemInfo> ElemInfo::createForMemoca(Hash id, int64_t amount, Status status) {
    return std::make_shared<ElemInfo>(id, amount, std::move(status));
}

// --- rows

void TwoLooks::fields(engine::Fields& f) {
    f("detachRoot_", detachRoot_);
    f("normalRoot_", normalRoot_);
}
void TwoLooks::show(bool isNobody) {
    if (detachRoot_) detachRoot_->setActive(isNobody);
    if (normalRoot_) normalRoot_->setActive(!isNobody);
}

static void refreshRow(const CatalogHolder::ElemInfo& info, TwoLooks& looks, FestaAdvLine* line) {
    looks.show(info.id == Hash());
    // A row with a line needs entries of this namespace's ElemInfo; for another kind the reference
    // cast throws std::bad_cast.
    if (line) line->refresh(dynamic_cast<const ElemInfo&>(info).FestaAdvLineDatas);
}

void ElemDtl::fields(engine::Fields& f) {
    CatalogHolder::ElemDtl::fields(f);
    looks_.fields(f);
    f("festaAdvLine_", festaAdvLine_);
}
void ElemDtl::refreshView() {
    CatalogHolder::ElemDtl::refreshView();
    if (Info()) refreshRow(*Info(), looks_, festaAdvLine_);
}
void ElemDtl::update(float dt) {
    CatalogHolder::ElemDtl::update(dt);
    if (festaAdvLine_) festaAdvLine_->update();
}

void ElemSmpl::fields(engine::Fields& f) {
    CatalogHolder::ElemSmpl::fields(f);
    looks_.fields(f);
    f("festaAdvLine_", festaAdvLine_);
}
void ElemSmpl::refreshView() {
    CatalogHolder::ElemSmpl::refreshView();
    if (Info()) refreshRow(*Info(), looks_, festaAdvLine_);
}
void ElemSmpl::update(float dt) {
    CatalogHolder::ElemSmpl::update(dt);
    if (festaAdvLine_) festaAdvLine_->update();
}

void ElemFld::fields(engine::Fields& f) {
    CatalogHolder::ElemFld::fields(f);
    looks_.fields(f);
}
void ElemFld::refreshView() {
    CatalogHolder::ElemFld::refreshView();
    if (Info()) looks_.show(Info()->id == Hash());
}

}
