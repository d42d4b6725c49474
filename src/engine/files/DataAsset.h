#pragma once
#include "engine/Asset.h"
#include "engine/ClassInfo.h"
#include "engine/Fields.h"

namespace engine {

// Fields without an object: shared data that people write, such as the actions of a unit. Code may change them; all who
// refer to them see that. A class makes itself known with DATA_ASSET(Type) in its .cpp.
class DataAsset : public Asset {
public:
    virtual void fields(Fields& f) = 0;
    virtual void loaded() {} // all fields are filled; maps over them are built here
};

}
