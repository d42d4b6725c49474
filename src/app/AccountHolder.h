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

    // The server doesn't take the stored account. From then on only the player, at the title, decides what becomes of
    // it.
    static void refuse();
    static bool IsRefused();
    void setAside(); // makes room for a new account; the file stays under another name
    static constexpr std::string_view OldFile = ".old"; // what such names have in them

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
