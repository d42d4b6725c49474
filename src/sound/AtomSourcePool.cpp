#include "sound/AtomSourcePool.h"

namespace Sound {

static int serialNumber_g = 0; // of all pools

void AtomSourcePool::add(engine::Object& owner, const std::string& category) {
    auto* source = owner.add<engine::SoundSource>();
    source->category = category;
    free_.push_back(int(holders_.size()));
    holders_.push_back(std::make_unique<AtomSourceHolder>(AtomSourceHolder{.AtomSource = source}));
}

void AtomSourcePool::clear() {
    for (const auto& holder : holders_)
        if (holder->AtomSource) engine::destroy(holder->AtomSource.get());
    holders_.clear();
    free_.clear();
    active_.clear();
}

AtomSourceHolder* AtomSourcePool::alloc() {
    if (free_.empty()) return nullptr;
    const int index = free_.back();
    free_.pop_back();
    AtomSourceHolder* holder = active_.emplace_back(holders_[size_t(index)].get());
    serialNumber_g = (serialNumber_g + 1) & 0x7FFF;
    holder->Handle = index | serialNumber_g << SERIAL_SHIFT;
    return holder;
}

void AtomSourcePool::free(AtomSourceHolder& holder) {
    if (holder.Handle == -1) return;
    if (auto& source = holder.AtomSource) {
        source->stop();
        source->spatial = false;
        if (source->follows) engine::destroy(source->follows->object());
        source->follows = nullptr;
    }
    std::erase(active_, &holder);
    free_.push_back(holder.Handle & INDEX_MASK);
    holder = {.AtomSource = holder.AtomSource};
}

AtomSourceHolder* AtomSourcePool::get(int handle) {
    const size_t index = size_t(handle & INDEX_MASK);
    if (handle == -1 || index >= holders_.size()) return nullptr;
    return holders_[index]->Handle == handle ? holders_[index].get() : nullptr;
}

void AtomSourcePool::reclaim() {
    using Status = engine::SoundSource::Status;
    for (AtomSourceHolder* holder : std::vector(active_.rbegin(), active_.rend())) {
        const Status status = holder->AtomSource ? holder->AtomSource->status() : Status::Stopped;
        if (status != Status::Preparing && status != Status::Playing)
            free(*holder);
        else if (holder->isRequestEnd)
            holder->AtomSource->stop();
    }
}

}
