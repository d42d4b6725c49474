#include "screens/frontier/MapPanels.h"
#include "app/Game.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "core/TimerStatics.h"
#include "engine/Animator.h"
#include "engine/Image.h"
#include "engine/Routine.h"
#include "engine/Time.h"
#include "platform/WebViewManager.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/catalog/ScrollHolders.h"
#include "screens/frontier/HexGround.h"
#include "screens/frontier/Shared.h"
#include "screens/quest/RewardWebView.h"
#include "screens/quest/briefing/AreaHolder.h"
#include "tables/FroMessageTableAccessor.h"
#include "tables/Frontier_MapTableAccessor.h"
#include "tables/Stage_Data_TableAccessor.h"
#include "ui/GaugeBar.h"
#include "ui/RectTransTransformer.h"
#include "ui/UIFlipButton.h"
#include "ui/UITextEx.h"
#include <cmath>

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

COMPONENT(RewardIcon)
COMPONENT(KeyCount)
COMPONENT(HexDetail)
COMPONENT(MapHead)

using base::Hash;

// --- small things

void RewardIcon::fields(engine::Fields& f) {
    f("icon_", icon_);
    f("got_", got_);
    f("button_", button_);
}

void RewardIcon::show(TexClusterForImage::ManagerRoot* texManager, Hash id, int64_t count, bool isGot) {
    object()->setActive(id != Hash());
    if (id == Hash()) return;
    id_ = id;
    got_->setActive(isGot);
    if (!icon_->IsInitialized()) {
        icon_->setup(texManager);
        button_->onClick.add([this, texManager] {
            Common::CatalogHolder::ScrollHoldersRoot::showElemDetailWin(
                texManager, std::make_shared<Common::CatalogHolder::ElemInfo>(id_));
        });
    }
    icon_->load(id, count);
}

void KeyCount::fields(engine::Fields& f) {
    f("gem_", gem_);
    f("count_", count_);
    f("more_", more_);
    f("anim_", anim_);
}

void KeyCount::show(size_t key, const std::string& text) {
    object()->setActive(true);
    gem_->setColour(HexGround::colourOfKey(key));
    count_->setText(text);
}

void KeyCount::rise(int64_t by) {
    more_->setText((by > 0 ? "+" : "") + std::to_string(by));
    anim_->setTrigger("Got");
}

// --- the chosen hex

void HexDetail::fields(engine::Fields& f) {
    f("anim_", anim_);
    f("name_", name_);
    f("desc_", desc_);
    f("level_", level_);
    f("buffs_", buffs_);
    f("goLabel_", goLabel_);
    f("rewards_", rewards_);
    f("keys_", keys_);
    f("areas_", areas_);
    f("goButton_", goButton_);
    f("dropsButton_", dropsButton_);
    f("skipButton_", skipButton_);
    f("closeButton_", closeButton_);
}

void HexDetail::setup(TexClusterForImage::ManagerRoot* texManager, Ways ways) {
    texManager_ = texManager;
    for (const auto& icon : areas_) icon->setup(texManager);
    goButton_->onClick.add(std::move(ways.go));
    goButton_->OnClickDisabled.add([this] { toast(whyNot_); });
    skipButton_->onClick.add(std::move(ways.skip));
    skipButton_->OnClickDisabled.add([] { toast(text("TOAST_DONT_HEX_SKIP")); });
    closeButton_->onClick.add(std::move(ways.close));
    dropsButton_->onClick.add([this] { RewardWebView::open(mapId_, hex_->number); });
}

void HexDetail::hide() {
    hex_ = nullptr;
    anim_->setFlag("Visible", false);
}

static std::string releaseText(int64_t at) {
    const base::DateTime time = Timer::Statics::uts2JPTime(at);
    return base::format(text("HEX_RELEASE_AT"), time.month(), time.day(), time.hour(), time.minute());
}

static std::string effectsOf(const BuffData& buffs, const std::string& heading) {
    std::string lines;
    for (const auto& effect : buffs.effects()) lines += "\n" + effect.name();
    return lines.empty() ? "" : base::format(text(heading), buffs.reach()) + lines + "\n";
}

