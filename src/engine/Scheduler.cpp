/*
 * Carries routines, per-frame callbacks and posted calls from one frame to the next.
 * Scheduler::start files a Run::State in one of two lists and takes its first step at once; after
 * that, Scheduler::run hands each beat to go(), which checks the wait, and advance(), which
 * resumes the coroutine until it has to wait again. finish() marks a run as done, and a later
 * round drops it from its list. The lists in `all` have no lock and belong to one thread; the
 * posted calls and the pool's jobs are what threads share, each under a mutex.
 */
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

// --- Routines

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

// Goes on, whatever it waits for. Then its `seconds` are the clock's at which the next wait is over.
static void resume(detail::RoutinePromiseBase& promise) {
    promise.leaf->handle.resume();
    // The leaf was resumed, yet the wait is read from the outer promise. A wait of 0.5 set when
    // the clock shows 12 becomes 12.5.
    if (promise.waits == Waits::Seconds) promise.seconds += Time::time();
    if (promise.waits == Waits::RealSeconds) promise.seconds += Time::unscaledTime();
}

static bool isWaiting(const detail::RoutinePromiseBase& promise) {
    switch (promise.waits) {
    case Waits::Seconds: return !Scheduler::isTime(Time::time(), promise.seconds);
    case Waits::RealSeconds: return !Scheduler::isTime(Time::unscaledTime(), promise.seconds);
    case Waits::Until:
    case Waits::FrameThenUntil: return !(*promise.test)();
    case Waits::For: return promise.what && !promise.what->isOver();
    default: return false;
    }
}

// Run::State passes false for isWaitKept because it has found the wait over itself. True as the
// answer means there is more to come. An error ends the routine and is thrown on to the caller
// once.
static bool step(detail::RoutinePromiseBase* promise, bool isWaitKept) {
    if (!promise || promise->done || promise->running) return false;
    promise->running = true;
    try {
        if (!isWaitKept || !isWaiting(*promise)) resume(*promise);
    } catch (...) { // what it waits for
        promise->error = std::current_exception();
        promise->done = true;
    }
    promise->running = false;
    // The owner let go during the step, so the frame is freed here, after its code has returned.
    // An error goes with it, and the promise mustn't be touched afterwards.
    if (promise->abandoned) {
        destroyFrame(promise);
        return false;
    }
    if (!promise->done) return true;
    if (promise->error) std::rethrow_exception(std::exchange(promise->error, nullptr));
    return false;
}

bool Routine::step() { return engine::step(promise_, true); }

// Runs the routine through without frames. Waits for a frame or a beat cost nothing here, but a
// wait for time, a test or another's end that isn't met right after a step throws.
void Routine::drain() {
    while (step())
        if (isWaiting(*promise_)) throw std::logic_error("a routine that is led to its end at once waits for more");
}

static std::function<void()> failureHook;

// Whether a routine has begun to wait for it since its last round.
static bool awaitsStep = false, awaitsEnd = false;

struct Run::State final : Waitable {
    Routine routine;
    bool done = false, stopped = false, running = false;
    Waits waits = Waits::NextFrame;
    int64_t since = 0; // the frame in which it began to wait
    double due = 0;
    const ClassInfo* of = nullptr;  // its owner's class; of a stream's routine none
    std::shared_ptr<State> sibling; // the next run of its owner
    std::exception_ptr error;
    std::function<void()> onError;

    bool isOver() override { return done && !stopped; } // who awaits a stopped one waits on
    // sweep() asks this of what others wait for: a stopped run never reports its end, so whoever
    // awaits it would wait for good.
    bool canEnd() override { return !stopped; }

    detail::RoutinePromiseBase* promise() const { return routine.promise_; }

    // `done` comes first, so that a stop() from within the callbacks does nothing. onError is
    // taken out before it is called and can't run twice. A run that was stopped without an error
    // tells nobody.
    void finish() {
        done = true;
        if (auto tell = std::exchange(onError, nullptr); tell && error) tell(); // the routine still holds its observer
        if (error && of && failureHook) guarded("the hook for failed routines", failureHook);
        routine = {};
    }

    // Whatever it calls may stop the routine: it ends when that has returned. False: it has thrown.
    template <class F>
    bool calls(F f) {
        // While this is set, stop() just marks the run and go() turns back, so the coroutine's
        // frame isn't freed or resumed while its own code runs.
        running = true;
        try {
            f();
        } catch (...) {
            error = std::current_exception();
            reportCurrent(of ? "a routine of " + of->name : "a stream's routine");
        }
        running = false;
        return !error;
    }

