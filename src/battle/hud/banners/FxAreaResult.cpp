/*
 * Runs the result screen between two areas. play hands the opening to the fader, and eachUpdate
 * then waits for delayTime_, lifts the fade and starts the AreaResult demo, whose start and end go
 * out as streams. setAreaInfo fills in missions, characters, area marks, score and time, and may
 * be called again while the screen is up. endAreaResult closes it behind a fade, forceEnd at once,
 * and a battle that is running again ends it too. isOpend_ tells whether the demo has been started
 * since the last play.
 */
#include "battle/hud/banners/FxAreaResult.h"
#include "app/Configs.h"
#include "battle/Battle.h"
#include "battle/Util.h"
#include "battle/cameras/CutDemoManager.h"
#include "battle/hud/BarAnim.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/SimpleAnim.h"
#include "battle/hud/UITime.h"
#include "battle/hud/banners/BattleFxCtrl.h"
#include "battle/hud/banners/BattleFxFader.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "engine/RectTransform.h"
#include "tables/characters/ActressTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "ui/UIImageEx.h"
#include "ui/covers/Foreground.h"
#include "ui/covers/UniversalFader.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"

COMPONENT(BattleUI::Fx::AreaResult::Gauge)
COMPONENT(BattleUI::Fx::AreaResult::UnitData)
COMPONENT(BattleUI::Fx::AreaResult::Mission)
COMPONENT(BattleUI::Fx::AreaResult::FxAreaResult)

