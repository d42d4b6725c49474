/*
 * Holds the preferences in one map in memory, read from a JSON file when something first asks for
 * a value. All access goes through `store()`, which makes the Store on demand. The setters and
 * erasers mark it as changed, and `save` writes the whole map only then. `reload` drops the Store,
 * so the next access reads the file again.
 */
#include "engine/files/Preferences.h"
#include "base/Json.h"
#include "base/Log.h"
#include "engine/files/Files.h"

using base::Value;

namespace engine::Preferences {
namespace {

struct Store {
    Value::Map values;
    bool changed = false;
    std::string path = Files::settingsPath() + "/preferences.json";

    Store() {
        Files::removeLeftovers(Files::settingsPath());
        try {
            auto text = Files::readText(path);
            if (!text) return;
            for (auto [name, value] : base::readJson(std::move(*text)).asMap()) values.set(name.string(), value);
        } catch (const std::exception& error) {
            // `changed` stays false here, so `save` leaves the unreadable file alone until a value
            // is changed.
            base::logError("The preferences can't be read and start empty. " + std::string(error.what()));
        }
    }
};

std::unique_ptr<Store> opened;

Store& store() {
    if (!opened) opened = std::make_unique<Store>();
    return *opened;
}

void set(std::string_view name, Value value) {
    const Value* old = store().values.find(name);
    // Setting an equal value doesn't count as a change and causes no write.
    if (old && *old == value) return;
    store().values.set(name, std::move(value));
    store().changed = true;
}

}

int getInt(std::string_view name, int absent) {
    const Value* value = store().values.find(name);
    return value && value->isInteger() ? static_cast<int>(value->asInt64()) : absent;
}

float getFloat(std::string_view name, float absent) {
    const Value* value = store().values.find(name);
    return value && value->is<double>() ? value->asFloat() : absent;
}

std::string getText(std::string_view name, const std::string& absent) {
    const Value* value = store().values.find(name);
    return value && value->isText() ? std::string(value->asText()) : absent;
}

bool has(std::string_view name) { return store().values.contains(name); }

void setInt(std::string_view name, int value) { set(name, int64_t{value}); }
void setFloat(std::string_view name, float value) { set(name, double{value}); }
void setText(std::string_view name, std::string_view value) { set(name, value); }

// With |= an erasure that finds nothing keeps the mark of earlier changes.
void erase(std::string_view name) { store().changed |= store().values.erase(name); }

void eraseAll() {
    // Has to look before the map is cleared.
    store().changed |= !store().values.empty();
    store().values.clear();
}

void save() {
    // Asks `opened` and not `store()`, which would read the file just to find nothing to save.
    if (!opened || !opened->changed) return;
    try {
        Files::write(opened->path, base::writeJson(Value(opened->values)));
        // Reached only when the write succeeded, so a failed one is tried again by the next
        // `save`.
        opened->changed = false;
    } catch (const std::exception& error) {
        base::logError("The preferences can't be saved. " + std::string(error.what()));
    }
}

void reload() { opened.reset(); }

}
