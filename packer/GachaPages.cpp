/*
 * Writes three web pages out of the tables: the odds of the gachas, what can be had by exchange,
 * and what festa stalls bring. A Writer first loads the Japanese messages and the names of goods,
 * then each page method walks its tables and looks up its texts there. Every page holds a section
 * for each of its subjects, and a script in it hides all but the one asked for.
 */
#include "packer/GachaPages.h"
#include "base/Json.h"
#include "packer/Assets.h"
#include "tables/TableContent.h"

namespace packer {

namespace fs = std::filesystem;
using base::Value;

namespace {

std::string escaped(std::string_view text) {
    std::string out;
    // Goes character by character, so the "&" of a replacement isn't escaped again. Bytes of
    // Japanese text match none of the three and pass unchanged.
    for (char c : text) out += c == '<' ? "&lt;" : c == '&' ? "&amp;" : c == '"' ? "&quot;" : std::string(1, c);
    return out;
}

// The constructor fills both maps, and the page methods only read them, so one Writer serves all
// pages.
class Writer {
public:
    explicit Writer(const fs::path& content) : tables_(content / "tables") {
        // Message tables are known by the end of their file name, in whatever folder they lie.
        // Where two have the same key, the one read later counts.
        for (const auto& entry : fs::recursive_directory_iterator(tables_))
            if (entry.path().stem().string().ends_with("_message"))
                for (auto [key, row] : base::readJson(textIn(entry.path()))[entry.path().stem().string()].asMap())
                    if (const Value* text = row.find("jp")) messages_[key.string()] = text->asText();
        // What is kept here is the key of a message and not yet the name itself; nameOf() looks up
        // the second step.
        for (const char* table : {"chara_base", "weapon_base", "equipment_base", "accessory_base", "costume_base",
                                  "item_expiration", "item_ticket", "resource"})
            for (auto [id, row] : TableContent::rowsOf(tables_, table).asMap())
                if (const Value* name = row.find("name")) names_[id.string()] = name->asText();
    }

    // One page for all of them; it shows the one that its address asks for, or all.
    std::string gachas() const {
        std::string body;
        for (auto [id, gacha] : TableContent::rowsOf(tables_, "gacha_group").asMap()) {
            // The tables are linked by name: the column "prize" names the table of prizes, and the
            // gacha's own id names the table of its machines. All machines of a gacha share these
            // prizes, but each has weights of its own.
            const Value prizes = TableContent::rowsOf(tables_, text(gacha, "prize"));
            body += "<section id=\"" + id.string() + "\">\n<h1>" + message(text(gacha, "name")) + "</h1>\n<p>" +
                    message(text(gacha, "desc")) + "</p>\n";
            for (auto [machineId, machine] : TableContent::rowsOf(tables_, id.string()).asMap())
                body += "<h2>" + message(text(machine, "name")) + "</h2>\n" + odds(prizes, machine);
            body += "</section>\n";
        }
        return page("提供割合", body, "asked.get('gacha_id')");
    }

    std::string exchanges() const {
        std::string body;
        for (auto [id, exchange] : TableContent::rowsOf(tables_, "gacha_exchange").asMap()) {
            body += "<section id=\"" + id.string() + "\">\n<h1>" + message(text(exchange, "name")) + "</h1>\n<ul>\n";
            for (auto [number, prize] : TableContent::rowsOf(tables_, text(exchange, "prize")).asMap())
                body += "<li>" + nameOf(text(prize, "catalogId")) + "</li>\n";
            body += "</ul>\n</section>\n";
        }
        return page("交換できるもの", body, "asked.get('gexch_id')");
    }

