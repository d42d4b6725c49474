/*
 * Keeps the preferences in one map that is read from the enciphered file on first use and written
 * back whole after a change. Loads only look into the map; saves go through store, which marks a
 * change and calls save. The file before the last write is kept beside it as a second copy, and
 * logged turns exceptions into warnings and a false result.
 */
#include "platform/DevicePreferences.h"
#include "base/Convert.h"
#include "base/Deployment.h"
#include "base/Json.h"
#include "base/Log.h"
#include "engine/files/Files.h"
#include "platform/AndroidPath.h"
#include "platform/AppCoreInfo.h"
#include "platform/Cipher.h"

namespace Files = engine::Files;
using base::Value;

namespace {

struct State {
    Value::Map preferences;
    bool isDirty = false;
};
// Empty until the first operation and again after forget; state() fills it.
std::optional<State> state_g;
bool isError_g = false;

const BlowFish& cipher() {
    // The key is worked out once, at first use, and kept until the program ends.
    static const BlowFish blowFish(Hvc::AppCoreInfo::calcUID(base::Deployment::get().deviceFileId));
    return blowFish;
}

std::string folder() { return AndroidPath::getDir(AndroidPath::Dir::EnvExternalStorage) + "/net.halvec_inc.mirel"; }
std::string file() { return folder() + "/cfg.dat"; }
std::string oldFile() { return file() + ".old"; }
// The kind is part of the name, so a text and a number under one key don't meet: "a" gives
// "amirel:str" and "amirel:int".
std::string entry(const std::string& key, const char* kind) { return key + "mirel" + kind; }

template <class F>
bool logged(F&& f) {
    try {
        f();
        return true;
    } catch (const std::exception& e) {
        base::writeLog({base::LogType::Warning, std::string("cfg.dat: ") + e.what(), {}});
        return false;
    }
}

std::optional<std::string> readFile() {
    if (auto text = Files::readText(file())) return text;
    auto old = Files::readText(oldFile());
    // Puts the copy back in its place. If that fails the text is still returned, so the start goes
    // on with it.
    if (old) logged([&] { Files::write(file(), *old); });
    return old;
}

bool writeFile(const std::string& text) {
    isError_g = !logged([&] {
        // The present content goes to the old file before the new one is written, so readFile has
        // something to fall back on if the file is gone.
        if (auto before = Files::readText(file())) Files::write(oldFile(), *before);
        Files::write(file(), "\xEF\xBB\xBF" + text + "\n");
    });
    return !isError_g;
}

bool save() {
    State& state = *state_g;
    if (!state.isDirty) return true;
    bool done = false;
    // This outer guard catches failures of the JSON and the cipher, which come before writeFile
    // runs; done then stays false and the change stays due.
    logged([&] { done = writeFile(cipher().Encrypt_CTR(base::writeJson(Value(state.preferences)))); });
    if (done) state.isDirty = false;
    return done;
}

State& state() {
    if (state_g) return *state_g;
    // Made before the reading, so that a file that is missing or can't be deciphered leaves an
    // empty map and isn't tried again at each operation.
    state_g.emplace();
    Files::removeLeftovers(folder());
    logged([&] {
        auto text = readFile();
        // Takes off the three bytes of the mark that writeFile puts in front, as they aren't
        // Base64.
        if (text && text->starts_with("\xEF\xBB\xBF")) text->erase(0, 3);
        if (!text || text->empty()) return;
        for (auto [key, value] : base::readJson(cipher().Decrypt_CTR(*text)).asMap())
            state_g->preferences[key.string()] = value;
    });
    return *state_g;
}

// A change stays due until a write has succeeded.
bool store(const std::string& name, Value value) {
    Value& stored = state().preferences[name];
    if (!Value::alike(stored, value)) {
        stored = std::move(value);
        state().isDirty = true;
    }
    // Called for an unchanged value too, since an earlier change may still wait for its write;
    // with nothing due it returns true without touching the disk.
    return save();
}

const Value* find(const std::string& name) { return state().preferences.find(name); }

}

namespace Hvc {

bool DevicePreferences::saveString(const std::string& key, const std::string& value) {
    return store(entry(key, ":str"), value);
}
std::string DevicePreferences::loadString(const std::string& key) {
    const Value* value = find(entry(key, ":str"));
    return value && value->isText() ? std::string(value->asText()) : "";
}
bool DevicePreferences::saveInteger(const std::string& key, int value) {
    return store(entry(key, ":int"), int64_t(value));
}
int DevicePreferences::loadInteger(const std::string& key) {
    const Value* value = find(entry(key, ":int"));
    return value && value->isInteger() ? int(value->asInt64()) : 0;
}
void DevicePreferences::clearAllPrefs() {
    isError_g = !logged([] {
        Files::remove(file());
        Files::remove(oldFile());
    });
}
bool DevicePreferences::IsError() { return isError_g; }
void DevicePreferences::forget() { state_g.reset(); }

}
