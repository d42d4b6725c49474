/*
 * Answers scripts' questions about the player by registering named functions with a binder. The
 * lambdas capture nothing and fetch the user status anew when called, so an answer shows the state
 * at that moment, and bind itself reads no user data. Arguments that name something pass through
 * id(), which takes a name or a number, and the small lookups above bind then search the user's
 * lists. A character or actress who isn't found gives 0, false or an empty text, not an error.
 */
#include "scenario/UserDataBinder.h"
#include "core/Singleton.h"
#include "core/time/TimerStatics.h"
#include "scenario/DateTimeBinder.h"
#include "scenario/Util.h"
#include "script/FunctionBinder.h"
#include "tables/avatar/Accessory_BaseTableAccessor.h"
#include "tables/avatar/Costume_BaseTableAccessor.h"
#include "tables/items/Title_BaseTableAccessor.h"
#include "user/Chara.h"
#include "user/UserStatus.h"

namespace Scenario {

using base::Hash;

static Hash id(const ScrArg& arg) { return Util::convArgtoHash(arg); }
static Singleton<UserStatus>::Pointer user() { return UserStatus::Instance(); }

// Null when the player doesn't have the character. The list keeps ownership, so use the pointer
// within the call and don't store it.
static const UserData::Chara* chara(const ScrArg& arg) {
    const auto* found = user()->characterList.find(id(arg));
    return found ? found->get() : nullptr;
}

// By her own id or by a character's.
static const UserData::Actress* actress(const ScrArg& arg) {
    const auto* who = chara(arg);
    // A character's id is tried first and leads to her actress; an id that matches no character is
    // taken as the actress's own.
    const auto* found = user()->actressList.find(who ? who->ActressId() : id(arg));
    return found ? found->get() : nullptr;
}

static int64_t amountOf(Hash item) {
    const auto& data = user()->userData;
    const auto& purse = user()->resource;
    // These six names are read from fields of their own; any other hash goes on to the item list.
    if (item == base::hashName("exp")) return data.Exp();
    if (item == base::hashName("multi_exp")) return data.MultiExp();
    if (item == base::hashName("gold")) return purse.Gold();
    if (item == base::hashName("gem")) return purse.Gem();
    if (item == base::hashName("energy")) return purse.Energy();
    if (item == base::hashName("gacha_point")) return purse.GachaPt();
    return user()->itemList.getAmount(item);
}

template <class Pieces>
static int64_t countOf(const Pieces& pieces, Hash id) {
    // Compares the piece's own Id(), not the key it is stored under, so three copies of one weapon
    // count as 3.
    return int64_t(pieces.findAll([id](auto& piece) { return piece.second->Id() == id; }).size());
}

static bool contains(const std::vector<Hash>& list, Hash id) {
    return std::find(list.begin(), list.end(), id) != list.end();
}

static std::string accessory(Hash id) { return Singleton<Accessory_BaseTableAccessor>::Instance()->getId(id); }

void UserDataBinder::bind(FunctionUtil::FunctionBinder& binder) {
    binder.bindSA("getUserLevel", [] { return ScrArg::ret(user()->userData.Level()); });
    binder.bindSA("getUserMultiLevel", [] { return ScrArg::ret(user()->userData.MultiLevel()); });
    binder.bindSA("getUserTitleId", [] {
        return ScrArg::ret(Singleton<Title_BaseTableAccessor>::Instance()->getId(user()->userData.Title()));
    });
    binder.bindSA("getLastLoginAt", [](const ScrArg& part) {
        return ScrArg::ret(DateTimeBinder::getTargetDateTime(
            part.Str(), Timer::Statics::uts2LocalTime(user()->userData.LastLoginAt())));
    });

    // What she owns.
    binder.bindSA("getItemAmount", [](const ScrArg& item) { return ScrArg::ret(amountOf(id(item))); });
    binder.bindSA("getWeapAmount",
                  [](const ScrArg& weapon) { return ScrArg::ret(countOf(user()->weaponList, id(weapon))); });
    binder.bindSA("getEquipAmount",
                  [](const ScrArg& equipment) { return ScrArg::ret(countOf(user()->equipmentList, id(equipment))); });
    // Weapons and equipment count together: 3 weapons and 4 pieces of equipment give 7.
    binder.bindSA("getArmAmount",
                  [] { return ScrArg::ret(user()->weaponList.Count() + user()->equipmentList.Count()); });
    binder.bindSA("getArmAmountMax", [](const ScrArg& wantCurrent) {
        return ScrArg::ret(wantCurrent.Bool() ? user()->MaxTotalArmamentAmount() : user()->MaxTotalArmamentLimit());
    });
    binder.bindSA("hasCostume",
                  [](const ScrArg& costume) { return ScrArg::ret(contains(user()->costumeList, id(costume))); });
    binder.bindSA("hasAccessory",
                  [](const ScrArg& accessory) { return ScrArg::ret(contains(user()->accessoryList, id(accessory))); });

    // Her characters.
    binder.bindSA("hasActress", [](const ScrArg& who) { return ScrArg::ret(user()->actressList.contains(id(who))); });
    binder.bindSA("hasChara", [](const ScrArg& who) { return ScrArg::ret(chara(who) != nullptr); });
    // Unlike hasActress, this and getActressLP also accept a character's id, as actress() resolves
    // it.
    binder.bindSA("getActressAP", [](const ScrArg& who) { return ScrArg::ret(actress(who) ? actress(who)->AP() : 0); });
    binder.bindSA("getActressLP", [](const ScrArg& who) { return ScrArg::ret(actress(who) ? actress(who)->LP() : 0); });
    binder.bindSA("getCharaLV",
                  [](const ScrArg& who) { return ScrArg::ret(chara(who) ? chara(who)->LvData().Lv() : 0); });
    binder.bindSA("getCharaCostumeId", [](const ScrArg& who) {
        const auto* found = chara(who);
        return ScrArg::ret(found ? Singleton<Costume_BaseTableAccessor>::Instance()->getId(found->CostumeId())
                                 : std::string());
    });
    binder.bindSA("getCharaAccessroryId", [](const ScrArg& who, const ScrArg& slot) {
        const auto* found = chara(who);
        // An unknown character gives the number 0 here, while an empty or absent slot gives an
        // empty text.
        if (!found) return ScrArg::ret(0);
        const auto& slots = found->AcsSlots();
        const auto at = size_t(slot.I32());
        // The sign is tested on the signed value, since -1 as size_t would be a huge index. A slot
        // holding hash 0 counts as empty and isn't looked up.
        return ScrArg::ret(slot.I32() >= 0 && at < slots.size() && slots[at].value ? accessory(slots[at]) : "");
    });
    binder.bindSA("isCharaEquipAccessrory", [](const ScrArg& who, const ScrArg& wanted) {
        const auto* found = chara(who);
        const std::string begin = wanted.Str().value_or("");
        return ScrArg::ret(found && std::any_of(found->AcsSlots().begin(), found->AcsSlots().end(), [&](Hash worn) {
                               // Matches by the beginning of the id: "hat_" finds a worn "hat_01".
                               // Empty slots are skipped before the table is asked.
                               return worn.value && accessory(worn).starts_with(begin);
                           }));
    });
}

}
