#pragma once
#include <string>
#include <string_view>

namespace IO {

// Fetches files and asset bundles.
class Loader {
public:
    // Under which name a file is stored: the MD5 of its own name, the same in every folder, with its extension kept.
    static std::string getHashFileName(std::string_view name);
    // The two with exactly one "/" between them; one alone where the other is empty.
    static std::string combineURL(std::string_view url1, std::string_view url2);
};

}
