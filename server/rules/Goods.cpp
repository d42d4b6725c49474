/*
 * Counts, takes and gives the things of the catalog, where a row's "type" decides which block of
 * the player's state holds them and in what shape: a number, a stack with an amount, a bare id, or
 * one record per piece. Changes to records go through put(), which writes the block and also keeps
 * the record in changed_; inventory() turns these into the answer. Taking checks with owned()
 * first, and giving hands a thing that can't be had twice to convert(), which gives its price
 * instead through give() again. Resources are the exception: they go straight to their own block
 * and don't show up in changed_.
 */
#include "server/rules/Goods.h"
#include "server/Clock.h"
#include "server/Tables.h"
#include "server/rules/Levels.h"
#include "server/rules/Missions.h"

namespace server {

using base::Value;

namespace {

// The column "type" of the catalog.
enum Category {
    Resource = 10,
    ExResource = 15,
    // The order of the numbers matters here: take() refuses what lies from Character to Accessory
    // by comparing them, so a new kind numbered between 30 and 110 is refused too, unless an
    // earlier branch there handles it.
    Character = 30,
    WeaponS = 50,
    WeaponL = 55,
    EquipA = 70,
    EquipL = 75,
    Costume = 100,
    Accessory = 110,
    Memoca = 120,
    ExpPresent = 135,
    Title = 160,
    ExpTicket = 200,
    FestaPt = 220,
    FestaRsc = 225,
    PromoTicket = 230,
    UnlockItem = 240,
    ArbeitPrj = 250,
};

// The id of each block's records. Those of costumes and accessories are nothing but ids.
const std::map<std::string_view, const char*> ids{{"units", "unit_id"},
                                                  {"actresses", "actress_id"},
                                                  {"weapons", "weapon_number"},
                                                  {"equipments", "equipment_number"},
                                                  {"items", "item_id"},
                                                  {"memocas", "memoca_id"},
                                                  {"exchange_resources", "item_id"},
                                                  {"festa_resources", "festa_resource_id"},
                                                  {"arbeit_projects", "arbeit_project_id"},
                                                  {"expiration_items", "number"},
                                                  {"titles2", "title_id"},
                                                  {"unlock_items", "unlock_item_id"}};

// Where things lie that are only counted.
const char* stacksOf(int64_t category) {
    // Each name returned here has to be a key of ids as well, since count() and owned() look up
    // the id's field with ids.at(), which throws for others.
    switch (category) {
    case ExResource: return "exchange_resources";
    case Memoca: return "memocas";
    case FestaPt:
    case FestaRsc: return "festa_resources";
    case ArbeitPrj: return "arbeit_projects";
    // owned() and give() sort out the kinds with records of their own before they ask, so what
    // they bring here, categories unknown to the enum included, is counted as an item.
    default: return "items";
    }
}
bool isExpiring(int64_t category) { return category == ExpPresent || category == ExpTicket || category == PromoTicket; }

// For these a second one turns into something else, so amounts above 1 are given one by one.
// UnlockItem isn't among them: a second one changes nothing and brings nothing.
bool isOwnedOnce(int64_t category) {
    return category == Character || category == Costume || category == Accessory || category == Title;
}

const Value none = Value::list({});

// Without a key the list holds bare ids. The result points into the list, so whoever reads it must
// keep the list alive that long.
const Value* find(const Value& list, const char* key, const Value& id) {
    for (const Value& one : list.asList())
        if (Value::alike(key ? one[key] : one, id)) return &one;
    return nullptr;
}

// The list with the record in the place of the one with its id, or behind all others.
Value joined(const Value& list, const char* key, const Value& record) {
    std::vector<Value> all(list.asList().begin(), list.asList().end());
    for (Value& one : all)
        if (Value::alike(key ? one[key] : one, key ? record[key] : record)) {
            // The new record replaces the old one whole, nothing is merged: a caller who changes
            // one field starts from the old record and uses with(), or the other fields are lost.
            one = record;
            return all;
        }
    all.push_back(record);
    return all;
}

// In days; lasting() turns it into seconds, so 30 becomes 2592000.
constexpr int64_t DueDays = 30; // where the tables say nothing else

}

std::vector<Goods::Good> Goods::in(const Value& row, std::string_view idColumn, std::string_view countColumn) {
    const Value *ids = row.find(idColumn), *counts = row.find(countColumn);
    std::vector<Good> all;
    // Without the column of ids there is nothing, and where the counts are fewer than the ids, the
    // rest count 1: ids a, b, c with counts 5, 2 give 5 of a, 2 of b and 1 of c.
    for (size_t i = 0; ids && i < ids->size(); ++i)
        all.push_back({std::string((*ids)[i].asText()), counts && i < counts->size() ? (*counts)[i].asInt64() : 1});
    return all;
}

Value Goods::rowOf(const std::string& id) const {
    if (const Value* row = Tables::row("catalog", id)) return *row;
    throw std::runtime_error("the catalog has no \"" + id + "\"");
}

void Goods::put(const std::string& block, const Value& record) {
    // Blocks that aren't in ids, such as costumes, hold bare ids, and the null key makes joined()
    // compare the entries themselves.
    const auto known = ids.find(block);
    const char* key = known == ids.end() ? nullptr : known->second;
    call_.setBlock(block, joined(call_.block(block, none), key, record));
    // Only touched records gather here, and a later change of the same one replaces the earlier,
    // so the answer tells the last state once.
    const Value* changed = changed_.find(block);
    changed_.set(block, joined(changed ? *changed : none, key, record));
}

// Leaves changed_ alone on purpose of its callers: the record they put just before stays there,
// and that is how the answer tells that something is used up.
void Goods::remove(const std::string& block, const Value& id) {
    const auto known = ids.find(block);
    std::vector<Value> left;
    for (const Value& one : call_.block(block, none).asList())
        if (!Value::alike(known == ids.end() ? one : one[known->second], id)) left.push_back(one);
    call_.setBlock(block, left);
}

void Goods::addFactor(int64_t factor, int64_t points) {
    const Value* known = changed_.find("gacha_pt_factors");
    std::vector<Value> all;
    if (known) all.assign(known->asList().begin(), known->asList().end());
    // Appended without a look at what is there, so the same factor can appear twice. It goes into
    // the answer alone, not into a block.
    all.push_back(Value::map({{"id", factor}, {"point", points}}));
    changed_.set("gacha_pt_factors", all);
}

Value Goods::part(const std::string& name, const std::function<Value()>& make) {
    // Keeps the answer in step with the state: isMade is set only once make() has returned, so if
    // call_.part() comes back without that, whatever make() had noted in changed_ up to then is
    // dropped again.
    const Value::Map before = changed_;
    bool isMade = false;
    Value made = call_.part(name, [&] {
        Value value = make();
        isMade = true;
        return value;
    });
    if (!isMade) changed_ = before;
    return made;
}

bool Goods::isForFestas(const std::string& id) {
    const Value* row = Tables::row("catalog", id);
    const int64_t category = row ? Tables::number(*row, "type") : 0;
    return category == FestaPt || category == FestaRsc;
}

int64_t Goods::lasting(std::string_view id) {
    const Value* item = Tables::row("item_expiration", id);
    return 86400 * (item ? Tables::number(*item, "dueDate", DueDays) : DueDays);
}

// --- how much there is

int64_t Goods::owned(const std::string& id) const {
    const Value* row = Tables::row("catalog", id);
    // An id that the catalog lacks gets category 0 and counts as not owned, where rowOf() would
    // throw.
    const int64_t category = row ? Tables::number(*row, "type") : 0;
    // Here each record is one thing, so the records with this id are counted; a null key again
    // means bare ids.
    auto pieces = [&](const char* block, const char* key) {
        int64_t count = 0;
        for (const Value& one : call_.block(block, none).asList()) count += (key ? one[key] : one).asText() == id;
        return count;
    };
    switch (category) {
    case 0: return 0;
    case Resource: return Tables::number(resource(), id.c_str());
    case Character: return pieces("units", "unit_id");
    case WeaponS:
    case WeaponL: return pieces("weapons", "weapon_id");
    case EquipA:
    case EquipL: return pieces("equipments", "equipment_id");
    case Costume: return pieces("costumes", nullptr);
    case Accessory: return pieces("accessories", nullptr);
    case Title: return pieces("titles2", "title_id");
    case UnlockItem: return pieces("unlock_items", "unlock_item_id");
    }
    if (isExpiring(category)) {
        int64_t count = 0;
        // Expired ones may still lie in the block but don't count, from the very second of
        // expire_at on.
        for (const Value& one : call_.block("expiration_items", none).asList())
            count += one["catalog_id"].asText() == id && one["expire_at"].asInt64() > Clock::now();
        return count;
    }
    const char* block = stacksOf(category);
    const Value stacks = call_.block(block, none);
    const Value* stack = ::server::find(stacks, ids.at(block), id);
    return stack ? (*stack)["amount"].asInt64() : 0;
}

// --- taking

bool Goods::take(const std::string& id, int64_t amount) {
    // A negative amount would pass the check below and add to what she has.
    if (amount < 0) throw std::runtime_error("less than nothing of " + id + " can't be taken");
    // All or nothing: with too few, nothing is changed. An unknown id ends here too when the
    // amount is above 0, before rowOf() could throw.
    if (owned(id) < amount) return false;
    if (!amount) return true;
    const int64_t category = Tables::number(rowOf(id), "type");
    if (category == Resource) {
        call_.setBlock("resource", resource().with(id, Tables::number(resource(), id.c_str()) - amount));
        if (id == "gold") Missions::happened(call_, Missions::GoldSpent, amount);
    } else if (isExpiring(category)) { // the one first that expires first
        std::vector<Value> all;
        const Value list = call_.block("expiration_items");
        // This must stay the same test as in owned(): the amount was checked against that count,
        // and the loop below takes all[i] without another check.
        for (const Value& one : list.asList())
            if (one["catalog_id"].asText() == id && one["expire_at"].asInt64() > Clock::now()) all.push_back(one);
        // Stable, so those that expire at the same second go in the order in which they lie in the
        // block.
        std::ranges::stable_sort(all, {}, [](const Value& one) { return one["expire_at"].asInt64(); });
        for (int64_t i = 0; i < amount; i++) {
            // First put, then remove: put() brings the record with status 1 into the answer but
            // also back into the block, from where remove() takes it. The other way round the used
            // one would stay.
            put("expiration_items", all[size_t(i)].with("status", 1));
            remove("expiration_items", all[size_t(i)]["number"]);
        }
    } else if (category >= Character && category <= Accessory) {
        // Several pieces can share an id, so the id doesn't say which one is meant. It gets this
        // far only if she owns enough; otherwise take() has already returned false.
        throw std::runtime_error(id + " isn't counted: remove it by its number");
    } else {
        count(stacksOf(category), id, -amount);
    }
    return true;
}

int64_t Goods::count(const char* block, const std::string& id, int64_t more) {
    const char* key = ids.at(block);
    // Writes the new total, not the difference: with 5 there and more = -5 the answer gets a
    // record with amount 0, and the next lines then remove the stack from the block. Nothing here
    // stops a total below 0; take() checks that before.
    const int64_t amount = owned(id) + more;
    put(block, Value::map({{key, id}, {"amount", amount}}));
    if (!amount) remove(block, id);
    return amount;
}

// --- giving

int64_t Goods::nextNumber(const char* block, const char* key) const {
    const Value numbers = call_.block("last_numbers", Value::map());
    // The greater of the stored last number and the highest in the block counts: 7 stored and a
    // piece with 9 give 10. If that piece is removed later, the stored 10 still makes the next one
    // 11.
    int64_t last = Tables::number(numbers, block);
    for (const Value& one : call_.block(block, none).asList()) last = std::max(last, one[key].asInt64());
    call_.setBlock("last_numbers", numbers.with(block, last + 1)); // never used again
    return last + 1;
}

Value Goods::give(const std::vector<Good>& goods) {
    // One reward per good, except that things owned once get one for each piece, so the list can
    // be longer than the goods.
    std::vector<Value> rewards;
    for (const auto& [id, amount, level] : goods)
        if (amount > 1 && isOwnedOnce(Tables::number(rowOf(id), "type")))
            for (int64_t i = 0; i < amount; i++) rewards.push_back(give({id, 1, level})); // each becomes something else
        else
            rewards.push_back(give({id, amount, level}));
    return rewards;
}

Value Goods::give(const Good& good) {
    const auto& [id, amount, level] = good;
    if (amount < 0) throw std::runtime_error("less than nothing of " + id + " can't be given");
    const Value row = rowOf(id);
    const int64_t category = Tables::number(row, "type");
    Value reward = Value::map({{"catalog_id", id}, {"amount", amount}, {"level", std::max<int64_t>(level, 1)}});
    // Calls the list's give(), which comes back here with amount 1 for each, so this goes no
    // deeper. The rewards are then folded into one: with a gradeupLimit of 2, five of a new
    // character are the unit, two upgrades and two conversions, and at a price of 10 the reward
    // says amount 5 and convert_item 20.
    if (amount > 1 && isOwnedOnce(category)) { // the next ones come when she has it
        const Value all = give(std::vector{good});
        int64_t turned = 0;
        for (const Value& one : all.asList())
            if (const Value* into = one.find("convert_item")) turned += (*into)["amount"].asInt64();
        // The last reward serves as the base, since once one piece has been converted, those after
        // it are too: if anything was turned, the last one has a convert_item to hold the sum.
        reward = all[all.size() - 1].with("amount", amount);
        return turned ? reward.with("convert_item", reward["convert_item"].with("amount", turned)) : reward;
    }
    switch (category) {
    case Resource:
        // Not through put(), so inventory() doesn't list it.
        call_.setBlock("resource", resource().with(id, Tables::number(resource(), id.c_str()) + amount));
        return reward;
    case Character: return giveCharacter(good, reward);
    case WeaponS:
    case WeaponL: return givePieces(good, true, reward);
    case EquipA:
    case EquipL: return givePieces(good, false, reward);
    case Costume: return giveOnce(good, "costumes", reward);
    case Accessory: return giveOnce(good, "accessories", reward);
    case Title:
        if (owned(id)) return convert(id, reward);
        put("titles2", Value::map({{"title_id", id}, {"created_at", Clock::now()}}));
        return reward;
    case UnlockItem:
        // A second one is passed over silently, and the reward looks the same as for the first.
        if (!owned(id)) put("unlock_items", Value::map({{"unlock_item_id", id}, {"created_at", Clock::now()}}));
        return reward;
    }
    if (isExpiring(category)) {
        // Taken once before the loop, so the pieces of one gift expire together.
        const int64_t due = Clock::now() + lasting(id);
        for (int64_t i = 0; i < amount; i++) {
            const int64_t number = nextNumber("expiration_items", "number");
            put("expiration_items",
                Value::map({{"catalog_id", id}, {"expire_at", due}, {"number", number}, {"status", 0}}));
            // The reward has room for one number and ends with that of the last piece; the others
            // are found in changed_.
            reward = reward.with("number", number);
        }
        return reward;
    }
    count(stacksOf(category), id, amount);
    return reward;
}

Value Goods::convert(const std::string& id, Value reward) {
    const Value row = rowOf(id);
    // Only the first pair of price and amount is used. The reward keeps the id of the thing that
    // was given, and convert_item names what came in its place.
    const Value *prices = row.find("sellPriceIds"), *amounts = row.find("sellPriceAmounts");
    const bool isPriced = prices && amounts && !prices->empty() && !amounts->empty();
    // A thing, since the result of a draw counts things; the shop has a shelf for these.
    const std::string price(isPriced ? (*prices)[0].asText() : "medal_001_01");
    const int64_t amount = isPriced ? (*amounts)[0].asInt64() : 1;
    give({price, amount});
    return reward.with("is_duplicated", true)
        .with("convert_item", Value::map({{"catalog_id", price}, {"amount", amount}}));
}

Value Goods::giveOnce(const Good& good, const char* block, Value reward) {
    if (owned(good.id)) return convert(good.id, reward);
    // The block holds the id itself, not a record.
    put(block, good.id);
    return reward;
}

Value Goods::newUnit(const std::string& id, int64_t level, int64_t createdAt) {
    // Only builds the record, the caller stores it. Without a row in chara_base the unit simply
    // starts with no passive skills.
    const Value* row = Tables::row("chara_base", id);
    return Value::map({{"unit_id", id},
                       {"costume_id", "none"},
                       {"level", level},
                       {"exp", 0},
                       {"gradeup_count", 0},
                       {"created_at", createdAt},
                       {"accessory0_id", "none"},
                       {"accessory1_id", "none"},
                       {"accessory_ids", none},
                       {"passive_skills", row ? Value(Levels::skillsAt(Levels::unit, *row, level)) : none},
                       {"shooting_weapon_number", 0},
                       {"combat_weapon_number", 0},
                       {"arm_number", 0},
                       {"leg_number", 0}});
}

Value Goods::giveCharacter(const Good& good, Value reward) {
    const Value* row = Tables::row("chara_base", good.id);
    if (!row) throw std::runtime_error("chara_base has no \"" + good.id + "\"");
    // Kept in a variable because unit points into it.
    const Value units = call_.block("units", none);
    if (const Value* unit = ::server::find(units, "unit_id", good.id)) {
        const int64_t upgrades = (*unit)["gradeup_count"].asInt64() + 1;
        // Compared after adding one, so a limit of 2 lets the count reach 2, and the next copy is
        // converted with the unit left as it is.
        if (upgrades > Tables::number(*row, "gradeupLimit")) return convert(good.id, reward);
        put("units", unit->with("gradeup_count", upgrades));
        return reward.with("is_duplicated", true).with("gradeup_count", upgrades);
    }
    const std::string actress = Tables::text(*row, "actressId");
    // Units can share an actress, and put() replaces whole records: without this check a further
    // unit of hers would set her points back to 0.
    if (!::server::find(call_.block("actresses", none), "actress_id", actress))
        put("actresses",
            Value::map({{"actress_id", actress}, {"actress_point", 0}, {"favorite_time", 0}, {"love_point", 0}}));
    // The higher of the two levels wins, so the reward can name a higher level than was asked for.
    const int64_t level = std::max(good.level, Tables::number(*row, "initLv", 1));
    put("units", newUnit(good.id, level, Clock::now()));
    putDress(good.id);
    return reward.with("level", level);
}

void Goods::putDress(const std::string& unit) {
    const Value* row = Tables::row("chara_base", unit);
    const std::string dress = row ? Tables::text(*row, "defaultCostume") : "";
    // The dress is owned from now on but not worn, as newUnit() sets costume_id to "none". The
    // reward doesn't mention it; it is told through changed_.
    if (!dress.empty() && !owned(dress)) put("costumes", dress);
}

Value Goods::newPiece(const std::string& id, bool isWeapon, int64_t number, int64_t level) {
    // Weapons and equipment share this shape and differ in the table, the column of the id and
    // that of the number; kind.block has to be a key of ids, or at() throws.
    const Levels::Kind& kind = isWeapon ? Levels::weapon : Levels::equipment;
    const Value* row = Tables::row(kind.base, id);
    return Value::map({{isWeapon ? "weapon_id" : "equipment_id", id},
                       {ids.at(kind.block), number},
                       {"equipped_unit_id", "none"},
                       {"exp", 0},
                       {"gradeup_count", 0},
                       {"is_favorite", false},
                       {"level", level},
                       {"memoca_slots", row ? Levels::placesOf(*row, none) : none},
                       {"passive_skills", row ? Levels::skillsAt(kind, *row, level) : none},
                       {"quality", 0}});
}

Value Goods::givePieces(const Good& good, bool isWeapon, Value reward) {
    const char* block = (isWeapon ? Levels::weapon : Levels::equipment).block;
    // Pieces aren't stacked: three of one weapon become three records with numbers of their own,
    // and the reward carries the last number.
    for (int64_t i = 0; i < good.amount; i++) {
        const int64_t number = nextNumber(block, ids.at(block));
        put(block, newPiece(good.id, isWeapon, number, std::max<int64_t>(good.level, 1)));
        reward = reward.with("number", number);
    }
    return reward;
}

// --- telling

Value Goods::inventory() const {
    Value::Map all;
    // These are in the answer even when nothing in them has changed, as empty lists. Other blocks,
    // such as titles2 or gacha_pt_factors, appear only when something was noted for them.
    for (const char* name : {"accessories", "achievements", "actresses", "costumes", "equipments", "expiration_items",
                             "items", "memocas", "offerboards", "units", "user_festas", "weapons"})
        all.set(name, none);
    // Has to come after the empty lists, which would otherwise overwrite the changes.
    for (const auto& [block, records] : changed_) all.set(block, records);
    return all;
}

}
