#pragma once
#include "server/GameApi.h"

// The password that parents have set on purchases.
namespace server::ParentalLock {

// Whether a purchase may go on with this password, null where none was sent. Without a lock it may with any.
bool isOpenedBy(const Call& call, const base::Value* password);

}
