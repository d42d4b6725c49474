/*
 * Runs the registered benches one after the other, each in a forked process, and prints a table of
 * what they found. Entry's constructor adds a bench to the list that main goes through. Within a
 * bench, compare lets race find the best times; all results pass through put into a temporary
 * file, which the parent reads at the end. The global operator new is replaced too, so that
 * allocations can be counted.
 */
#include "benches/Bench.h"
#include <atomic>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <map>
#include <new>
#include <sys/wait.h>
#include <unistd.h>

// Atomic, because threads may allocate at the same time.
static std::atomic<int64_t> allocations_g;
void* operator new(size_t size) {
    ++allocations_g;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
// Must match the malloc above: memory from operator new ends here.
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace bench {

int64_t allocations() { return allocations_g; }

namespace {

constexpr int Rounds = 7;
constexpr double Shortest = 0.02; // seconds that one taking of the time lasts at least

struct Registered {
    std::string name;
    void (*run)();
};

std::vector<Registered>& all() {
    // Made at the first call, so that entries constructed before main find the list ready,
    // whatever the order of the source files.
    static std::vector<Registered> list;
    return list;
}

double seconds(const Work& work, long times) {
    auto start = std::chrono::steady_clock::now();
    for (long i = 0; i < times; i++) work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// times is how many runs make up one taking; best is the time of a single run in seconds.
struct Contender {
    const Work* work;
    long times = 1;
    double best = 1e300;
};

void race(std::vector<Contender>& contenders) {
    for (Contender& c : contenders) { // also warms the caches up
        double taken;
        // Far too short takings grow eightfold, which also avoids dividing by a time of zero.
        // Nearer ones are scaled with a fifth to spare: 100 runs in 0.005 s become 100 × 4 × 1.2,
        // about 480.
        while ((taken = seconds(*c.work, c.times)) < Shortest)
            c.times = taken < Shortest / 16 ? c.times * 8 : long(double(c.times) * Shortest / taken * 1.2) + 1;
    }
    // Contenders alternate within a round, so a slow phase of the machine doesn't hit just one of
    // them.
    for (int round = 0; round < Rounds; round++)
        for (Contender& c : contenders) c.best = std::min(c.best, seconds(*c.work, c.times) / double(c.times));
}

std::string text(double s) {
    const char* unit = "s";
    if (s < 1e-6)
        s *= 1e9, unit = "ns";
    else if (s < 1e-3)
        s *= 1e6, unit = "us";
    else if (s < 1)
        s *= 1e3, unit = "ms";
    char buffer[32];
    snprintf(buffer, sizeof buffer, "%.3g%s", s, unit);
    return buffer;
}

}

Entry::Entry(const char* name, void (*run)()) { all().push_back({name, run}); }

void compare(const std::string& name, const Work& ours, const std::vector<Peer>& peers) {
    // Ours stands first, so peer i is contender i + 1. The pointers lead to the caller's
    // arguments, which live until compare returns.
    std::vector<Contender> contenders{{&ours}};
    for (const Peer& peer : peers) contenders.push_back({&peer.work});
    race(contenders);
    std::vector<std::pair<std::string, double>> times;
    for (size_t i = 0; i < peers.size(); i++) times.emplace_back(peers[i].name, contenders[i + 1].best);
    print(name, contenders[0].best, times);
}

void measure(const std::string& name, const Work& ours) { compare(name, ours, {}); }

// Each bench runs in a process of its own; what it has found stands in a file that all of them share: the ratio, then
// the line.
static FILE* const results = tmpfile();

static void put(double ratio, const std::string& name, const std::string& ours, const std::string& rest) {
    fprintf(results, "%g\t%-32s %8s %s\n", ratio, name.c_str(), ours.c_str(), rest.c_str());
    // Flushed line by line, so that results survive if the bench fails later.
    fflush(results);
}

static void printAs(std::string (*text)(double), const std::string& name, double ours, const Others& others) {
    double best = 1e300;
    std::string line;
    for (const auto& [other, value] : others) {
        line += "  " + other + " " + text(value);
        best = std::min(best, value);
    }
    // Above 1 means ours is faster than the best of the others: 3 ms against our 2 ms gives 1.5.
    // Without others, 1e300 sorts the line to the end and marks it as having no ratio.
    put(others.empty() ? 1e300 : best / ours, name, text(ours), line);
}

void print(const std::string& name, double ours, const Others& others) { printAs(text, name, ours, others); }
void printNoted(const std::string& name, double ours, const std::string& note) {
    put(1e300, name, text(ours), " " + note);
}
void printBytes(const std::string& name, double ours, const Others& others) {
    printAs([](double bytes) { return std::to_string(std::lround(bytes / 1e6)) + "MB"; }, name, ours, others);
}

static void printTable() {
    // Forked processes share the file's position: each wrote behind the last one, and reading has
    // to start from the beginning.
    rewind(results);
    // Sorts by ratio, the weakest results first, and keeps lines with equal ratios.
    std::multimap<double, std::string> lines;
    char line[512];
    double ratio;
    while (fscanf(results, "%lf\t", &ratio) == 1 && fgets(line, sizeof line, results)) lines.emplace(ratio, line);
    if (lines.empty()) return;
    printf("as fast  %-32s %8s   others\n", "", "ours");
    for (const auto& [ratio, line] : lines) {
        if (ratio < 1e300)
            printf("%6.2f×  %s", ratio, line.c_str());
        else
            printf("%7s  %s", "", line.c_str());
    }
}

}

// In a process of its own: none works with the heap and the caches that another left.
static bool runAlone(void (*run)()) {
    pid_t child = fork();
    if (child == 0) {
        run();
        // Ends the child here; returning would let it go on with the parent's loop.
        exit(0);
    }
    int status = 0;
    // A failed fork, an exit code other than 0 and an end by a signal, as after an uncaught
    // exception, all count as failure.
    return child > 0 && waitpid(child, &status, 0) == child && status == 0;
}

// benches [FILTER]: those whose name contains the text; "-" and "_" are alike.
int main(int argc, char** argv) {
    std::string filter = argc > 1 ? argv[1] : "";
    // Only the filter is rewritten, as the benches' names are identifiers: "battle-start" finds
    // battle_start and battle_start_frames. An empty filter finds all.
    std::replace(filter.begin(), filter.end(), '-', '_');
    bool any = false, good = true;
    for (const auto& entry : bench::all()) {
        if (entry.name.find(filter) == std::string::npos) continue;
        any = true;
        if (isatty(STDERR_FILENO)) fprintf(stderr, "\r\033[K%s", entry.name.c_str());
        if (runAlone(entry.run)) continue;
        fprintf(stderr, "%s failed\n", entry.name.c_str());
        good = false;
    }
    if (isatty(STDERR_FILENO)) fprintf(stderr, "\r\033[K");
    bench::printTable();
    if (!any) fprintf(stderr, "no bench is named like \"%s\"\n", filter.c_str());
    // Also fails when the filter matched nothing, so that a mistyped name doesn't pass for
    // success.
    return any && good ? 0 : 1;
}
