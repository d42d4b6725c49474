/*
 * Shows the banner of the entry it is given and, for gachas in Normal mode, the rank gauge next to
 * it. setEntryInfo() finds the banner's name and setEntryInfoCore() applies it; unless told to act
 * at once, both leave early if nothing has changed. An empty name means hidden. setup() must come
 * first, since it readies the banner and the gauge and notes their places.
 */
#include "screens/gacha/Header.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "tables/gacha/Gacha_ExchangeTableAccessor.h"
#include "tables/gacha/Gacha_GroupTableAccessor.h"
#include "tables/gacha/Gacha_Group_PackTableAccessor.h"

namespace Pages::Frame::GachaTop::Header {

COMPONENT(Root)

using GachaInfo = GachaManager::GachaInfo;

constexpr float OutOfSight = 1000;

void Root::fields(engine::Fields& f) {
    f("anim_", anim_, "Panel");
    f("banner_", banner_);
    f("rankGauge_", rankGauge_);
    f("bnrPosRoot_", bnrPosRoot_);
    f("rgPosRoot_", rgPosRoot_);
}

void Root::setup(std::shared_ptr<GachaManager> gachaMngr, TexClusterForImage::ManagerRoot* texMngr) {
    if (IsInitialized()) return Diagnostics::Error::stop("");
    texMngr_ = texMngr;
    banner_->setup(texMngr);
    rankGauge_->setup(texMngr, std::move(gachaMngr));
    // The layout's own places are kept, because setEntryInfoCore() overwrites them for an entry
    // without the gauge.
    bnrPosWithRG_ = bnrPosRoot_->anchoredPosition().x;
    rgPosWithRG_ = rgPosRoot_->anchoredPosition().y;
}

static std::string bannerOf(const GachaManager::EntryInfo& entry) {
    const auto* gacha = dynamic_cast<const GachaInfo*>(&entry);
    if (!gacha) return Singleton<Gacha_ExchangeTableAccessor>::Instance()->getBanner(entry.id);
    // A gacha in a pack shows the pack's inside banner instead of its own.
    return gacha->groupPackId != base::Hash()
               ? Singleton<Gacha_Group_PackTableAccessor>::Instance()->getBannerInside(gacha->groupPackId)
               : Singleton<Gacha_GroupTableAccessor>::Instance()->getBanner(gacha->id);
}

void Root::setEntryInfo(const GachaManager::EntryPtr& info, bool isImmediate) {
    // Reloaded lists hold new objects, so the same gacha passes this test and is stopped by its
    // banner name further on.
    if (!isImmediate && info == entryInfo_) return;
    entryInfo_ = info;
    const auto* gacha = dynamic_cast<const GachaInfo*>(info.get());
    setEntryInfoCore(info ? bannerOf(*info) : "", gacha && gacha->mode == GachaInfo::Mode::Normal, isImmediate);
}

void Root::setEntryInfoCore(const std::string& bannerName, bool withRankGauge, bool isImmediate) {
    if (!isImmediate && bannerName == bannerName_) return;
    // Stored first, because Visible() reads it.
    bannerName_ = bannerName;
    anim_->setFlag("Visible", Visible());
    // The old image is left in place for the animation to hide.
    if (!Visible()) {
        if (isImmediate) anim_->play("Hidden", 0, 0);
        return;
    }
    banner_->load(bannerName, bannerName);
    if (withRankGauge) rankGauge_->refresh();
    anim_->play(isImmediate ? "Idle" : "FadeIn", 0, 0);
    // Without the gauge the banner moves to x 0, and the gauge is pushed to y 1000 rather than
    // switched off.
    bnrPosRoot_->setAnchoredPosition({withRankGauge ? bnrPosWithRG_ : 0, bnrPosRoot_->anchoredPosition().y});
    rgPosRoot_->setAnchoredPosition({rgPosRoot_->anchoredPosition().x, withRankGauge ? rgPosWithRG_ : OutOfSight});
}

void Root::update(float dt) {
    if (!IsInitialized()) return Diagnostics::Error::stop("");
    rankGauge_->updateAnimation(dt);
}

}
