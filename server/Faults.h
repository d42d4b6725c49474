#pragma once
#include <mutex>
#include <optional>
#include <string>
#include <vector>

namespace server {

// What goes wrong on purpose, only when a test has started the server. A line of words sets it for the next answer, for
// those to a path that contains a text, or for several:
//
//     answer 202                       this result code; nothing is done
//     status 503 on home/top 3 times   this HTTP status; nothing is done
//     status 503 200 times every 2     of the next answers each second one
//     with {"versionup_status": 2}     these members in the place of the answer's own; no "}" may follow elsewhere
//     silence                          everything is done, and nothing answered
//     delay 2.5                        seconds that the answer comes later
//     damage                           a byte in the middle differs
//     cut                              half of what was announced, then the line breaks
//     form unciphered                  the body's form: unciphered, gzip (a bare stream) or plain (never compressed)
//     nolength                         a file without its length
//     swap PATH                        another file's content
//     clear                            ends all faults
class Faults {
public:
    void set(const std::string& words); // throws std::runtime_error with what is wrong

    // The value of this kind of fault for an answer that is being made, which uses it up.
    std::optional<std::string> take(const std::string& kind, const std::string& path);

private:
    struct Fault {
        std::string kind, value, path;
        int times = 1, every = 1, left = 1; // left: until the next one that it concerns
    };
    std::mutex mutex_;
    std::vector<Fault> faults_;
};

}
