#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

// Small comparisons with what people would use instead. A file in benches/ holds one or more:
//
//     BENCH(hash_crc) {
//         bench::compare("hash-crc", [&] { bench::keep(crc(names)); }, {{"zlib", [&] { bench::keep(...); }}});
//     }
//
// gives a line of the table: "1.09  hash-crc  1.20ms  zlib 1.31ms". First stands how many times as fast as the best
// peer we are; the table begins with the worst.
namespace bench {

using Work = std::function<void()>;

struct Peer {
    std::string name;
    Work work;
};

// Runs all of them in turn, several times over, and counts the best time of each.
void compare(const std::string& name, const Work& ours, const std::vector<Peer>& peers);

// The same without a peer.
void measure(const std::string& name, const Work& ours);

// For times that were taken elsewhere, such as those of a started program. In seconds.
using Others = std::vector<std::pair<std::string, double>>;
void print(const std::string& name, double ours, const Others& others = {});
void printBytes(const std::string& name, double ours, const Others& others = {}); // the same for memory
void printNoted(const std::string& name, double ours, const std::string& note);   // with words in place of others

int64_t allocations(); // of the whole program, so far

// Makes the compiler believe that the value is used.
template <class T>
void keep(const T& value) {
    asm volatile("" : : "r"(&value) : "memory");
}

struct Entry {
    Entry(const char* name, void (*run)());
};

}

#define BENCH(name)                                                                                                    \
    static void bench_##name();                                                                                        \
    static const ::bench::Entry entry_##name{#name, bench_##name};                                                     \
    static void bench_##name()
