#include "assets/Loader.h"
#include "base/Codec.h"

namespace IO {
namespace {

constexpr const char* kSeparators = "/\\";

}

std::string Loader::combineURL(std::string_view url1, std::string_view url2) {
    if (url1.empty() || url2.empty()) return std::string(url1.empty() ? url2 : url1);
    size_t end = url1.find_last_not_of(kSeparators), begin = url2.find_first_not_of(kSeparators);
    std::string joined(url1.substr(0, end == url1.npos ? 0 : end + 1));
    joined += '/';
    if (begin != url2.npos) joined += url2.substr(begin);
    return joined;
}

std::string Loader::getHashFileName(std::string_view name) {
    size_t slash = name.find_last_of(kSeparators);
    std::string_view file = slash == name.npos ? name : name.substr(slash + 1);
    size_t dot = std::min(file.rfind('.'), file.size());
    std::string hashed = base::toHex(base::md5Name(file.substr(0, dot)).bytes) + std::string(file.substr(dot));
    return combineURL(slash == name.npos ? "" : name.substr(0, slash), hashed);
}

}
