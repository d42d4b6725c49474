/*
 * Keeps stored objects in a free and an active list and passes them between the two; both `alloc`
 * and `free` go through `move`.
 */
#pragma once
#include "engine/Object.h"
#include <vector>

namespace Container {

// A pool that others fill, one object at a time. It switches nothing on or off but what is stored.
template <class T>
class GameObjStockPile {
public:
    // Counts what was stored, whether in or out; `alloc` and `free` leave it alone.
    int Capacity = 0;

    void store(T* obj) {
        obj->object()->setActive(false);
        freeList_.push_back(obj);
        Capacity++;
    }
    // On an empty list the index wraps around, but `move` returns null before it uses it.
    T* alloc() { return move(freeList_, activeList_, freeList_.size() - 1); }
    void free(T* val) {
        // Null or an object that isn't out changes nothing.
        for (size_t i = 0; val && i < activeList_.size(); i++)
            if (activeList_[i] == val) return (void)move(activeList_, freeList_, i);
    }
    void clear() {
        for (auto* list : {&activeList_, &freeList_}) {
            for (auto& element : *list)
                if (element) engine::destroy(element->object());
            list->clear();
        }
        Capacity = 0;
    }
    int Count() const { return int(activeList_.size()); }

private:
    using List = std::vector<engine::Ref<T>>;
    static T* move(List& from, List& to, size_t index) {
        if (from.empty()) return nullptr;
        to.push_back(from[index]);
        from.erase(from.begin() + index);
        return to.back();
    }

    List activeList_, freeList_;
};

}
