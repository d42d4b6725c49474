#include "screens/result/Player.h"
#include "app/Configs.h"
#include "battle/BattleResult.h"
#include "battle/EndBattleData.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/ParticleSystem.h"
#include "tables/home/User_LevelTableAccessor.h"
#include "tables/home/User_Multi_LevelTableAccessor.h"
#include "ui/UIImageEx.h"
#include "ui/text/CountUpFx.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/Toast.h"
#include "user/UserStatus.h"

namespace Pages::Frame::StageResult::SubPages {

COMPONENT(Player)

constexpr float CountUpTime = 1.5f;

void Player::fields(engine::Fields& f) {
    f("name_", name_);
    f("level_", level_);
    f("exp_", exp_);
    f("gold_", gold_);
    f("energy_", energy_);
    f("cnvEne_", cnvEne_);
    f("addImage_", addImage_);
    f("expParticle_", expParticle_);
    f("lvUpAnim_", lvUpAnim_);
}

static float share(int64_t part, int64_t whole) { return whole > 0 ? float(part) / float(whole) : 0; }

// An account can be above all levels that this client knows.
template <class Table>
static std::function<int64_t(int)> nextExpOf(int mostLevels) {
    return [mostLevels](int level) {
        const auto* line = Singleton<Table>::Instance()->get(std::min(level, mostLevels));
        return line ? int64_t(int32_t(line->nextExp)) : 0;
    };
}

void Player::setup(engine::RectTransform* windowParent, float waitTime, bool isMulti) {
    windowRoot_ = windowParent;
    const auto& result = UserStatus::Instance()->btlResult;
    const EndBattleData* end = result ? result->endBattle.get() : nullptr;
    if (!end || !end->before.profileData || !end->after.profileData) return;
    name_->setText(UserStatus::Instance()->userData.Name().value_or(""));

    Change change;
    const auto paramOf = [&](const EndBattleData::Propaty& side) {
        const auto& profile = side.profileData;
        return Param{int(isMulti ? profile.MultiLevel() : profile.Level()),
                     isMulti ? profile.MultiExp() : profile.Exp(), int(side.resourceData.Gold()),
                     int(side.resourceData.Energy())};
    };
    change.before = paramOf(end->before);
    change.after = paramOf(end->after);
    change.after.energy += end->convertedEnergy;
    change.get = {change.after.level - change.before.level, isMulti ? end->userMultiExp : end->userExp, end->gold,
                  end->energy + end->convertedEnergy};
    const int mostLevels = isMulti ? Singleton<User_Multi_LevelTableAccessor>::Instance()->getMaxMultiLevel()
                                   : Singleton<User_LevelTableAccessor>::Instance()->getMaxLevel();
    change.getNextExp =
        isMulti ? nextExpOf<User_Multi_LevelTableAccessor>(mostLevels) : nextExpOf<User_LevelTableAccessor>(mostLevels);
    change.max = {mostLevels, change.getNextExp(change.after.level), int(end->after.maxResourceData.Gold()),
                  int(end->after.maxResourceData.Energy())};
    change.cnvEne = end->convertedEnergy;
    if (end->userLvFluctuate) change.userLvFluctuate = end->userLvFluctuate.Additional();
    setup(waitTime, change);
}

void Player::setup(float waitTime, const Change& change) {
    const auto& [before, after, get, max, getNextExp, cnvEne, raised] = change;
    playedUpParam_ = false;
    if (lvUpAnim_) lvUpAnim_->object()->setActive(false);
    level_->setText(std::to_string(before.level));
    levelCount_ = 0;
    isOverFlowGold_ = get.gold >= 1 && after.gold >= max.gold;
    isOverFlowEnergy_ = get.energy >= 1 && after.energy >= max.energy;
    gold_->setup({.src = share(before.gold, max.gold), .dst = share(after.gold, max.gold), .add = get.gold});
    energy_->setup(
        {.src = share(before.energy, max.energy), .dst = share(after.energy, max.energy), .add = get.energy});
    const float rest = after.level < max.level ? share(after.exp, getNextExp(after.level)) : 0;
    exp_->setup({.src = share(before.exp, getNextExp(before.level)),
                 .dst = float(get.level) + rest,
                 .add = get.exp,
                 .isRepeat = true,
                 .onGaugeMax = [this, change](int times) { raiseLevel(times, change); },
                 .onEnd = [this, change] { end(change); }});
    if (cnvEne_) {
        cnvEne_->object()->setActive(cnvEne > 0);
        cnvEne_->setTargetValue(cnvEne, true);
    }
    if (after.exp == before.exp) addImage_->object()->setActive(false);

    engine::track<int64_t>(rxHandle_, engine::timer(waitTime - 0.01).bindTo(*this), [this, exp = get.exp](int64_t) {
        if (isForceEnd_) return;
        if (exp > 0 && expParticle_) expParticle_->play();
        for (Gauge* gauge : {exp_.get(), gold_.get(), energy_.get()}) gauge->countUp(CountUpTime);
    });
}

void Player::raiseLevel(int by, const Change& change) {
    if (lvUpAnim_) {
        lvUpAnim_->object()->setActive(false);
        lvUpAnim_->object()->setActive(true);
    }
    levelCount_ += by;
    level_->setText(std::to_string(std::min(change.before.level + levelCount_, change.after.level)));
}

void Player::end(const Change& change) {
    addImage_->object()->setActive(false);
    if (expParticle_) expParticle_->stop();
    if (std::exchange(playedUpParam_, true) || !change.userLvFluctuate) return;
    const auto& raised = change.userLvFluctuate;
    const std::pair<int64_t, const char*> limits[] = {{raised.Gold(), "TOAST_MSG_LIMIT_UP_GOLD"},
                                                      {raised.Energy(), "TOAST_MSG_LIMIT_UP_ANIMA"},
                                                      {raised.Cube(), "TOAST_MSG_LIMIT_UP_CUBE"},
                                                      {raised.Follow(), "TOAST_MSG_LIMIT_UP_FOLLOW"},
                                                      {raised.Follower(), "TOAST_MSG_LIMIT_UP_FOLLOWER"}};
    for (const auto& [value, message] : limits)
        if (value > 0) Common::Toast::Root::show(Common::Toast::Mode::Gorgeous, Configs::getMessageStr(message), true);
}

void Player::forceEnd() {
    isForceEnd_ = true;
    for (Gauge* gauge : {exp_.get(), energy_.get(), gold_.get()}) gauge->forceEnd();
    rxHandle_ = nullptr;
}

}
