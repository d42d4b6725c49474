#include "base/Crash.h"
#include <algorithm>
#include <atomic>
#include <csignal>
#include <cstdio>
#include <execinfo.h>
#include <fcntl.h>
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

}

void tellCrashes(const std::string& file) {
    snprintf(crashFile_g, sizeof crashFile_g, "%s", file.c_str());
    void* none;
    backtrace(&none, 1);        // the first call loads a library
    static char stack[1 << 16]; // the thread's own may be full
    const stack_t own{stack, 0, sizeof stack};
    sigaltstack(&own, nullptr);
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
