/*
 * Shows what one character has gained: level, experience and actress points, before and after the
 * battle. setup() fills the view and describes the gauge's run, but starts nothing; it returns a
 * stream, and subscribing to that sets the gauge going. Each time the gauge is full it calls back,
 * and the level shown goes up. Without a battle result or a character to show, the view is emptied
 * and the stream ends at once.
 */
#include "screens/result/UnitPair.h"
#include "battle/BattleResult.h"
#include "battle/EndBattleData.h"
#include "core/Singleton.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/ParticleSystem.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "sound/Player.h"
#include "tables/DefinesTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/characters/Chara_ExpTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/UIImageEx.h"
#include "ui/text/CountUpFx.h"
#include "ui/text/UITextEx.h"
#include "user/Unit.h"
#include "user/UserStatus.h"

namespace Pages::Frame::StageResult::SubPages {

COMPONENT(UnitPair)

using Counting = UnitPair::Counting;
constexpr float CountUpTime = 1.5f;

void UnitPair::Rare::fields(engine::Fields& f) { f("rareObj_", rareObj_); }

// A rarity of 3 lights the first three objects and puts out the others; zero puts out all of them.
void UnitPair::Rare::setRare(int rare) {
    for (size_t i = 0; i < rareObj_.size(); i++) rareObj_[i]->setActive(int(i) < rare);
}

void UnitPair::fields(engine::Fields& f) {
    f("obj_", obj_);
    f("noneObj_", noneObj_);
    f("icon_", icon_);
    f("rare_", rare_);
    f("level_", level_);
    f("lvMaxColor_", lvMaxColor_);
    f("expGauge_", expGauge_);
    f("actPt_", actPt_);
    f("currentActPt_", currentActPt_);
    f("prevActPt_", prevActPt_);
    f("addImage_", addImage_);
    f("levelUpAnim_", levelUpAnim_);
    f("apUpAnim_", apUpAnim_);
    f("animaUpAnim_", animaUpAnim_);
    f("expParticle_", expParticle_);
}

// Switching the object off and on makes the effect play from its beginning, even if it is still
// running.
static void restart(engine::Object* effect) {
    if (!effect) return;
    effect->setActive(false);
    effect->setActive(true);
}
static void restart(const engine::Ref<engine::Animator>& effect) { restart(effect ? effect->object() : nullptr); }

template <class T>
static std::shared_ptr<T> in(const base::OrderedMap<base::Hash, std::shared_ptr<T>>& list, base::Hash id) {
    const auto* found = list.find(id);
    return found ? *found : nullptr;
}

void UnitPair::setLevel(int level, bool isMax) {
    level_->setText(std::to_string(level));
    if (isMax) level_->setColour(lvMaxColor_);
}

Counting UnitPair::returnDefault() {
    obj_->setActive(false);
    noneObj_->setActive(true);
    if (expGauge_) expGauge_->set(0, 0);
    level_->setText("");
    addImage_->object()->setActive(false);
    actPt_->setTargetValue(0, true);
    // Ends at once, so an empty pair doesn't hold up the others it is merged with.
    return Counting::value({});
}

Counting UnitPair::setup(TexClusterForImage::ManagerRoot* texManager, const UserData::Unit* unit, bool isPresetBattle) {
    const auto& result = UserStatus::Instance()->btlResult;
    const auto end = result ? result->endBattle : nullptr;
    if (!end || !unit || unit->IsAi() || !unit->Character()) return returnDefault();
    const base::Hash id = unit->Character()->Id();
    auto before = in(end->before.characterList, id), after = in(end->after.characterList, id);
    // A character missing from a list is taken as the unit has it, so neither side is null from
    // here on.
    if (!before) before = unit->Character();
    if (!after) after = unit->Character();

    isSetuped_ = true;
    // The old level is held against the new highest level: if that rose in the battle from 50 to
    // 60, a unit at 50 still has room to climb.
    const bool isAtMax = before->LvData().Lv() >= after->LvData().MaxLv();
    obj_->setActive(true);
    noneObj_->setActive(false);
    icon_->setup(texManager);
    const std::string picture = Singleton<Chara_BaseTableAccessor>::Instance()->getImage(id);
    icon_->load(picture, picture);
    setLevel(before->LvData().Lv(), isAtMax);
    const auto* line = CatalogTableAccessor::lineOf(id);
    const int rarity = line ? line->rarity : 1;
    rare_.setRare(rarity);
    levelUpAnim_->object()->setActive(false);
    animaUpAnim_->setActive(false);
    levelCount_ = 0;
    showPoints(*unit, rarity, isPresetBattle);

    if (isAtMax || before->LvData().Exp() == after->LvData().Exp()) addImage_->object()->setActive(false);
    const Levels levels{before->LvData().Lv(), after->LvData().MaxLv(), end->convertedEnergy > 0};
    Gauge::Way way{.add = end->unitExp};
    if (!isAtMax) {
        const auto& curves = *Singleton<Chara_ExpTableAccessor>::Instance();
        // Exp counts within the level: 30 where the level asks for 120 gives 0.25. A level without
        // a span gives 0, which avoids a division by zero.
        const auto shareOf = [&](const UserData::Chara& chara) {
            const int span = curves.getExp(rarity, chara.LvData().Lv());
            return span > 0 ? float(chara.LvData().Exp()) / float(span) : 0;
        };
        way.src = shareOf(*before);
        // Whole levels are added to the share. From level 10 at 0.25 to level 12 at 0.5 the gauge
        // runs from 0.25 to 2.5 and is full twice on the way.
        way.dst = float(after->LvData().Lv() - before->LvData().Lv()) + shareOf(*after);
        way.isRepeat = true;
        way.onGaugeMax = [this, levels](int times) { raiseLevel(times, levels); };
        way.onEnd = [this] {
            if (expParticle_) expParticle_->stop();
            addImage_->object()->setActive(false);
        };
    }
    expGauge_->setup(std::move(way));

    // Deferred, so begin() runs on subscription and not in setup(); a second subscription would
    // run it again.
    return Counting::defer([this, levels] {
               begin(levels);
               return UpdateAsObservable().takeWhile([this](engine::Unit) { return !expGauge_->IsEnd(); });
           })
        .bindTo(*this);
}

void UnitPair::showPoints(const UserData::Unit& unit, int rarity, bool isPresetBattle) {
    const auto& end = *UserStatus::Instance()->btlResult->endBattle;
    const base::Hash actress = unit.Character()->ActressId();
    const auto before = in(end.before.actressList, actress), after = in(end.after.actressList, actress);
    const int64_t pointsBefore = before ? before->AP() : 0, pointsAfter = after ? after->AP() : 0;
    apUpAnim_->setEnabled(pointsBefore < pointsAfter);

    const auto& scales = Singleton<DefinesTableAccessor>::Instance()->actressPointScalesByRarity;
    // Rarity 1 reads the first entry, and a rarity outside the table leaves the points unscaled.
    // 15 points at 1.5 give 22, as the fraction is cut off.
    const float scale = rarity >= 1 && size_t(rarity) <= scales.size() ? float(scales[size_t(rarity - 1)]) : 1;
    actPt_->setTargetValue(int64_t(float(end.actressPoint) * scale), true);
    // Preset battles show the points gained, but no value for the two totals.
    if (isPresetBattle) {
        currentActPt_->setTargetValue(std::nullopt, true);
        prevActPt_->setTargetValue(std::nullopt, true);
        return;
    }
    currentActPt_->playFromValue = pointsBefore;
    currentActPt_->setTargetValue(pointsAfter, true);
    prevActPt_->setTargetValue(pointsBefore, true);
}

void UnitPair::begin(const Levels& levels) {
    // The player can go on before the timer has started the units.
    if (isForceEnd_) return;
    // At the highest level there is nothing to climb, so converted energy is shown at once;
    // otherwise that waits until raiseLevel() reaches the top.
    if (levels.first >= levels.max) {
        if (levels.hasConverted) restart(animaUpAnim_.get());
    } else if (expParticle_) {
        expParticle_->play();
    }
    expGauge_->countUp(CountUpTime);
}

void UnitPair::raiseLevel(int by, const Levels& levels) {
    // Steps are summed up on top of the first level: from 10, two steps of 1 show 12.
    levelCount_ += by;
    const int level = levels.first + levelCount_;
    const bool isMax = level >= levels.max;
    if (isMax && levels.hasConverted) restart(animaUpAnim_.get());
    restart(levelUpAnim_);
    setLevel(level, isMax);
    ::Sound::Player::playSE("result_level_up");
}

void UnitPair::forceEnd() {
    isForceEnd_ = true;
    // An empty pair was given no run to end, and its gauge may be missing.
    if (!isSetuped_) return;
    expGauge_->forceEnd();
    animaUpAnim_->setActive(false);
}

}
