#pragma once
#include "engine/Object.h"
#include <map>

namespace Container {

// One scene object for each key. Whoever is given a new one loses the old one.
template <class TKey, class TValue>
class GameObjMap {
public:
    // A new object with a TValue, below `parent` if there is one.
    TValue* add(const TKey& key, engine::Transform* parent = nullptr) {
        destroy(key);
        auto* inst = engine::Object::create(engine::ClassInfo::of<TValue>().simpleName, parent)->template add<TValue>();
        cache_[key] = inst;
        return inst;
    }
    TValue* add(const TKey& key, TValue* inst) {
        if (!inst) return nullptr;
        TValue* old = (*this)[key];
        if (old && old->object() != inst->object()) engine::destroy(old->object());
        cache_[key] = inst;
        return inst;
    }
    void remove(const TKey& key) {
        destroy(key);
        cache_.erase(key);
    }
    void removeAll() {
        for (auto& entry : cache_)
            if (entry.second) engine::destroy(entry.second->object());
        cache_.clear();
    }
    bool containsKey(const TKey& key) const { return (*this)[key]; }
    TValue* operator[](const TKey& key) const {
        auto found = cache_.find(key);
        return found == cache_.end() ? nullptr : found->second.get();
    }

private:
    void destroy(const TKey& key) {
        if (TValue* old = (*this)[key]) engine::destroy(old->object());
    }

    std::map<TKey, engine::Ref<TValue>> cache_;
};

}
