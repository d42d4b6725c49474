#pragma once
#include <functional>
#include <string>

namespace base {

// As long as it lives, warnings and errors of this thread end with what it tells: where in a script their writer finds
// the mistake. The innermost one counts.
class LogPlace {
public:
    explicit LogPlace(const std::function<std::string()>& tell);
    LogPlace(const LogPlace&) = delete;
    LogPlace& operator=(const LogPlace&) = delete;
    ~LogPlace();

private:
    const std::function<std::string()>* before_;
};

}
