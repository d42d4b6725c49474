/*
 * Keeps the user id, token and hash in an enciphered JSON file next to the preferences. save()
 * copies them from Configs into that file. recovery() goes the other way: load() fills the object
 * through parse(), and the values then go into Configs and to the disk. HashAccount tells whether
 * the fields hold a usable account. refuse() and setAside() serve an account that the server turns
 * down.
 */
#include "app/AccountHolder.h"
#include "app/AppInfo.h"
#include "app/Configs.h"
#include "assets/Loader.h"
#include "base/Json.h"
#include "core/Diagnostics.h"
#include "engine/files/Files.h"
#include "engine/files/Preferences.h"

namespace Config {

namespace Files = engine::Files;

static constexpr const char* ACCOUNT_SAVE_FILE_NAME = "virovarir.dat";
static constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";

// True means that the text could be parsed, not that the account is complete: without a token,
// say, it returns true and HashAccount stays false. Callers that need an account check
// HashAccount, as recovery() does.
bool AccountHolder::load() {
    if (HashAccount) return true;
    const std::string path = storagePath();
    std::optional<std::string> text;
    try {
        text = Files::readText(path);
    } catch (const Files::Error&) {
        return false; // it may be whole: another start reads it
    }
    if (!text) return false;
    try {
        parse(*text);
        return true;
    } catch (const std::runtime_error&) {
        // Text that was read but can't be parsed goes away, since save() never writes over an
        // existing file and would keep the broken one.
        delete_();
        return false;
    }
}

void AccountHolder::parse(std::string_view text) {
    if (text.starts_with(byteOrderMark)) text.remove_prefix(byteOrderMark.size());
    const base::Value account = base::readJson(decryptString(text));
    auto find = [&](const char* name) { return account.contains(name) ? account[name] : base::Value(); };
    auto textOf = [](const base::Value& value) { return value.isNull() ? "" : std::string(value.asText()); };
    account.asMap();
    const base::Value id = find("userId");
    UserId = id.isNull() ? 0 : int(id.asInt64());
    PlayerToken = textOf(find("token"));
    UserHashCode = textOf(find("userHash"));
    // All three values are needed; a missing one became 0 or empty above.
    HashAccount = UserId != 0 && !PlayerToken.empty() && !UserHashCode.empty();
}

bool AccountHolder::save() {
    if (Configs::UserId() == 0) return false;
    const std::string path = storagePath();
    // Counts as success, but the fields and HashAccount stay as they were.
    if (Files::exists(path)) return true;
    const std::string json = base::writeJson(base::Value::map(
        {{"userId", Configs::UserId()}, {"token", Configs::PlayerToken()}, {"userHash", Configs::UserHashCode()}}));
    try {
        // The mark stands before the enciphered text, not in it, so parse() strips it before
        // deciphering.
        Files::write(path, std::string(byteOrderMark) + encryptString(json));
    } catch (const Files::Error&) {
        return false;
    }
    UserId = Configs::UserId();
    PlayerToken = Configs::PlayerToken();
    UserHashCode = Configs::UserHashCode();
    HashAccount = true;
    return true;
}

bool AccountHolder::recovery() {
    load();
    if (!HashAccount) return false;
    Configs::setUserId(UserId, false);
    Configs::setPlayerToken(PlayerToken, false);
    Configs::setUserHashCode(UserHashCode, false);
    engine::Preferences::save();
    Diagnostics::Error::warn("auto recovery account");
    return true;
}

void AccountHolder::delete_() {
    try {
        Files::remove(storagePath());
    } catch (const Files::Error&) {
    }
}

// --- an account that the server doesn't take

static std::string refusedToken;

// Remembers the token instead of a flag, so the refusal ends by itself once Configs holds another
// token. It lasts only as long as the process.
void AccountHolder::refuse() { refusedToken = Configs::PlayerToken(); }
bool AccountHolder::IsRefused() { return !refusedToken.empty() && refusedToken == Configs::PlayerToken(); }

void AccountHolder::setAside() {
    const std::string path = storagePath();
    std::string old = path + std::string(OldFile);
    // Takes the first free name: ".old", then ".old2", ".old3", so that no earlier account is
    // overwritten.
    for (int i = 2; Files::exists(old); i++) old = path + std::string(OldFile) + std::to_string(i);
    // The copy comes before anything is cleared: if writing throws, the preferences and the file
    // are still there.
    if (const std::optional<base::Bytes> file = Files::read(path)) Files::write(old, *file);
    Configs::setUserId(0, false);
    Configs::setPlayerToken("", false);
    Configs::setUserHashCode("", false);
    engine::Preferences::save();
    delete_();
    HashAccount = false;
}

std::string AccountHolder::encryptString(std::string_view text) { return AppInfo::encryptString(text); }
std::string AccountHolder::decryptString(std::string_view text) { return AppInfo::decryptString(text); }

std::string AccountHolder::storagePath() {
    return IO::Loader::getHashFileName(Configs::PersistentDataPath() + "/" + ACCOUNT_SAVE_FILE_NAME);
}

}
