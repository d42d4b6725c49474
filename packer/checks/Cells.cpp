/*
 * Reads a cell by column and expected type, and answers a missing cell and one of another type
 * with the same default, so callers needn't ask first.
 */
#include "packer/checks/Cells.h"
#include "base/Convert.h"

namespace packer {

using base::Value;

std::string textOf(const Value& row, std::string_view column) {
    const Value* cell = row.find(column);
    return cell && cell->isText() ? std::string(cell->asText()) : "";
}

double numberOf(const Value& row, std::string_view column) {
    const Value* cell = row.find(column);
    return cell && cell->isNumber() ? cell->asDouble() : 0;
}

int64_t wholeOf(const Value& row, std::string_view column) { return base::toInteger<int64_t>(numberOf(row, column)); }

// The span owns nothing: the row must last as long as it is read.
std::span<const Value> listOf(const Value& row, std::string_view column) {
    const Value* cell = row.find(column);
    return cell && cell->isList() ? cell->asList() : std::span<const Value>();
}

}
