/*
 * Fills the panel for one chosen hex and stacks the sections that apply to it. setup() hands over
 * the texture manager and the button actions and has to come before the first show(). show()
 * stores the hex, places the sections from top to bottom, sets the height and then lets its
 * helpers fill in keys, rewards and resources. hex_ is the shared state: the helpers read it
 * without a check, so they may only run while it is set, and hide() clears it.
 */
#include "screens/frontier/HexDetail.h"
#include "base/Format.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include "screens/frontier/BuffWin.h"
#include "screens/frontier/HexParts.h"
#include "screens/frontier/Shared.h"
#include "screens/home/analyze/AnalyzeButton.h"
#include "screens/quest/RewardWebView.h"
#include "screens/quest/briefing/AreaHolder.h"
#include "tables/quest/Stage_Data_TableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"
#include "user/UserStatus.h"

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

COMPONENT(HexDetail)

void HexDetail::fields(engine::Fields& f) {
    f("anim_", anim_);
    f("name_", name_);
    f("desc_", desc_);
    f("level_", level_);
    f("goLabel_", goLabel_);
    f("areaRoot_", areaRoot_);
    f("keyRoot_", keyRoot_);
    f("rewardRoot_", rewardRoot_);
    f("storyRoot_", storyRoot_);
    f("clearBuffs_", clearBuffs_);
    f("buffsHere_", buffsHere_);
    f("headHeight_", headHeight_);
    f("footHeight_", footHeight_);
    f("rewards_", rewards_);
    f("keys_", keys_);
    f("areaIcon_", areaIcon_);
    f("areaContent_", areaContent_);
    f("tickets_", tickets_);
    f("gold_", gold_);
    f("analyzeBtn_", analyzeBtn_);
    f("goButton_", goButton_);
    f("dropsButton_", dropsButton_);
    f("skipButton_", skipButton_);
    f("closeButton_", closeButton_);
}

// Call it once: the handlers are added to the buttons, so a second call would make each press act
// twice.
void HexDetail::setup(TexClusterForImage::ManagerRoot* texManager, Ways ways) {
    texManager_ = texManager;
    goButton_->onClick.add(std::move(ways.go));
    // Reads whyNot_ at the press, not now, so the toast gives the reason that the latest show()
    // has stored.
    goButton_->OnClickDisabled.add([this] { toast(whyNot_); });
    skipButton_->onClick.add(std::move(ways.skip));
    skipButton_->OnClickDisabled.add(
        [] { toast(Configs::getMessageStr("P_QUESTTOP_MSG_FRONTIER_TOAST_DONT_HEX_SKIP")); });
    closeButton_->onClick.add(std::move(ways.close));
    dropsButton_->onClick.add([this] {
        if (hex_) RewardWebView::open(mapId_, hex_->number); // else the panel is on its way out
    });
    analyzeBtn_->setOnWindowClose([this] {
        // The window may close after hide(), when there is no hex whose costs could be shown.
        if (hex_) showResources();
    });
}

// hex() is null from here on, even while the animator still takes the panel away.
void HexDetail::hide() {
    hex_ = nullptr;
    anim_->setFlag("Visible", false);
}

static std::string releaseText(int64_t at) {
    const base::DateTime time = Timer::Statics::uts2JPTime(at);
    // The message's placeholders have to follow this order: month, day, hour, minute.
    return base::format(Configs::getMessageStr("P_QUESTTOP_MSG_FRONTIER_HEX_RELEASE_AT"), time.month(), time.day(),
                        time.hour(), time.minute());
}

// The hex must not be null and needs its buffs, which are read for the level even if it is shut.
void HexDetail::show(const HexPtr& hex, const MapData& map) {
    // Must come before hex_ is replaced: a hex that is still set means that the panel is open
    // already and only changes its content.
    if (hex_) anim_->setTrigger("ReVisible");
    hex_ = hex;
    mapId_ = map.mapId;
    anim_->setFlag("Visible", true);
    name_->setText(hex->name);
    desc_->setText(hex->isTimed ? releaseText(hex->releaseAt) : hex->desc);
    // Buffs shift the level, but never below 1: level 5 with a shift of -7 would give -2 and is
    // shown as 1. Whether a level is shown at all depends on the hex's own level, not on this sum.
    const int level = std::max(1, hex->level + hex->buffs->enemyLevels());
    level_->setText(hex->level > 0 && !hex->isTimed
                        ? base::format(Configs::getMessageStr("P_QUESTTOP_MSG_FRONTIER_LEVEL"), level)
                        : "");

    float top = headHeight_;
    // Puts a section at the running offset and moves the offset on by its height; a hidden one
    // takes no room. With a head of 138 and a first section 100 high, the next one stands at -238.
    // The calls that fill a section are arguments here, so they have run before its size is read.
    const auto place = [&top](engine::RectTransform* section, bool isThere) {
        section->object()->setActive(isThere);
        if (!isThere) return;
        section->setAnchoredPosition({section->anchoredPosition().x, -top});
        top += section->size().y;
    };
    // A shut hex hides its rewards, buffs and story. The buff sections aren't even filled then,
    // because && stops before their show().
    const bool isShut = hex->isTimed || hex->isGuarded;
    // Doesn't ask isShut, so a hex that still wants keys already shows whom one meets there.
    place(areaRoot_.get(), showAreas(map));
    place(keyRoot_.get(), hex->isGuarded && !hex->isTimed);
    place(rewardRoot_.get(), !isShut && (hex->isBattle || !hex->scenario.empty() || !hex->rewards.empty()));
    place(clearBuffs_->rectTransform(), !isShut && clearBuffs_->show(hex->clearBuffs, true));
    place(buffsHere_->rectTransform(), !isShut && buffsHere_->show(hex->buffs, false));
    place(storyRoot_.get(), !isShut && !hex->scenario.empty());
    // Only now has top passed all visible sections, so the height can't be set any earlier.
    rectTransform()->setHeight(top + footHeight_);

    showKeys(map);
    showRewards();
    showResources();
    // A timed hex gives its opening time as the reason, even if keys are missing too, since time
    // alone blocks the button.
    whyNot_ = hex->isTimed ? releaseText(hex->releaseAt)
                           : Configs::getMessageStr("P_QUESTTOP_MSG_FRONTIER_TOAST_NOT_ENOUGH_KEY");
    goLabel_->setText(Configs::getMessageStr(hex->isGuarded ? "P_QUESTTOP_MSG_FRONTIER_HEXDETAIL_UNLOCK_BTN"
                                                            : "P_QUESTTOP_MSG_FRONTIER_HEXDETAIL_SUBMIT_BTN"));
    skipButton_->setInteractable(!isShut && hex->canSkip && !hex->isClear());
}

