#pragma once
#include "server/Accounts.h"

namespace server {

// A character with the pieces she wears, as devices of other players need her: "unit", "weapons", "equipments".
base::Value::Map fighter(Accounts& accounts, const Account& account, const base::Value& unit);

// The members of a party of an account: "normal", "multi", "rental" and so on.
std::vector<base::Value::Map> partyOf(Accounts& accounts, const Account& account, const char* type, int64_t number);

}
