#include "engine/World.h"
#include "base/Log.h"
#include "engine/RectTransform.h"
#include "engine/Report.h"
#include "engine/Scheduler.h"
#include "engine/Time.h"
#include <chrono>
#include <cmath>

namespace engine {
namespace {

World* instance = nullptr;
World::SceneSource scenes;
float scaleOfTime = 1;
int wantedRate = -1, rateOfCapture = 0;
bool virtualClock = false;
constexpr float step = 1.f / 60;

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
    wantedRate = -1;
    rateOfCapture = 0;
}

World::~World() {
    quitting_ = true;
    for (Component* c : Object::findComponents(typeid(Component))) {
        if (!c->isDestroyed() && (c->flags_ & Component::Created)) guarded(c->class_->name, [&] { c->appQuit(); });
    }
    Scheduler::tellQuit();
    for (int round = 0; !roots_.empty() && round < 100; ++round) {
        for (Object* root : std::vector(roots_)) destroyNow(root);
        closing_ = true; // what is made from now on goes without hooks, or services revive each other for ever
    }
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

// ---- Hooks

void World::live(Component& c) {
    auto& all = living_[c.class_];
    c.slot_ = int32_t(all.size());
    all.push_back(&c);
}

void World::die(Component& c) {
    if (c.slot_ < 0) return;
    auto& all = living_[c.class_];
    all[size_t(c.slot_)] = all.back();
    all.back()->slot_ = c.slot_;
    all.pop_back();
    c.slot_ = -1;
}

void World::learnName(Object& o) {
    auto& all = names_[o.name_];
    o.nameSlot_ = int(all.size());
    all.push_back(&o);
}

void World::forgetName(Object& o) {
    auto named = names_.find(o.name_);
    auto& all = named->second;
    all[size_t(o.nameSlot_)] = all.back();
    all.back()->nameSlot_ = o.nameSlot_;
    all.pop_back();
    o.nameSlot_ = -1;
    if (all.empty()) names_.erase(named);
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
    std::vector<Component*> all;
    for (Object* o : objects) all.insert(all.end(), o->components_.begin(), o->components_.end());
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
    std::vector<Object*> branch;
    for (Object* o : objects) {
        bool hasParentHere = o->parent() && std::find(objects.begin(), objects.end(), o->parent()) != objects.end();
        if (!hasParentHere) o->collect(branch);
    }
    std::erase_if(branch, [](Object* o) { return !o->activeHere_; });
    world.settle(branch);
}

World::MakingTemplates::MakingTemplates() : before_(std::exchange(World::Instance().makingTemplates_, true)) {}
World::MakingTemplates::~MakingTemplates() { World::Instance().makingTemplates_ = before_; }

// ---- Updates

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
        if (c.class_->hooks >> i & 1) updates_[i].joining.push_back({keyOf(c), &c});
    }
}

