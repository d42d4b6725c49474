#include "server/Faults.h"
#include <sstream>
#include <stdexcept>

namespace server {

void Faults::set(const std::string& words) {
    static const std::vector<std::string> withValue{"answer", "status", "delay", "form", "swap"};
    static const std::vector<std::string> bare{"silence", "damage", "cut", "nolength", "clear"};
    auto contains = [](const auto& list, const std::string& word) {
        return std::find(list.begin(), list.end(), word) != list.end();
    };

    std::istringstream in(words);
    Fault fault;
    in >> fault.kind;
    if (fault.kind == "with") {
        size_t begin = words.find('{'), end = words.rfind('}') + 1;
        if (begin == words.npos || end <= begin) throw std::runtime_error("\"with\" needs a map");
        fault.value = words.substr(begin, end - begin);
        in.seekg(std::streamoff(end));
    } else if (contains(withValue, fault.kind))
        in >> fault.value;
    else if (!contains(bare, fault.kind))
        throw std::runtime_error("no fault is called \"" + fault.kind + "\"");
    for (std::string word; in >> word;) {
        if (word == "on" && in >> fault.path) continue;
        if (word == "every" && in >> fault.every && fault.every > 0) {
            fault.left = fault.every;
            continue;
        }
        std::string unit;
        if (word.find_first_not_of("0123456789") == std::string::npos && in >> unit && unit == "times") {
            fault.times = std::stoi(word);
            continue;
        }
        throw std::runtime_error("\"" + word + "\" isn't understood");
    }
    if (contains(withValue, fault.kind) && fault.value.empty())
        throw std::runtime_error("\"" + fault.kind + "\" needs a value");

    std::lock_guard lock(mutex_);
    if (fault.kind == "clear")
        faults_.clear();
    else
        faults_.push_back(fault);
}

std::optional<std::string> Faults::take(const std::string& kind, const std::string& path) {
    std::lock_guard lock(mutex_);
    for (auto it = faults_.begin(); it != faults_.end(); ++it) {
        if (it->kind != kind || path.find(it->path) == std::string::npos) continue;
        if (--it->left > 0) continue;
        it->left = it->every;
        std::string value = it->value;
        if (--it->times <= 0) faults_.erase(it);
        return value;
    }
    return {};
}

}
