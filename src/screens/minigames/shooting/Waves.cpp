/*
 * Plays a list of wave commands group by group. WaveManager::setup hands the list and a function
 * that creates patterns to its WaveFlowCtrl, and begin and update then drive that. A group stays
 * until each of its patterns has no enemies left, and the next tick without a live pattern starts
 * the following group. Patterns are copies of the templates in patterncache_, found by name, and
 * are destroyed here when they are over.
 */
#include "screens/minigames/shooting/Waves.h"
#include "core/Diagnostics.h"
#include "screens/minigames/shooting/Patterns.h"

DATA_ASSET(Shooting::WaveFlowData)
COMPONENT(Shooting::WaveManager)

namespace Shooting {

void WaveCommandData::fields(engine::Fields& f) {
    f("active", active);
    f("timer", timer);
    f("waveName", waveName);
    f("commandArg", commandArg);
    f("xinvert", xinvert);
    f("yinvert", yinvert);
    f("pos", pos);
}
void WaveFlowData::fields(engine::Fields& f) {
    f("comments", comments);
    f("commandData", commandData);
}

// --- the order

void WaveFlowCtrl::setup(WaveFlowData* flow, Create create) {
    flow_ = flow;
    create_ = std::move(create);
}
void WaveFlowCtrl::begin() {
    end();
    isBegin_ = true;
}
// What has begun is swept away with it.
void WaveFlowCtrl::end() {
    isBegin_ = false;
    patternIndex_ = 0;
    // The list is emptied before the patterns end, so a call that comes back here from one of them
    // finds nothing to end twice.
    for (PatternBase* pattern : std::exchange(activeList_, {})) {
        if (!pattern) continue;
        pattern->end();
        engine::destroy(pattern->object());
    }
}

void WaveFlowCtrl::beginGroup() {
    const auto& commands = flow_->commandData;
    if (patternIndex_ >= commands.size()) {
        isBegin_ = false;
        return;
    }
    // The timer is no time here but a mark that neighbours share: 0, 0, 5, 0 makes three groups,
    // as the last 0 does not join the first two. The index moves on even if nothing is created, so
    // an unknown pattern cannot hold up the flow.
    for (const float key = commands[patternIndex_].timer;
         patternIndex_ < commands.size() && commands[patternIndex_].timer == key; ++patternIndex_)
        if (PatternBase* pattern = create_(commands[patternIndex_])) activeList_.emplace_back(pattern);
}

void WaveFlowCtrl::update(float dt) {
    if (!flow_ || !isBegin_) return;
    // Walks a copy, because finished patterns are erased from the real list on the way.
    for (PatternBase* pattern : std::vector(activeList_)) {
        if (!pattern) continue;
        if (pattern->getEnemyCount() != 0) {
            pattern->update(dt);
            continue;
        }
        pattern->end();
        std::erase(activeList_, pattern);
        engine::destroy(pattern->object());
    }
    // A pattern destroyed from elsewhere leaves an empty reference, which would keep the group
    // from ever being over.
    std::erase_if(activeList_, [](const auto& pattern) { return !pattern; });
    if (activeList_.empty()) beginGroup();
}

// --- all of it

void WaveManager::fields(engine::Fields& f) {
    f("flowData_", flowData_);
    f("enemyInfoDummy_", enemyInfoDummy_);
    f("patterncache_", patterncache_);
}

// The game brings all of its patterns along: one that it lacks is told, and its commands create nothing.
engine::Stream<engine::Unit> WaveManager::setup() {
    flowCtrl_.setup(flowData_, [this](const WaveCommandData& command) { return createPattern(command); });
    if (flowData_)
        for (const WaveCommandData& command : flowData_->commandData)
            if (!patternNamed(command.waveName))
                Diagnostics::Error::stop("the shooting game has no pattern " + command.waveName);
    return engine::unit();
}

engine::Object* WaveManager::patternNamed(const std::string& name) const {
    const auto found = std::ranges::find_if(patterncache_, [&](const auto& known) {
        return known && known->name() == name && known->template get<PatternBase>();
    });
    return found == patterncache_.end() ? nullptr : found->get();
}
PatternBase* WaveManager::createPattern(const WaveCommandData& command) {
    engine::Object* known = patternNamed(command.waveName);
    if (!known) return nullptr;
    auto* pattern = engine::instantiate(known, transform())->get<PatternBase>();
    // The flips are set before begin, so that it already finds them. Other kinds of pattern do not
    // get them.
    if (auto* normal = dynamic_cast<PatternNormal*>(pattern)) {
        normal->xinvert = command.xinvert;
        normal->yinvert = command.yinvert;
    }
    pattern->begin();
    return pattern;
}

void WaveManager::begin() {
    isBegan_ = true;
    flowCtrl_.begin();
}
void WaveManager::stop() {
    isBegan_ = false;
    flowCtrl_.end();
}
void WaveManager::update(float dt) {
    // After onGameOver isBegan_ is still true, but the flow itself has ended and ignores the ticks
    // until the next begin.
    if (isBegan_) flowCtrl_.update(dt);
}

int WaveManager::enemyFindIndex(const std::string& name) const {
    const auto found =
        std::ranges::find_if(enemyInfoDummy_, [&](const auto& enemy) { return enemy && enemy->name() == name; });
    return found == enemyInfoDummy_.end() ? -1 : int(found - enemyInfoDummy_.begin());
}
// Takes any index, so the -1 of enemyFindIndex can be passed straight in and gives null.
Unit::ModelInfoEnemy* WaveManager::enemy(int index) const {
    return index >= 0 && index < int(enemyInfoDummy_.size()) ? enemyInfoDummy_[size_t(index)].get() : nullptr;
}

}
