/*
 * Writes the web pages that tell players what gachas, exchanges, festas and quests give, as plain
 * HTML made from the tables and the server's JSON. A Writer first loads the texts and names that
 * the pages share; after that its methods only read, so the pages can be made in any order. Each
 * page method strings together sections with an id and hands them to page, which adds a script
 * that shows the one section the address asks for. The ids made here and the expressions given to
 * that script therefore have to agree.
 */
#include "packer/RewardPages.h"
#include "base/Folder.h"
#include "base/Json.h"
#include "packer/Assets.h"
#include "packer/checks/Cells.h"
#include "tables/TableContent.h"

namespace packer {

namespace fs = std::filesystem;
using base::Value;

namespace {

// Goes letter by letter, so the "&" of a replacement isn't replaced again. The quotation mark is
// included so that the result also fits into an attribute.
std::string escaped(std::string_view text) {
    std::string out;
    for (char c : text) out += c == '<' ? "&lt;" : c == '&' ? "&amp;" : c == '"' ? "&quot;" : std::string(1, c);
    return out;
}

// What only the game server knows.
Value own(const fs::path& content, const char* name) {
    // Without the file the answer is an empty map, so callers can loop over it or search it as
    // usual.
    const fs::path file = content / "server" / (std::string(name) + ".json");
    return fs::exists(file) ? base::readJson(textIn(file)) : Value::map();
}

// Two steps lead from a thing to its words: names_ gives the key of a message, messages_ the text
// for that key. message and nameOf give escaped text, so what comes from them goes into the HTML
// as it is and mustn't be escaped once more.
class Writer {
public:
    explicit Writer(const fs::path& content)
        : tables_(content / "tables"),
          gachas_(own(content, "gacha")),
          festas_(own(content, "festas")),
          rewards_(own(content, "rewards")) {
        // In such a file the table bears the name of the file: x_message.json holds its rows under
        // "x_message". All these tables go into one map, and rows without "jp" are left out.
        for (const fs::path& file : base::filesBelow(tables_))
            if (file.stem().string().ends_with("_message"))
                for (auto [key, row] : base::readJson(textIn(file))[file.stem().string()].asMap())
                    if (const Value* text = row.find("jp")) messages_[key.string()] = text->asText();
        // The ids of all these tables share one map. Should two tables have the same id, the later
        // one in this list gives the name.
        for (const char* table : {"chara_base",    "weapon_base",    "equipment_base",    "accessory_base",
                                  "costume_base",  "memoca",         "title_base",        "present",
                                  "analyze_cube",  "item_consume",   "item_event",        "item_expiration",
                                  "item_material", "item_ticket",    "item_promo_ticket", "item_exchange_resource",
                                  "gradeup_item",  "arbeit_project", "festa_point",       "festa_resource",
                                  "resource"})
            for (auto [id, row] : TableContent::rowsOf(tables_, table).asMap())
                if (const Value* name = row.find("name")) names_[id.string()] = name->asText();
    }

    // One page for all of them; it shows the one that its address asks for, or all.
    std::string gachas() const {
        std::string body;
        // Here tables name tables: the id of a group is also the name of its table of machines,
        // and its "prize" names the table of what can be drawn.
        for (auto [id, gacha] : TableContent::rowsOf(tables_, "gacha_group").asMap()) {
            const Value prizes = TableContent::rowsOf(tables_, textOf(gacha, "prize"));
            body += section(id.string(), message(textOf(gacha, "name"))) + "<p>" + message(textOf(gacha, "desc")) +
                    "</p>\n";
            const auto [count, guaranteed] = promiseOf(id.string());
            for (auto [machineId, machine] : TableContent::rowsOf(tables_, id.string()).asMap()) {
                // The heading is left open, since it is used twice: closed at once for the plain
                // odds, and with a few more words for the guaranteed draw.
                const std::string name = "<h2>" + message(textOf(machine, "name"));
                body += name + "</h2>\n" + odds(prizes, machine);
                // The last draw of a bulk gets a table of its own. Only prizes of the promised
                // rarity or above go into it, so their shares are worked out anew and again make
                // up 100%.
                if (guaranteed > 0)
                    body += name + " " + std::to_string(count) + "回引くときの、最後の1回</h2>\n" +
                            odds(atLeast(prizes, guaranteed), machine);
            }
            body += "</section>\n";
        }
        return page("提供割合", body, "asked.get('gacha_id')");
    }

