/*
 * Gathers a script's lines under numbered keys, writes them as JSON, and converts that JSON to and
 * from its stored form. Both directions take the key from the deployment's settings, so a file can
 * be read where the same key is set.
 */
#include "script/compiler/ScriptMessages.h"
#include "base/Convert.h"
#include "base/Deployment.h"
#include "base/Json.h"
#include "platform/Cipher.h"

namespace Fennic {

std::string ScriptMessages::add(const std::string& prefix, std::string_view value) {
    if (value.starts_with('\n')) value.remove_prefix(1);
    if (value.ends_with('\n')) value.remove_suffix(1);
    std::string key = prefix + ":" + base::toText(lines_.size());
    lines_.set(key, std::string(value));
    return key;
}

std::string ScriptMessages::serialize() const {
    base::Value::Map lines;
    for (auto& [key, text] : lines_) {
        std::string written; // whoever shows the line turns the two characters back
        for (char c : text) written += c == '\n' ? std::string("\\n") : std::string(1, c);
        lines.set(key, base::Value(base::Value::Map{{"jp", base::Value(written)}}));
    }
    return base::writeJson(base::Value(base::Value::Map{{"message", base::Value(std::move(lines))}}));
}

std::string ScriptMessages::encipher(const std::string& json) {
    return BlowFish(base::Deployment::get().scriptKey).Encrypt_CTR(json);
}

std::string ScriptMessages::decryptStr(const std::string& stored) {
    if (stored.empty()) return "{}";
    // Plain text is told by its first characters, so serialize has to keep "message" as the outer
    // key. Base64 has no brace and can't be mistaken for it.
    if (stored.starts_with("{\"message")) return stored;
    return BlowFish(base::Deployment::get().scriptKey).Decrypt_CTR(stored);
}

}