void HexDetail::show(const HexPtr& hex, const MapData& map) {
    if (hex_) anim_->setTrigger("ReVisible");
    hex_ = hex;
    anim_->setFlag("Visible", true);
    const bool isShut = hex->isTimed || hex->isGuarded;
    name_->setText(hex->name);
    desc_->setText(hex->isTimed ? releaseText(hex->releaseAt) : hex->desc);
    const int level = std::max(1, hex->level + hex->buffs->enemyLevels());
    level_->setText(hex->level > 0 && !hex->isTimed ? base::format(text("LEVEL"), level) : "");
    buffs_->setText(isShut ? ""
                           : effectsOf(*hex->buffs, "BUFFS_HERE") + effectsOf(*hex->clearBuffs, "BUFFS_OF_CLEARING"));
    for (size_t i = 0; i < rewards_.size(); i++)
        if (!isShut && i < hex->rewards.size())
            rewards_[i]->show(texManager_, hex->rewards[i], hex->rewardCounts[i], hex->isClear());
        else
            rewards_[i]->show(texManager_, {}, 0, false);
    mapId_ = map.mapId;
    dropsButton_->object()->setActive(hex->isBattle && !isShut);
    dropsButton_->setInteractable(hex->tellsDrops);
    showKeys(map);
    showAreas(map);
    whyNot_ = hex->isTimed ? releaseText(hex->releaseAt) : text("TOAST_NOT_ENOUGH_KEY");
    goLabel_->setText(text(hex->isGuarded ? "HEXDETAIL_UNLOCK_BTN" : "HEXDETAIL_SUBMIT_BTN"));
    skipButton_->setInteractable(!isShut && hex->canSkip && !hex->isClear());
}

// Who hasn't won yet doesn't know every boss.
void HexDetail::showAreas(const MapData& map) {
    using StoryBriefing::AreaHolder::ElemInfo;
    using PlayStatus = StoryBriefing::OpenParam::PlayStatus;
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
                                 .bossEAId = hexes.getBossAttr(key)});
            seen.push_back({info.mapSpName, info.mapWeakAttr});
            seen.insert(seen.end(), info.bossList.begin(), info.bossList.end());
        }
    }
    for (size_t i = 0; i < areas_.size(); i++) {
        areas_[i]->object()->setActive(i < seen.size());
        if (i < seen.size()) areas_[i]->reset(seen[i].spName, 0, seen[i].weakAttr, nullptr);
    }
}

void HexDetail::showKeys(const MapData& map) {
    const bool isGuarded = hex_->isGuarded && !hex_->isTimed;
    bool hasAll = true;
    for (size_t key = 0; key < keys_.size(); key++) {
        const int need = isGuarded && key < hex_->needKeys.size() ? hex_->needKeys[key] : 0;
        const int64_t owned = key < map.keys.size() ? map.keys[key] : 0;
        hasAll = hasAll && owned >= need;
        keys_[key]->object()->setActive(need > 0);
        if (need > 0) keys_[key]->show(key, std::to_string(owned) + " / " + std::to_string(need));
    }
    goButton_->setInteractable(!hex_->isTimed && hasAll);
}

// --- above the map

void MapHead::fields(engine::Fields& f) {
    f("name_", name_);
    f("progress_", progress_);
    f("hint_", hint_);
    f("percent_", percent_);
    f("news_", news_);
    f("hintRoot_", hintRoot_);
    f("bonusRoot_", bonusRoot_);
    f("spark_", spark_);
    f("newsAnim_", newsAnim_);
    f("keys_", keys_);
    f("nextButton_", nextButton_);
    f("infoButton_", infoButton_);
    f("bonusButton_", bonusButton_);
    f("gauge_", gauge_);
}

void MapHead::setup(std::function<void()> onNext, std::function<void()> onInfo) {
    nextButton_->onClick.add(std::move(onNext));
    nextButton_->OnClickDisabled.add([] { toast(text("NEXT_BTN_DISABLE")); });
    infoButton_->onClick.add(std::move(onInfo));
    bonusButton_->onClick.add([] { WebView::Manager::create("fro_accum", nullptr); });
}

void MapHead::reset(const MapData& map) {
    const auto maps = Singleton<Frontier_MapTableAccessor>::Instance();
    name_->setText(Singleton<FroMessageTableAccessor>::Instance()->getMessage(maps->getName(map.id()), map.id()));
    nextButton_->object()->setActive(!maps->getIsFinalMap(map.id()));
    enableNext(map.isClear());
    shownKeys_ = map.keys;
    hidesHint_ = false;
    showProgress(map);
    showKeys(map);
    showBonus(map);
    shownFill_ = filled_;
}

void MapHead::enableNext(bool on) { nextButton_->setInteractable(on); }

void MapHead::hideHint(bool hidden) {
    hidesHint_ = hidden;
    hintRoot_->setActive(!hidden && !makesRoom_ && !hint_->text().empty());
}