    std::string exchanges() const {
        std::string body;
        // Like the gachas: "prize" names the table whose rows are listed, each with what comes
        // along with it.
        for (auto [id, exchange] : TableContent::rowsOf(tables_, "gacha_exchange").asMap()) {
            body += section(id.string(), message(textOf(exchange, "name"))) + "<ul>\n";
            for (auto [number, prize] : TableContent::rowsOf(tables_, textOf(exchange, "prize")).asMap())
                body += "<li>" + nameOf(textOf(prize, "catalogId")) + extrasOf(prize) + "</li>\n";
            body += "</ul>\n</section>\n";
        }
        return page("交換できるもの", body, "asked.get('gexch_id')");
    }

    // What each stall of a festa's street brings as it grows.
    std::string stalls() const {
        // One section for each stall, with the id festa-number, such as "f-2" for stall 2 of festa
        // "f". The rows of the table are levels, so several of them add to the same section. There
        // is no page around the result, as festaRewards puts it into its own.
        std::map<std::string, std::string> sections;
        for (auto [id, level] : TableContent::rowsOf(tables_, "festa_facility").asMap()) {
            std::string& body =
                sections[textOf(level, "festaId") + "-" + std::to_string(wholeOf(level, "facilityNumber"))];
            // The first level that turns up for a stall begins its table; the closing tags follow
            // once all rows are read.
            if (body.empty()) body = "<p>屋台が大きくなると届きます。</p>\n<table>\n";
            const Value *things = level.find("catalogIds"), *counts = level.find("counts");
            std::string brings;
            for (size_t i = 0; things && i < things->asList().size(); i++)
                brings += (i ? "、" : "") + nameOf(std::string(things->asList()[i].asText())) + " " +
                          std::to_string(counts->asList()[i].asInt64());
            // Levels that bring nothing get no row. The tags of rows and cells stay open, which
            // HTML allows.
            if (!brings.empty())
                body += "<tr><td>Lv." + std::to_string(wholeOf(level, "level")) + "<td>" +
                        message(textOf(level, "name")) + "<td>" + brings + "\n";
        }
        std::string all;
        for (const auto& [id, body] : sections) all += section(id, "屋台の報酬") + body + "</table>\n</section>\n";
        return all;
    }

    // How a festa is played.
    std::string festaRules() const {
        std::string body;
        for (auto [id, festa] : festas_.asMap()) {
            const std::string points = nameOf(textOf(festa, "points"));
            // The steps depend on what the festa has: a street, rewards, episodes. So the numbered
            // list tells no step that this festa lacks.
            std::vector<std::string> rules{"「出撃」から、「" + festaName(id.string()) +
                                           "」のクエストをクリアします。"};
            if (festa.contains("street")) {
                rules.push_back("クリアすると、" + points + "と、屋台の材料が集まります。");
                rules.push_back("屋台をタップして、材料で大きくします。" + points + "もふえます。");
                rules.push_back(points + "が集まると、通りがにぎやかになって、報酬が届きます。");
            } else {
                rules.push_back("クリアすると、" + points + "が集まります。");
                if (festa.contains("rewards")) rules.push_back(points + "が集まると、報酬が届きます。");
            }
            if (!festa["episodes"].empty()) rules.push_back(points + "が集まると、エピソードも開きます。");
            // Compares the two times as texts. If they differ, the page says that it stays open
            // after the battles have ended.
            if (textOf(festa, "distribution_end_at") != textOf(festa, "end_at"))
                rules.push_back("出撃の期間が終わっても、このページはしばらく開いています。");
            body += section(id.string(), festaName(id.string())) + "<ol>\n";
            for (const std::string& rule : rules) body += "<li>" + rule + "</li>\n";
            body += "</ol>\n" + paidBattles(festa) + "</section>\n";
        }
        return page("まつりのあそびかた", body, "asked.get('festa_id')");
    }

    // What its points bring, and what each stall does.
    std::string festaRewards() const {
        // First a section for each festa, then those of the stalls, all on one page.
        std::string body;
        for (auto [id, festa] : festas_.asMap()) {
            body += section(id.string(), festaName(id.string())) + "<p>" + nameOf(textOf(festa, "points")) +
                    "の数で、つぎの報酬が届きます。" +
                    (festa.contains("street") ? "屋台を大きくしても、報酬があります。" : "") + "</p>\n<table>\n";
            for (const auto& [points, goods] : rewardsOf(id.string(), festa))
                body += "<tr><td>" + std::to_string(points) + "<td>" + goods + "\n";
            body += "</table>\n</section>\n";
        }
        // With a facility_number the script asks for "festa-number", a section from stalls;
        // without one it asks for the festa's own.
        return page("まつりの報酬", body + stalls(),
                    "asked.get('festa_id') + (asked.has('facility_number') ? '-' + asked.get('facility_number') : '')");
    }

