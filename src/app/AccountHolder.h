#pragma once
#include <string>
#include <string_view>

namespace Config {

// A copy of the account outside the preferences, from which it comes back when they are lost. Written once, and never
// again over an existing one.
class AccountHolder {
public:
    bool load(); // false: there is no file, or it can't be read
    bool save();
    bool recovery(); // makes the stored account that of the current environment
    void delete_();

    static std::string encryptString(std::string_view text);
    static std::string decryptString(std::string_view text);
    static std::string storagePath();

    bool HashAccount = false; // a valid account was read or has just been written
    int UserId = 0;
    std::string PlayerToken;
    std::string UserHashCode;

private:
    void parse(std::string_view text);
};

}