// The slots are fixed: those left over are shown with an empty reward, and rewards beyond the last
// slot don't appear.
void HexDetail::showRewards() {
    for (size_t i = 0; i < rewards_.size(); i++)
        if (i < hex_->rewards.size())
            rewards_[i]->show(texManager_, hex_->rewards[i], hex_->rewardCounts[i], hex_->isClear());
        else
            rewards_[i]->show(texManager_, {}, 0, false);
    dropsButton_->object()->setActive(hex_->isBattle);
    // A battle that doesn't tell its drops keeps the button in sight but disabled.
    dropsButton_->setInteractable(hex_->tellsDrops);
}

// What skipping takes.
void HexDetail::showResources() {
    constexpr base::Hash ticket = base::hashName("ticket_012_01");
    const auto status = UserStatus::Instance();
    tickets_->reset(status->getResourceCount(ticket), hex_->skipTickets, ticket);
    gold_->reset(status->resource.Gold(), hex_->skipCost, ResourceLine::Mode::Gold);
}

// Who hasn't won yet doesn't know every boss.
bool HexDetail::showAreas(const MapData& map) {
    using StoryBriefing::AreaHolder::ElemInfo;
    using PlayStatus = StoryBriefing::OpenParam::PlayStatus;
    // Stays empty for a timed hex or one without a battle, which hides the whole section.
    std::vector<ElemInfo::BossInfo> seen;
    if (hex_->isBattle && !hex_->isTimed) {
        const Frontier_HexTableAccessor hexes(map.mapId + "_hex");
        const std::string key = std::to_string(hex_->number), stage = hexes.getQuestId(key);
        for (int area = 0; area < map.questType->StgTbl()->getAreaNum(stage); area++) {
            const ElemInfo info({.questType = map.questType,
                                 .playStatus = hex_->isClear() ? PlayStatus::Clear : PlayStatus::New,
                                 .areaNo = area,
                                 .stageId = base::hashName(stage),
                                 .areaEAId = hexes.getZakoAttr(key),
                                 .bossEAId = hexes.getBossAttr(key),
                                 .isOnMap = true});
            // The area's own picture goes before its bosses, so a stage with 2 areas and a boss in
            // each fills 4 places.
            seen.push_back({info.mapSpName, info.mapWeakAttr});
            seen.insert(seen.end(), info.bossList.begin(), info.bossList.end());
        }
    }
    // Icons are kept for later hexes and only added when there are too few, so each is set up
    // once. If 5 exist and 2 are needed, the other 3 are switched off below.
    while (areas_.size() < seen.size()) {
        areas_.emplace_back(engine::instantiate(areaIcon_.get(), areaContent_.get()));
        areas_.back()->setup(texManager_);
    }
    constexpr float column = 92;
    areaContent_->setWidth(column * float(seen.size()));
    // Scrolls back to the beginning, as the last hex may have left the list elsewhere.
    areaContent_->setAnchoredPosition({0, 0});
    for (size_t i = 0; i < areas_.size(); i++) {
        areas_[i]->object()->setActive(i < seen.size());
        if (i < seen.size()) areas_[i]->reset(seen[i].spName, 0, seen[i].weakAttr, nullptr);
    }
    return !seen.empty();
}

// Also decides whether the main button can be pressed, so it has to run for hexes without a guard
// too.
void HexDetail::showKeys(const MapData& map) {
    const bool isGuarded = hex_->isGuarded && !hex_->isTimed;
    bool hasAll = true;
    for (size_t key = 0; key < keys_.size(); key++) {
        // An unguarded hex, or a colour missing from its list, needs 0, which hides the slot and
        // can't fail the check.
        const int need = isGuarded && key < hex_->needKeys.size() ? hex_->needKeys[key] : 0;
        const int64_t owned = key < map.keys.size() ? map.keys[key] : 0;
        // One colour that falls short is enough: needs of 2, 0, 1 against 2, 5, 0 owned fail at
        // the third.
        hasAll = hasAll && owned >= need;
        keys_[key]->object()->setActive(need > 0);
        if (need > 0) keys_[key]->show(map.id(), key, std::to_string(owned) + " / " + std::to_string(need));
    }
    goButton_->setInteractable(!hex_->isTimed && hasAll);
}

}
