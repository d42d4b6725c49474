#pragma once
#include "base/Bytes.h"
#include <string>

namespace PMath {

// MD5 as 32 lower-case digits. Each input replaces the one before it; `begin` and `end` only make calls look whole.
class MD5 {
public:
    MD5& begin() { return *this; }
    MD5& inputData(std::string_view values); // its UTF-16LE bytes
    MD5& inputDataUTF8(std::string_view values);
    MD5& inputData(base::ByteView values);
    MD5& end() { return *this; }
    const std::string& Value() const { return hash_; }
    void makeHashString(base::ByteView bytes); // the bytes themselves as digits

    static std::string compute(std::string_view values) { return MD5().inputData(values).Value(); }
    static std::string computeUTF8(std::string_view values) { return MD5().inputDataUTF8(values).Value(); }
    static std::string compute(base::ByteView values) { return MD5().inputData(values).Value(); }

private:
    std::string hash_;
};

}
