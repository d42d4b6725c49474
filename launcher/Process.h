#pragma once
#include <string>
#include <vector>

// A program that we have started, with a line of text to and from it. It ends with us.
class Process {
public:
    Process() = default;
    Process(Process&& other) noexcept { *this = std::move(other); }
    Process& operator=(Process&& other) noexcept;
    ~Process() { kill(); }

    // Its output goes to the end of the log file, or where ours goes when there is none. The program finds its end of
    // the line under the file number that stands for "{line}" in the arguments.
    void start(std::vector<std::string> arguments, const std::string& log);

    void send(const std::string& text);
    // False when the program has closed its end or the time (real seconds) is over; then `text` says which.
    bool receive(std::string& text, double seconds);

    void release(); // lets it outlive us
    void terminate();
    void kill();
    // Waits for the end, which comes by force when the time (real seconds) is over. Gives the exit code, or 128 + the
    // signal's number.
    int wait(double seconds = 60);
    bool waitFor(double seconds); // false when it has ended before; `wait` still gives the exit code
    bool running() const { return pid_ > 0; }

private:
    void closeLine();

    int pid_ = 0;
    int line_ = -1;
    std::string received_;
};