    // What the treasures of each battle hold, by section and level.
    std::string treasures() const {
        std::string body;
        // Each kind has two tables. A section names one level for normal and one for hard, and
        // that level names the stage whose treasures are listed. A difficulty without such a level
        // is left out.
        for (const char* kind : {"story", "update_ev_sgl", "update_ev_mlt", "update"}) {
            const Value levels = TableContent::rowsOf(tables_, std::string(kind) + "_quest_level");
            for (auto [id, row] : TableContent::rowsOf(tables_, std::string(kind) + "_quest_section").asMap())
                for (const char* difficulty : {"normal", "hard"})
                    if (const Value* level = levels.find(textOf(row, difficulty)))
                        body += treasuresOf(id.string() + (*difficulty == 'h' ? "-2" : "-1"),
                                            message(textOf(row, "name")), textOf(*level, "questId"));
        }
        // The ids end in "-1" for normal and "-2" for hard. An address without a level gets the
        // normal one.
        return treasurePage(body, "はじめてのクリアとミッションの報酬は、クエストの一覧で見られます。",
                            "asked.get('section_id') + '-' + (asked.get('level') || 1)");
    }

    // The same of the frontier, by map and hex.
    std::string frontierTreasures() const {
        std::string body;
        // The hexes of a map stand in a table called after it, with "_hex" at the end.
        for (auto [id, map] : TableContent::rowsOf(tables_, "frontier_map").asMap()) {
            // The names of the hexes come from the table that the map itself names, not from
            // messages_. So they don't pass through message and are escaped here.
            const Value names = TableContent::rowsOf(tables_, textOf(map, "msgTableName"));
            // A hex without a quest has no treasures and is passed over.
            for (auto [number, hex] : TableContent::rowsOf(tables_, id.string() + "_hex").asMap())
                if (const std::string stage = textOf(hex, "questId"); !stage.empty()) {
                    const Value* name = names.find(textOf(hex, "name"));
                    body += treasuresOf(id.string() + "-" + number.string(), name ? escaped(textOf(*name, "jp")) : "",
                                        stage);
                }
        }
        return treasurePage(body, "はじめての報酬は、地図で見られます。",
                            "asked.get('map_id') + '-' + asked.get('hex_id')");
    }

private:
    // The title goes in as it is, so callers give it already escaped. The section stays open, and
    // each caller closes it.
    static std::string section(const std::string& id, const std::string& title) {
        return "<section id=\"" + id + "\">\n<h1>" + title + "</h1>\n";
    }
    // A stage that the rewards don't list takes the entry "others". Where that has no treasures
    // either, the result is empty, without even a heading, so the page shows no section for it.
    std::string treasuresOf(const std::string& id, const std::string& title, const std::string& stageId) const {
        const Value stages = rewards_.contains("stages") ? rewards_["stages"] : Value::map();
        const Value* stage = stages.find(stageId);
        if (!stage) stage = stages.find("others");
        const Value* found = stage ? stage->find("treasures") : nullptr;
        if (!found) return "";
        std::vector<std::string> things;
        // Compares the finished words: the same thing in the same amount is listed once, but in
        // two amounts twice.
        for (const Value& one : found->asList())
            if (const std::string thing = amount(textOf(one, "catalog_id"), wholeOf(one, "amount"));
                std::ranges::find(things, thing) == things.end())
                things.push_back(thing);
        std::string body = section(id, title) + "<ul>\n";
        for (const std::string& thing : things) body += "<li>" + thing + "</li>\n";
        return body + "</ul>\n</section>\n";
    }
    static std::string treasurePage(const std::string& body, const std::string& elsewhere, const std::string& asks) {
        return page("手に入るもの",
                    "<p>クエストをクリアすると、ゴールドと経験値のほかに、宝箱からつぎのものが見つかります。</p>\n" +
                        body + "<p>" + elsewhere + "</p>\n",
                    asks);
    }
    // A festa without a row in the table is shown by its id.
    std::string festaName(const std::string& id) const {
        const Value all = TableContent::rowsOf(tables_, "festa");
        const Value* row = all.find(id);
        return row ? message(textOf(*row, "name")) : escaped(id);
    }
    // One of a thing is just its name; from two on the number follows.
    std::string amount(const std::string& good, int64_t count) const {
        return nameOf(good) + (count > 1 ? " " + std::to_string(count) : "");
    }

