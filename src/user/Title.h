#pragma once
#include "base/Hash.h"

namespace WebApi::Decoder {
class CommonTitleType;
}

namespace UserData {

// A title that the player has won.
struct Title {
    explicit Title(const WebApi::Decoder::CommonTitleType& data);
    Title(base::Hash id, int64_t gottenTime) : id(id), gottenTime(gottenTime) {}

    base::Hash id;
    int64_t gottenTime;
};

}
