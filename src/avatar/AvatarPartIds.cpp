// From what a caller asks for to the parts that are loaded: costumes bring accessories, faces and hair along.
#include "avatar/AvatarBuilder.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "tables/avatar/Accessory_BaseTableAccessor.h"
#include "tables/avatar/AvatarattachmentTableAccessor.h"
#include "tables/avatar/AvatarpartsTableAccessor.h"
#include "tables/avatar/Costume_BaseTableAccessor.h"
#include "tables/avatar/Parts_ChangeTableAccessor.h"

namespace Common::Avatar {

using Setting = AvatarSetting;
using Names = AvatarBuilder::Names;

// These stand in for arms or legs that were not asked for or that the setting leaves out, so
// parts[1] and parts[2] are filled in either case.
static constexpr const char *BareArms = "arm0_000_00_001", *BareLegs = "leg0_000_00_001";

// Joins the second and third fields of the actress id, as split at underscores, with the costume's
// number: "a_12_b_c" and 3 give "chr1_12_03_b". An id with fewer than two underscores throws.
std::string AvatarBuilder::getCostumeId(const std::string& actressId, int costumeNumber) {
    const size_t first = actressId.find('_'), second = actressId.find('_', first + 1);
    if (first == std::string::npos || second == std::string::npos)
        throw Diagnostics::SystemError("no costume belongs to \"" + actressId + "\"");
    // Without a third underscore find gives npos, and the huge count that follows from it makes
    // substr stop at the end of the id.
    return base::format("chr1_{0}_{1:D2}_{2}", actressId.substr(first + 1, second - first - 1), costumeNumber,
                        actressId.substr(second + 1, actressId.find('_', second + 1) - second - 1));
}

// Weapons come first, then accessories, custom parts and options. Empty ids are dropped only here,
// so the steps before may leave a slot or an entry empty.
Names AvatarBuilder::LoadIds::attachments() const {
    Names all{shortWeapon, longWeapon, spAttack};
    for (const Names* list : {&accessories, &customParts, &options}) all.insert(all.end(), list->begin(), list->end());
    std::erase(all, "");
    return all;
}

// The parts are in the order body, arms, legs. The body's id is provisional until the last step,
// since accessories can exchange the costume.
AvatarBuilder::LoadIds AvatarBuilder::sortIds(const PartIds& ids, const Setting& setting) const {
    LoadIds sorted{ids.charaBase, {ids.body, ids.arm, ids.leg}};
    if (ids.arm.empty() || !setting.isLoad(Setting::Arm)) sorted.parts[1] = BareArms;
    if (ids.leg.empty() || !setting.isLoad(Setting::Leg)) sorted.parts[2] = BareLegs;
    // Ids that start with "var" need the vernier flag on top of the option flag; without the
    // option flag none of the part's attachments are added.
    const auto addOptions = [&](const std::string& part, int options, int verniers) {
        if (!setting.isLoad(options)) return;
        for (const std::string& id : Singleton<AvatarpartsTableAccessor>::Instance()->getAttachID(part))
            if (!id.empty() && (!id.starts_with("var") || setting.isLoad(verniers))) sorted.options.push_back(id);
    };
    // Asks for parts[1] and not ids.arm, so that the options fit the arms that are really loaded,
    // bare ones included.
    addOptions(sorted.parts[1], Setting::ArmOpt, Setting::ArmVer);
    addOptions(sorted.parts[2], Setting::LegOpt, Setting::LegVer);

    const auto accessories = Singleton<Accessory_BaseTableAccessor>::Instance();
    const auto attachments = Singleton<AvatarattachmentTableAccessor>::Instance();
    for (const std::string& id : ids.attachments) {
        if (id.empty()) continue;
        // The accessory table is asked first; only an id that it lacks gets its category from the
        // attachment table.
        const std::string category = accessories->containsKey(id) ? "accessory" : attachments->getCategoryType(id);
        // There is one slot for each kind of weapon, so a later id of the same kind replaces an
        // earlier one.
        const auto weapon = [&](std::string& slot, int part) { slot = setting.isLoad(part) ? id : ""; };
        if (category == "shortWeapon") weapon(sorted.shortWeapon, Setting::ShortWep);
        if (category == "longWeapon") weapon(sorted.longWeapon, Setting::LongWep);
        if (category == "spSkill") weapon(sorted.spAttack, Setting::Sp);
        if (category == "accessory" && setting.isLoad(Setting::Accessory)) sorted.accessories.push_back(id);
        if (category == "customParts") sorted.customParts.push_back(id);
    }
    // Has to follow the loop, since it needs the full list of worn accessories. It also changes
    // both lists in place.
    sorted.parts[0] = setupAccessoryAndCustomParts(ids.body, sorted.accessories, sorted.customParts, setting);
    return sorted;
}

// --- what a costume brings along

// Its own accessories, where nothing else is worn in their place.
static void applyDefaultAccessory(const std::string& costume, Names& accessories) {
    const auto table = Singleton<Accessory_BaseTableAccessor>::Instance();
    uint32_t taken = 0;
    // Each bit is a region of the body. If 0110 is taken, a default accessory with 0100 stays away
    // and one with 1000 is added.
    for (const std::string& id : accessories) taken |= table->getRegionMask(id);
    for (base::Hash hash : Singleton<Costume_BaseTableAccessor>::Instance()->getDefaultAccessories(costume)) {
        if (!hash.value || table->getRegionMask(hash) & taken) continue;
        const auto id = table->getKeyFromHash(hash);
        if (id && std::find(accessories.begin(), accessories.end(), *id) == accessories.end())
            accessories.push_back(*id);
    }
}

// With some accessories it is another one.
static std::string getApplyedCostumeId(const std::string& costume, const Names& accessories) {
    // The two lists are read side by side: wearing worn[i] turns the costume into instead[i]. If
    // their lengths differ, the costume stays as it is.
    const auto changes = Singleton<Parts_ChangeTableAccessor>::Instance();
    const auto worn = changes->getAccesoryList(costume), instead = changes->getChangeIdList(costume);
    if (worn.Count() != instead.Count()) return costume;
    // The first pair that fits decides, in the table's order and not in that of the accessories.
    for (int i = 0; i < worn.Count(); ++i)
        if (!instead[i].empty() && std::find(accessories.begin(), accessories.end(), worn[i]) != accessories.end())
            return instead[i];
    return costume;
}

// Her face and her hair. Accessories may change them, the last one in order for good.
static void applyDefaulCustomParts(const std::string& costume, Names& accessories, Names& customParts) {
    const auto costumes = Singleton<Costume_BaseTableAccessor>::Instance();
    const auto table = Singleton<Accessory_BaseTableAccessor>::Instance();
    std::string face = costumes->getFaceId(costume), hair = costumes->getHairId(costume);
    // Sorted by rising flag, so that the highest one has the last word on face and hair; equal
    // flags keep their order. The caller's list stays sorted too.
    std::stable_sort(accessories.begin(), accessories.end(), [&](const std::string& a, const std::string& b) {
        return table->getSortFlag(a) < table->getSortFlag(b);
    });
    for (const std::string& id : accessories) {
        if (const std::string other = table->getFaceId(id); !other.empty()) face = other;
        if (const std::string other = table->getHairId(id); !other.empty()) hair = other;
    }
    customParts.push_back(face);
    customParts.push_back(hair);
}

// The order matters: default accessories can exchange the costume, and the exchanged costume gives
// face and hair. Accessories that battle excludes go only after that, so they still have their say
// in both.
std::string AvatarBuilder::setupAccessoryAndCustomParts(const std::string& costumeId, Names& accessories,
                                                        Names& customParts, const Setting& setting) const {
    applyDefaultAccessory(costumeId, accessories);
    const std::string costume = getApplyedCostumeId(costumeId, accessories);
    applyDefaulCustomParts(costume, accessories, customParts);
    if (setting.AcsMode() != Setting::AccessoryMode::Home)
        std::erase_if(accessories, [](const std::string& id) {
            return Singleton<Accessory_BaseTableAccessor>::Instance()->getIsExcludedBattle(id);
        });
    // Comes last because the steps above look accessories up by their own ids, which are gone
    // afterwards.
    convertAccessoryToAttach(accessories);
    return costume;
}

// Overwrites each accessory's id with that of its attachment. One without an attachment becomes
// "", which attachments() drops later.
void AvatarBuilder::convertAccessoryToAttach(Names& accessories) const {
    const auto attachments = Singleton<AvatarattachmentTableAccessor>::Instance();
    for (std::string& id : accessories)
        id = attachments->getKeyFromHash(Singleton<Accessory_BaseTableAccessor>::Instance()->getAttachmentId(id))
                 .value_or("");
}

}