    std::string extrasOf(const Value& prize) const {
        const Value *things = prize.find("attachmentCatalogIds"), *counts = prize.find("attachmentAmounts");
        std::string all;
        // The two lists belong together by position. What one of them has beyond the other is
        // ignored.
        for (size_t i = 0; things && counts && i < std::min(things->size(), counts->size()); i++)
            all += (i ? "、" : "") + amount(std::string((*things)[i].asText()), (*counts)[i].asInt64());
        return all.empty() ? "" : "（おまけ: " + all + "）";
    }

    // What each battle of a festa pays, so that one can choose.
    std::string paidBattles(const Value& festa) const {
        // "sections" maps the id of a battle to goods and their counts. A festa without it adds
        // nothing to the page.
        const Value battles = TableContent::rowsOf(tables_, "update_ev_sgl_quest_section"),
                    *pay = festa.find("sections");
        std::string rows;
        if (!pay) return rows;
        for (auto [id, goods] : pay->asMap()) {
            const Value* battle = battles.find(id);
            rows += "<p>" + message(battle ? textOf(*battle, "name") : "") + "<br>";
            std::string all;
            for (auto [good, count] : goods.asMap())
                all += (all.empty() ? "" : "、") + amount(good.string(), count.asInt64());
            rows += all + "</p>\n";
        }
        return rows;
    }

    // From how many points on there is what. The street's next step brings what stands in that step's own row.
    std::vector<std::pair<int64_t, std::string>> rewardsOf(const std::string& id, const Value& festa) const {
        std::vector<std::pair<int64_t, std::string>> all;
        // The reference points into the vector and holds only until the next add. So each user
        // finishes its goods before the next line begins.
        const auto add = [&](int64_t points) -> std::string& { return all.emplace_back(points, "").second; };
        const auto join = [&](std::string& goods, const std::string& good, int64_t count) {
            goods += (goods.empty() ? "" : "、") + amount(good, count);
        };
        if (const Value* rewards = festa.find("rewards"))
            for (const Value& reward : rewards->asList()) {
                std::string& goods = add(wholeOf(reward, "point"));
                for (const Value& pair : reward["goods"].asList())
                    join(goods, std::string(pair[0].asText()), pair[1].asInt64());
            }
        if (!festa.contains("street")) return all;
        // Ordered by level, because each step needs the one before it, whatever the order of the
        // rows.
        std::map<int64_t, Value> steps;
        for (auto [name, row] : TableContent::rowsOf(tables_, "festa_product").asMap())
            if (textOf(row, "festaId") == id) steps[wholeOf(row, "level")] = row;
        for (const auto& [level, row] : steps) {
            // The points stand in the row before: if level 1 needs 500 and level 2 lists the
            // goods, the page says 500 and those goods. A step without a predecessor has no such
            // number and is left out, as is one without goods or counts.
            const auto before = steps.find(level - 1);
            const Value *things = row.find("catalogIds"), *counts = row.find("counts");
            if (before == steps.end() || !things || !counts) continue;
            std::string& goods = add(wholeOf(before->second, "needPoint"));
            for (size_t i = 0; i < std::min(things->size(), counts->size()); i++)
                join(goods, std::string((*things)[i].asText()), (*counts)[i].asInt64());
        }
        return all;
    }

    // An unknown key gives an empty text, not the key. The first " {0}", a place for a number that
    // these pages don't fill in, is cut out with its blank: "Sword {0}" becomes "Sword".
    std::string message(const std::string& key) const {
        const auto found = messages_.find(key);
        std::string text = found == messages_.end() ? "" : found->second;
        if (const size_t rank = text.find(" {0}"); rank != text.npos) text.erase(rank, 4);
        return escaped(text);
    }
    // A thing that no table names is shown by its id, so the list still has an entry for it.
    std::string nameOf(const std::string& good) const {
        const auto found = names_.find(good);
        return found == names_.end() ? escaped(good) : message(found->second);
    }

    // How many a gacha gives at once, and what the last one of them has at least; 0 where nothing is promised.
    std::pair<int64_t, int64_t> promiseOf(const std::string& gacha) const {
        const Value* headers = gachas_.find("headers");
        // The first header of this gacha with a "bulk" decides. If there is none, both numbers are
        // 0 and gachas leaves out the second table.
        if (headers)
            for (const Value& header : headers->asList())
                if (textOf(header, "gacha_group_id") == gacha && header.contains("bulk"))
                    return {wholeOf(header["bulk"], "lot_count"), wholeOf(header, "bulk_guarantee_rarity")};
        return {};
    }
    static Value atLeast(const Value& prizes, int64_t rarity) {
        // Keeps the ids, so the result can stand wherever a whole table of prizes does.
        Value::Map rare;
        for (auto [id, prize] : prizes.asMap())
            if (wholeOf(prize, "rarity") >= rarity) rare.set(id.string(), prize);
        return rare;
    }

