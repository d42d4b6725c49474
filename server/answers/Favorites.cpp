/*
 * Sets the favorite flag from the request on a weapon, an equipment or both, and answers with an
 * empty map even where no piece matches.
 */
#include "server/GameApi.h"

namespace server {

using base::Value;

namespace {

// Marks one piece of a list, found by its number.
void mark(Call& call, const char* block, const char* id, const Value* number) {
    // A number that the request leaves out means that this list stays as it is.
    if (!number) return;
    const Value list = call.block(block);
    std::vector<Value> all(list.asList().begin(), list.asList().end());
    for (Value& one : all)
        if (Value::alike(one[id], *number)) one = one.with("is_favorite", call.request["is_favorite"]);
    call.setBlock(block, all);
}

Value setFavorite(Call& call) {
    mark(call, "weapons", "weapon_number", call.request.find("weapon_number"));
    mark(call, "equipments", "equipment_number", call.request.find("equipment_number"));
    return Value::map();
}

const Endpoints endpoints{{"api/v2/armament/set_favorite", setFavorite}};

}
}
