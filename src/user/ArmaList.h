#pragma once
#include "base/OrderedMap.h"
#include "tables/gear/Armament_DefaultTableAccessor.h"
#include "user/Arma.h"

namespace WebApi {
template <class X>
class Records;
}

namespace UserData {

// The pieces of one kind that the player owns, by their numbers, and the default pieces that fill empty slots.
template <class T>
class ArmaList {
public:
    using Series = Armament_SeriesTableAccessor::Series;
    static constexpr int DEFAULT0 = 0, DEFAULT1 = 1; // short-range weapons and arms, long-range weapons and legs

    virtual ~ArmaList() = default;

    int Count() const { return static_cast<int>(uniqueDic_.size()); }
    void clear(); // then knows the default pieces
    void add(std::shared_ptr<T> piece);
    template <class Data>
    void addAll(const WebApi::Records<Data>& pieces); // those that have a number
    void remove(int64_t uniqueId);

    std::shared_ptr<T> getUnique(int64_t uniqueId, bool withError) const; // null where the player has none
    std::shared_ptr<T> getUnique(int64_t uniqueId, int category, base::Hash charaId, bool withError) const;
    std::shared_ptr<T> getDefault(Series series, int category, base::Hash charaId, bool withError) const;
    int getExgLmtGrpCnt(base::Hash groupId) const; // how many of the group the player owns

    // Asks for each pair of number and piece, in the order in which they came.
    template <class Predicate>
    std::vector<std::shared_ptr<T>> findAll(Predicate predicate) const {
        std::vector<std::shared_ptr<T>> found;
        for (auto& pair : uniqueDic_) {
            if (predicate(pair)) found.push_back(pair.second);
        }
        return found;
    }

protected:
    virtual void addAllDefault() = 0;
    virtual base::Hash defaultOf(const Armament_DefaultTableAccessor::Pack& pack, int category) const = 0;
    void addDefault(std::shared_ptr<T> piece);

private:
    base::OrderedMap<int64_t, std::shared_ptr<T>> uniqueDic_;
    base::OrderedMap<base::Hash, std::shared_ptr<T>> defaultDic_;
    base::OrderedMap<base::Hash, int> exgLmtGrpCnt_;
};

class WepList : public ArmaList<Wep> {
protected:
    void addAllDefault() override;
    base::Hash defaultOf(const Armament_DefaultTableAccessor::Pack& pack, int category) const override;
};

class EquipList : public ArmaList<Equip> {
protected:
    void addAllDefault() override;
    base::Hash defaultOf(const Armament_DefaultTableAccessor::Pack& pack, int category) const override;
};

}
