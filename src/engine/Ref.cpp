#include "engine/Ref.h"
#include "engine/ClassInfo.h"
#include "engine/Subscription.h"
#include "engine/World.h"

namespace engine {
namespace {

int lastId = 0;

// The component that is being made, so that holders among its members find it.
struct {
    const char* begin = nullptr;
    size_t size = 0;
    Anchor* anchor = nullptr;
} making;

bool isInMaking(const void* p) { return size_t(static_cast<const char*>(p) - making.begin) < making.size; }

}

Target::Target() : anchor_(new Anchor) {
    anchor_->target = anchor_->memory = this;
    anchor_->id = ++lastId;
    if (isInMaking(this)) making.anchor = anchor_;
}

Target::~Target() {
    anchor_->target = nullptr;
    ++Anchor::deaths;
    releaseOwned(*anchor_);
    anchor_->memory = nullptr;
    if (anchor_->refs == 0) delete anchor_;
}

void Anchor::lastRefGone() {
    if (!memory)
        delete this;
    else if (target)
        target->unreferenced();
}

void Anchor::unpin() {
    if (--pins > 0) return;
    if (World* world = World::InstanceOrNull())
        world->graves_.push_back(memory);
    else
        delete memory;
}

void detail::throwNull(const std::type_info& type) {
    throw NullReference("null reference: " + ClassInfo::nameOf(type));
}

// Components of one size lie side by side, because the updates walk over thousands of them. Their memory is kept for
// the next ones. The address sanitizer gets each one alone, or it would miss what uses a dead one.
#if __has_feature(address_sanitizer)
static void* take(size_t size) { return ::operator new(size); }
static void giveBack(void* memory, size_t) { ::operator delete(memory); }
#else
static std::vector<void*> spare[32]; // by size in cache lines
static size_t made[32];

static void* take(size_t size) {
    size_t lines = (size + 63) / 64;
    if (lines >= std::size(spare)) return ::operator new(size);
    auto& free = spare[lines];
    if (free.empty()) {
        const size_t count = std::clamp<size_t>(made[lines], 32, 4096); // as many again
        made[lines] += count;
        char* block = static_cast<char*>(::operator new(lines * 64 * count, std::align_val_t(64)));
        for (size_t i = count; i-- > 0;) free.push_back(block + i * lines * 64);
    }
    void* memory = free.back();
    free.pop_back();
    return memory;
}

static void giveBack(void* memory, size_t size) {
    size_t lines = (size + 63) / 64;
    if (lines >= std::size(spare)) return ::operator delete(memory);
    spare[lines].push_back(memory);
}
#endif

void* Component::operator new(size_t size) {
    auto* memory = static_cast<char*>(take(size));
    making = {memory, size, nullptr};
    return memory;
}

void Component::operator delete(void* memory, size_t size) {
    if (memory == making.begin) making = {};
    giveBack(memory, size);
}

void Owned::join(Anchor* anchor) {
    leave();
    if (!anchor || !anchor->target) return release();
    anchor_ = anchor;
    next_ = anchor->owned;
    if (next_) next_->before_ = this;
    anchor->owned = this;
}

void Owned::leave() {
    if (!anchor_) return;
    if (next_) next_->before_ = before_;
    (before_ ? before_->next_ : anchor_->owned) = next_;
    anchor_ = nullptr;
    next_ = before_ = nullptr;
}

void releaseOwned(Anchor& anchor) {
    while (Owned* first = anchor.owned) {
        first->leave();
        first->release();
    }
}

Holder::Holder() {
    if (isInMaking(this) && making.anchor) join(making.anchor);
}

namespace {
struct Action final : Disposable {
    std::function<void()> action;
    bool disposed = false;
    explicit Action(std::function<void()> action) : action(std::move(action)) {}
    void dispose() override {
        if (disposed) return;
        disposed = true;
        auto run = std::move(action);
        action = nullptr;
        if (run) run();
    }
    bool isDisposed() const override { return disposed; }
};
}

Subscription Subscription::onDispose(std::function<void()> action) {
    return Subscription(std::make_shared<Action>(std::move(action)));
}

void Single::set(Subscription content) {
    if (disposed_) return content.dispose();
    if (set_) throw std::logic_error("a single holder was set twice");
    set_ = true;
    content_ = std::move(content);
}

void Single::dispose() {
    disposed_ = true;
    std::exchange(content_, {}).dispose();
}

void Serial::set(Subscription content) { std::exchange(content_, std::move(content)).dispose(); }

void Serial::forget(const Subscription& content) {
    if (content_ == content) content_ = {};
}

void Composite::add(Subscription content) {
    if (disposed_) return content.dispose();
    if (contents_.size() >= 16 && contents_.size() == contents_.capacity())
        std::erase_if(contents_, [](const Subscription& s) { return s.isDisposed(); });
    contents_.push_back(std::move(content));
}

void Composite::clear() {
    for (Subscription& s : std::exchange(contents_, {})) s.dispose();
}

void Composite::dispose() {
    disposed_ = true;
    clear();
}

}
