#include "server/Call.h"
#include "server/Log.h"

namespace server {

base::Value Call::block(const std::string& name, const base::Value& otherwise) const {
    const base::Value known = block(name);
    return known.isNull() ? otherwise : known;
}

base::Value Call::part(const std::string& name, const std::function<base::Value()>& make,
                       const base::Value& otherwise) const {
    Database& database = accounts.database();
    database.query("SAVEPOINT part");
    try {
        base::Value made = make();
        database.query("RELEASE part");
        return made;
    } catch (const std::exception& error) {
        database.query("ROLLBACK TO part");
        database.query("RELEASE part");
        logError(name + " is left out: " + error.what());
        return otherwise;
    }
}

}
