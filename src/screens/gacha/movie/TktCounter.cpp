/*
 * Counts the extras of all prizes by icon, one tick at a time, and lights up the extra that a tick
 * stands for. Body::setup groups the extras into lines and makes an Elem for each; a clip event
 * then plays the elements one after another, and a tick puts the next extra of its line into the
 * static counted_g. The result list looks its extras up with isCounted and passes those found to
 * TktFlash, which fades the icon in and darkens the backdrop. Since counted_g is shared, setting
 * up a new counter wipes what the last one counted.
 */
#include "screens/gacha/movie/TktCounter.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/ParticleSystem.h"
#include "math/Statics.h"
#include "sound/Player.h"
#include "ui/UIImageEx.h"
#include "ui/marks/ResourceIcon.h"
#include "ui/text/NumericText.h"

namespace Pages::Frame::GachaTop::SubPages::Movie {

using base::Hash;
using Diagnostics::Error;

namespace TktCounter {

COMPONENT(Elem)
COMPONENT(Body)
COMPONENT(Handler)

// --- one kind

void Elem::fields(engine::Fields& f) {
    f("mainAnim_", mainAnim_, "Idle; Amount#: Count(_AnimEv_CntTktShown)");
    f("resIcon_", resIcon_);
    f("amtLbl_", amtLbl_);
    f.operation<&Elem::_AnimEv_CntTktShown>("_AnimEv_CntTktShown", this);
}

void Elem::setup(Hash catId, int amount, std::function<void(int)> onChangeAmount) {
    if (isInit_) Error::warn("already initialized");
    isInit_ = true;
    amount_ = amount;
    onChangeAmount_ = std::move(onChangeAmount);
    resIcon_->reset(catId);
    AnimCurAmount = 0;
}

void Elem::play() {
    if (!isInit_) return Error::warn("");
    // Only hands the number to the animator. The ticks come back through _AnimEv_CntTktShown, and
    // after amount_ of them IsEnded lets Body start the next kind.
    mainAnim_->setInteger("Amount", amount_);
}

void Elem::_AnimEv_CntTktShown() {
    Sound::Player::playSE("p_gacha_ticket_count");
    AnimCurAmount++;
    amtLbl_->setValue(AnimCurAmount);
    onChangeAmount_(AnimCurAmount);
}

// --- all kinds

void Body::fields(engine::Fields& f) {
    f("mainAnim_", mainAnim_, "Panel; IconLocation#:; _AnimEv_BeginShowTkt");
    f("elemTemplate_", elemTemplate_);
    f("elemLoc_", elemLoc_, 4);
    f.operation<&Body::_AnimEv_BeginShowTkt>("_AnimEv_BeginShowTkt", this);
}

// What has the same icon is counted together.
Body::Lines Body::linesOf(const std::vector<ResultInfo>& results) {
    using Icon = Common::ResourceIcon::Body;
    Lines lines;
    for (const ResultInfo& result : results) {
        int subIdx = 0;
        for (const GachaManager::CatData& item : result.prizeInfo.subCats) {
            if (item.cate == CatalogTableAccessor::Category::Character) continue;
            const Icon::IconData icon = Icon::getIconData(item.cId);
            if (!icon.isSpecial && icon.iconName.empty()) {
                Error::stop("invalid res icon: catId=" + std::to_string(item.cId.value) + " | " +
                            Singleton<CatalogTableAccessor>::Instance()->getKeyFromHash(item.cId));
                continue;
            }
            // Special icons are told apart by item id, others by icon name: two items with the
            // same icon name share a line and count as 2, while two different special items get a
            // line each.
            const uint32_t kind = icon.isSpecial ? item.cId.value : base::hashName(icon.iconName).value;
            auto line = std::ranges::find(lines, kind, &Line::kind);
            // New lines go to the end, so kinds stand in the order in which they first appear.
            if (line == lines.end()) line = lines.insert(line, {{}, item.cId, kind});
            line->infos.emplace_back(&result, subIdx++);
        }
    }
    return lines;
}

void Body::setup(const std::vector<ResultInfo>& results) {
    if (isInit_) Error::warn("already initialized");
    isInit_ = true;
    // The list is static and would otherwise still hold what an earlier counter put in.
    counted_g.clear();
    lines_ = linesOf(results);
    if (lines_.size() > elemLoc_.size()) {
        Error::warn("more kinds came with the prizes than the counter has places");
        // Kinds past the last place are dropped: of five kinds with four places the fifth gets no
        // Elem, so its extras are never counted or lit.
        lines_.resize(elemLoc_.size());
    }
    for (size_t i = 0; i < lines_.size(); i++) {
        Elem* elem = engine::instantiate(elemTemplate_.get(), elemLoc_[i].get());
        elem->object()->setActive(true);
        // The callback finds its line by index, so lines_ must keep its size and order from here
        // on.
        elem->setup(lines_[i].typicalCId, int(lines_[i].infos.size()), [this, i](int) {
            Line& line = lines_[i];
            // The first tick marks infos[0], the second infos[1]; ticks beyond the list mark
            // nothing.
            if (line.counter < line.infos.size()) counted_g.push_back(line.infos[line.counter]);
            line.counter++;
        });
        elems_.push_back(elem);
    }
    mainAnim_->setFlag("Visible", !lines_.empty());
    mainAnim_->setInteger("IconLocation", int(lines_.size()));
}

bool Body::isCounted(const ResultInfo& result, int subIdx) {
    // Matches by address: the result must be the very element of the vector given to setup, as a
    // copy isn't found.
    return std::ranges::count(counted_g, std::pair<const ResultInfo*, int>(&result, subIdx));
}

void Body::_AnimEv_BeginShowTkt() {
    engine::Stream<engine::Unit> all = engine::unit();
    for (const auto& elem : elems_)
        all = all.then([elem] {
            elem->play();
            // An element that is gone counts as ended, so the chain doesn't wait for it forever.
            return engine::untilTrue([elem] { return !elem || elem->IsEnded(); });
        });
    all.bindTo(*this).subscribe();
}

void Handler::fields(engine::Fields& f) { f("template_", template_); }
void Handler::setup(const std::vector<ResultInfo>& results) {
    body_ = engine::instantiate(template_.get(), transform());
    body_->object()->setActive(true);
    body_->setup(results);
}

}

namespace TktFlash {

COMPONENT(BackBlack)
COMPONENT(Body)
COMPONENT(Handler)

void BackBlack::fields(engine::Fields& f) {
    f("img_", img_);
    f("maxAlpha_", maxAlpha_);
    f("fadeCurve_", fadeCurve_);
    f("alphaHL_", alphaHL_);
}

void BackBlack::eachUpdate() {
    const float dt = Timer::Statics::fixedDeltaT(2, false);
    // The time starts at 1000, far past the end of the default curve at 0.5, so the backdrop stays
    // clear until tryShow sets it to 0.
    animTime_ += dt;
    const float target = fadeCurve_.evaluate(animTime_) * maxAlpha_;
    // The rate is the share of the gap that is left after dt. With a half-life of 0.1, a target of
    // 0.5 and an alpha of 0, a step of 0.1 leaves half the gap and gives 0.25.
    const float alpha = target + (img_->colour().a - target) * PMath::Statics::calcRateByHalfLife(alphaHL_, dt);
    img_->object()->setActive(alpha > 0.01f);
    img_->setColour({0, 0, 0, alpha});
}

void Body::fields(engine::Fields& f) {
    f("mainAnim_", mainAnim_, "Hidden; FadeIn(_AnimEv_PlayParticle@0.1) > Idle*; 6 layers");
    f("tktIcon_", tktIcon_, 5);
    f("particles_", particles_, 0);
    f.operation<&Body::_AnimEv_PlayParticle>("_AnimEv_PlayParticle", this);
}

void Body::show(Hash ticketId, int idx, bool isImmediate) {
    if (idx < 0 || idx >= int(visMap_.size()) || idx >= int(tktIcon_.size())) return;
    // A ticket that is already lit only gets its icon set again, so calling this repeatedly
    // doesn't restart the fade.
    if (isImmediate || !visMap_[size_t(idx)]) {
        const char* state = isImmediate ? "Idle" : "FadeIn";
        mainAnim_->update(0);
        mainAnim_->play(state, 0, 0);
        mainAnim_->play(state, idx + 1, 0);
        mainAnim_->update(0);
        if (isImmediate)
            for (const auto& particle : particles_) particle->stop();
        else
            BackBlack::tryShow();
    }
    tktIcon_[size_t(idx)]->reset(ticketId);
    visMap_[size_t(idx)] = true;
}

void Body::hide(int idx) {
    if (idx < 0 || idx >= int(visMap_.size())) return;
    mainAnim_->play("Hidden", 0);
    mainAnim_->play("Hidden", idx + 1);
    visMap_[size_t(idx)] = false;
}

void Body::hideAll() {
    // Layer 0 is shared and index i plays on layer i + 1, so five flags need layers 0 to 5, or
    // fewer if the animator has fewer.
    for (int layer = 0; layer < std::min(mainAnim_->layerCount(), int(visMap_.size()) + 1); layer++)
        mainAnim_->play("Hidden", layer);
    visMap_.fill(false);
}

void Body::_AnimEv_PlayParticle() {
    for (const auto& particle : particles_) particle->play();
}

void Handler::fields(engine::Fields& f) { f("template_", template_); }
void Handler::show(Hash ticketId, int idx, bool isImmediate) {
    if (!body_) {
        body_ = engine::instantiate(template_.get(), transform());
        body_->object()->setActive(true);
    }
    body_->show(ticketId, idx, isImmediate);
}
void Handler::hide(int idx) {
    if (body_) body_->hide(idx);
}
void Handler::hideAll() {
    if (body_) body_->hideAll();
}

}

}
