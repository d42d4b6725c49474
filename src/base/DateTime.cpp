/*
 * Converts between calendar dates, counts of 100 ns ticks and text. Calendar arithmetic rests on
 * two inverse functions, daysOf and dateOf. Both ways of parsing move a Reader over the text and
 * collect numbers in Fields, whose moment() fills the gaps from `today`, checks the ranges and
 * only then builds a DateTime. The writer and the exact parser share eachPart, so a pattern is
 * split in the same way for both. Impossible calendar numbers make of() throw, while adding a
 * span, changing the clock or reading the system time stops at the calendar's ends.
 */
#include "base/DateTime.h"
#include <ctime>

namespace base {
namespace {

// After 400 years the calendar repeats: 400 * 365 days and 97 leap days.
constexpr int64_t days400 = 146'097;

// Days since 0001-01-01. The year is counted from March, so that the leap day is its last.
int64_t daysOf(int year, int month, int day) {
    int64_t y = month > 2 ? year : year - 1;
    int64_t era = y / 400, inEra = y % 400;
    // The five months from March on have 31 + 30 + 31 + 30 + 31 = 153 days. April, month 1 here,
    // starts at (153 + 2) / 5 = 31, May at 308 / 5 = 61.
    int64_t inYear = (153 * ((month + 9) % 12) + 2) / 5 + day - 1;
    // 0001-01-01 has y = 0 and inYear = 306, so taking off 306 makes it day 0.
    return era * days400 + inEra * 365 + inEra / 4 - inEra / 100 + inYear - 306;
}

struct Date {
    int year, month, day;
};

// The inverse of daysOf, for days from 0 on; the divisions round towards zero and would go wrong
// far below that.
Date dateOf(int64_t days) {
    days += 306;
    int64_t era = days / days400, inEra = days % days400;
    // Takes out the leap days before dividing. The last day of an era gives 146096 - 100 + 4 - 1 =
    // 145999, so year 399; without the last term it would be 400.
    int64_t year = (inEra - inEra / 1460 + inEra / 36524 - inEra / 146096) / 365;
    int64_t inYear = inEra - (365 * year + year / 4 - year / 100);
    int64_t month = (5 * inYear + 2) / 153;
    Date out;
    out.day = static_cast<int>(inYear - (153 * month + 2) / 5 + 1);
    out.month = static_cast<int>(month < 10 ? month + 3 : month - 9);
    // January and February end a year that began in March, so they belong to the next calendar
    // year.
    out.year = static_cast<int>(era * 400 + year + (out.month <= 2));
    return out;
}

Date dateOf(const DateTime& t) { return dateOf(t.clock / TimeSpan::perDay); }

int64_t clamp(int64_t ticks) { return std::clamp<int64_t>(ticks, 0, DateTime::lastTick); }

// The fields that a text gives; what is missing is -1.
struct Fields {
    // Year 0 counts as given and is refused later, which is why -1 marks a gap.
    int year = -1, month = -1, day = -1, hour = -1, minute = 0, second = 0, ticks = 0;
    std::optional<int> offset;

    std::optional<DateTime> moment(const DateTime& today) const {
        bool dated = year >= 0 || month >= 0 || day >= 0;
        Date date = dateOf(today);
        if (year >= 0) date.year = year;
        // Once any part of the date is given, a missing month or day is 1: "2019/04" is the 1st of
        // April. Only a missing year still comes from `today`.
        if (dated) date.month = month >= 0 ? month : 1, date.day = day >= 0 ? day : 1;
        if (date.year < 1 || date.year > 9999 || date.month < 1 || date.month > 12 || date.day < 1 ||
            date.day > DateTime::daysInMonth(date.year, date.month) || hour > 23 || minute > 59 || second > 59) {
            return std::nullopt;
        }
        // The date from `today` is the one its own clock shows, even if the text names another
        // offset.
        int zone = offset.value_or(today.offset);
        auto out = DateTime::of(date.year, date.month, date.day, std::max(hour, 0), minute, second, zone);
        out.clock += ticks;
        return out;
    }
};

class Reader {
public:
    explicit Reader(std::string_view text) : text_(text) {}