    std::string odds(const Value& prizes, const Value& machine) const {
        // A prize of rarity 3 weighs what the machine has under "rarity3Weight", while 10 reads
        // "pickupWeight" instead. Without such a field the weight is 0, and the prize is still
        // listed, with 0.000%.
        auto weightOf = [&](const Value& prize) {
            const Value* rarity = prize.find("rarity");
            const int64_t stars = rarity ? rarity->asInt64() : 0;
            const Value* weight =
                machine.find(stars == 10 ? std::string("pickupWeight") : "rarity" + std::to_string(stars) + "Weight");
            return weight ? weight->asDouble() : 0;
        };
        // Where the machine says how many of each rarity come, those of a rarity share its part between them.
        const Value* isCounted = machine.find("isSpecifyCount");
        // Counted only where the machine asks for it. Say two prizes have rarity 5 with weight 3,
        // and one has rarity 3 with weight 97. Counted, the parts are 1.5, 1.5 and 97, so 1.500%
        // for each of the two; uncounted they are 3, 3 and 97 of 103, so 2.913% each.
        std::map<int64_t, double> rows;
        for (auto [id, prize] : prizes.asMap())
            if (isCounted && isCounted->asBool()) ++rows[wholeOf(prize, "rarity")];
        auto partOf = [&](const Value& prize) {
            // Where nothing was counted, the lookup gives 0 and max makes it 1, so the weight
            // stays whole.
            return weightOf(prize) / std::max(1.0, rows[wholeOf(prize, "rarity")]);
        };
        double total = 0;
        for (auto [id, prize] : prizes.asMap()) total += partOf(prize);
        std::string table = "<table>\n";
        for (auto [id, prize] : prizes.asMap()) {
            char share[16];
            // If no prize has any weight, the total is 0; each share is then written as 0 rather
            // than divided by it.
            snprintf(share, sizeof share, "%.3f%%", total > 0 ? partOf(prize) / total * 100 : 0);
            table += "<tr><td>★" + std::to_string(wholeOf(prize, "rarity")) + "<td>" +
                     nameOf(textOf(prize, "catalogId")) + "<td>" + share + "\n";
        }
        return table + "</table>\n";
    }

    // `asks` is an expression in JavaScript that gives the id of the wanted section. The script
    // hides the others only if that id exists, so an address that asks for nothing, or for
    // something unknown, shows the whole page.
    static std::string page(const std::string& title, const std::string& body, const std::string& asks) {
        return "<!doctype html>\n<html lang=\"ja\">\n<meta charset=\"utf-8\">\n<title>Corvanthe: " + title +
               "</title>\n<style>body { max-width: 40em; margin: 2em auto; padding: 0 1em; font: 1.1em/1.6 sans-serif; "
               "} td { padding: 0 1em 0 0; } td + td + td { text-align: right; }</style>\n" +
               body + "<script>\nconst asked = new URLSearchParams(location.search), own = " + asks +
               ";\nif (document.getElementById(own)) for (const each of document.querySelectorAll('section')) "
               "each.hidden = each.id != own;\n</script>\n</html>\n";
    }

    // The constructor's body already reads through tables_, and the page methods go back to it for
    // the tables that they need. The maps below are filled once and not changed afterwards.
    fs::path tables_;
    Value gachas_, festas_, rewards_;
    std::map<std::string, std::string, std::less<>> messages_, names_;
};

}

void writeRewardPages(const fs::path& content, const fs::path& world) {
    // One Writer serves all six pages, so the messages and names are gathered just once. The files
    // have no extension, as their paths are those that the pages are asked for by.
    const Writer writer(content);
    write(world / "pages/web/gacha/detail3", base::bytesOf(writer.gachas()));
    write(world / "pages/web/gacha/exchange_detail", base::bytesOf(writer.exchanges()));
    write(world / "pages/web/festa/detail", base::bytesOf(writer.festaRules()));
    write(world / "pages/web/festa/top", base::bytesOf(writer.festaRewards()));
    write(world / "pages/web/quest/drop", base::bytesOf(writer.treasures()));
    write(world / "pages/web/quest/frontier-drop", base::bytesOf(writer.frontierTreasures()));
}

}
