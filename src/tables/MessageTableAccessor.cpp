/*
 * Finds the text for a message key: the start of the key selects a table, and the current language
 * selects the column. Open tables sit in one map by prefix, filled by getTable on demand or by
 * setup and setupAsync as a whole. Both setups drop the open tables first, so a pointer from
 * getTable must not be kept across them.
 */
#include "tables/MessageTableAccessor.h"
#include "app/Configs.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/Stream.h"

std::string MessageTableAccessor::MessageTable::getMessage(std::string_view key) const {
    return getCell<std::string>(key, Configs::Language());
}

std::string MessageTableAccessor::getMessage(std::string_view key) {
    // A key that has a table but no row in it gives "" without the warning below.
    if (MessageTable* table = getTable(key)) return table->getMessage(key);
    Diagnostics::Error::warn("key not found: '" + std::string(key) + "'");
    return "";
}

std::string MessageTableAccessor::getMessageOr(std::string_view key, std::string_view own) {
    const MessageTable* table = Singleton<MessageTableAccessor>::Instance()->getTable(key);
    // The row is looked for first, so `own` replaces only a missing row; a row without a text in
    // the current language still gives "".
    return table && table->containsKey(key) ? table->getMessage(key) : std::string(own);
}

MessageTableAccessor::MessageTable* MessageTableAccessor::getTable(std::string_view key) {
    // The first matching prefix wins, so a longer prefix must stand before a shorter one that it
    // begins with: "a_b_" before "a_".
    for (const Route& route : tableFileNames()) {
        if (!key.starts_with(route.prefix)) continue;
        auto table = tableCollection_.find(route.prefix);
        if (table != tableCollection_.end()) return table->second.get();
        open(route);
        return tableCollection_[route.prefix].get();
    }
    Diagnostics::Error::warn("invalid message key: '" + std::string(key) + "'");
    return nullptr;
}

void MessageTableAccessor::open(const Route& route) {
    // The right side of an assignment is evaluated first, so a table that fails to open throws
    // before the map gets an entry, and no null is left for getTable to find.
    tableCollection_[route.prefix] = std::make_unique<MessageTable>(route.tableName);
}

void MessageTableAccessor::setup() {
    tableCollection_.clear();
    for (const Route& route : tableFileNames()) open(route);
}

struct MessageTableAccessor::Setup {
    // The coroutine's frame holds its own copy of `messages`, which keeps the accessor alive
    // between frames.
    static engine::Routine run(std::shared_ptr<MessageTableAccessor> messages, engine::Observer<float> progress,
                               engine::CancelFlag isCancelled) {
        progress.next(0);
        messages->tableCollection_.clear();
        const auto& routes = tableFileNames();
        for (size_t i = 0; i < routes.size(); ++i) {
            // Tables opened so far stay; getTable opens the others when they are needed.
            if (isCancelled) co_return progress.complete();
            messages->open(routes[i]);
            // Of four routes, the first gives 0.25 and the last 1.
            progress.next(static_cast<float>(i + 1) / static_cast<float>(routes.size()));
            co_await engine::nextFrame();
        }
        progress.yield(1);
    }
};

engine::Stream<float> MessageTableAccessor::setupAsync(const engine::CancelFlag* flag) {
    return engine::Stream<float>::fromRoutine(
        [self = shared_from_this()](engine::Observer<float> progress, engine::CancelFlag isCancelled) {
            return Setup::run(self, progress, isCancelled);
        },
        flag ? std::optional(*flag) : std::nullopt);
}
