/*
 * Times the conversion of at least 100,000 bytes of mixed English and Japanese text from UTF-8 to
 * UTF-16 against the standard library's codecvt.
 */
#include "base/Text.h"
#include "benches/Bench.h"
#include <codecvt>
#include <locale>

BENCH(utf16) {
    std::string text;
    while (text.size() < 100'000) text += "Ako opens the hangar. 格納庫を開く。 ";
    std::wstring_convert<std::codecvt_utf8_utf16<char16_t>, char16_t> convert;
    bench::compare("utf16", [&] { bench::keep(base::toUtf16(text)); },
                   {{"codecvt", [&] { bench::keep(convert.from_bytes(text)); }}});
}