void MapHead::makeRoom(bool isNeeded) {
    makesRoom_ = isNeeded;
    hideHint(hidesHint_);
}

void MapHead::showProgress(const MapData& map) {
    const auto maps = Singleton<Frontier_MapTableAccessor>::Instance();
    const auto cleared = std::ranges::count_if(map.hexes, [](const HexPtr& hex) { return hex->isClear(); });
    const bool tellsAll = maps->getShowTotalHexNum(map.id()) || map.isComplete();
    progress_->setText(base::format(text("PROGRESS"), cleared,
                                    tellsAll ? std::to_string(map.hexes.size()) : text("RESEARCHED_HIDDEN")));
    const std::string hint = map.isComplete() ? maps->getHintMesIdComplete(map.id())
                             : map.isClear()  ? maps->getHintMesIdClear(map.id())
                                              : maps->getHintMesIdFirst(map.id());
    hint_->setText(hint.empty() ? "" : Configs::getMessageStr(hint));
    hideHint(hidesHint_);
}

// Only colours that play a part on this map.
void MapHead::showKeys(const MapData& map) {
    shownKeys_.resize(std::max(shownKeys_.size(), map.keys.size()));
    for (size_t key = 0; key < keys_.size(); key++) {
        const int64_t owned = key < map.keys.size() ? map.keys[key] : 0;
        const bool isNeeded = std::ranges::any_of(
            map.hexes, [key](const HexPtr& hex) { return key < hex->needKeys.size() && hex->needKeys[key] > 0; });
        keys_[key]->object()->setActive(isNeeded || owned > 0);
        if (!isNeeded && owned == 0) continue;
        keys_[key]->show(key, std::to_string(owned));
        if (const int64_t more = owned - shownKeys_[key]) keys_[key]->rise(more);
    }
    shownKeys_ = map.keys;
}

void MapHead::showBonus(const MapData& map) {
    const bool hasBonus = map.bonus && map.bonus.NeedPoint() > 0;
    bonusRoot_->setActive(hasBonus);
    filled_ = hasBonus ? std::min(float(map.bonus.CurrentPoint()) / float(map.bonus.NeedPoint()), 1.0f) : 0;
    if (filled_ < shownFill_) shownFill_ = 0; // the next one
}

void MapHead::fillBonus(const MapData& map, engine::Vector2 from) {
    const float before = filled_;
    showBonus(map);
    start(fly(from, std::exchange(filled_, before)));
}

engine::Routine MapHead::fly(engine::Vector2 from, float filled) {
    constexpr int count = 9;
    constexpr float burst = 0.25f, flight = 0.6f;
    const engine::Vector2 begin = ::UI::RectTransTransformer(rectTransform()).screenToLocal(from);
    const engine::Vector2 end = transform()->pointToLocal(gauge_->transform()->position()).xy();
    std::vector<engine::Ref<engine::Object>> sparks;
    for (int i = 0; i < count; i++) sparks.emplace_back(engine::instantiate(spark_.get(), transform()));
    for (float time = 0; time < burst + flight + 0.04f * count; time += engine::Time::delta()) {
        for (int i = 0; i < count; i++) {
            const float angle = float(i) * 2.4f, way = engine::clamp01((time - burst - 0.04f * float(i)) / flight);
            const engine::Vector2 spread{std::cos(angle) * 70, std::sin(angle) * 50};
            const engine::Vector2 at = begin + spread * std::min(time / burst, 1.0f);
            sparks[size_t(i)]->transform()->setLocalPosition(engine::lerp(at, end, way * way));
            sparks[size_t(i)]->setActive(way < 1);
        }
        if (time > burst + flight) filled_ = filled;
        co_await engine::nextFrame();
    }
    filled_ = filled;
    for (const auto& spark : sparks) engine::destroy(spark.get());
}

// Neither nothing nor all of it is told before it is so.
static int percentOf(float share) {
    if (share <= 0 || share >= 1) return share > 0 ? 100 : 0;
    return std::clamp(int(std::nearbyint(share * 100)), 1, 99);
}

void MapHead::eachUpdate() {
    shownFill_ = engine::moveTowards(shownFill_, filled_, engine::Time::delta() * 0.6f);
    gauge_->setValue(shownFill_);
    percent_->setText(std::to_string(percentOf(shownFill_)) + "%");
}

engine::Routine MapHead::announce(std::string text) {
    news_->setText(text);
    newsAnim_->setTrigger("New");
    co_await engine::seconds(2.4);
}

}
