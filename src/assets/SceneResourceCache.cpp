/*
 * Queues requests for assets by name and works them off in a coroutine, one queue entry a frame. A
 * request joins the entry that already waits for its name or adds a new one, and goOn starts the
 * coroutine if none is running. Results stay in resources_, and the callbacks hear whether the
 * load finished, failed or was cancelled. A cancelled entry keeps its place in the queue until its
 * turn comes.
 */
#include "assets/SceneResourceCache.h"
#include "assets/SceneResources.h"
#include "engine/Report.h"

COMPONENT(SceneResourceCache)

static void callAll(const std::vector<SceneResourceCache::Callback>& callbacks, const std::string& name,
                    const SceneResourceCache::Asset& asset, SceneResourceCache::Status status) {
    for (const auto& callback : callbacks) engine::guarded(name, [&] { callback(name, asset, status); });
}

void SceneResourceCache::request(const std::string& name, const std::type_info& type, Callback callback) {
    std::vector<Callback> callbacks;
    if (callback) callbacks.push_back(std::move(callback));
    if (!name.empty()) {
        if (get(name)) return;
        if (auto waiting = requests_.find(name); waiting != requests_.end()) {
            // Revives a cancelled entry in its old place; the type of the first request stays.
            // Asking for a, b and a again leaves two entries, a with both callbacks.
            waiting->second->IsCancelled = false;
            for (Callback& one : callbacks) waiting->second->callbacks.push_back(std::move(one));
            return goOn();
        }
    }
    auto element = std::make_shared<QueueElement>(QueueElement{name, &type, std::move(callbacks)});
    loadQueue_.push_back(element);
    if (!name.empty()) requests_[name] = element;
    goOn();
}

void SceneResourceCache::goOn() {
    if (!processing_.isRunning()) processing_ = start(process());
}

void SceneResourceCache::addCallback(Callback callback) { request("", typeid(engine::Target), std::move(callback)); }

engine::Routine SceneResourceCache::process() {
    while (!loadQueue_.empty()) {
        co_await engine::nextFrame();
        Element element = loadQueue_.front();
        loadQueue_.pop_front();
        const std::string& name = element->Name;
        // Forgotten before the load, so that a callback that asks again for a name that failed
        // gets a new entry.
        if (!name.empty()) requests_.erase(name);
        if (element->IsCancelled) continue;
        Asset asset = name.empty() ? nullptr : resources_[name] = SceneResources::load(name, *element->Type);
        callAll(element->callbacks, name, asset, name.empty() || asset ? Status::Finished : Status::Failed);
    }
}

void SceneResourceCache::QueueElement::cancel() {
    // The flag is set and the list emptied before anyone is called, so a callback may request the
    // name again without being called in this round.
    if (std::exchange(IsCancelled, true)) return;
    callAll(std::exchange(callbacks, {}), Name, nullptr, Status::Canceled);
}

void SceneResourceCache::cancel(const std::string& name) {
    if (auto waiting = requests_.find(name); waiting != requests_.end()) Element(waiting->second)->cancel();
}

SceneResourceCache::Asset SceneResourceCache::get(const std::string& name) const {
    auto found = resources_.find(name);
    return found == resources_.end() ? nullptr : found->second;
}

void SceneResourceCache::regist(const std::string& name, Asset resource) {
    if (!resources_.try_emplace(name, std::move(resource)).second)
        throw std::invalid_argument("there is a resource of this name: " + name);
}

void SceneResourceCache::clear() {
    resources_.clear();
    // Runs over a copy, because a callback may add to the queue.
    for (const Element& element : std::deque(loadQueue_)) element->cancel();
}
