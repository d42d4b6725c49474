#pragma once
#include "base/Codec.h"
#include <span>

namespace packer {

// The same picture in fewer bytes: texels that nobody can tell from the one above or beside them become like it, so
// that soft gradients cost little. What is see-through stays as see-through as it was.
base::Bytes smallPng(std::span<const uint8_t> png);

}
