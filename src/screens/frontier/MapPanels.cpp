/*
 * Drives the panel above the map from the map's data, and lets a hint line change its text only
 * out of sight. MapHead::reset() fills the panel for a new map; later calls renew single parts,
 * and tellKeys() and fillBonus() show gains by starting from the amounts before them. Whether the
 * hint may be seen hangs on two flags, hidesHint_ and makesRoom_, which hideHint() joins. setup()
 * adds click handlers rather than replacing them, so it is to run once.
 */
#include "screens/frontier/MapPanels.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "engine/Routine.h"
#include "engine/animation/Animator.h"
#include "screens/frontier/AccumGauge.h"
#include "screens/frontier/KeyRing.h"
#include "screens/frontier/Shared.h"
#include "sound/Player.h"
#include "tables/frontier/FroMessageTableAccessor.h"
#include "tables/frontier/Frontier_MapTableAccessor.h"
#include "ui/controls/UIFlipButton.h"
#include "ui/text/UITextEx.h"

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

COMPONENT(HintBar)
COMPONENT(MapHead)

void HintBar::fields(engine::Fields& f) {
    f("anim_", anim_);
    f("desc_", desc_);
}

void HintBar::eachUpdate() {
    // When B follows A, the flag falls first; once the animator is in Hidden, B is written and the
    // flag rises in the same update. An empty text hides the bar and leaves shown_ as it was.
    const bool isWanted = visible && !wanted_.empty();
    if (isWanted && wanted_ != shown_ && anim_->current().is(engine::NameId("Hidden"))) {
        shown_ = wanted_;
        desc_->setText(shown_);
    }
    anim_->setFlag("Visible", isWanted && wanted_ == shown_);
}

void MapHead::fields(engine::Fields& f) {
    f("name_", name_);
    f("progress_", progress_);
    f("bonusRoot_", bonusRoot_);
    f("anim_", anim_);
    f("fxFadeIn_", fxFadeIn_);
    f("flashAnim_", flashAnim_);
    f("nextAnim_", nextAnim_);
    f("hint_", hint_);
    f("keys_", keys_);
    f("takenKeys_", takenKeys_);
    f("nextButton_", nextButton_);
    f("infoButton_", infoButton_);
    f("gauge_", gauge_);
    f("reachedWin_", reachedWin_);
    f("nextMapBtnOfs_", nextMapBtnOfs_);
}

void MapHead::setup(std::function<void()> onNext, std::function<void()> onInfo) {
    nextButton_->onClick.add(std::move(onNext));
    nextButton_->OnClickDisabled.add([] { toast(Configs::getMessageStr("P_QUESTTOP_MSG_FRONTIER_NEXT_BTN_DISABLE")); });
    infoButton_->onClick.add(std::move(onInfo));
}

void MapHead::reset(const MapData& map) {
    const auto maps = Singleton<Frontier_MapTableAccessor>::Instance();
    name_->setText(Singleton<FroMessageTableAccessor>::Instance()->getMessage(maps->getName(map.id()), map.id()));
    const bool hasNext = !maps->getIsFinalMap(map.id());
    nextButton_->object()->setActive(hasNext);
    gauge_->rectTransform()->setAnchoredPosition({0, hasNext ? nextMapBtnOfs_ : 0});
    // Set directly, not through enableNext(), so a map that is already clear doesn't play the
    // enabling animation.
    nextButton_->setInteractable(map.isClear());
    // Cleared before showProgress(), which applies it again. makesRoom_ stays as it is.
    hidesHint_ = false;
    showProgress(map);
    keys_->reset(map.id());
    showKeys(map);
    showBonus(map);
}

void MapHead::appear(bool visible) {
    anim_->setFlag("Visible", visible);
    fxFadeIn_->setFlag("Visible", visible); // once each time
}
void MapHead::flash() { flashAnim_->setTrigger("CamFx_Flash"); }

void MapHead::enableNext(bool on) {
    // Asked before the button changes, so repeated calls with true play it once.
    if (on && !nextButton_->isInteractable()) nextAnim_->setTrigger("Enable_Begin");
    nextButton_->setInteractable(on);
}

void MapHead::hideHint(bool hidden) {
    hidesHint_ = hidden;
    hint_->visible = !hidden && !makesRoom_;
}

void MapHead::makeRoom(bool isNeeded) {
    makesRoom_ = isNeeded;
    // Passes the stored wish back in, so that making room doesn't overwrite it.
    hideHint(hidesHint_);
}

void MapHead::showProgress(const MapData& map) {
    const auto maps = Singleton<Frontier_MapTableAccessor>::Instance();
    const auto cleared = std::ranges::count_if(map.hexes, [](const HexPtr& hex) { return hex->isClear(); });
    const bool tellsAll = maps->getShowTotalHexNum(map.id()) || map.isComplete();
    progress_->setText(base::format(Configs::getMessageStr("P_QUESTTOP_MSG_FRONTIER_PROGRESS"), cleared,
                                    tellsAll ? std::to_string(map.hexes.size())
                                             : Configs::getMessageStr("P_QUESTTOP_MSG_FRONTIER_RESEARCHED_HIDDEN")));
    // Completeness comes first, so a map that is both clear and complete gets the hint for
    // complete ones.
    const std::string hint = map.isComplete() ? maps->getHintMesIdComplete(map.id())
                             : map.isClear()  ? maps->getHintMesIdClear(map.id())
                                              : maps->getHintMesIdFirst(map.id());
    hint_->show(hint.empty() ? "" : Configs::getMessageStr(hint));
    hideHint(hidesHint_);
}

// --- keys

void MapHead::showKeys(const MapData& map) { keys_->show(map.keys, false); }

// The arguments are copies because the routine goes on after waiting, when the caller's own may be
// gone.
engine::Routine MapHead::tellKeys(base::Hash map, std::vector<int64_t> owned) {
    std::vector<int64_t> more;
    // Must be worked out before show() replaces the counts: with {2, 0} shown and {3} owned it
    // gives {1, 0}, as a missing count is 0.
    for (size_t key = 0; key < keys_->count(); key++)
        more.push_back((key < owned.size() ? owned[key] : 0) - keys_->shown(key));
    keys_->show(owned, true);
    ::Sound::Player::playSE("p_fro_taken_key_popup");
    for (size_t key = 0; key < more.size(); key++) {
        if (more[key] == 0) continue;
        takenKeys_->show(map, key, more[key]);
        co_await engine::seconds(0.1);
    }
}

// --- the gauge

void MapHead::showBonus(const MapData& map) {
    const bool hasBonus = map.bonus && map.bonus.NeedPoint() > 0;
    bonusRoot_->setActive(hasBonus);
    if (hasBonus) gauge_->refresh(map.bonus.CurrentPoint(), map.bonus.NeedPoint());
}

void MapHead::fillBonus(const MapData& map, const engine::Camera& eye, engine::Vector3 from) {
    showBonus(map);
    const int64_t added = map.bonus && map.bonus.Addition() ? map.bonus.Addition().AdditionalPoint() : 0;
    if (added == 0 || map.bonus.NeedPoint() <= 0) return;
    // The points already hold what was added: with 30 now and 10 added, the gauge goes back to 20
    // and rises by 10. Without an addition it stays at the 30 that showBonus() has set.
    gauge_->refresh(map.bonus.CurrentPoint() - added, map.bonus.NeedPoint());
    gauge_->rise(added, AccumGauge::Source{eye, from});
}

}