void World::leave(Component& c) {
    if (!(c.flags_ & Component::Started)) return;
    int64_t key = keyOf(c);
    for (int i = 0; i < 4; ++i) {
        if (!(c.class_->hooks >> i & 1)) continue;
        Updates& u = updates_[i];
        auto it = std::lower_bound(u.list.begin(), u.list.end(), key, [](auto& e, int64_t k) { return e.key < k; });
        if (it != u.list.end() && it->key == key && it->component) {
            it->component = nullptr;
            ++u.holes;
        } else {
            std::erase_if(u.joining, [&](auto& e) { return e.component == &c; });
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
    auto byKey = [](auto& a, auto& b) { return a.key < b.key; };
    if (u.holes > 64 && u.holes > u.list.size() / 4) {
        std::erase_if(u.list, [](auto& e) { return !e.component; });
        u.holes = 0;
    }
    if (!u.joining.empty()) {
        std::sort(u.joining.begin(), u.joining.end(), byKey);
        // One that left and came back finds its own hole.
        std::erase_if(u.joining, [&](auto& e) {
            auto it = std::lower_bound(u.list.begin(), u.list.end(), e, byKey);
            if (it == u.list.end() || it->key != e.key) return false;
            it->component = e.component;
            --u.holes;
            return true;
        });
        auto middle = ptrdiff_t(u.list.size());
        u.list.insert(u.list.end(), u.joining.begin(), u.joining.end());
        std::inplace_merge(u.list.begin(), u.list.begin() + middle, u.list.end(), byKey);
        u.joining.clear();
    }
    auto method = hookOf[index];
    // While it runs, those that leave become holes and those that come wait, so the list stays where it is.
    Updates::Entry *entry = u.list.data(), *end = entry + u.list.size();
    while (entry != end) {
        try {
            if (hook == EachUpdate) {
                for (; entry != end; ++entry) {
                    if (Component* c = entry->component) [[likely]]
                        c->eachUpdate();
                }
            } else {
                for (; entry != end; ++entry) {
                    if (Component* c = entry->component) (c->*method)();
                }
            }
        } catch (...) {
            Component* c = entry->component;
            reportCurrent(c ? c->class_->name : "an update");
            ++entry;
        }
    }
}

std::vector<Component*> World::running(Hook hook) const {
    const Updates& u = updates_[__builtin_ctz(hook)];
    std::vector<Updates::Entry> all = u.list;
    all.insert(all.end(), u.joining.begin(), u.joining.end());
    std::erase_if(all, [](auto& e) { return !e.component; });
    std::sort(all.begin(), all.end(), [](auto& a, auto& b) { return a.key < b.key; });
    std::vector<Component*> components;
    for (auto& e : all) components.push_back(e.component);
    return components;
}

// ---- The frame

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
    delta_ = float(seconds * double(scaleOfTime));
    time_ += seconds * double(scaleOfTime);

    Scheduler::runPosted();
    runSystems(Phase::Answers);
    runSystems(Phase::Input);

    // The nearest whole number of steps: a display's jitter then gives no frame none or two.
    fixedRest_ += seconds * double(scaleOfTime);
    int steps = scaleOfTime > 0 ? int(std::lround(fixedRest_ * 60)) : 0;
    fixedRest_ -= steps / 60.0;
    for (inFixedStep_ = true; steps > 0; --steps) {
        fixedTime_ += 1 / 60.0;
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

// ---- Scenes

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
    std::vector<Ref<Object>> old(roots_.begin(), roots_.end());
    for (auto& root : old) {
        if (root && !root->persistent_) destroyNow(root);
    }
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
    for (Component* c : Object::findComponents(typeid(Component))) {
        if (!c->isDestroyed() && (c->flags_ & Component::Created))
            guarded(c->class_->name, [&] { c->appFocus(focus); });
    }
    Scheduler::tellFocus(focus);
}

World::Counts World::counts() const {
    Counts counts;
    counts.objects = objects_;
    for (auto& [info, all] : living_) counts.components += all.size();
    counts.routines = Scheduler::routines();
    counts.streams = Scheduler::ticking();
    return counts;
}

// ---- Time

double Time::time() { return World::Instance().time_; }
float Time::delta() { return World::Instance().inFixedStep_ ? step : World::Instance().delta_; }
double Time::unscaledTime() { return World::Instance().unscaledTime_; }
float Time::unscaledDelta() { return World::Instance().unscaledDelta_; }
int64_t Time::frame() { return World::Instance().frame_; }
double Time::fixedTime() { return World::Instance().fixedTime_; }
float Time::fixedDelta() { return step; }
double Time::sceneTime() { return World::Instance().time_ - World::Instance().sceneStart_; }
bool Time::inFixedStep() { return World::Instance().inFixedStep_; }
float Time::timeScale() { return scaleOfTime; }
void Time::setTimeScale(float scale) { scaleOfTime = scale > 0 ? scale : 0; }
int Time::targetFrameRate() { return wantedRate; }
void Time::setTargetFrameRate(int rate) { wantedRate = rate; }
int Time::captureRate() { return rateOfCapture; }
void Time::setCaptureRate(int rate) { rateOfCapture = rate; }

void Time::setVirtual(bool isVirtual) { virtualClock = isVirtual; }
bool Time::isVirtual() { return virtualClock; }

double Time::realtime() {
    if (virtualClock) return instance ? instance->unscaledTime_ : 0;
    static const auto start = std::chrono::steady_clock::now();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

}
