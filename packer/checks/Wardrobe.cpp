#include "packer/checks/Wardrobe.h"
#include "avatar/AvatarAssetsCache.h"
#include "base/Format.h"
#include "base/Nearest.h"
#include "packer/checks/Cells.h"

namespace packer {

using base::Value;

namespace {

class Wardrobe {
public:
    explicit Wardrobe(const KnownRows& rows)
        : rows_(rows), hung_(rowsOf("avatarAttachment")), worn_(rowsOf("avatarParts")) {}

    void check() const {
        for (auto [id, row] : rowsOf("weapon_base").asMap()) {
            const bool isLong = row.contains("category") && row["category"].asInt64() == 2;
            checkHung("weapon_base", id.string(), "attachmentId", textOf(row, "attachmentId"),
                      isLong ? "longWeapon" : "shortWeapon");
            checkMotions(id.string(), textOf(row, "attachmentId"));
        }
        const Value &constants = rowsOf("defines"), *limit = constants.find("accessoryCostLimit");
        for (auto [id, row] : rowsOf("accessory_base").asMap()) {
            if (limit && wholeOf(row, "cost") > wholeOf(*limit, "value"))
                refuse("accessory_base", id.string(), "cost",
                       "nobody could wear it: all that she wears costs " + std::to_string(wholeOf(*limit, "value")) +
                           " at most");
            // Some screens hand on the accessory, others what it hangs on her: both have to find it.
            if (textOf(row, "attachmentId") != id.string())
                refuse("accessory_base", id.string(), "attachmentId",
                       "it wouldn't be seen everywhere: name the row of avatarAttachment like the accessory");
            else
                checkHung("accessory_base", id.string(), "attachmentId", id.string(), "accessory");
            if (!row.contains("regionMask"))
                refuse("accessory_base", id.string(), "regionMask",
                       "is missing, so she could wear another one at the same place: 1 is her head, 2 her eyes, 4 her "
                       "neck, 8 her back, 64 her hand, and 0 goes with all others");
            for (const char* column : {"faceId", "hairId"})
                if (const std::string part = textOf(row, column); !part.empty())
                    checkHung("accessory_base", id.string(), column, part, "customParts");
        }
        for (auto [id, row] : rowsOf("equipment_base").asMap())
            checkWorn("equipment_base", id.string(), "category", id.string());
        for (auto [id, row] : worn_.asMap())
            for (const Value& part : listOf(row, "attachID"))
                if (!part.asText().empty())
                    checkHung("avatarParts", id.string(), "attachID", std::string(part.asText()), "");
        for (auto [id, row] : rowsOf("parts_change").asMap())
            for (const Value& costume : listOf(row, "changeIdList"))
                if (!costume.asText().empty())
                    checkWorn("parts_change", id.string(), "changeIdList", std::string(costume.asText()));
        for (auto [id, row] : rowsOf("costume_base").asMap()) {
            checkWorn("costume_base", id.string(), "costumeNumber", id.string());
            const Value* number = row.find("costumeNumber");
            if (!number || id.string().find(base::format("_{0:D2}_", int(number->asInt64()))) == std::string::npos)
                refuse("costume_base", id.string(), "costumeNumber", "its id has another number: another one is seen");
            for (const char* column : {"faceId", "hairId"})
                checkHung("costume_base", id.string(), column, textOf(row, column), "customParts");
        }
        checkCards();
        for (auto [id, row] : rowsOf("title_base").asMap())
            if (const int64_t means = wholeOf(row, "means"); means < 1 || means > 5)
                refuse("title_base", id.string(), "means",
                       std::to_string(means) + " stands in no sorted list: use 1 (quests), 2 (events), 3 (trust), 4 "
                                               "(fans) or 5 (missions)");
    }

private:
    const Value& rowsOf(const char* table) const { return rows_.rowsOf(table); }
    void refuse(const char* table, const std::string& id, const char* column, const std::string& what) const {
        rows_.refuse(table, id, column, what);
    }
    bool isPacked(const std::string& model) const {
        return !model.empty() &&
               rows_.has({"bundles"}, Common::Avatar::AvatarAssetsCache::_getPartsAssetBundleName(model));
    }

    void checkCards() const {
        constexpr int64_t none = 255;
        const std::string folder = "Chara_Gradeup_Bonus_Pattern";
        std::set<std::string> patterns;
        for (const KnownRows::File& file : rows_.files())
            if (file.path.parent_path().filename() == folder) patterns.insert(file.table);
        const Value &costumes = rowsOf("costume_base"), &preferences = rowsOf("chara_preference");
        for (auto [id, row] : rowsOf("chara_base").asMap()) {
            if (const std::string costume = textOf(row, "defaultCostume"); !costumes.contains(costume))
                refuse("chara_base", id.string(), "defaultCostume", "there is no costume \"" + costume + "\"");
            if (const std::string loved = textOf(row, "preferenceId"); !loved.empty() && !preferences.contains(loved))
                refuse("chara_base", id.string(), "preferenceId", "chara_preference has no \"" + loved + "\"");
            if (const std::string pattern = textOf(row, "gradeupBonusPatternType");
                !pattern.empty() && !patterns.contains(pattern))
                refuse("chara_base", id.string(), "gradeupBonusPatternType",
                       "there is no table \"" + pattern + "\" in " + folder + ", so her owner couldn't log in" +
                           base::nearestNames(pattern, patterns));
            if (const int64_t element = wholeOf(row, "goodAttr"); element != none && (element < 5 || element > 11))
                refuse("chara_base", id.string(), "goodAttr",
                       std::to_string(element) + " is no element: use 5 to 11, or 255 for none");
        }
    }

    // `kind`: empty for any.
    void checkHung(const char* table, const std::string& id, const char* column, const std::string& name,
                   const std::string& kind) const {
        const Value* found = hung_.find(name);
        if (!found)
            refuse(table, id, column, "avatarAttachment has no \"" + name + "\": it wouldn't be seen");
        else if (!kind.empty() && textOf(*found, "categoryType") != kind)
            refuse(table, id, column, "\"" + name + "\" is no " + kind + " in avatarAttachment");
        else if (const std::string model = textOf(*found, "modelName"); !isPacked(model))
            refuse(table, id, column, "nobody packs its model \"" + model + "\"");
    }
    // Without them her whole figure fails to load.
    void checkMotions(const std::string& weapon, const std::string& model) const {
        const Value* row = hung_.find(model);
        if (!row) return; // told with all that hangs
        const std::string bundle = base::format("anim_{0:D3}", wholeOf(*row, "animationType"));
        if (row->contains("animationType") && rows_.has({"bundles"}, bundle)) return;
        refuse("avatarAttachment", model, "animationType",
               (row->contains("animationType") ? "nobody packs \"" + bundle + "\"" : std::string("is missing")) +
                   ", so whoever carries \"" + weapon + "\" couldn't be seen: 1 is for guns, 4 for blades");
    }
    void checkWorn(const char* table, const std::string& id, const char* column, const std::string& name) const {
        const Value* found = worn_.find(name);
        if (!found)
            refuse(table, id, column, "avatarParts has no \"" + name + "\": it wouldn't be seen");
        else if (const std::string model = textOf(*found, "modelName"); !isPacked(model))
            refuse(table, id, column, "nobody packs its model \"" + model + "\"");
    }

    const KnownRows& rows_;
    const Value &hung_, &worn_;
};

}

void checkWardrobe(const KnownRows& rows) { Wardrobe(rows).check(); }

}
