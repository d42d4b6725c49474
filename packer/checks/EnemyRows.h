#pragma once
#include "base/Value.h"

namespace packer::EnemyRows {

// What a row of enemyParameter says, or the one that it is based on; null: neither does. As in the game, 0, "" and []
// say nothing.
base::Value cell(const base::Value& rows, std::string_view enemy, const char* column);
bool isNothing(const base::Value& cell);

}
