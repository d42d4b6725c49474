// Sheets of small pictures, drawn with letters:
//
//     w = #eef4ff   o = #ff8a3d
//     ship |              # "|": the right half mirrors the left one
//         ..ow
//         .oww
//
// In units.pixels this is the picture units/ship. All of a sheet share one texture, so they can be drawn at once.
#include "base/MsgPack.h"
#include "engine/drawing/Picture.h"
#include "packer/Assets.h"
#include <algorithm>
#include <array>
#include <map>
#include <sstream>

namespace packer {

namespace fs = std::filesystem;

namespace {

// One picture of a sheet. read fills the name, the rows and the line for error messages; place
// sets x and y, its corner in the shared texture. width and at need at least one row, which read
// makes sure of.
struct Drawing {
    std::string name;
    bool isMirrored = false;
    std::vector<std::string> rows; // from above
    int line = 0, x = 0, y = 0;

    int width() const { return int(rows.front().size()) * (isMirrored ? 2 : 1); }
    int height() const { return int(rows.size()); }
    // Rows are stored from above, so row 0 is the last of them. Beyond the letters the column
    // counts back from the right edge: with "..ow" mirrored the width is 8, and column 5 reads
    // letter 8 - 1 - 5 = 2, the "o".
    char at(int column, int row) const { // from the lower left
        const std::string& letters = rows[size_t(height() - 1 - row)];
        return letters[size_t(column < int(letters.size()) ? column : width() - 1 - column)];
    }
};

using Texel = std::array<uint8_t, 4>;

// The dot is there from the start with four zero bytes, so it is transparent without being told.
struct Sheet {
    std::map<char, Texel> colours{{'.', {}}};
    std::vector<Drawing> drawings;
};

// Six digits get a full alpha appended: #eef4ff becomes eef4ffff, then is cut into four bytes.
// read has checked the length before.
Texel colourOf(const std::string& told) { // #rrggbb or #rrggbbaa
    const uint32_t value = uint32_t(std::stoul(told.substr(1), nullptr, 16));
    const uint32_t all = told.size() == 9 ? value : value << 8 | 255;
    return {uint8_t(all >> 24), uint8_t(all >> 16), uint8_t(all >> 8), uint8_t(all)};
}

Sheet read(const fs::path& file) {
    Sheet sheet;
    std::istringstream text(textIn(file));
    int number = 0;
    for (std::string line; std::getline(text, line);) {
        // Counted before blank lines and remarks are skipped, so that errors name the true line.
        ++number;
        const size_t begin = line.find_first_not_of(' ');
        if (begin == std::string::npos || line.starts_with("# ")) continue;
        std::istringstream words(line);
        std::string first, second, third;
        words >> first >> second;
        // Indentation decides: an indented line is a row of the last picture, any other tells
        // colours or begins a picture.
        if (begin > 0) {
            if (sheet.drawings.empty()) throw ContentError(file, "a row without a picture", number);
            Drawing& drawing = sheet.drawings.back();
            if (!drawing.rows.empty() && drawing.rows.front().size() != first.size())
                throw ContentError(file, "the rows of " + drawing.name + " differ in length", number);
            // A letter needs its colour further up in the file. The value is looked up when
            // painting, though, so a later line for the same letter recolours earlier pictures
            // too.
            for (char letter : first)
                if (!sheet.colours.contains(letter))
                    throw ContentError(file, std::string("no colour is called ") + letter, number);
            drawing.rows.push_back(first);
        } else if (second == "=") {
            // Takes three words a round, until a read fails at the end of the line; so one line
            // can tell several colours.
            for (words >> third; words; words >> first >> second >> third) {
                if (first.size() != 1 || !third.starts_with('#') || (third.size() != 7 && third.size() != 9))
                    throw ContentError(file, "a colour is told as x = #rrggbb", number);
                sheet.colours[first[0]] = colourOf(third);
            }
        } else {
            sheet.drawings.push_back({first, second == "|", {}, number});
        }
    }
    for (const Drawing& drawing : sheet.drawings)
        if (drawing.rows.empty()) throw ContentError(file, drawing.name + " has no rows", drawing.line);
    return sheet;
}

// In rows, two dots apart. Gives the height.
int place(std::vector<Drawing>& drawings, int width) {
    // With a width of 128, three pictures of 60 land at x = 0 and 62, then at 0 in the next row,
    // since 124 + 60 is too much. The caller makes the width at least that of the widest picture.
    int x = 0, y = 0, high = 0;
    for (Drawing& drawing : drawings) {
        if (x + drawing.width() > width) x = 0, y += high + 2, high = 0;
        drawing.x = x, drawing.y = y;
        x += drawing.width() + 2;
        high = std::max(high, drawing.height());
    }
    return y + high;
}

const FileKind pixels{
    ".pixels", [](const fs::path& file, const fs::path& folder) {
        Sheet sheet = read(file);
        // 128 is the least width; one wider picture widens the whole sheet.
        int width = 128;
        for (const Drawing& drawing : sheet.drawings) width = std::max(width, drawing.width());
        // place also writes x and y into the drawings, so it has to run before the painting below.
        engine::Picture picture(width, place(sheet.drawings, width));
        const std::string path = fs::relative(file, folder).replace_extension();
        const std::string own = path + ".sheet";
        std::vector<Asset> assets;
        for (const Drawing& drawing : sheet.drawings) {
            for (int y = 0; y < drawing.height(); ++y)
                for (int x = 0; x < drawing.width(); ++x)
                    std::ranges::copy(sheet.colours.at(drawing.at(x, y)), picture.at(drawing.x + x, drawing.y + y));
            // The same corner and size as painted above, so each sprite cuts out just its own
            // picture. It names the texture without ".png".
            const std::vector<base::Value> rect{drawing.x, drawing.y, drawing.width(), drawing.height()};
            assets.push_back({path + "/" + drawing.name + ".sprite", "sprite",
                              MsgPack::JsonTablePacker::Pack(base::Value::map({{"texture", own}, {"rect", rect}}))});
        }
        const std::vector<uint8_t> png = engine::writePng(picture);
        assets.push_back({own + ".png", "texture", {png.begin(), png.end()}, base::Value::map({{"filter", "Point"}})});
        return assets;
    }};

}
}