    bool done() const { return at_ == text_.size(); }
    char next() const { return done() ? '\0' : text_[at_]; }
    // next() gives '\0' at the end too, so done() keeps a '\0' from matching there.
    bool take(char c) { return next() == c && !done() && ++at_; }
    void blanks() {
        while (next() == ' ' || next() == '\t' || next() == '\n' || next() == '\r') ++at_;
    }
    // A number of `least` to `most` digits. `digits` tells how many there were.
    bool number(int least, int most, int& out, int* digits = nullptr) {
        int count = 0, value = 0;
        while (count < most && next() >= '0' && next() <= '9') value = value * 10 + (text_[at_++] - '0'), ++count;
        // Too few digits leave `out` alone. With a `least` of 1 nothing was consumed either, so
        // readFreely can go on to an offset after a missing hour.
        if (count < least) return false;
        out = value;
        if (digits) *digits = count;
        return true;
    }
    // Scales the digits to ticks: ".5" reads 5 and gets six zeros, 5,000,000 ticks or half a
    // second.
    bool fraction(int least, int most, int& ticks) {
        int count = 0;
        if (!number(least, most, ticks, &count)) return false;
        for (; count < 7; ++count) ticks *= 10;
        return true;
    }
    bool zone(std::optional<int>& out) {
        if (take('Z')) return out = 0, true;
        bool west = next() == '-';
        if (!west && next() != '+') return false;
        ++at_;
        int hours = 0, minutes = 0;
        if (!number(2, 2, hours)) return false;
        // The minutes may be missing only at the very end of the text: "+09" is 540, "-0330" is
        // -210.
        if (take(':') || !done()) {
            if (!number(2, 2, minutes)) return false;
        }
        if (hours > 14 || minutes > 59) return false;
        out = (west ? -1 : 1) * (hours * 60 + minutes);
        return true;
    }

private:
    std::string_view text_;
    size_t at_ = 0;
};

// The first number decides the form: before ':' it is an hour, with four digits a year, with one
// or two a month, as in 12/31/2019. Ranges are left to moment().
std::optional<Fields> readFreely(std::string_view text) {
    Reader in(text);
    Fields f;
    in.blanks();
    int first = 0, digits = 0;
    if (!in.number(1, 4, first, &digits)) return std::nullopt;
    char mark = in.next();
    bool timed = mark == ':';
    if (timed) {
        f.hour = first;
    } else {
        if ((mark != '/' && mark != '-') || digits == 3) return std::nullopt;
        in.take(mark);
        int second = 0;
        if (!in.number(1, 2, second)) return std::nullopt;
        if (digits > 2) {
            f.year = first, f.month = second;
            if (in.take(mark) && !in.number(1, 2, f.day)) return std::nullopt;
        } else {
            f.month = first, f.day = second;
            if (in.take(mark) && !in.number(4, 4, f.year)) return std::nullopt;
        }
        if (!in.take('T')) in.blanks();
        if (in.done()) return f;
        // Without an hour, what is left must be an offset, as in "2019-04-01Z". An hour without
        // minutes is refused.
        timed = in.number(1, 2, f.hour);
    }
    if (timed) {
        if (!in.take(':') || !in.number(1, 2, f.minute)) return std::nullopt;
        if (in.take(':')) {
            if (!in.number(1, 2, f.second)) return std::nullopt;
            if (in.take('.') && !in.fraction(1, 7, f.ticks)) return std::nullopt;
        }
        in.blanks();
    }
    if (!in.done() && !in.zone(f.offset)) return std::nullopt;
    in.blanks();
    if (!in.done()) return std::nullopt;
    return f;
}

// Calls `field` with each letter and how often it stands there, and `literal` with each other character.
template <typename Field, typename Literal>
bool eachPart(std::string_view pattern, Field field, Literal literal) {
    for (size_t at = 0; at < pattern.size();) {
        char c = pattern[at];
        // A backslash that ends the pattern has nothing to escape and falls through to the last
        // branch as itself.
        if (c == '\\' && at + 1 < pattern.size()) {
            if (!literal(pattern[at + 1])) return false;
            at += 2;
        } else if (c == '\'' || c == '"') {
            for (++at; at < pattern.size() && pattern[at] != c; ++at) {
                if (!literal(pattern[at])) return false;
            }
            ++at;
        } else if (std::string_view("yMdHhmsfz").find(c) != std::string_view::npos) {
            // A run that reaches the end gives npos, the largest size_t, which min turns into the
            // pattern's size.
            size_t end = std::min(pattern.find_first_not_of(c, at), pattern.size());
            if (!field(c, static_cast<int>(end - at))) return false;
            at = end;
        } else {
            if (!literal(c)) return false;
            ++at;
        }
    }
    return true;
}

std::string padded(int64_t value, int width) {
    std::string out = std::to_string(value);
    return out.size() < static_cast<size_t>(width) ? std::string(width - out.size(), '0') + out : out;
}

}

int DateTime::daysInMonth(int year, int month) {
    if (month == 2) return year % 4 == 0 && (year % 100 != 0 || year % 400 == 0) ? 29 : 28;
    return month == 4 || month == 6 || month == 9 || month == 11 ? 30 : 31;
}

DateTime DateTime::of(int year, int month, int day, int hour, int minute, int second, int offset) {
    if (year < 1 || year > 9999 || month < 1 || month > 12 || day < 1 || day > daysInMonth(year, month) || hour < 0 ||
        hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59) {
        throw std::out_of_range("There is no such date or time.");
    }
    // Counts on the local clock; `offset` is only stored beside it and doesn't shift the ticks.
    int64_t seconds = ((daysOf(year, month, day) * 24 + hour) * 60 + minute) * 60 + second;
    return {seconds * TimeSpan::perSecond, offset};
}

DateTime DateTime::now() {
    timespec t{};
    clock_gettime(CLOCK_REALTIME, &t);
    return {clamp(epoch + t.tv_sec * TimeSpan::perSecond + t.tv_nsec / 100), 0};
}

DateTime DateTime::fromUnix(int64_t seconds) {
    // The limits are in seconds, so that the multiplication below can't overflow.
    constexpr int64_t first = -epoch / TimeSpan::perSecond, last = (lastTick - epoch) / TimeSpan::perSecond;
    if (seconds < first) return min();
    if (seconds > last) return max();
    return {epoch + seconds * TimeSpan::perSecond, 0};
}

int DateTime::year() const { return dateOf(*this).year; }
int DateTime::month() const { return dateOf(*this).month; }
int DateTime::day() const { return dateOf(*this).day; }

// Near the calendar's ends the clamp wins, and the result is no longer the same instant.
DateTime DateTime::at(int minutesAhead) const {
    return {clamp(utcTicks() + minutesAhead * TimeSpan::perMinute), minutesAhead};
}

DateTime DateTime::addMonths(int months) const {
    Date date = dateOf(*this);
    // Counts months from year 0 in 64 bits, so no `months` overflows. 2019-01-31 plus 1 gives
    // 24229, which is year 2019 and remainder 1, February; the day then shrinks to 28.
    int64_t month = static_cast<int64_t>(date.year) * 12 + date.month - 1 + months;
    int year = static_cast<int>(month / 12);
    if (month < 12 || year > 9999) throw std::out_of_range("There is no such date or time.");
    int inYear = static_cast<int>(month % 12) + 1;
    return of(year, inYear, std::min(date.day, daysInMonth(year, inYear)), 0, 0, 0, offset) + timeOfDay();
}

DateTime operator+(DateTime t, TimeSpan by) {
    int64_t sum = 0;
    bool far = __builtin_add_overflow(t.clock, by.ticks, &sum);
    // An overflowed sum has wrapped around, so the sign of `by` tells which end was passed.
    if (far) sum = by.ticks < 0 ? 0 : DateTime::lastTick;
    return {clamp(sum), t.offset};
}

std::string DateTime::text(std::string_view pattern) const {
    Date date = dateOf(*this);
    std::string out;
    auto field = [&](char c, int count) {
        int two = std::min(count, 2);
        switch (c) {
        case 'y': out += count > 2 ? padded(date.year, count) : padded(date.year % 100, count); break;
        case 'M': out += padded(date.month, two); break;
        case 'd': out += padded(date.day, two); break;
        case 'H': out += padded(hour(), two); break;
        // Hours 0 and 12 both become 12, and 13 becomes 1.
        case 'h': out += padded((hour() + 11) % 12 + 1, two); break;
        case 'm': out += padded(minute(), two); break;
        case 's': out += padded(second(), two); break;
        // Cuts off and doesn't round; more than seven letters still give seven digits.
        case 'f': out += padded(clock % TimeSpan::perSecond, 7).substr(0, count); break;
        default: {
            // The sign is written apart from the hours, since -30 minutes has 0 hours and must
            // give "-00:30".
            int size = std::abs(offset);
            out += (offset < 0 ? "-" : "+") + padded(size / 60, two) + (count > 2 ? ":" + padded(size % 60, 2) : "");
        }
        }
        return true;
    };
    eachPart(pattern, field, [&](char c) { return out += c, true; });
    return out;
}

std::optional<DateTime> DateTime::tryParse(std::string_view text, DateTime today) {
    auto fields = readFreely(text);
    return fields ? fields->moment(today) : std::nullopt;
}

std::optional<DateTime> DateTime::tryParseExact(std::string_view text, std::string_view pattern, DateTime today) {
    Reader in(text);
    Fields f;
    auto field = [&](char c, int count) {
        // One letter takes one or two digits, two letters exactly two.
        int least = std::min(count, 2);
        switch (c) {
        case 'y': {
            if (count > 2) return in.number(count, std::max(count, 4), f.year);
            if (!in.number(2, 2, f.year)) return false;
            // 49 becomes 2049 and 50 becomes 1950.
            f.year += f.year < 50 ? 2000 : 1900;
            return true;
        }
        case 'M': return in.number(least, 2, f.month);
        case 'd': return in.number(least, 2, f.day);
        // Both letters read an hour from 0 to 23, as there is no letter for the half of the day.
        case 'H':
        case 'h': return in.number(least, 2, f.hour);
        case 'm': return in.number(least, 2, f.minute);
        case 's': return in.number(least, 2, f.second);
        case 'f': return in.fraction(count, count, f.ticks);
        default: return in.zone(f.offset);
        }
    };
    if (!eachPart(pattern, field, [&](char c) { return in.take(c); }) || !in.done()) return std::nullopt;
    return f.moment(today);
}

// Throws the same error for a text of another form and for a day that doesn't exist, such as
// 2019-02-29.
DateTime DateTime::parse(std::string_view text, DateTime today) {
    if (auto out = tryParse(text, today)) return *out;
    throw DateFormatError();
}

DateTime DateTime::parseExact(std::string_view text, std::string_view pattern, DateTime today) {
    if (auto out = tryParseExact(text, pattern, today)) return *out;
    throw DateFormatError();
}

}
