#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace Common::Network {

// The account as the platform's saved game keeps it, so that a new device can take it over.
class CloudSaveData {
public:
    static constexpr const char *TOKEN_KEY = "PLAYER_TOKEN", *USER_HASH_KEY = "USER_HASH", *USER_ID_KEY = "USER_ID";
    enum class LoadResult { Success, NoLogin, Running, InvalidData, NoData, OtherError };
    enum class SaveResult { Success, NoLogin, Running, OtherError };
    using LoadCallback = std::function<void(LoadResult result)>; // in a later frame
    using SaveCallback = std::function<void(SaveResult result)>;

    static void save(SaveCallback callback);    // this device's account
    static void load(LoadCallback callback);    // makes the saved account this device's
    static void tryLoad(LoadCallback callback); // only looks

    struct Account {
        std::string token, hash;
        int id = 0;
    };
    static LoadResult parseJSON(std::string_view text, Account& account);

private:
    static void write(SaveCallback callback);
    static void read(LoadCallback callback, bool takesAccount);
};

}