    // What each stall of a festa's street brings as it grows.
    std::string stalls() const {
        std::map<std::string, std::string> sections;
        for (auto [id, level] : TableContent::rowsOf(tables_, "festa_facility").asMap()) {
            // The rows are single levels, and those of one stall gather under a key such as "7-2",
            // for festa 7 and stall 2. It has to match what the page's script puts together from
            // the address.
            std::string& body =
                sections[text(level, "festaId") + "-" + std::to_string(number(level, "facilityNumber"))];
            // The first level opens the table, and it is closed below when all rows are read. A
            // stall that brings nothing thus still gets its section.
            if (body.empty()) body = "<p>屋台が大きくなると届きます。</p>\n<table>\n";
            const Value *things = level.find("catalogIds"), *counts = level.find("counts");
            std::string brings;
            // Thing and number belong together by their index, so "counts" must be at least as
            // long as "catalogIds". checkFestas() refuses rows where it is shorter.
            for (size_t i = 0; things && i < things->asList().size(); i++)
                brings += (i ? "、" : "") + nameOf(std::string(things->asList()[i].asText())) + " " +
                          std::to_string(counts->asList()[i].asInt64());
            if (!brings.empty())
                body += "<tr><td>Lv." + std::to_string(number(level, "level")) + "<td>" + message(text(level, "name")) +
                        "<td>" + brings + "\n";
        }
        std::string all;
        for (const auto& [id, body] : sections)
            all += "<section id=\"" + id + "\">\n<h1>屋台の報酬</h1>\n" + body + "</table>\n</section>\n";
        return page("屋台の報酬", all, "asked.get('festa_id') + '-' + asked.get('facility_number')");
    }

private:
    static std::string text(const Value& row, const char* column) {
        const Value* cell = row.find(column);
        return cell && cell->isText() ? std::string(cell->asText()) : "";
    }
    static int64_t number(const Value& row, const char* column) {
        const Value* cell = row.find(column);
        return cell ? cell->asInt64() : 0;
    }
    std::string message(const std::string& key) const {
        const auto found = messages_.find(key);
        std::string text = found == messages_.end() ? "" : found->second;
        // A rank's place in the text is cut out with the blank before it: "Sword {0}" becomes
        // "Sword". Only the first is removed.
        if (const size_t rank = text.find(" {0}"); rank != text.npos) text.erase(rank, 4);
        return escaped(text);
    }
    std::string nameOf(const std::string& good) const {
        const auto found = names_.find(good);
        // A good without a name is shown by its id, so that its line doesn't stand empty.
        return found == names_.end() ? escaped(good) : message(found->second);
    }

    // The share of each prize is its part of the sum over all prizes, so the weights needn't add
    // up to 100.
    std::string odds(const Value& prizes, const Value& machine) const {
        auto weightOf = [&](const Value& prize) {
            const Value* rarity = prize.find("rarity");
            const int64_t stars = rarity ? rarity->asInt64() : 0;
            // Rarity 10 takes "pickupWeight", and 3, for example, "rarity3Weight". A machine
            // without that column gives the prize a weight of 0.
            const Value* weight =
                machine.find(stars == 10 ? std::string("pickupWeight") : "rarity" + std::to_string(stars) + "Weight");
            return weight ? weight->asDouble() : 0;
        };
        // Where the machine says how many of each rarity come, those of a rarity share its part between them.
        const Value* isCounted = machine.find("isSpecifyCount");
        // Stays empty unless the machine sets "isSpecifyCount"; partOf() then divides by 1. Say
        // rarity 5 weighs 3 and has two prizes, and rarity 3 weighs 97 and has one. Counted, the
        // parts are 1.5, 1.5 and 97, and a five-star prize shows 1.500%. Not counted, they are 3,
        // 3 and 97 of 103, and it shows 2.913%.
        std::map<int64_t, double> rows;
        for (auto [id, prize] : prizes.asMap())
            if (isCounted && isCounted->asBool()) ++rows[number(prize, "rarity")];
        auto partOf = [&](const Value& prize) {
            return weightOf(prize) / std::max(1.0, rows[number(prize, "rarity")]);
        };
        double total = 0;
        for (auto [id, prize] : prizes.asMap()) total += partOf(prize);
        std::string table = "<table>\n";
        for (auto [id, prize] : prizes.asMap()) {
            char share[16];
            snprintf(share, sizeof share, "%.3f%%", total > 0 ? partOf(prize) / total * 100 : 0);
            table += "<tr><td>★" + std::to_string(number(prize, "rarity")) + "<td>" + nameOf(text(prize, "catalogId")) +
                     "<td>" + share + "\n";
        }
        return table + "</table>\n";
    }

    // `asks` is script that runs in the reader's browser and yields the id of a section. If no
    // section has this id, as when the address names none, all stay visible.
    static std::string page(const std::string& title, const std::string& body, const std::string& asks) {
        return "<!doctype html>\n<html lang=\"ja\">\n<meta charset=\"utf-8\">\n<title>Corvanthe: " + title +
               "</title>\n<style>body { max-width: 40em; margin: 2em auto; padding: 0 1em; font: 1.1em/1.6 sans-serif; "
               "} td { padding: 0 1em 0 0; } td:last-child { text-align: right; }</style>\n" +
               body + "<script>\nconst asked = new URLSearchParams(location.search), own = " + asks +
               ";\nif (document.getElementById(own)) for (const each of document.querySelectorAll('section')) "
               "each.hidden = each.id != own;\n</script>\n</html>\n";
    }

    fs::path tables_;
    std::map<std::string, std::string, std::less<>> messages_, names_;
};

}

void writeGachaPages(const fs::path& content, const fs::path& world) {
    const Writer writer(content);
    write(world / "pages/web/gacha/detail3", base::bytesOf(writer.gachas()));
    write(world / "pages/web/gacha/exchange_detail", base::bytesOf(writer.exchanges()));
    write(world / "pages/web/festa/stall", base::bytesOf(writer.stalls()));
}

}
