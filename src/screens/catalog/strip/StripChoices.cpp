// What can be picked in the strip.
#include "app/Configs.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "screens/catalog/CalcArmaList.h"
#include "screens/catalog/Outfits.h"
#include "screens/catalog/strip/BtmCatHolder.h"
#include "screens/catalog/strip/StripViews.h"
#include "screens/hangar/BulkPresentWin.h"
#include "tables/DefinesTableAccessor.h"
#include "tables/avatar/Accessory_BaseTableAccessor.h"
#include "tables/avatar/Costume_BaseTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "ui/pages/FramePageController.h"
#include "ui/windows/SimpleDialog.h"
#include "user/Chara.h"
#include "user/Lessons.h"
#include "user/UserStatus.h"

namespace Common::UI::BtmCatHolder {

using base::Hash;
using Holder::ElemInfo;
using Sub::UI::SimpleWindow::SimpleDialog;

static bool always() { return true; }
// Compares pointers, not ids, so info must be the very object held in all. The entries are shared,
// so every copy of the list sees the new marks.
static void selectOnly(const RootBase::Infos& all, const RootBase::Info& info) {
    for (const auto& each : all) each->isSelected = each == info;
}

// --- pieces

static size_t placeOf(Gear::Category slot) {
    // A category that is not a slot gives the length of Slots, one past the last valid index, so
    // the caller has to check the category first.
    return size_t(std::ranges::find(Gear::Slots, slot) - Gear::Slots.begin());
}

// Element i lists the other characters who wear the very same piece as tgt in slot i. If tgt's
// piece in slot 2 is also on B and C, others[2] is {B, C} and the rest stay empty.
std::array<std::vector<Root::CharaPtr>, 4> Root::getDupArmaCharaList(const UserData::Chara& tgt) {
    std::array<std::vector<CharaPtr>, 4> others;
    const auto status = UserStatus::Instance();
    for (size_t i = 0; i < others.size(); i++) {
        const Gear::ArmaPtr piece = Gear::pieceIn(tgt, Gear::Slots[i]);
        // Without the null test, an empty slot would match every character whose slot is empty
        // too. Default pieces don't count as shared.
        if (!piece || piece->IsDefault()) continue;
        for (const auto& [id, chara] : status->characterList)
            if (id != tgt.Id() && Gear::pieceIn(*chara, Gear::Slots[i]) == piece) others[i].push_back(chara);
    }
    return others;
}

// Each pick is put on the character at once, so the callbacks read the live state from chara. The
// pieces worn at the start are kept in before, to tell whether anything changed and to restore
// them on cancel.
void Root::showArmament(CharaPtr chara, OnSelect onSelect, OnEnd onSubmit, OnEnd onCancel) {
    const bool isTuto = Lessons::isLearning();
    const auto before = Gear::allPieces(*chara);
    const auto isComplete = [](const auto& pieces) {
        return std::ranges::all_of(pieces, [](const Gear::ArmaPtr& piece) { return piece != nullptr; });
    };
    const auto isChanged = [=] { return Gear::allPieces(*chara) != before; };
    // All four slots must be filled and the cost may reach the capacity but not pass it: with a
    // capacity of 50, a cost of 50 passes and 51 does not.
    const auto isSubmitable = [=] {
        return isComplete(Gear::allPieces(*chara)) && Gear::totalCostOf(chara.get()) <= Gear::capacityOf(chara.get());
    };
    const auto listOf = [=](Category category) {
        // A function rather than a finished list: each call works out the pieces, their status and
        // their wearers anew, so the result follows what has been put on or taken off since.
        return ElemList{category, [=] {
                            const auto result = SelectCatWin::CalcArmaList::calcArma(*chara, category);
                            const Gear::InUse inUse;
                            Infos infos;
                            // During a lesson, pieces whose UniqueId is 0 are left out.
                            for (const auto& [piece, status] : result.list)
                                if (!isTuto || piece->UniqueId() != 0)
                                    infos.push_back(ElemInfo::createForArma(piece, status, piece == result.srcAS,
                                                                            chara->Id(), inUse));
                            return infos;
                        }};
    };
    // Held by a shared pointer, so that all copies of the select function work on the same
    // Outfits.
    const auto outfits = std::make_shared<Gear::Outfits>(*chara);
    const auto select = [=](const Infos& all, const Info& info) {
        // Picking the piece already worn is still reported, but as no change.
        if (info->isSelected) return onSelect(info, false);
        const auto piece = std::dynamic_pointer_cast<UserData::Arma>(info->data);
        const Category category = info->category;
        if (!piece || (!Gear::isWeapon(category) && !Gear::isEquip(category))) return Diagnostics::Error::warn("");
        selectOnly(all, info);
        // The lesson call takes all four pieces at once, so the present ones are read and only the
        // picked one is replaced. If placeOf gives 2, pieces 0, 1 and 3 go back in as they were.
        if (isTuto) {
            auto pieces = Gear::allPieces(*chara);
            pieces[placeOf(category)] = piece;
            chara->forceSetArma4Tuto(std::dynamic_pointer_cast<UserData::Wep>(pieces[0]),
                                     std::dynamic_pointer_cast<UserData::Wep>(pieces[1]),
                                     std::dynamic_pointer_cast<UserData::Equip>(pieces[2]),
                                     std::dynamic_pointer_cast<UserData::Equip>(pieces[3]));
        } else {
            outfits->put(*chara, category, piece);
        }
        onSelect(info, true);
    };
    // Returns true when the choice is settled here. If somebody else wears one of the pieces, it
    // asks first and returns false, and yes finishes the job later.
    const auto submit = [=, this] {
        if (!isSubmitable()) return false;
        const auto others = getDupArmaCharaList(*chara);
        if (std::ranges::all_of(others, [](const auto& list) { return list.empty(); })) {
            onSubmit(isChanged());
            return true;
        }
        const auto no = [](SimpleDialog*) { return true; };
        // Runs when the dialog is answered, by which time this object may be gone; hence the Ref,
        // tested before hide. others is captured by copy and is the state from when the dialog was
        // opened.
        const auto yes = [=, self = engine::Ref<Root>(this)](SimpleDialog*) {
            // The pieces come off the other characters before onSubmit is told, so the caller
            // finds each of them on this character only.
            for (size_t i = 0; i < others.size(); i++)
                for (const CharaPtr& other : others[i]) Gear::Outfits::takeOff(*other, Gear::Slots[i], true);
            if (self) self->hide();
            onSubmit(isChanged());
            return true;
        };
        SimpleDialog::createOkCancel(Pages::FramePageController::WindowRoot(), "",
                                     Configs::getMessageStr("SYSTEM_MSG_BCH_DUP_ARMA"), yes, no, no);
        return false;
    };
    const auto cancel = [=] {
        // Asked before the old pieces go back on, because afterwards the comparison with before
        // would find no difference.
        const bool wasChanged = isChanged();
        if (wasChanged) Gear::wearAll(*chara, before, false);
        onCancel(wasChanged);
    };
    begin(chara);
    // The last function holds only if all four slots were filled at the start and are filled now.
    show({listOf(Category::WeaponL), listOf(Category::WeaponS), listOf(Category::EquipA), listOf(Category::EquipL)},
         showTabOnly(armamentTab_.get()), {select, submit, cancel, isSubmitable, [=] {
                                               return isComplete(Gear::allPieces(*chara)) && isComplete(before);
                                           }});
}

// --- costumes and accessories

static std::vector<Hash> wornBy(const UserData::Chara& chara) {
    // Skips empty slots and keeps the order of the rest, on which wearAccessory relies when it
    // chooses what to take off.
    std::vector<Hash> worn;
    std::ranges::copy_if(chara.AcsSlots(), std::back_inserter(worn), [](Hash id) { return id != Hash(); });
    return worn;
}

// Puts on an accessory and makes room for it: first everything that shares a body region with it
// goes, then others until the cost fits. Returns false, with nothing changed, if the accessory
// alone costs more than the limit.
bool Root::wearAccessory(UserData::Chara& chara, Hash id) {
    const auto table = Singleton<Accessory_BaseTableAccessor>::Instance();
    const int64_t limit = Singleton<DefinesTableAccessor>::Instance()->accessoryCostLimit;
    if (table->getCost(id) > limit) return false;
    // Walks a copy of the worn ids, so removing from the character doesn't disturb the loop. Masks
    // 0b011 and 0b010 share a bit, so that accessory is taken off; 0b100 and 0b010 don't.
    for (const Hash other : wornBy(chara))
        if (table->getRegionMask(other) & table->getRegionMask(id)) chara.removeAccessory(other);
    // Read again, so that those just removed for their region don't count towards the total.
    const std::vector<Hash> worn = wornBy(chara);
    int64_t total = table->getCost(id);
    for (const Hash other : worn) total += table->getCost(other);
    // Takes them off from the front of the list. With a limit of 10, worn costs 4, 3, 2 and a new
    // one of 5, the total is 14; removing the 4 brings it to 10, and the loop stops. Since the new
    // one alone fits, there is always enough to remove.
    for (const Hash oldest : worn) {
        if (total <= limit) break;
        chara.removeAccessory(oldest);
        total -= table->getCost(oldest);
    }
    chara.addAccessory(id);
    return true;
}

// Costume and accessories are changed on the character straight away; oldCos and oldAcs hold what
// cancel puts back. Both lists are built once here, and only their selection marks change later.
void Root::showCostume(CharaPtr chara, OnSelect onSelect, OnEnd onSubmit, OnEnd onCancel) {
    const bool isTuto = Lessons::isLearning();
    const auto status = UserStatus::Instance();
    const Hash actress = chara->ActressId(), oldCos = chara->CostumeId();
    const std::vector<Hash> oldAcs = wornBy(*chara);

    const auto costumes = std::make_shared<Infos>(), accessories = std::make_shared<Infos>();
    for (const Hash id : status->costumeList)
        if (Hash(Singleton<Costume_BaseTableAccessor>::Instance()->getActressId(id)) == actress)
            costumes->push_back(ElemInfo::createForCostume(id, id == oldCos));
    for (const Hash id : status->accessoryList) {
        // An accessory without an actress is offered to everyone, one with an actress only to that
        // actress's characters.
        const Hash owner(Singleton<Accessory_BaseTableAccessor>::Instance()->getActressId(id));
        if (owner == Hash() || owner == actress) accessories->push_back(ElemInfo::createForCostume(id, false));
    }
    // Sets every mark from what is really worn. Putting on one accessory can take off several
    // others, so flipping the picked entry's mark alone would leave the others wrong.
    const auto syncAcsIS = [=] {
        const std::vector<Hash> worn = wornBy(*chara);
        for (const Info& info : *accessories) info->isSelected = std::ranges::find(worn, info->id) != worn.end();
    };
    syncAcsIS();

    const auto isChanged = [=] {
        std::vector<Hash> now = wornBy(*chara), then = oldAcs;
        // Sorted on both sides so that order doesn't matter: A, B at the start and B, A now counts
        // as unchanged.
        std::ranges::sort(now, {}, &Hash::value);
        std::ranges::sort(then, {}, &Hash::value);
        return chara->CostumeId() != oldCos || now != then;
    };
    const auto select = [=](const Infos& all, const Info& info) {
        bool hasChanged = false;
        if (info->category == Category::Accessory) {
            // Taking off counts as a change; putting on counts only if wearAccessory accepted it.
            hasChanged = true;
            if (info->isSelected)
                chara->removeAccessory(info->id);
            else
                hasChanged = wearAccessory(*chara, info->id);
            syncAcsIS();
        } else if (info->category == Category::Costume) {
            // A costume can be replaced but not taken off, so picking the one already worn changes
            // nothing.
            hasChanged = !info->isSelected;
            if (hasChanged) {
                selectOnly(all, info);
                chara->setCostume(info->id);
            }
        } else {
            Diagnostics::Error::warn("");
        }
        // Called for refused picks too, with hasChanged false.
        onSelect(info, hasChanged);
    };
    const auto submit = [=] {
        onSubmit(isChanged());
        return true;
    };
    const auto cancel = [=] {
        // Read before restoring, for the same reason as with the pieces.
        const bool wasChanged = isChanged();
        if (wasChanged) {
            chara->setCostume(oldCos);
            chara->removeAccessory({});
            for (const Hash id : oldAcs) chara->addAccessory(id);
        }
        onCancel(wasChanged);
    };
    // During a lesson only this one costume can be submitted; otherwise any can.
    const auto isSubmitable = [=] { return !isTuto || chara->CostumeId() == base::hashName("chr1_005_01_001"); };
    begin(nullptr);
    acsTarget_ = chara;
    // The change came from the accessory view and not from an entry, so onSelect gets a null info
    // and has to cope with it. The marks are then brought into line with what is worn.
    acsListView_->onChanged = [=] {
        onSelect(nullptr, true);
        syncAcsIS();
    };
    // The functions return copies of the vectors, but the entries in them are shared, so marks set
    // by syncAcsIS reach the lists on show.
    show({{Category::Costume, [costumes] { return *costumes; }},
          {Category::Accessory, [accessories] { return *accessories; }}},
         showTabOnly(costumeTab_.get()), {select, submit, cancel, isSubmitable, [isTuto] { return !isTuto; }});
}

// --- special skills

void Root::showSpSkill(Hash charaId, OnSelect onSelect, OnEnd onSubmit, OnEnd onCancel) {
    // For a character the user doesn't have, nothing opens and none of the callbacks is called.
    const auto status = UserStatus::Instance();
    const auto* found = status->characterList.find(charaId);
    if (!found) return;
    const CharaPtr chara = *found;
    const Hash before = chara->SpSklId();
    std::vector<Hash> skills;
    // Offers the skills of every owned character with the same actress, each skill once and in the
    // order found: {A, B} and {B, C} give A, B, C.
    for (const auto& [id, each] : status->characterList) {
        if (each->ActressId() != chara->ActressId()) continue;
        const auto ids = Singleton<Chara_BaseTableAccessor>::Instance()->getSpSkillIds(id);
        // A character without a skill list adds nothing.
        for (int i = 0; ids && i < ids.Count(); i++)
            if (std::ranges::find(skills, Hash(ids[i])) == skills.end()) skills.push_back(Hash(ids[i]));
    }
    Infos infos;
    for (const Hash skill : skills) infos.push_back(ElemInfo::createForSkill(skill, charaId, skill == before));
    const auto isChanged = [=] { return chara->SpSklId() != before; };
    const auto select = [=](const Infos& all, const Info& info) {
        if (info->isSelected) return onSelect(info, false);
        selectOnly(all, info);
        chara->setSpSkill(info->id);
        onSelect(info, true);
    };
    const auto submit = [=] {
        onSubmit(isChanged());
        return true;
    };
    const auto cancel = [=] {
        // Must be read before the old skill is set again, or it would always be false.
        const bool wasChanged = isChanged();
        chara->setSpSkill(before);
        onCancel(wasChanged);
    };
    begin(nullptr);
    show({{Category::SpSkill, [infos] { return infos; }}}, showTabOnly(nullptr),
         {select, submit, cancel, always, always});
}

// --- presents

void Root::showPresent(Hash cbaseId, std::function<void(Hash, int)> onSubmit, std::function<void()> onCancel) {
    const auto status = UserStatus::Instance();
    Infos infos;
    // Items of any other category are dropped. Both kinds that remain are shown together under the
    // Present tab.
    const auto add = [&](Hash id, int64_t amount) {
        const Category category = CatalogTableAccessor::categoryOf(id);
        if (category == Category::Present || category == Category::ExpPresent)
            infos.push_back(ElemInfo::createForPresent(id, amount));
    };
    for (const auto& item : status->itemList) add(item.id, item.amount);
    // These items come in groups with one element per piece, so the size is the amount: a group of
    // 7 becomes one entry with amount 7. front() needs every group to have at least one element.
    for (const auto& group : status->expItemList) add(group.front().cid, int64_t(group.size()));
    // A shared cell holding the picked entry: select writes it, while submit and the check for a
    // choice read it, each from its own copy of this pointer.
    const auto chosen = std::make_shared<Info>();
    const bool isTuto = Lessons::isLearning();
    const auto select = [=](const Infos& all, const Info& info) {
        selectOnly(all, info);
        *chosen = info;
    };
    // Relies on an entry having been chosen, which the fourth function passed to show tells. It
    // returns false because the count is still to be picked in the window; give then reports it
    // and hides the strip.
    const auto submit = [=, this] {
        // The id is copied now, so give reports the present the window was opened for even if
        // another is picked meanwhile. self is tested because this object may be gone by then.
        const auto give = [=, self = engine::Ref<Root>(this), id = (*chosen)->id](int count) {
            onSubmit(id, count);
            if (self) self->hide();
        };
        Pages::Frame::Hanger::BulkPresentWin::Body::create((*chosen)->id, (*chosen)->amount, cbaseId, give);
        return false;
    };
    begin(nullptr);
    show({{Category::Present, [infos] { return infos; }}}, showTabOnly(nullptr),
         {select, submit, onCancel, [=] { return *chosen != nullptr; }, [isTuto] { return !isTuto; }});
}

// --- another character

void Root::showCharacter(Hash charaId, std::function<void(CharaPtr)> onSubmit, std::function<void()> onCancel) {
    // Built once and used for all the entries below.
    const Gear::InUse inUse;
    Infos infos;
    const auto chosen = std::make_shared<Info>();
    const auto status = UserStatus::Instance();
    for (const auto& [id, chara] : status->characterList) {
        infos.push_back(ElemInfo::createForChara(chara, id == charaId, inUse));
        // The present character starts out as the choice, matching its mark in the list.
        if (id == charaId) *chosen = infos.back();
    }
    const auto select = [=](const Infos& all, const Info& info) {
        selectOnly(all, info);
        *chosen = info;
    };
    const auto submit = [=] {
        onSubmit((*chosen)->charaData);
        return true;
    };
    begin(nullptr);
    // Submitting needs a character other than the present one, so it isn't possible until another
    // has been picked.
    show({{Category::Character, [infos] { return infos; }}}, showTabOnly(nullptr),
         {select, submit, onCancel, [=] { return *chosen && (*chosen)->id != charaId; }, always});
}

}
