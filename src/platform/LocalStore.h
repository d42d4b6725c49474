#pragma once
#include <string>

namespace Platform {

// The store of this machine. The game server plays it, with play money: it takes the price, and turns what was paid
// into gems when it is asked. So what breaks between both is never lost.
class LocalStore {
public:
    static void requestMarket(const std::string& productId);
    static void restorePurchasedItem(); // what was paid earlier
};

}
