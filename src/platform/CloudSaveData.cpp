/*
 * Saves the account's token, hash and id as a small JSON record through the social service, and
 * reads it back. Each public operation waits a frame and then goes through write or read, which
 * turn away a missing login or a running operation before they touch the service. Loading and only
 * looking share read; they differ in whether a valid record is put into Configs.
 */
#include "platform/CloudSaveData.h"
#include "app/Configs.h"
#include "base/Convert.h"
#include "base/Json.h"
#include "engine/Stream.h"
#include "platform/SocialServiceUtility.h"

namespace Common::Network {

using LoadResult = CloudSaveData::LoadResult;

// Accepts the id as an integer, another number or a text, and gives nothing for a missing member
// or any other kind.
static std::optional<int> toInt32(const base::Value* value) {
    if (!value) return std::nullopt;
    // Keeps the low 32 bits, so 4294967295 becomes -1 instead of being refused.
    if (value->isInteger()) return int(uint32_t(value->asInt64()));
    if (value->isNumber()) return base::toInteger<int>(value->asDouble());
    if (value->isText()) return base::tryParse<int>(value->asText());
    return std::nullopt;
}

LoadResult CloudSaveData::parseJSON(std::string_view text, Account& account) {
    // Cleared first and filled only when all three parts hold, so the account is empty after every
    // result but Success.
    account = {};
    // Blank text means that nothing was saved yet, which callers can tell from a damaged record.
    if (text.find_first_not_of(" \t\r\n") == text.npos) return LoadResult::NoData;
    try {
        const base::Value saved = base::readJson(std::string(text));
        if (!saved.isMap()) return LoadResult::InvalidData;
        const base::Value *token = saved.find(TOKEN_KEY), *hash = saved.find(USER_HASH_KEY);
        const std::optional<int> id = toInt32(saved.find(USER_ID_KEY));
        auto isSet = [](const base::Value* v) { return v && v->isText() && !v->asText().empty(); };
        // The id is only asked whether it exists, so 0 passes; an empty token or hash doesn't.
        if (!isSet(token) || !isSet(hash) || !id) return LoadResult::InvalidData;
        account = {std::string(token->asText()), std::string(hash->asText()), *id};
        return LoadResult::Success;
    } catch (const std::exception&) {
        return LoadResult::InvalidData;
    }
}

void CloudSaveData::read(LoadCallback callback, bool takesAccount) {
    auto* utility = Configs::SocialServiceUtility();
    if (!utility->IsCloudSaveAvailable()) return callback(LoadResult::NoLogin);
    if (utility->IsRunning()) return callback(LoadResult::Running);
    auto answered = [=](bool isLoaded, const std::string& text) {
        // A failure that brings a text is an error. One without a text goes on to parseJSON, where
        // it becomes NoData.
        if (!isLoaded && !text.empty()) return callback(LoadResult::OtherError);
        Account account;
        const LoadResult result = parseJSON(text, account);
        if (takesAccount && result == LoadResult::Success) {
            Configs::setPlayerToken(account.token, false);
            Configs::setUserHashCode(account.hash, false);
            Configs::setUserId(account.id, false);
        }
        callback(result);
    };
    try {
        utility->load(answered);
    } catch (const std::exception&) {
        callback(LoadResult::OtherError);
    }
}

// The order of the members is that of all saved games.
static std::string recordOf(const CloudSaveData::Account& account) {
    return base::writeJson(base::Value::map({{CloudSaveData::TOKEN_KEY, account.token},
                                             {CloudSaveData::USER_HASH_KEY, account.hash},
                                             {CloudSaveData::USER_ID_KEY, account.id}}));
}

void CloudSaveData::write(SaveCallback callback) {
    auto* utility = Configs::SocialServiceUtility();
    if (!utility->IsCloudSaveAvailable()) return callback(SaveResult::NoLogin);
    if (utility->IsRunning()) return callback(SaveResult::Running);
    try {
        utility->save(recordOf({Configs::PlayerToken(), Configs::UserHashCode(), Configs::UserId()}),
                      [=](bool isSaved) { callback(isSaved ? SaveResult::Success : SaveResult::OtherError); });
    } catch (const std::exception&) {
        callback(SaveResult::OtherError);
    }
}

void CloudSaveData::save(SaveCallback callback) {
    // The frame in between lets save return before the callback runs, even where write answers at
    // once because nobody is logged in.
    engine::Stream<engine::Unit>::value({}).delayFrames(1).subscribe([=](engine::Unit) { write(callback); });
}
void CloudSaveData::load(LoadCallback callback) {
    engine::Stream<engine::Unit>::value({}).delayFrames(1).subscribe([=](engine::Unit) { read(callback, true); });
}
void CloudSaveData::tryLoad(LoadCallback callback) {
    engine::Stream<engine::Unit>::value({}).delayFrames(1).subscribe([=](engine::Unit) { read(callback, false); });
}

}
