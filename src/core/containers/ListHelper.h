/*
 * Reads, copies, filters, rotates and randomly picks from vectors, without any state of its own.
 * The lookups lean on one another: a search gives an index or -1, and getOrElse turns an index
 * outside the list into the fallback value. Items are returned as copies, so changing a result
 * leaves the list as it was.
 */
#pragma once
#include "core/containers/TemporaryListPool.h"
#include <concepts>
#include <stdexcept>

namespace Container {

// What game logic does with lists. `random` is a PMath::Xorshift: the number and the order of draws are behaviour.
class ListHelper {
public:
    // type_identity_t keeps elseValue out of type deduction: T comes from the list alone, so
    // nullptr will do as the fallback for a list of pointers.
    template <class T>
    static T getOrElse(const std::vector<T>& self, int index, std::type_identity_t<T> elseValue) {
        return index >= 0 && index < int(self.size()) ? self[index] : elseValue;
    }
    template <class T>
    static T firstOrElse(const std::vector<T>& self, std::type_identity_t<T> elseValue) {
        return getOrElse(self, 0, std::move(elseValue));
    }
    template <class T>
    static T lastOrElse(const std::vector<T>& self, std::type_identity_t<T> elseValue) {
        // An empty list gives index -1 and with it elseValue.
        return getOrElse(self, int(self.size()) - 1, std::move(elseValue));
    }

    template <class T>
    static void addRange(std::vector<T>& self, const std::vector<T>& other) {
        self.insert(self.end(), other.begin(), other.end());
    }
    template <class T>
    static void copyFrom(std::vector<T>& self, const std::vector<T>& other) {
        // `other` must be a different list, as it would be empty by the time it is read.
        self.clear();
        addRange(self, other);
    }

    // Keeps what matches. Asks from the last item to the first.
    template <class T>
    static void filter(std::vector<T>& self, const std::predicate<const T&> auto& matcher) {
        // Going backwards, an erase shifts only items that have already been asked about.
        for (size_t i = self.size(); i-- > 0;)
            if (!matcher(self[i])) self.erase(self.begin() + i);
    }
    template <class T>
    static void findAll(const std::vector<T>& self, std::vector<T>& other,
                        const std::predicate<const T&> auto& matcher) {
        if (&self == &other) throw std::invalid_argument("self と other は別にしないとけない.");
        other.clear();
        for (auto& item : self)
            if (matcher(item)) other.push_back(item);
    }
    template <class T, class P>
    static int findIndex(const std::vector<T>& self, const P& prm,
                         const std::predicate<const T&, const P&> auto& matcher) {
        for (size_t i = 0; i < self.size(); i++)
            if (matcher(self[i], prm)) return int(i);
        return -1;
    }
    template <class T, class P>
    static T find(const std::vector<T>& self, const P& prm, const std::predicate<const T&, const P&> auto& matcher) {
        // No match gives T{}, which can't be told from a matching item that equals T{}.
        return getOrElse(self, findIndex(self, prm, matcher), T{});
    }

    // The item at j moves to j + shiftCount, round the end. `workList` holds a copy of the result afterwards.
    template <class T>
    static void circularShift(std::vector<T>& self, int shiftCount, std::vector<T>& workList) {
        int count = int(self.size());
        // Also keeps the modulo below from dividing by zero. On this way out workList isn't
        // touched and still holds what it held before.
        if (shiftCount == 0 || count == 0) return;
        workList.clear();
        // With five items A to E and a shift of 2, the first one read is (5 - 2 + 0) % 5 = 3,
        // which gives D E A B C. A negative shift leaves a negative remainder, so the index stays
        // positive: -2 starts at 7 % 5 = 2 and gives C D E A B.
        for (int i = 0, shift = shiftCount % count; i < count; i++)
            workList.push_back(self[(count - shift + i) % count]);
        copyFrom(self, workList);
    }
    template <class T>
    static void circularShift(std::vector<T>& self, int shiftCount) {
        auto work = TemporaryListPool<>::alloc<T>();
        circularShift(self, shiftCount, work.List);
    }

    template <class T>
    static void shuffle(std::vector<T>& list, auto& random) {
        int count = int(list.size());
        // Makes count - 1 draws with the same bounds whatever i is. Other bounds or another number
        // of draws would change the order that a given random state leads to.
        for (int i = 0; i < count - 1; i++) {
            int other = random.range(0, count - 1);
            std::swap(list[i], list[other]);
        }
    }

    // Each index with a chance in proportion to its weight; -1 when nothing weighs anything.
    template <class T>
    static int findIndexByWeightAndRandom(const std::vector<T>& self, auto& rnd,
                                          const std::invocable<const T&, int> auto& getWeight) {
        if (self.empty()) return -1;
        int sum = 0;
        // getWeight is asked again in the second pass and must give the same answers, or the drawn
        // number no longer fits the running total.
        for (size_t i = 0; i < self.size(); i++) sum += getWeight(self[i], int(i));
        int drawn = rnd.range(0, sum - 1);
        int total = 0;
        for (size_t i = 0; i < self.size(); i++) {
            int weight = getWeight(self[i], int(i));
            if (weight == 0) continue;
            total += weight;
            // Weights 2, 0 and 3 add up to 5: a draw of 0 or 1 picks index 0, and 2 to 4 pick
            // index 2.
            if (drawn < total) return int(i);
        }
        return -1;
    }
    template <class T>
    static T findByWeightAndRandom(const std::vector<T>& self, auto& rnd,
                                   const std::invocable<const T&, int> auto& weightGetter,
                                   std::type_identity_t<T> defaultValue) {
        return getOrElse(self, findIndexByWeightAndRandom(self, rnd, weightGetter), std::move(defaultValue));
    }
};

}
