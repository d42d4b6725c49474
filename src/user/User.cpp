/*
 * Fills a profile from three kinds of record and looks after two birthdays. A full profile or a
 * supporter's changes nothing if it is missing, while a room member's packet starts from an empty
 * one. What a source doesn't tell is zeroed or emptied, so nothing remains of a player shown
 * before. The server's birthday is kept as text and parsed on demand; the free one lives in the
 * device's preferences, in the same text form.
 */
#include "user/User.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "engine/files/Preferences.h"
#include "net/realtime/PlayerSettingPacket.h"
#include "net/webapi/records/CommonPlayer.h"
#include "tables/DefinesTableAccessor.h"

namespace UserData {

using base::DateTime;

// 540 minutes all year, as Japan has no summer time.
constexpr int japan = 9 * 60; // minutes ahead of UTC

void User::updateParams(const WebApi::Decoder::CommonProfileType& profile) {
    if (!profile) return;
    userId_ = profile.UserId();
    userCode_ = profile.UserCode().value_or(0);
    name_ = profile.Name();
    comment_ = profile.Comment();
    title_ = StrId::cnv(profile.TitleId());
    level_ = static_cast<int>(profile.Level());
    exp_ = static_cast<int>(profile.Exp());
    multiLevel_ = static_cast<int>(profile.MultiLevel());
    multiExp_ = static_cast<int>(profile.MultiExp());
    lastLoginAt_ = static_cast<uint32_t>(profile.LastLoginAt());
    birthday_ = profile.Birthday();
}

template <class Profile>
void User::updateParams(const Profile& supporter) {
    if (!supporter) return;
    userId_ = supporter.UserId();
    // Not taken from a supporter's record, like the experience and the birthday below; cleared so
    // that no other player's values show.
    userCode_ = 0;
    name_ = supporter.Name();
    comment_ = supporter.Comment();
    title_ = StrId::cnv(supporter.TitleId());
    level_ = static_cast<int>(supporter.Level());
    exp_ = 0;
    multiLevel_ = static_cast<int>(supporter.MultiLevel());
    multiExp_ = 0;
    lastLoginAt_ = static_cast<uint32_t>(supporter.LastLoginAt());
    birthday_ = std::nullopt;
}
// The template's body is only in this file, so the type that callers use has to be instantiated
// here or they won't link.
template void User::updateParams(const WebApi::Decoder::CommonSupporterType::ProfileType&);

// Five fields come from the packet; the rest, such as comment and experience, go back to their
// defaults.
void User::updateParams(const Common::Network::PlayerSettingPacket& member) {
    *this = {};
    userId_ = member.userId;
    name_ = member.playerName;
    title_ = member.title;
    level_ = member.playerLv;
    multiLevel_ = member.playerMultiLv;
}

std::optional<DateTime> User::getBirthday() const {
    return birthday_ ? std::optional(convStr2DateTime(*birthday_)) : std::nullopt;
}

void User::setFreeBirthday(int year, int month, int day) {
    engine::Preferences::setText(FREE_BIRTHDAY_KEY, convDateTimeFormat(year, month, day));
}

DateTime User::getFreeBirthday() const {
    auto standard = [] {
        const std::optional<std::string>& date = Singleton<DefinesTableAccessor>::Instance()->cfgDefaultBirthday;
        return DateTime::parse(date.value_or(""), DateTime::now()).date();
    };
    std::string text = engine::Preferences::getText(FREE_BIRTHDAY_KEY);
    // The first call stores the default. From then on the stored date counts, even if the table's
    // default changes.
    if (text.empty()) {
        DateTime date = standard();
        text = convDateTimeFormat(date.year(), date.month(), date.day());
        engine::Preferences::setText(FREE_BIRTHDAY_KEY, text);
    }
    try {
        return convStr2DateTime(text);
    } catch (const base::DateFormatError&) {
        return {standard().clock, japan}; // the stored text stays as it is
    }
}

std::string User::convDateTimeFormat(int year, int month, int day) {
    // Pads with zeros to the fixed width that convStr2DateTime expects: 2001, 4, 9 becomes
    // 2001-04-09T00:00:00+0000.
    return base::format("{0:D4}-{1:D2}-{2:D2}T00:00:00+0000", year, month, day);
}

DateTime User::convStr2DateTime(std::string_view text) {
    // Only the clock of the parsed time is kept; the offset is replaced with Japan's.
    return {DateTime::parseExact(text, "yyyy-MM-ddTHH:mm:sszzz", DateTime::now()).clock, japan};
}

}
