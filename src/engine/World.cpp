#include "engine/World.h"
#include "base/Log.h"
#include "engine/RectTransform.h"
#include "engine/Report.h"
#include "engine/Scheduler.h"
#include "engine/Scratch.h"
#include "engine/Time.h"
#include "engine/drawing/ShaderText.h"
#include <chrono>
#include <cmath>
#include <unordered_set>

namespace engine {
namespace {

World* instance = nullptr;
World::SceneSource scenes;
float scaleOfTime = 1;
double longestStep = INFINITY; // seconds
int wantedRate = -1, rateOfCapture = 0;
bool virtualClock = false;
constexpr float StepSeconds = 1.f / 60;

struct SystemEntry {
    Phase phase;
    int order;
    std::function<void()> run;
};
std::vector<SystemEntry>& systems() {
    static std::vector<SystemEntry> all;
    return all;
}

std::vector<std::function<void()>>& endings() {
    static std::vector<std::function<void()>> all;
    return all;
}

// clang-format off
constexpr void (Component::*hookOf[])() = {&Component::eachFixedUpdate, &Component::eachUpdate,
                                           &Component::eachLateUpdate, &Component::immediateGui};
// clang-format on

}

World::System::System(Phase phase, std::function<void()> run, int order) {
    auto& all = systems();
    auto at = std::upper_bound(all.begin(), all.end(), std::pair(phase, order),
                               [](const auto& p, const SystemEntry& e) { return p < std::pair(e.phase, e.order); });
    all.insert(at, {phase, order, std::move(run)});
}

World::AtEnd::AtEnd(std::function<void()> run) { endings().push_back(std::move(run)); }

World::World() {
    if (instance) throw std::logic_error("there is one world at a time");
    instance = this;
    scaleOfTime = 1;
    longestStep = INFINITY;
    wantedRate = -1;
    rateOfCapture = 0;
}

World::~World() {
    quitting_ = true;
    for (Component* c : Object::findComponents(typeid(Component))) {
        if (!c->isDestroyed() && (c->flags_ & Component::Created)) guarded(c->class_->name, [&] { c->appQuit(); });
    }
    Scheduler::tellQuit();
    closing_ = true; // what is made from now on goes without hooks, or services revive each other for ever
    for (int round = 0; !roots_.empty() && round < 100; ++round) destroyAll(std::vector(roots_));
    deferredDestroys();
    for (auto& run : endings()) run();
    for (Component* c : std::exchange(starting_, {})) c->anchor()->unpin();
    Scheduler::clear();
    sweepMemory();
    instance = nullptr;
}

World& World::Instance() {
    if (!instance) throw NullReference("there is no world");
    return *instance;
}
World* World::InstanceOrNull() { return instance; }

// --- Hooks

void World::live(Component& c) {
    const auto number = size_t(c.class_->number);
    if (number >= living_.size()) living_.resize(ClassInfo::all().size());
    auto& all = living_[number];
    c.slot_ = int32_t(all.size());
    all.push_back(&c);
}

void World::die(Component& c) {
    if (c.slot_ < 0) return;
    auto& all = living_[size_t(c.class_->number)];
    all[size_t(c.slot_)] = all.back();
    all.back()->slot_ = c.slot_;
    all.pop_back();
    c.slot_ = -1;
}

const std::vector<int>& World::classesOf(const std::type_info& type) {
    const auto& all = ClassInfo::all();
    if (classesKnown_ != all.size()) {
        classesKnown_ = all.size();
        classes_.clear();
        living_.resize(all.size());
    }
    auto [it, fresh] = classes_.try_emplace(&type);
    if (fresh) {
        for (const ClassInfo* info : all) {
            if (info->isA(type)) it->second.push_back(info->number);
        }
    }
    return it->second;
}

void World::learnName(Object& o) {
    auto* named = static_cast<Named*>(o.named_);
    if (!named) {
        named = &names_[o.name_];
        ++named->count;
        o.named_ = named;
    }
    o.nameSlot_ = int(named->active.size());
    named->active.push_back(&o);
}

void World::leaveName(Object& o) {
    if (o.nameSlot_ < 0) return;
    auto& all = static_cast<Named*>(o.named_)->active;
    all[size_t(o.nameSlot_)] = all.back();
    all.back()->nameSlot_ = o.nameSlot_;
    all.pop_back();
    o.nameSlot_ = -1;
}

void World::forgetName(Object& o) {
    if (!o.named_) return;
    leaveName(o);
    if (--static_cast<Named*>(std::exchange(o.named_, nullptr))->count == 0) names_.erase(o.name_);
}

void World::bring(Component& c) {
    bool want = (c.flags_ & Component::Enabled) && (c.flags_ & Component::Created) && !(c.flags_ & Component::Gone) &&
                c.object_->activeHere_;
    if (want == bool(c.flags_ & Component::On)) return;
    c.flags_ ^= Component::On;
    if (want) {
        enter(c);
        guarded(c.class_->name, [&] { c.enabled(); });
    } else {
        leave(c);
        guarded(c.class_->name, [&] { c.disabled(); });
    }
}

void World::settle(const std::vector<Object*>& objects) {
    if (objects.empty() || closing_) return;
    if (building_) {
        unsettled_.insert(unsettled_.end(), objects.begin(), objects.end());
        return;
    }
    const Scratch<Component*> all;
    for (Object* o : objects) (*all).insert((*all).end(), o->components_.begin(), o->components_.end());
    settle(*all);
}

void World::settle(const std::vector<Component*>& all) {
    if (closing_) return;
    if (building_) {
        for (Component* c : all) unsettled_.push_back(c->object_);
        return;
    }
    for (Component* c : all) {
        if ((c->flags_ & (Component::Created | Component::Gone)) || !c->object_->activeHere_) continue;
        c->flags_ |= Component::Created;
        guarded(c->class_->name, [&] { c->created(); });
    }
    for (Component* c : all) {
        if (!(c->flags_ & Component::Gone)) bring(*c);
        if ((c->flags_ & Component::HasRoutines) && !c->object_->activeHere_) c->stopRoutines();
    }
}

World::Building::Building() { ++World::Instance().building_; }
World::Building::~Building() {
    World& world = World::Instance();
    if (--world.building_) return;
    auto objects = std::exchange(world.unsettled_, {});
    std::erase_if(objects, [](Object* o) { return o->gone_; });
    // Parents first, whatever the order in which they were put together.
    const std::unordered_set<Object*> here(objects.begin(), objects.end());
    std::vector<Object*> branch;
    for (Object* o : objects) {
        if (!o->parent() || !here.contains(o->parent())) o->collect(branch);
    }
    std::erase_if(branch, [](Object* o) { return !o->activeHere_; });
    world.settle(branch);
}

World::MakingTemplates::MakingTemplates() : before_(std::exchange(World::Instance().makingTemplates_, true)) {}
World::MakingTemplates::~MakingTemplates() { World::Instance().makingTemplates_ = before_; }

// --- Updates

namespace {
int64_t keyOf(const Component& c) { return int64_t(c.classInfo().order) << 32 | uint32_t(c.instanceId()); }
}

void World::enter(Component& c) {
    if (!(c.flags_ & Component::Started)) {
        if (c.flags_ & Component::WaitsForStart) return;
        c.flags_ |= Component::WaitsForStart;
        c.anchor()->pin(); // until its turn
        starting_.push_back(&c);
        return;
    }
    for (int i = 0; i < 4; ++i) {
        if (c.class_->hooks >> i & 1) updates_[i].joining.emplace_back(keyOf(c), &c);
    }
}

void World::leave(Component& c) {
    if (!(c.flags_ & Component::Started)) return;
    int64_t key = keyOf(c);
    for (int i = 0; i < 4; ++i) {
        if (!(c.class_->hooks >> i & 1)) continue;
        Updates& u = updates_[i];
        auto at = size_t(std::lower_bound(u.keys.begin(), u.keys.end(), key) - u.keys.begin());
        if (at < u.list.size() && u.list[at] == &c) {
            u.list[at] = nullptr;
            ++u.holes;
        } else {
            std::erase_if(u.joining, [&](auto& e) { return e.second == &c; });
        }
    }
}

void World::runStarts() {
    for (size_t i = 0; i < starting_.size(); ++i) { // a started hook may switch others on: they start too
        Component& c = *starting_[i];
        c.flags_ &= ~Component::WaitsForStart;
        bool due = (c.flags_ & Component::On) && !(c.flags_ & (Component::Started | Component::Gone));
        if (due) {
            c.flags_ |= Component::Started;
            enter(c);
            guarded(c.class_->name, [&] { c.started(); });
        }
        c.anchor()->unpin();
    }
    starting_.clear();
}

void World::runUpdates(Hook hook) {
    int index = __builtin_ctz(hook);
    Updates& u = updates_[index];
    u.takeIn();
    auto method = hookOf[index];
    // While it runs, those that leave become holes and those that come wait, so the list stays where it is.
    Component **entry = u.list.data(), **end = entry + u.list.size();
    while (entry != end) {
        try {
            if (hook == EachUpdate) {
                for (; entry != end; ++entry) {
                    if (Component* c = *entry) [[likely]]
                        c->eachUpdate();
                }
            } else {
                for (; entry != end; ++entry) {
                    if (Component* c = *entry) (c->*method)();
                }
            }
        } catch (...) {
            Component* c = *entry;
            reportCurrent(c ? c->class_->name : "an update");
            ++entry;
        }
    }
}

void World::Updates::takeIn() {
    if (holes > 64 && holes > list.size() / 4) {
        size_t kept = 0;
        for (size_t i = 0; i < list.size(); ++i) {
            if (!list[i]) continue;
            list[kept] = list[i];
            keys[kept++] = keys[i];
        }
        list.resize(kept);
        keys.resize(kept);
        holes = 0;
    }
    if (joining.empty()) return;
    std::sort(joining.begin(), joining.end());
    // One that left and came back finds its own hole.
    std::erase_if(joining, [&](auto& e) {
        auto at = size_t(std::lower_bound(keys.begin(), keys.end(), e.first) - keys.begin());
        if (at == keys.size() || keys[at] != e.first) return false;
        list[at] = e.second;
        --holes;
        return true;
    });
    // The others are mostly the youngest: from the back, each to its place.
    size_t from = list.size(), to = from + joining.size();
    list.resize(to);
    keys.resize(to);
    for (; !joining.empty(); joining.pop_back()) {
        auto [key, component] = joining.back();
        for (; from > 0 && keys[from - 1] > key; --from) {
            list[--to] = list[from - 1];
            keys[to] = keys[from - 1];
        }
        list[--to] = component;
        keys[to] = key;
    }
}

std::vector<Component*> World::running(Hook hook) const {
    Updates now = updates_[__builtin_ctz(hook)];
    now.takeIn();
    std::erase(now.list, nullptr);
    return now.list;
}

// --- The frame

void World::runSystems(Phase phase) {
    for (auto& system : systems()) {
        if (system.phase == phase) guarded("frame", system.run);
    }
}

void World::frame(double seconds) {
    ++frame_;
    if (rateOfCapture > 0) seconds = 1.0 / rateOfCapture;
    unscaledDelta_ = float(seconds);
    unscaledTime_ += seconds;
    const double step = std::min(seconds, longestStep) * double(scaleOfTime);
    delta_ = float(step);
    time_ += step;

    Scheduler::runPosted();
    runSystems(Phase::Answers);
    runSystems(Phase::Input);

    // The nearest whole number of steps: a display's jitter then gives no frame none or two.
    fixedRest_ += step;
    int steps = scaleOfTime > 0 ? int(std::lround(fixedRest_ * 60)) : 0;
    fixedRest_ -= steps / 60.0;
    for (inFixedStep_ = true; steps > 0; --steps) {
        ++fixedSteps_;
        runUpdates(EachFixedUpdate);
        Scheduler::run(Scheduler::Beat::Fixed);
    }
    inFixedStep_ = false;
    runSystems(Phase::Contacts);

    runStarts();
    runUpdates(EachUpdate);
    Scheduler::run(Scheduler::Beat::Updates);
    Scheduler::run(Scheduler::Beat::Routines);
    runSystems(Phase::Animators);
    runUpdates(EachLateUpdate);
    Scheduler::run(Scheduler::Beat::Late);
    runSystems(Phase::Layout);
    runSystems(Phase::Draw);
    runSystems(Phase::Gui);
    Scheduler::run(Scheduler::Beat::End);
    runSystems(Phase::FrameEnd);
    deferredDestroys();
    switchScene();
    sweepMemory();
}

void World::frames(int count, double seconds) {
    for (int i = 0; i < count; ++i) frame(seconds);
}

void World::deferredDestroys() {
    for (size_t i = 0; i < dying_.size(); ++i) { // hooks may add more
        Anchor* anchor = dying_[i];
        if (anchor->target) destroyNow(anchor->target);
        anchor->unpin();
    }
    dying_.clear();
}

void World::sweepMemory() {
    while (!graves_.empty()) {
        for (Target* t : std::exchange(graves_, {})) delete t;
    }
}

// --- Scenes

void World::setSceneSource(SceneSource source) { scenes = std::move(source); }
bool World::hasScene(const std::string& name) { return scenes.has && scenes.has(name); }
const std::string& World::sceneName() { return Instance().scene_; }

void World::loadScene(const std::string& name) {
    if (!hasScene(name)) return base::logError("there is no scene \"" + name + "\"");
    Instance().nextScene_ = name;
}

void World::switchScene() {
    if (!nextScene_) return;
    std::string name = std::move(*nextScene_);
    nextScene_.reset();
    // What the old scene's last hooks make belongs to the next one.
    std::vector<Object*> old;
    std::copy_if(roots_.begin(), roots_.end(), std::back_inserter(old), [](Object* o) { return !o->persistent_; });
    destroyAll(old);
    scene_ = name;
    sceneStart_ = time_;
    Building building;
    guarded("scene " + name, [&] { scenes.build(name); });
}

void World::quit() { Instance().quitting_ = true; }

void World::tellPause(bool paused) {
    for (Component* c : Object::findComponents(typeid(Component))) {
        if (!c->isDestroyed() && (c->flags_ & Component::Created))
            guarded(c->class_->name, [&] { c->appPause(paused); });
    }
    Scheduler::tellPause(paused);
}

void World::tellFocus(bool focus) {
    hasFocus_ = focus;
    for (Component* c : Object::findComponents(typeid(Component))) {
        if (!c->isDestroyed() && (c->flags_ & Component::Created))
            guarded(c->class_->name, [&] { c->appFocus(focus); });
    }
}

World::Counts World::counts() const {
    Counts counts;
    counts.objects = objects_;
    counts.components = components_;
    counts.routines = Scheduler::routines();
    counts.streams = Scheduler::ticking();
    return counts;
}

// --- Time

double Time::time() { return World::Instance().time_; }
float Time::delta() { return World::Instance().inFixedStep_ ? StepSeconds : World::Instance().delta_; }
double Time::unscaledTime() { return World::Instance().unscaledTime_; }
float Time::unscaledDelta() { return World::Instance().unscaledDelta_; }
int64_t Time::frame() { return World::Instance().frame_; }
double Time::fixedTime() { return double(World::Instance().fixedSteps_) / 60; }
float Time::fixedDelta() { return StepSeconds; }
double Time::sceneTime() { // at the end of a round the waves of shaders are, too
    return std::fmod(World::Instance().time_ - World::Instance().sceneStart_, ShaderText::SceneRound);
}
float Time::timeScale() { return scaleOfTime; }
void Time::setTimeScale(float scale) { scaleOfTime = scale > 0 ? scale : 0; }
void Time::setLongestStep(double seconds) { longestStep = seconds; }
int Time::targetFrameRate() { return wantedRate; }
void Time::setTargetFrameRate(int rate) { wantedRate = rate; }
void Time::setCaptureRate(int rate) { rateOfCapture = rate; }

void Time::setVirtual(bool isVirtual) { virtualClock = isVirtual; }
bool Time::isVirtual() { return virtualClock; }

double Time::realtime() {
    if (virtualClock) return instance ? instance->unscaledTime_ : 0;
    static const auto start = std::chrono::steady_clock::now();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

}
