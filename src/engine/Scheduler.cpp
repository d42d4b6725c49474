#include "engine/Scheduler.h"
#include "base/Log.h"
#include "engine/Object.h"
#include "engine/Pace.h"
#include "engine/Report.h"
#include "engine/Stream.h"
#include "engine/Time.h"
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace engine {

// ---- Routines

namespace {
void destroyFrame(detail::RoutinePromiseBase* promise) { promise->handle.destroy(); }
}

Routine::~Routine() {
    if (!promise_) return;
    if (promise_->running)
        promise_->abandoned = true; // its owner drops it from within its own step
    else
        destroyFrame(promise_);
}

bool Routine::step() {
    detail::RoutinePromiseBase* promise = promise_;
    if (!promise || promise->done || promise->running) return false;
    promise->running = true;
    promise->leaf->handle.resume();
    promise->running = false;
    if (promise->abandoned) {
        destroyFrame(promise);
        return false;
    }
    if (!promise->done) return true;
    if (promise->error) std::rethrow_exception(std::exchange(promise->error, nullptr));
    return false;
}

struct Run::State : Waitable, std::enable_shared_from_this<Run::State> {
    Routine routine;
    Component* owner = nullptr;
    std::string name; // for reports
    bool done = false, stopped = false, running = false;
    std::exception_ptr error;
    std::shared_ptr<const void> value;
    const std::type_info* valueType = nullptr;
    Wait::Kind kind = Wait::Kind::NextFrame; // what it waits for
    int64_t since = 0;                       // the frame in which it began to wait
    double due = 0;
    std::shared_ptr<State> sibling; // the next run of its owner

    bool isOver() override { return done && !stopped; } // who awaits a stopped one waits on

    detail::RoutinePromiseBase* promise() const { return routine.promise_; }

    void finish() {
        done = true;
        value = std::move(promise()->value);
        valueType = promise()->valueType;
        routine = {};
    }

    // The lists keep this one until their round is over. Goes on until the routine waits for something that isn't there
    // yet.
    void advance() {
        for (;;) {
            running = true;
            try {
                routine.step();
            } catch (...) {
                error = std::current_exception();
                reportCurrent("a routine of " + name);
            }
            running = false;
            if (stopped || routine.isOver()) return finish();
            since = Time::frame();
            const Wait* wait = promise()->wait;
            kind = wait ? wait->kind : Wait::Kind::NextFrame; // a value costs a frame
            if (!wait) return;
            if (wait->kind == Wait::Kind::Seconds) due = Time::time() + wait->seconds;
            if (wait->kind == Wait::Kind::RealSeconds) due = Time::unscaledTime() + wait->seconds;
            bool atOnce = (wait->kind == Wait::Kind::Until && asks(*wait)) ||
                          (wait->kind == Wait::Kind::For && wait->what && wait->what->isOver());
            if (!atOnce || stopped) return stopped && !done ? finish() : void();
        }
    }

    bool asks(const Wait& wait) {
        try {
            return wait.test();
        } catch (...) {
            error = std::current_exception();
            reportCurrent("a routine of " + name);
            stopped = true;
            return true;
        }
    }

    bool isDue(Scheduler::Beat beat) {
        if (kind == Wait::Kind::EndOfFrame) return beat == Scheduler::Beat::End;
        if (kind == Wait::Kind::FixedStep) return beat == Scheduler::Beat::Fixed;
        if (beat != Scheduler::Beat::Routines) return false;
        bool later = Time::frame() > since;
        if (kind == Wait::Kind::NextFrame) return later;
        const Wait* wait = promise()->wait;
        switch (kind) {
        case Wait::Kind::Seconds: return later && Time::time() >= due;
        case Wait::Kind::RealSeconds: return later && Time::unscaledTime() >= due;
        case Wait::Kind::Until: return asks(*wait);
        case Wait::Kind::FrameThenUntil: return later && asks(*wait);
        case Wait::Kind::For: return !wait->what || wait->what->isOver();
        default: return later;
        }
    }

    void go(Scheduler::Beat beat) {
        if (done || running) return;
        if (!isDue(beat)) return;
        if (stopped) return finish(); // its own test has failed or stopped it
        advance();
    }

    void stop() {
        if (done || stopped) return;
        stopped = true;
        if (!running) finish();
    }
};

bool Run::isRunning() const { return state_ && !state_->done; }
std::exception_ptr Run::error() const { return state_ ? state_->error : nullptr; }
void Run::stop() const {
    if (state_) state_->stop();
}
std::shared_ptr<Waitable> Run::waitable() const { return state_; }
const void* Run::valueOf(const std::type_info& type) const {
    if (!state_) return nullptr;
    bool live = !state_->done;
    const std::type_info* has = live ? state_->promise()->valueType : state_->valueType;
    if (!has || *has != type) return nullptr;
    return live ? state_->promise()->value.get() : state_->value.get();
}

Run Component::start(Routine routine) {
    if (!object_ || !object_->isActiveInHierarchy() || (flags_ & Gone)) {
        base::logError("a routine of " + (class_ ? class_->name : std::string("a component")) +
                       " can't start on an inactive object");
        return {};
    }
    flags_ |= HasRoutines;
    return Scheduler::start(this, std::move(routine));
}

void Component::stopRoutines() {
    if (!(flags_ & HasRoutines)) return;
    flags_ &= ~HasRoutines;
    Scheduler::stopAll(*this);
}

// ---- Beats

namespace {

struct Tick final : Disposable {
    std::function<bool()> run;
    bool over = false, running = false;
    void dispose() override {
        over = true;
        if (!running) run = nullptr;
    }
    bool isDisposed() const override { return over; }
};

struct Pool {
    std::vector<std::thread> threads;
    std::deque<std::function<void()>> jobs;
    std::mutex mutex;
    std::condition_variable wake;
    bool closing = false;

    void post(std::function<void()> job) {
        std::lock_guard lock(mutex);
        if (threads.empty()) {
            for (unsigned i = 0; i < std::clamp(std::thread::hardware_concurrency(), 2u, 4u); ++i)
                threads.emplace_back([this] { work(); });
        }
        jobs.push_back(std::move(job));
        wake.notify_one();
    }
    void work() {
        std::unique_lock lock(mutex);
        for (;;) {
            wake.wait(lock, [this] { return closing || !jobs.empty(); });
            if (jobs.empty()) return;
            auto job = std::move(jobs.front());
            jobs.pop_front();
            lock.unlock();
            guarded("a job of the pool", job);
            job = nullptr;
            lock.lock();
        }
    }
    ~Pool() {
        {
            std::lock_guard lock(mutex);
            closing = true;
        }
        wake.notify_all();
        for (auto& t : threads) t.join();
    }
};

struct {
    std::vector<std::shared_ptr<Run::State>> owned, free; // of components; of streams
    std::unordered_map<const Component*, std::shared_ptr<Run::State>> byOwner;
    std::vector<std::shared_ptr<Tick>> ticks[5];
    std::mutex mutex;
    std::vector<std::function<void()>> posted;
    std::thread::id mainThread = std::this_thread::get_id();
    Subject<bool> pause, focus;
    Subject<Unit> quit, lowMemory;
} all;

Pool& pool() {
    static Pool pool;
    return pool;
}

void runAll(std::vector<std::shared_ptr<Run::State>>& runs, Scheduler::Beat beat) {
    size_t over = 0;
    for (size_t i = 0, count = runs.size(); i < count; ++i) {
        if (i + 8 < count) __builtin_prefetch(runs[i + 8].get());
        auto* run = runs[i].get();
        run->go(beat);
        over += runs[i]->done;
    }
    if (over > 0) std::erase_if(runs, [](auto& run) { return run->done; });
}

}

Subscription Scheduler::tick(Beat beat, std::function<bool()> run) {
    auto tick = std::make_shared<Tick>();
    tick->run = std::move(run);
    all.ticks[int(beat)].push_back(tick);
    return Subscription(tick);
}

Run Scheduler::start(Component* owner, Routine routine) {
    auto state = std::make_shared<Run::State>();
    state->routine = std::move(routine);
    state->owner = owner;
    state->name = owner ? owner->classInfo().name : "a stream";
    if (!state->routine) {
        state->done = true;
        return Run(state);
    }
    (owner ? all.owned : all.free).push_back(state);
    if (owner) {
        auto& first = all.byOwner[owner];
        while (first && first->done) first = std::exchange(first->sibling, nullptr);
        state->sibling = std::exchange(first, state);
    } else {
        tick(Beat::Routines, [state] {
            state->go(Beat::Routines);
            return !state->done;
        });
    }
    state->advance();
    return Run(state);
}

void Scheduler::stopAll(Component& owner) {
    auto it = all.byOwner.find(&owner);
    if (it == all.byOwner.end()) return;
    auto run = std::move(it->second);
    all.byOwner.erase(it);
    while (run) {
        run->stop();
        run = std::exchange(run->sibling, nullptr);
    }
}

void Scheduler::run(Beat beat) {
    runAll(all.owned, beat);
    if (beat == Beat::Fixed || beat == Beat::End)
        runAll(all.free, beat);
    else if (beat == Beat::Routines)
        std::erase_if(all.free, [](auto& run) { return run->done; });
    auto& ticks = all.ticks[int(beat)];
    size_t over = 0;
    for (size_t i = 0, count = ticks.size(); i < count; ++i) {
        auto tick = ticks[i];
        if (!tick->over) {
            tick->running = true;
            bool goesOn = false;
            guarded("a stream", [&] { goesOn = tick->run(); });
            tick->running = false;
            if (!goesOn) tick->over = true;
            if (tick->over) tick->run = nullptr;
        }
        over += tick->over;
    }
    if (over > 0) std::erase_if(ticks, [](auto& tick) { return tick->over; });
}

void Scheduler::runPosted() {
    std::vector<std::function<void()>> now;
    {
        std::lock_guard lock(all.mutex);
        now.swap(all.posted);
    }
    for (auto& f : now) guarded("a posted call", f);
}

void Scheduler::clear() {
    all.byOwner.clear();
    for (auto* runs : {&all.owned, &all.free}) {
        for (auto& run : std::exchange(*runs, {})) run->stop();
    }
    for (auto& ticks : all.ticks) {
        for (auto& tick : std::exchange(ticks, {})) tick->dispose();
    }
    std::vector<std::function<void()>> posted;
    std::lock_guard lock(all.mutex);
    posted.swap(all.posted);
}

void Scheduler::tellPause(bool paused) { all.pause.next(paused); }
void Scheduler::tellFocus(bool focus) { all.focus.next(focus); }
void Scheduler::tellQuit() { all.quit.next({}); }
size_t Scheduler::routines() { return all.owned.size() + all.free.size(); }
size_t Scheduler::ticking() {
    size_t count = 0;
    for (auto& ticks : all.ticks) count += ticks.size();
    return count;
}

Stream<bool> onAppPause() { return all.pause.stream(); }
Stream<bool> onAppFocus() { return all.focus.stream(); }
Stream<Unit> onAppQuit() { return all.quit.stream(); }
Stream<Unit> onLowMemory() { return all.lowMemory.stream(); }

// ---- The dispatcher as the game sees it

void Dispatcher::postToMain(std::function<void()> f) {
    std::lock_guard lock(all.mutex);
    all.posted.push_back(std::move(f));
}
void Dispatcher::postToPool(std::function<void()> f) {
    pool().post([f = std::move(f), work = Pace::begin()]() mutable {
        f();
        work = nullptr;
    });
}
bool Dispatcher::isMainThread() { return std::this_thread::get_id() == all.mainThread; }

void Dispatcher::sweep() {
    for (size_t i = 0; i < all.free.size(); ++i) {
        auto run = all.free[i];
        if (run->done || run->running) continue;
        const Wait* wait = run->promise()->wait;
        if (wait && wait->kind == Wait::Kind::For && wait->what && !wait->what->canEnd()) run->stop();
    }
}

size_t Dispatcher::running() { return all.free.size() + Scheduler::ticking(); }

}