namespace BattleUI::Fx::AreaResult {

using Common::AppTime;

// --- a number

void Gauge::fields(engine::Fields& f) {
    f("val_", val_);
    f("max_", max_);
    f("bar_", bar_);
}
// Only stores the goal and sets number and bar back to zero; the counting is done by update, which
// the owner has to call.
void Gauge::setup(int value, int max, float duration) {
    targetVal_ = value;
    maxVal_ = max;
    duration_ = duration;
    elapsedTime_ = 0;
    if (val_) val_->setValue(0, true);
    if (max_) max_->setValue(max, true);
    if (bar_) bar_->setRatio(0);
}
void Gauge::update(float dt) {
    elapsedTime_ += dt;
    // A duration of zero or less jumps straight to the final value.
    const float time = duration_ > 0 ? std::min(1.f, elapsedTime_ / duration_) : 1;
    // The count starts fast and slows down: for a target of 100, half the time gives 100 * 0.5 *
    // 1.5 = 75.
    const float value = float(targetVal_) * time * (2 - time);
    if (val_) val_->setValue(value, true);
    // The lower bound of 1 avoids a division by zero when the maximum is 0. The bar stops at full
    // while the number goes on, so 150 of 100 reads 150 beside a full bar.
    if (bar_) bar_->setRatio(std::min(1.f, value / float(std::max(1, maxVal_))));
}

// --- a character

void UnitData::fields(engine::Fields& f) {
    f("icon_", icon_);
    f("nameJ_", nameJ_);
    f("nameR_", nameR_);
    f("delay_", delay_);
    f("interval_", interval_);
    f("hp_", hp_);
    f("break_", break_);
    f("damage_", damage_);
    f("hit_", hit_);
    f("fire_", fire_);
    f("combat_", combat_);
}

// The totals are those of the whole team and serve as the full length of the defeat and damage
// bars. It can run repeatedly on one panel, since array_ is built anew each time.
void UnitData::setup(UnitBase* unit, int totalDefeats, float totalDamage) {
    const auto charas = Singleton<Chara_BaseTableAccessor>::Instance();
    const base::Hash id = unit->charaBaseId;
    const std::string picture = unit->isCurrentPlayer() ? charas->getImage(id) : charas->getBattleIcon(id);
    if (icon_) {
        icon_->object()->setActive(true);
        if (!picture.empty()) BattleUICtrl::Instance()->Textures()->setTexture(picture, {icon_.get()});
    }
    const auto actresses = Singleton<ActressTableAccessor>::Instance();
    const base::Hash actress = charas->getActressId(id);
    if (nameJ_) nameJ_->setText(Configs::getMessageStr(actresses->getName(actress)));
    if (nameR_) nameR_->setText(Configs::getMessageStr(actresses->getRoma(actress)));
    array_.clear();
    // Sets up one gauge and decides whether it shows. Hit points show even at 0; the others need
    // at least 1 after the fraction is cut, so a damage of 0.7 stays hidden.
    const auto show = [this](const auto& gauge, float value, float max) {
        if (!gauge) return;
        gauge->setup(int(value), int(max), duration_);
        const bool isWorthTelling = gauge == hp_ || int(value) > 0;
        gauge->object()->setActive(isWorthTelling);
        if (isWorthTelling) array_.push_back(gauge);
    };
    // The three counts have no natural maximum, so their bars are full at 100.
    constexpr float most = 100;
    show(hp_, unit->getHitPoint(), unit->getMaxHitPoint());
    // A share of the team's sum: 30 defeats out of 120 fill a quarter of the bar.
    show(break_, float(unit->TotalDefeatCount()), float(totalDefeats));
    show(damage_, unit->TotalDamage(), totalDamage);
    show(hit_, float(unit->TotalAttackHitCount()), most);
    show(fire_, float(unit->TotalLongAttackCount()), most);
    show(combat_, float(unit->TotalShortAttackCount()), most);
    // Has to follow the last show, since it places the gauges by their final order in array_.
    closeRanks();
    elapsedTime_ = 0;
}

// What is left out leaves no hole.
void UnitData::closeRanks() {
    // The places are read once, before any gauge has been moved; a later reading would take
    // shifted positions for the layout. Missing gauges are skipped here as in setup, so there are
    // never fewer places than shown gauges. If break_ is hidden, damage_ moves up to the second
    // place.
    if (places_.empty())
        for (const auto& gauge : {hp_, break_, damage_, hit_, fire_, combat_})
            if (gauge) places_.push_back(gauge->object()->rect()->anchoredPosition());
    for (size_t i = 0; i < array_.size(); ++i) array_[i]->object()->rect()->setAnchoredPosition(places_[i]);
}

void UnitData::remove() {
    if (icon_) icon_->setTexture(nullptr);
}
void UnitData::eachUpdate() { // one gauge after the other
    const float dt = AppTime::DeltaTime();
    elapsedTime_ += dt;
    // With a delay of 0.3 and an interval of 0.1 the third gauge starts at 0.5. Each gauge keeps
    // its own elapsed time, so a late one still counts up from zero.
    for (size_t i = 0; i < array_.size(); ++i)
        if (elapsedTime_ - delay_ >= float(i) * interval_ && array_[i]) array_[i]->update(dt);
}

// --- a mission

void Mission::fields(engine::Fields& f) {
    f("check_", check_);
    f("nonCheck_", nonCheck_);
    f("text_", text_);
}
void Mission::set(const std::string& text, bool isCleared) {
    if (check_) check_->setActive(isCleared);
    if (nonCheck_) nonCheck_->setActive(!isCleared);
    if (text_) text_->setText(text);
}

// --- all of it

void FxAreaResult::fields(engine::Fields& f) {
    BattleFxBase::fields(f);
    f("missionBg_", missionBg_);
    f("missions_", missions_);
    f("scoreTxt_", scoreTxt_);
    f("timeTxt_", timeTxt_);
    f("curUnit_", curUnit_);
    f("reserves_", reserves_);
    f("areas_", areas_);
    f("areasPast_", areasPast_);
    f("areaRow_", areaRow_);
    f("arrow_", arrow_);
}

// Also called from a fade callback, when the battle may be gone, hence the checks.
static void stopDemos() {
    if (Battle* battle = Battle::Instance(); battle && battle->CutMan()) battle->CutMan()->stopAll();
}

// The same 0.25 is the length of the fade and the wait in eachUpdate. The opening is bound to the
// life of this object, as the fader may call it later; without a fader it runs at once.
bool FxAreaResult::play(const FxParam*) {
    delayTime_ = 0.25f;
    isOpend_ = false;
    const auto open = engine::whileAlive(*this, [this] {
        stopDemos();
        object()->setActive(true);
        // Zeros switch every area mark off and hide the arrow, so nothing of the previous result
        // is seen.
        setAreaInfo(0, 0, 0, 0); // the battle tells it a moment later
        playTime_ = 0;
        isOpend_ = false;
    });
    if (auto* fader = ctrl_->Fader())
        fader->play(engine::Colour::black(), delayTime_, open, false, true);
    else
        open();
    return true;
}

void FxAreaResult::eachUpdate() {
    const Battle* battle = Battle::Instance();
    if (!IsActive() || !battle) return;
    // Asked before isOpend_, so that a battle that goes on closes the screen in either state.
    if (battle->IsinBattle()) return end();
    if (isOpend_) return;
    playTime_ += AppTime::DeltaTime();
    if (playTime_ <= delayTime_) return;
    // Set before the demo starts, so the steps below run once for each play.
    isOpend_ = true;
    if (auto* fader = ctrl_->Fader()) fader->stop(BattleFxFader::DEFAULT_FADE_TIME);
    delayTime_ = 1;
    battle->CutMan()->play(CutType::AreaResult, false, false,
                           engine::whileAlive(*this, [this] { onCutDemoEnd_.next({}); }));
    onCutDemoStart_.next({});
}

// nextArea counts from 1 and lastArea is the number of marks. With 3 and 5, the third mark shows
// as next, the other four as past, the row is 200 wide and the arrow travels from 0 to 80. A
// nextArea of 0 hides the arrow.
void FxAreaResult::setAreaInfo(int nextArea, int lastArea, int clearScore, float clearTime) {
    setup();
    for (size_t i = 0; i < areas_.size(); ++i) {
        const bool isThere = int(i) < lastArea, isNext = int(i) + 1 == nextArea;
        if (areas_[i]) areas_[i]->setActive(isThere && isNext);
        if (i < areasPast_.size() && areasPast_[i]) areasPast_[i]->setActive(isThere && !isNext);
    }
    constexpr float areaSize = 40; // from one mark to the next
    if (areaRow_) areaRow_->setWidth(areaSize * float(lastArea));
    if (arrow_) {
        arrow_->object()->setActive(nextArea > 0);
        arrow_->PosX().set(0, areaSize * float(nextArea - 1));
        arrow_->play();
    }
    if (scoreTxt_) scoreTxt_->setValue(clearScore);
    // The fraction of the time is cut off, not rounded.
    if (timeTxt_) timeTxt_->setCurrentTime(int64_t(clearTime));
}

void FxAreaResult::setup() {
    setupMissions();
    setUnits();
}

void FxAreaResult::setupMissions() {
    std::vector<std::string> texts;
    std::vector<bool> isCleared;
    // An online battle never asks for missions. Both lists must come back filled, or the whole
    // block stays hidden.
    const bool hasMissions = !Battle::Instance()->IsOnlineMode() &&
                             Util::Tables::Single::getMissions(texts, isCleared) && !texts.empty() &&
                             !isCleared.empty();
    if (missionBg_) missionBg_->setActive(hasMissions);
    // Slots without a text show a dash and no check. A text without a matching flag counts as not
    // cleared, and texts beyond the last slot are left out.
    for (size_t i = 0; hasMissions && i < missions_.size(); ++i)
        if (missions_[i])
            i < texts.size() ? missions_[i]->set(texts[i], i < isCleared.size() && isCleared[i])
                             : missions_[i]->set("-", false);
}

void FxAreaResult::setUnits() {
    const auto* units = UnitManager::Instance();
    int defeats = 0;
    float damage = 0;
    // The sums need a pass of their own, because each panel below measures its bars against the
    // finished totals.
    for (const auto& unit : units->getPlayerList()) {
        defeats += unit->TotalDefeatCount();
        damage += unit->TotalDamage();
    }
    size_t place = 0;
    // The current player gets the panel of his own and the rest fill the reserves in list order.
    // Units that find no panel are not shown, though they still count in the totals.
    for (const auto& unit : units->getPlayerList()) {
        UnitData* panel = units->isCurrentPlayer(unit) ? curUnit_.get()
                          : place < reserves_.size()   ? reserves_[place++].get()
                                                       : nullptr;
        if (panel) panel->setup(unit, defeats, damage);
    }
    constexpr float width = 216; // side by side, in the middle
    for (size_t i = 0; i < reserves_.size(); ++i) {
        if (!reserves_[i]) continue;
        reserves_[i]->object()->setActive(i < place);
        engine::RectTransform* rect = reserves_[i]->object()->rect();
        // Centres the filled panels around 0: two stand at -108 and 108, three at -216, 0 and 216.
        // The height stays as laid out.
        rect->setAnchoredPosition({width * (float(i) - (float(place) - 1) / 2), rect->anchoredPosition().y});
    }
}

// The callback runs after the fade even if this screen is gone by then; only the closing depends
// on self. It must hold a function, as calling an empty one throws.
void FxAreaResult::endAreaResult(std::function<void()> callback) {
    delayTime_ = 0.25f;
    Foreground::Instance()->UniversalFader()->play(
        1, delayTime_,
        [self = engine::Ref<FxAreaResult>(this), callback = std::move(callback)] {
            if (self) {
                stopDemos();
                self->end();
            }
            callback();
        },
        true, true);
}

void FxAreaResult::forceEnd() {
    // Does nothing before the demo has been started, and a second call in a row returns here.
    if (!std::exchange(isOpend_, false)) return;
    stopDemos();
    end();
    delayTime_ = 1;
}

void FxAreaResult::remove() {
    if (curUnit_) curUnit_->remove();
    for (const auto& panel : reserves_)
        if (panel) panel->remove();
}

}
