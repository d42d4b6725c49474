#pragma once
#include "base/Hash.h"
#include "core/containers/LinkedListWithPool.h"
#include <unordered_map>

namespace UserData {

// How many the player has of each catalog id, the newest id first. What runs out is gone.
class ItemsBase {
public:
    struct Elem {
        base::Hash id;
        int64_t amount = 0;
    };
    using List = Container::LinkedListWithPool<Elem>;

    virtual ~ItemsBase() = default;

    int64_t getAmount(base::Hash id) const;
    virtual void setAmount(base::Hash id, int64_t amount); // refuses ids of other kinds and amounts below 0
    void addAmount(base::Hash id, int64_t amount) { setAmount(id, getAmount(id) + amount); }
    virtual void clear();
    virtual bool validate(base::Hash id) const = 0; // whether the id belongs here

    int64_t TotalAmout() const { return totalAmount_; }
    List::Enumerator begin() const { return datas_.begin(); }
    std::nullptr_t end() const { return nullptr; }

private:
    int64_t totalAmount_ = 0;
    List datas_;
    std::unordered_map<base::Hash, List::INode*> dataMap_;
};

}
