#pragma once
#include <stdexcept>

namespace base {

// Something that isn't there was used: a destroyed object, a record that the answer doesn't hold, …
struct NullReference : std::runtime_error {
    using std::runtime_error::runtime_error;
};

}
