#include "launcher/Process.h"
#include <csignal>
#include <cstdio>
#include <ctime>
#include <fcntl.h>
#include <poll.h>
#include <stdexcept>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>

namespace {

double now() {
    timespec t;
    clock_gettime(CLOCK_MONOTONIC, &t);
    return double(t.tv_sec) + double(t.tv_nsec) * 1e-9;
}

}

Process& Process::operator=(Process&& other) noexcept {
    kill();
    pid_ = std::exchange(other.pid_, 0);
    line_ = std::exchange(other.line_, -1);
    received_ = std::move(other.received_);
    return *this;
}

void Process::start(std::vector<std::string> arguments, const std::string& log) {
    kill();
    int ends[2];
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0) throw std::runtime_error("no socket pair");
    for (std::string& argument : arguments)
        if (argument == "{line}") argument = std::to_string(ends[1]);
    std::vector<char*> argv;
    for (std::string& argument : arguments) argv.push_back(argument.data());
    argv.push_back(nullptr);
    int out = log.empty() ? -1 : open(log.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0666);

    fflush(nullptr);
    pid_ = fork();
    if (pid_ == 0) {
        prctl(PR_SET_PDEATHSIG, SIGTERM);
        fcntl(ends[1], F_SETFD, 0);
        if (out >= 0) {
            dup2(out, 1);
            dup2(out, 2);
        }
        execv(argv[0], argv.data());
        perror(argv[0]);
        _exit(127);
    }
    close(ends[1]);
    if (out >= 0) close(out);
    line_ = ends[0];
    received_.clear();
    if (pid_ < 0) throw std::runtime_error("can't start " + arguments[0]);
}

void Process::send(const std::string& text) {
    std::string bytes = text + "\n";
    for (size_t sent = 0; sent < bytes.size();) {
        ssize_t n = ::send(line_, bytes.data() + sent, bytes.size() - sent, MSG_NOSIGNAL);
        if (n <= 0) return; // receive tells that the program has gone
        sent += size_t(n);
    }
}

bool Process::receive(std::string& text, double seconds) {
    double end = now() + seconds;
    for (;;) {
        size_t newline = received_.find('\n');
        if (newline != std::string::npos) {
            text = received_.substr(0, newline);
            received_.erase(0, newline + 1);
            return true;
        }
        double left = end - now();
        pollfd p{line_, POLLIN, 0};
        if (left <= 0 || poll(&p, 1, int(left * 1000) + 1) == 0) {
            text = "no answer within " + std::to_string(int(seconds)) + " seconds";
            return false;
        }
        char buffer[4096];
        ssize_t n = read(line_, buffer, sizeof buffer);
        if (n <= 0) {
            text = "it has ended";
            return false;
        }
        received_.append(buffer, size_t(n));
    }
}

void Process::release() {
    pid_ = 0;
    closeLine();
}

void Process::terminate() {
    if (running()) ::kill(pid_, SIGTERM);
}

void Process::kill() {
    if (!running()) return;
    ::kill(pid_, SIGKILL);
    wait();
}

bool Process::waitFor(double seconds) {
    siginfo_t info{};
    for (double end = now() + seconds; now() < end; usleep(10'000)) {
        if (waitid(P_PID, id_t(pid_), &info, WEXITED | WNOHANG | WNOWAIT) != 0 || info.si_pid) return false;
    }
    return true;
}

int Process::wait(double seconds) {
    if (!running()) return 0;
    int status = 0;
    double end = now() + seconds;
    while (waitpid(pid_, &status, WNOHANG) == 0) {
        if (now() > end) ::kill(pid_, SIGKILL);
        usleep(1000);
    }
    pid_ = 0;
    closeLine();
    return WIFSIGNALED(status) ? 128 + WTERMSIG(status) : WEXITSTATUS(status);
}

void Process::closeLine() {
    if (line_ >= 0) close(line_);
    line_ = -1;
}