    // Goes on until the routine waits for something that isn't there yet. The lists keep this one until their round is
    // over.
    void advance(int64_t frame) {
        for (;;) {
            if (!calls([&] { step(promise(), false); }) || stopped || routine.isOver()) return finish();
            since = frame;
            waits = promise()->waits;
            if (waits == Waits::Value || waits == Waits::NextFrame) { // a value costs a frame
                waits = Waits::NextFrame;
                return;
            }
            awaitsStep |= waits == Waits::FixedStep;
            awaitsEnd |= waits == Waits::EndOfFrame;
            due = promise()->seconds;
            bool isThere = false;
            // A test or a run that is met already costs no frame: the loop resumes at once. Time
            // and FrameThenUntil are first checked by go(), in a later frame.
            if (waits == Waits::Until || waits == Waits::For) isThere = asks();
            if (error || stopped) return finish();
            if (!isThere) return;
        }
    }

    // A test that throws leaves the answer false and sets `error`, so callers look at `error` and
    // `stopped` before they act on it.
    bool asks() {
        bool isThere = false;
        calls([&] {
            const auto& p = *promise();
            isThere = waits == Waits::For ? !p.what || p.what->isOver() : (*p.test)();
        });
        return isThere;
    }

    void go(Scheduler::Beat beat, int64_t frame) {
        if (done || running) return;
        // For a wait begun in frame 10 this is false throughout frame 10 and true from 11 on. So a
        // wait of zero seconds still takes a frame, while EndOfFrame may be over in the frame it
        // began in.
        const bool later = frame > since;
        bool isDue = false;
        switch (waits) {
        case Waits::EndOfFrame: isDue = beat == Scheduler::Beat::End; break;
        case Waits::FixedStep: isDue = beat == Scheduler::Beat::Fixed; break;
        default:
            if (beat != Scheduler::Beat::Routines) return;
            if (waits == Waits::Seconds)
                isDue = later && Scheduler::isTime(Time::time(), due);
            else if (waits == Waits::RealSeconds)
                isDue = later && Scheduler::isTime(Time::unscaledTime(), due);
            else if (waits == Waits::Until || waits == Waits::For || (waits == Waits::FrameThenUntil && later))
                isDue = asks();
            else
                isDue = later && waits == Waits::NextFrame;
        }
        if (error || stopped) return finish();
        if (isDue) advance(frame);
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

// --- Beats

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
            // hardware_concurrency may answer 0, which gives 2 threads; 16 cores give 4. The new
            // threads first wait for the mutex held here.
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
            // Without jobs this is reached only on closing, so what is queued already is still
            // worked off before the thread ends.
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
    // The newest run of each owner; older ones hang on it through `sibling`.
    std::unordered_map<const Component*, std::shared_ptr<Run::State>> byOwner;
    std::vector<std::shared_ptr<Tick>> ticks[5];
    std::mutex mutex;
    std::vector<std::function<void()>> posted;
    std::thread::id mainThread = std::this_thread::get_id();
    Subject<bool> pause;
    Subject<Unit> quit;
} all;

Pool& pool() {
    static Pool pool;
    return pool;
}

void runAll(std::vector<std::shared_ptr<Run::State>>& runs, Scheduler::Beat beat) {
    const int64_t frame = Time::frame();
    size_t over = 0;
    // What is started meanwhile has had its step.
    for (size_t i = 0, count = runs.size(); i < count; ++i) {
        // Routines lie where there was room when they were started.
        if (i + 16 < count) __builtin_prefetch(runs[i + 16].get());
        if (i + 8 < count) __builtin_prefetch(runs[i + 8]->promise());
        runs[i]->go(beat, frame);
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

void Scheduler::setFailureHook(std::function<void()> hook) { failureHook = std::move(hook); }

Run Scheduler::start(Component* owner, Routine routine, std::function<void()> onError) {
    auto state = std::make_shared<Run::State>();
    state->routine = std::move(routine);
    state->of = owner ? &owner->classInfo() : nullptr;
    state->onError = std::move(onError);
    if (!state->routine) {
        state->done = true;
        return Run(state);
    }
    (owner ? all.owned : all.free).push_back(state);
    if (owner) {
        // Ended runs are dropped from the head until a live one turns up; ended ones behind it
        // stay linked. With C done, B live and A done, a new D gives D, B, A.
        auto& first = all.byOwner[owner];
        while (first && first->done) first = std::exchange(first->sibling, nullptr);
        state->sibling = std::exchange(first, state);
    } else {
        // Takes its turn among the other ticks of this beat. Being in `all.free` as well lets
        // fixed steps, frame ends, sweep() and clear() reach it.
        tick(Beat::Routines, [state] {
            state->go(Beat::Routines, Time::frame());
            return !state->done;
        });
    }
    state->advance(Time::frame());
    return Run(state);
}

void Scheduler::stopAll(Component& owner) {
    auto it = all.byOwner.find(&owner);
    if (it == all.byOwner.end()) return;
    // The chain leaves the map first, so a routine started while these end gets a new entry and
    // isn't stopped with them.
    auto run = std::move(it->second);
    all.byOwner.erase(it);
    while (run) {
        run->stop();
        run = std::exchange(run->sibling, nullptr);
    }
}

void Scheduler::run(Beat beat) {
    if (beat == Beat::Routines) {
        runAll(all.owned, beat);
        std::erase_if(all.free, [](auto& run) { return run->done; }); // they tick below
    } else if ((beat == Beat::Fixed && std::exchange(awaitsStep, false)) ||
               (beat == Beat::End && std::exchange(awaitsEnd, false))) {
        // The flag was cleared before this round, so a routine that waits for the same beat again
        // sets it anew for the next one. Without a waiter the lists aren't walked at all.
        runAll(all.owned, beat);
        runAll(all.free, beat);
    }
    auto& ticks = all.ticks[int(beat)];
    size_t over = 0;
    for (size_t i = 0, count = ticks.size(); i < count; ++i) {
        Tick* tick = ticks[i].get(); // stays until the round is over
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
        // Taken out in one go, so the calls run without the lock and may post more, which waits
        // for the next runPosted().
        now.swap(all.posted);
    }
    for (auto& f : now) guarded("a posted call", f);
}

void Scheduler::clear() {
    for (int round = 0; round < 10; ++round) { // what ends may begin something new
        all.byOwner.clear();
        for (auto* runs : {&all.owned, &all.free}) {
            // The lists are emptied before anything in them is stopped, so what is started
            // meanwhile lands in a fresh list and is met by the next round.
            for (auto& run : std::exchange(*runs, {})) run->stop();
        }
        for (auto& ticks : all.ticks) {
            for (auto& tick : std::exchange(ticks, {})) tick->dispose();
        }
        // Declared ahead of the lock, hence destroyed after its release: what the dropped calls
        // hold may post again without a deadlock.
        std::vector<std::function<void()>> posted;
        std::lock_guard lock(all.mutex);
        posted.swap(all.posted);
    }
}

void Scheduler::tellPause(bool paused) { all.pause.next(paused); }
void Scheduler::tellQuit() { all.quit.next({}); }
size_t Scheduler::routines() { return all.owned.size() + all.free.size(); }
size_t Scheduler::ticking() {
    size_t count = 0;
    for (auto& ticks : all.ticks) count += ticks.size();
    return count;
}

Stream<bool> onAppPause() { return all.pause.stream(); }
Stream<Unit> onAppQuit() { return all.quit.stream(); }

// --- The dispatcher as the game sees it

void Dispatcher::postToMain(std::function<void()> f) {
    std::lock_guard lock(all.mutex);
    all.posted.push_back(std::move(f));
}
void Dispatcher::postToPool(std::function<void()> f) {
    // Pace::begin() is called here, by the poster, not when a thread takes the job. Its result is
    // held until f has returned.
    pool().post([f = std::move(f), work = Pace::begin()]() mutable {
        f();
        work = nullptr;
    });
}
bool Dispatcher::isMainThread() { return std::this_thread::get_id() == all.mainThread; }

// Stops ownerless routines that wait for something that can no longer end. If B awaits a stopped A
// and C awaits B, stopping B leaves C without hope too, hence another pass after each find. The
// index and the copied pointer stay good even if stopping one adds others.
void Dispatcher::sweep() {
    // What one of them held may have been the last that could end another's wait.
    for (bool again = true; std::exchange(again, false);) {
        for (size_t i = 0; i < all.free.size(); ++i) {
            auto run = all.free[i];
            if (run->done || run->running || run->waits != Waits::For) continue;
            if (Waitable* what = run->promise()->what; !what || what->canEnd()) continue;
            run->stop();
            again = true;
        }
    }
}

size_t Dispatcher::running() { return all.free.size() + Scheduler::ticking(); }

}
