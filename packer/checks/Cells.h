#pragma once
#include "base/Value.h"
#include <span>

namespace packer {

// What a row says in a column. Where it has none, or one of another type, which is told elsewhere: "", 0, no entries.
std::string textOf(const base::Value& row, std::string_view column);
double numberOf(const base::Value& row, std::string_view column);
int64_t wholeOf(const base::Value& row, std::string_view column); // without what stands behind its point
std::span<const base::Value> listOf(const base::Value& row, std::string_view column);

}
