#pragma once
#include "base/Hash.h"
#include "base/OrderedMap.h"

namespace UserData {

// Tickets and other things that expire. Each piece has a number of its own.
class ExpItems {
public:
    struct Elem {
        Elem(int64_t uid, base::Hash cid, int64_t expireAt);

        int64_t uid;
        base::Hash cid;
        int64_t expireAt; // seconds since 1970; gone from that second on
    };

    void add(const Elem& elem);
    void tryRemove(int64_t uid);
    int64_t getAmount(base::Hash catalogId); // drops what has expired
    void clear() { elems_.clear(); }

    // The pieces of each catalog id that there are any of. Copies, since asking for an amount drops pieces.
    class Enumerator {
    public:
        std::vector<Elem> operator*() const { return at().second; }
        Enumerator& operator++() { return ++index_, skip(); }
        bool operator!=(std::nullptr_t) const { return index_ < items_->elems_.size(); }

    private:
        friend ExpItems;
        explicit Enumerator(const ExpItems& items) : items_(&items) { skip(); }
        const std::pair<base::Hash, std::vector<Elem>>& at() const {
            return items_->elems_.begin()[static_cast<std::ptrdiff_t>(index_)];
        }
        Enumerator& skip() {
            while (*this != nullptr && at().second.empty()) ++index_;
            return *this;
        }
        const ExpItems* items_;
        size_t index_ = 0;
    };
    Enumerator begin() { // drops what has expired
        removeExpired();
        return Enumerator(*this);
    }
    std::nullptr_t end() const { return nullptr; }

private:
    void removeExpired();

    int64_t lastCheckUTS_ = 0;
    base::OrderedMap<base::Hash, std::vector<Elem>> elems_;
};

}
