#pragma once
#include "server/GameApi.h"

namespace server {

// What players of her age may do: a row of age_limit. Null before she has told when she was born.
const base::Value* ageLimitOf(const Call& call);

}
