#pragma once
#include "base/OrderedMap.h"
#include <string>

namespace Fennic {

// The lines of one script, numbered in the order in which they stand there, and the file that holds them.
class ScriptMessages {
public:
    std::string add(const std::string& prefix, std::string_view value); // the line's key: "script:0"
    std::string serialize() const;                                      // as JSON
    size_t size() const { return lines_.size(); }

    // As the file is stored: enciphered, in Base64, unless it is kept plain.
    static std::string encipher(const std::string& json);
    static std::string decryptStr(const std::string& stored); // of both forms

private:
    base::OrderedMap<std::string, std::string> lines_;
};

}
