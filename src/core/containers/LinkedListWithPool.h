#pragma once
#include <concepts>
#include <initializer_list>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

namespace Container {

namespace detail {
void reportPooledListMisuse(); // the list goes on; the report carries the stack
void warnAlreadyRemoved();

// Exact equality: objects are equal when they are the same one, vectors when every component is.
template <class T>
bool sameValue(const T& a, const T& b) {
    if constexpr (requires { a.x, a.y, a.z; })
        return a.x == b.x && a.y == b.y && a.z == b.z;
    else if constexpr (requires { a.x, a.y; })
        return a.x == b.x && a.y == b.y;
    else {
        static_assert(
            std::is_scalar_v<T> || requires { a.get() == b.get(); },
            "values of this type have no order, so they can't be searched for");
        return a == b;
    }
}
}

// A doubly linked list that keeps its removed nodes for the next add, so at its usual size it allocates nothing.
// Every add returns the node as a handle, through which the value is removed later in constant time. A loop may remove
// the value it stands on; it must not remove the one after it.
template <class T>
class LinkedListWithPool {
public:
    class INode {
    public:
        const T& Value() const { return value_; }
        T& Value() { return value_; }
        void Value(T value) { value_ = std::move(value); }
        INode* Next() const { return next_; }
        INode* Prev() const { return prev_; }
        LinkedListWithPool* Parent() const { return parent_; }
        INode* addAfterMe(T value) { return addAfter(this, std::move(value)); }
        INode* addBeforeMe(T value) { return addBefore(this, std::move(value)); }
        void removeMe() { remove(this); }

    private:
        friend LinkedListWithPool;
        T value_{};
        bool isRemoved_ = true; // here it often costs no room
        INode* next_ = nullptr; // of a free node: the next free one
        INode* prev_ = nullptr;
        LinkedListWithPool* parent_ = nullptr;
    };

    // Has taken the following node already when it hands out a value.
    class Enumerator {
    public:
        explicit Enumerator(const LinkedListWithPool& parent) : parent_(&parent), next_(parent.firstNode_) {}
        bool MoveNext() {
            current_ = next_;
            if (!current_) return false;
            next_ = current_->next_;
            return true;
        }
        T& Current() const { return current_->value_; }
        void Reset() { *this = Enumerator(*parent_); }

        T& operator*() const { return current_->value_; }
        Enumerator& operator++() {
            MoveNext();
            return *this;
        }
        bool operator!=(std::nullptr_t) const { return current_ != nullptr; }

    private:
        const LinkedListWithPool* parent_;
        INode* current_ = nullptr;
        INode* next_;
    };

    LinkedListWithPool() = default;
    template <class Sequence>
        requires requires(const Sequence& s) { s.begin(), s.end(); }
    explicit LinkedListWithPool(const Sequence& values) {
        for (auto& value : values) addLast(value);
    }
    LinkedListWithPool(std::initializer_list<T> values) {
        for (auto& value : values) addLast(value);
    }
    LinkedListWithPool(const LinkedListWithPool&) = delete; // nodes know their list
    LinkedListWithPool& operator=(const LinkedListWithPool&) = delete;

    INode* First() const { return firstNode_; }
    INode* Last() const { return lastNode_; }
    int Count() const { return count_; }

    INode* find(const T& value) const {
        for (INode* node = firstNode_; node; node = node->next_)
            if (detail::sameValue(node->value_, value)) return node;
        return nullptr;
    }
    INode* findLast(const T& value) const {
        for (INode* node = lastNode_; node; node = node->prev_)
            if (detail::sameValue(node->value_, value)) return node;
        return nullptr;
    }
    bool contains(const T& value) const { return find(value); }

    INode* addFirst(T value) { return link(nullptr, firstNode_, std::move(value)); }
    INode* addLast(T value) { return link(lastNode_, nullptr, std::move(value)); }

    // Beside a removed node nothing is added, and the answer is null.
    static INode* addBefore(INode* nextNode, T newValue) {
        if (isGone(nextNode)) return nullptr;
        return nextNode->parent_->link(nextNode->prev_, nextNode, std::move(newValue));
    }
    static INode* addAfter(INode* prevNode, T newValue) {
        if (isGone(prevNode)) return nullptr;
        return prevNode->parent_->link(prevNode, prevNode->next_, std::move(newValue));
    }

    static void remove(INode* node) {
        if (node->isRemoved_) return detail::warnAlreadyRemoved();
        LinkedListWithPool& list = *node->parent_;
        (node->prev_ ? node->prev_->next_ : list.firstNode_) = node->next_;
        (node->next_ ? node->next_->prev_ : list.lastNode_) = node->prev_;
        list.count_--;
        node->isRemoved_ = true;
        node->next_ = list.freeNodePool_;
        list.freeNodePool_ = node;
        [[maybe_unused]] T old = std::exchange(node->value_, T{}); // its destructor may use this list
    }
    bool remove(const T& value)
        requires(!std::same_as<T, INode*>)
    {
        INode* node = find(value);
        if (node) remove(node);
        return node;
    }

    void clear() {
        INode* first = firstNode_;
        INode* last = lastNode_;
        if (!first) return;
        for (INode* node = first; node; node = node->next_) node->isRemoved_ = true;
        firstNode_ = lastNode_ = nullptr;
        count_ = 0;
        for (INode* node = first; node; node = node->next_) node->value_ = T{}; // a destructor may use this list
        last->next_ = freeNodePool_;
        freeNodePool_ = first;
    }

    Enumerator GetEnumerator() const { return Enumerator(*this); }
    Enumerator begin() const { return ++Enumerator(*this); }
    std::nullptr_t end() const { return nullptr; }

private:
    static bool isGone(INode* node) {
        if (!node->isRemoved_) return false;
        detail::reportPooledListMisuse();
        return true;
    }

    INode* link(INode* prev, INode* next, T&& value) {
        if (!freeNodePool_) grow();
        INode* node = freeNodePool_;
        freeNodePool_ = node->next_;
        node->value_ = std::move(value);
        node->isRemoved_ = false;
        node->prev_ = prev;
        node->next_ = next;
        (prev ? prev->next_ : firstNode_) = node;
        (next ? next->prev_ : lastNode_) = node;
        count_++;
        return node;
    }

    // Nodes come in blocks, side by side in the order in which they are used: that is what makes walking fast.
    void grow() {
        blocks_.push_back(std::make_unique<INode[]>(blockSize_));
        INode* block = blocks_.back().get();
        for (int i = blockSize_; i-- > 0;) {
            block[i].parent_ = this;
            block[i].next_ = freeNodePool_;
            freeNodePool_ = &block[i];
        }
        if (blockSize_ < 256) blockSize_ *= 2;
    }

    INode* firstNode_ = nullptr;
    INode* lastNode_ = nullptr;
    INode* freeNodePool_ = nullptr;
    int count_ = 0;
    int blockSize_ = 4;
    std::vector<std::unique_ptr<INode[]>> blocks_;
};

}
