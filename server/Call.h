#pragma once
#include "server/Accounts.h"
#include <functional>

namespace server {

// One request while it is carried out.
struct Call {
    Accounts& accounts;
    std::optional<Account> account; // none before it is created or taken over
    base::Value request;
    base::Value assetVersion; // of the world as it is packed now

    base::Value block(const std::string& name) const { return accounts.block(*account, name); }
    base::Value block(const std::string& name, const base::Value& otherwise) const; // while it isn't there yet
    void setBlock(const std::string& name, const base::Value& value) const { accounts.setBlock(*account, name, value); }

    // What the answer can do without, such as one offer of many: one wrong row in a table mustn't close the game. Where
    // it fails, it has changed nothing, and the log names it. What gives things is a part of its Goods.
    base::Value part(const std::string& name, const std::function<base::Value()>& make,
                     const base::Value& otherwise = {}) const;
};

}
