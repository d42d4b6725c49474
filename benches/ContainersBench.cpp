/*
 * Times a pooled linked list against std::list, first for filling and emptying it, then for
 * walking through it.
 */
#include "benches/Bench.h"
#include "core/containers/LinkedListWithPool.h"
#include <list>

static constexpr int count = 10'000;

BENCH(containers) {
    Container::LinkedListWithPool<int> ours;
    std::list<int> theirs;
    bench::compare("containers-add-remove",
                   [&] {
                       // Each run leaves the list empty again, so all runs do the same work and
                       // the walk below starts with exactly 10,000 values.
                       for (int i = 0; i < count; i++) ours.addLast(i);
                       while (auto* node = ours.First()) node->removeMe();
                   },
                   {{"std::list", [&] {
                         for (int i = 0; i < count; i++) theirs.push_back(i);
                         while (!theirs.empty()) theirs.pop_front();
                     }}});

    std::vector<std::unique_ptr<char[]>> others; // values come while the game makes other things as well
    for (int i = 0; i < count; i++) {
        ours.addLast(i);
        theirs.push_back(i);
        // A block between two insertions keeps the nodes of std::list from lying side by side, as
        // they would in a fresh heap.
        others.push_back(std::make_unique<char[]>(64));
    }
    auto sum = [](auto& list) {
        long total = 0;
        for (int value : list) total += value;
        bench::keep(total);
    };
    bench::compare("containers-walk", [&] { sum(ours); }, {{"std::list", [&] { sum(theirs); }}});
}
