#include "base/Crash.h"
#include <algorithm>
#include <atomic>
#include <csignal>
#include <cstdio>
#include <dlfcn.h>
#include <execinfo.h>
#include <fcntl.h>
#include <memory>
#include <pthread.h>
#include <string_view>
#include <unistd.h>

namespace base {

#if !__has_feature(address_sanitizer) && !__has_feature(thread_sanitizer)

namespace {

constexpr std::pair<int, std::string_view> Crashes[] = {{SIGSEGV, "It has crashed: SIGSEGV\n"},
                                                        {SIGBUS, "It has crashed: SIGBUS\n"},
                                                        {SIGFPE, "It has crashed: SIGFPE\n"},
                                                        {SIGABRT, "It has crashed: SIGABRT\n"}};
char crashFile_g[4096];
std::atomic_flag isCrashing_g;

// Nothing here may need the heap, which can be what is broken.
void tellCrash(int signal) {
    while (isCrashing_g.test_and_set()) pause(); // another thread tells of it, and then ends us
    alarm(5);                                    // it may wait for what yet another one holds
    void* calls[100];
    const int depth = backtrace(calls, std::size(calls));
    const std::string_view text = std::ranges::find(Crashes, signal, &std::pair<int, std::string_view>::first)->second;
    for (const int file : {open(crashFile_g, O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600), STDERR_FILENO})
        if (write(file, text.data(), text.size()) > 0) backtrace_symbols_fd(calls, depth, file);
    std::signal(signal, SIG_DFL);
    raise(signal); // comes once this function has ended
}

// Where a thread's signals run: its own stack may be full.
struct SignalStack {
    static constexpr size_t Size = 1 << 16;
    const std::unique_ptr<char[]> memory = std::make_unique_for_overwrite<char[]>(Size);

    SignalStack() { use({memory.get(), 0, Size}); }
    ~SignalStack() { use({nullptr, SS_DISABLE, 0}); }
    static void use(const stack_t& stack) { sigaltstack(&stack, nullptr); }
    static void give() { thread_local const SignalStack own; }
};

struct ThreadStart {
    void* (*run)(void*);
    void* argument;
};

void* startThread(void* told) {
    const ThreadStart start = *std::unique_ptr<ThreadStart>(static_cast<ThreadStart*>(told));
    SignalStack::give();
    return start.run(start.argument);
}

}

// Stands before the system's function and calls it, so all threads begin above, also those that libraries make.
extern "C" int pthread_create(pthread_t* thread, const pthread_attr_t* attributes, void* (*run)(void*),
                              void* argument) noexcept {
    static const auto create = reinterpret_cast<decltype(&pthread_create)>(dlsym(RTLD_NEXT, "pthread_create"));
    auto start = std::make_unique<ThreadStart>(run, argument);
    const int error = create(thread, attributes, startThread, start.get());
    if (!error) start.release(); // the thread has it
    return error;
}

void tellCrashes(const std::string& file) {
    snprintf(crashFile_g, sizeof crashFile_g, "%s", file.c_str());
    void* none;
    backtrace(&none, 1); // the first call loads a library
    SignalStack::give();
    struct sigaction action{};
    action.sa_handler = tellCrash;
    action.sa_flags = SA_ONSTACK;
    for (const auto& [signal, text] : Crashes) sigaddset(&action.sa_mask, signal); // one that comes meanwhile ends us
    for (const auto& [signal, text] : Crashes) sigaction(signal, &action, nullptr);
}

#else

void tellCrashes(const std::string&) {}

#endif

}
