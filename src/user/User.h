#pragma once
#include "base/DateTime.h"
#include "base/Hash.h"

namespace WebApi::Decoder {
class CommonProfileType;
}

namespace Common::Network {
struct PlayerSettingPacket;
}

namespace UserData {

// A player's profile: the signed-in player's own, or another one's that a screen shows.
class User {
public:
    // What isn't there changes nothing.
    void updateParams(const WebApi::Decoder::CommonProfileType& profile);
    template <class Profile>
    void updateParams(const Profile& supporter);                           // CommonSupporterType::ProfileType
    void updateParams(const Common::Network::PlayerSettingPacket& member); // of a room

    int64_t UserId() const { return userId_; }
    int64_t UserCode() const { return userCode_; } // 0: not told
    const std::optional<std::string>& Name() const { return name_; }
    const std::optional<std::string>& Comment() const { return comment_; }
    base::Hash Title() const { return title_; }
    int Level() const { return level_; }
    int Exp() const { return exp_; }
    int MultiLevel() const { return multiLevel_; }
    int MultiExp() const { return multiExp_; }
    uint32_t LastLoginAt() const { return lastLoginAt_; }
    const std::optional<std::string>& Birthday() const { return birthday_; }

    // After the server has taken the change.
    void setName(const std::string& name) { name_ = name; }
    void setComment(const std::string& comment) { comment_ = comment; }
    void setTitle(base::Hash id) { title_ = id; }
    void setBirthday(int year, int month, int day) { birthday_ = convDateTimeFormat(year, month, day); }

    // The one that the server knows, for what depends on age. Throws for a text that is no date.
    std::optional<base::DateTime> getBirthday() const;
    // The one that the home screen celebrates. Only this device knows it.
    void setFreeBirthday(int year, int month, int day);
    base::DateTime getFreeBirthday() const;

    static std::string convDateTimeFormat(int year, int month, int day);
    static base::DateTime convStr2DateTime(std::string_view text); // its clock, taken as Japan's

private:
    static constexpr const char* FREE_BIRTHDAY_KEY = "USER_FREE_BIRTHDAY";

    int64_t userId_ = 0, userCode_ = 0;
    std::optional<std::string> name_, comment_;
    base::Hash title_;
    int level_ = 0, exp_ = 0, multiLevel_ = 0, multiExp_ = 0;
    uint32_t lastLoginAt_ = 0;
    std::optional<std::string> birthday_;
};

}
