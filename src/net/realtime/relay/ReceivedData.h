#pragma once
#include "base/Bytes.h"

namespace Vell {

struct ReceivedData {
    int Seq = 0;
    base::Bytes Payload;
};

}
