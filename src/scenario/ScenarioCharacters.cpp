// Which of the player's own characters a scene shows.
#include "app/Configs.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "engine/Random.h"
#include "scenario/ScenarioPlayer.h"
#include "scenario/ScriptFunctions.h"
#include "tables/avatar/Accessory_BaseTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/characters/Ex_ActressTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "user/Unit.h"
#include "user/UserStatus.h"

namespace Scenario {

using base::Hash, base::hashName;
using Diagnostics::Error;
using Chosen = std::shared_ptr<UserData::Chara>;
using Mode = UserData::PlayerParty::Mode;

// Null for an id that the player's character list lacks. Both callers hand that null to choose,
// which then keeps the character chosen before.
static Chosen ownCharacter(Hash id) {
    const auto* found = UserStatus::Instance()->characterList.find(id);
    return found ? *found : nullptr;
}

// Three lookups in a row, each of which may come up empty: the mode word, the party and the unit
// in its slot. Only an unknown word is warned about here; the other two go back as a plain null.
static Chosen inParty(const std::string& mode, int party, int slot) {
    // Built once, on the first call. The words must match exactly, so "Normal" is not found.
    static const std::unordered_map<std::string, Mode> modes = {
        {"normal", Mode::Normal}, {"multi", Mode::Multi}, {"favorite", Mode::Favorite}, {"rental", Mode::Rental}};
    const auto known = modes.find(mode);
    if (known == modes.end()) {
        Error::warn("invalid party mode:" + mode);
        return nullptr;
    }
    const auto members = UserStatus::Instance()->partySetting.getParty(known->second, party);
    const auto unit = members ? members->getPlayerSetting(slot) : nullptr;
    return unit ? unit->Character() : nullptr;
}

// The list holds actress ids, because requestRandomCharaData compares it with ActressId(). A
// character id is therefore turned into its actress, which leaves out every character she has; an
// id the table lacks is taken as it is.
void ScenarioPlayer::addIgnoreRandomCharaData(const ScrArg& id) {
    const auto charas = Singleton<Chara_BaseTableAccessor>::Instance();
    const Hash named = Util::convArgtoHash(id);
    getLinkedTmpInfo().ignoreActIdList.push_back(charas->containsKeyHash(named) ? charas->getActressId(named) : named);
}

// The word "user" is answered from the player's own data, or with an empty string if there is no
// name. Anything else goes from character to actress to message text.
static std::string handleName(const ScrArg& id) {
    if (id.Str() == "user") return UserStatus::Instance()->userData.Name().value_or("");
    const auto charas = Singleton<Chara_BaseTableAccessor>::Instance();
    const Hash named = Util::convArgtoHash(id);
    const Hash actress = charas->containsKeyHash(named) ? charas->getExActressId(named) : Hash();
    return Configs::getMessageStr(Singleton<Ex_ActressTableAccessor>::Instance()->getHandleName(actress));
}

void ScriptFunctions::bindCharacters(Binder& binder, Player p) {
    // Clears the player's own record, not the one getLinkedTmpInfo returns, which the other
    // requests here read and write.
    binder.bindSA("requestReset", [p] { p->tmpInfo_ = {}; });
    binder.bindSA("requestResetAllLink", [p] { p->getLinkedTmpInfo() = {}; });
    binder.bindSA("requestFocusHandle",
                  [p](const ScrArg& handle) { p->getLinkedTmpInfo().focusHandleId = text(handle); });
    binder.bindSA("getRequestFocusHandle", [p] { return ScrArg::ret(p->getLinkedTmpInfo().focusHandleId); });

    // Whom nobody finds leaves the one before.
    const auto choose = [p](const Chosen& found, const char* warning) {
        // A reference, so that the assignment lands in the shared record. The warning comes only
        // when nobody was ever chosen: after one good request, an unknown id leaves that character
        // in place without a word.
        Chosen& chosen = p->getLinkedTmpInfo().character;
        if (found) chosen = found;
        if (!chosen) Error::warn(warning);
    };
    // Static, so that the lambdas below can use it without capturing it.
    static const char* unknown = " 指定されたCharaBaseIdはUserStatusに存在しません。";
    binder.bindSA("requestCharaData",
                  [choose](const ScrArg& chara) { choose(ownCharacter(StrId::cnv(chara.Str())), unknown); });
    binder.bindSA("requestCharaDataFromFocus", [p, choose] {
        // The focus is kept as text and hashed only here. If no figure has that handle, nothing
        // changes and nothing is reported.
        const auto avatar = p->getLinkedAvatarModels(hashName(p->getLinkedTmpInfo().focusHandleId));
        if (avatar) choose(ownCharacter(avatar->CharaBaseId), unknown);
    });
    binder.bindSA("requestCharaDataFromParty", [choose](const ScrArg& mode, const ScrArg& party, const ScrArg& slot) {
        choose(inParty(text(mode), party.I32(), slot.I32()), " 引数を元にパーティの検索に失敗しました。");
    });

    binder.bindSA("addIgnoreRandomCharaData", [p](const ScrArg& chara) { p->addIgnoreRandomCharaData(chara); });
    binder.bindSA("resetIgnoreRandomCharaData", [p] { p->getLinkedTmpInfo().ignoreActIdList.clear(); });
    binder.bindSA("requestRandomCharaData", [p] {
        auto& info = p->getLinkedTmpInfo();
        const auto& ignored = info.ignoreActIdList;
        std::vector<Chosen> left;
        // Gathered anew on each call, so a change to the ignore list counts from the next request
        // on.
        for (auto& [id, chara] : UserStatus::Instance()->characterList)
            if (std::find(ignored.begin(), ignored.end(), chara->ActressId()) == ignored.end()) left.push_back(chara);
        // The bound is the size itself, so this relies on range leaving out its end: with three
        // left, the index must be 0, 1 or 2. If nobody is left, the earlier character stays and
        // the script gets false.
        if (!left.empty()) info.character = left[size_t(engine::Random::range(0, int(left.size())))];
        return ScrArg::ret(!left.empty());
    });

    // What is asked of the chosen one.
    using Answer = std::string (*)(const UserData::Chara& chara, int index);
    // The way all getRequest calls about the character take. With nobody chosen it warns and
    // answers with an absent string. Answer is a plain function pointer, so its lambdas cannot
    // capture, and a slot number has to travel as index.
    const auto answer = [p](Answer of, int index) -> const ScrArg* {
        const Chosen chosen = p->getLinkedTmpInfo().character;
        if (chosen) return ScrArg::ret(of(*chosen, index));
        Error::warn(" リクエストデータが不足しています。");
        return ScrArg::ret(std::optional<std::string>());
    };
    // Static for the same reason: the captureless lambdas below call it.
    static const auto key = [](Hash id) { return Singleton<CatalogTableAccessor>::Instance()->getKeyFromHash(id); };
    binder.bindSA("getRequestCharaId",
                  [answer] { return answer([](const UserData::Chara& chara, int) { return key(chara.Id()); }, 0); });
    binder.bindSA("getRequestCharaCostumeId", [answer] {
        return answer([](const UserData::Chara& chara, int) { return key(chara.CostumeId()); }, 0);
    });
    binder.bindSA("getRequestCharaAccessoryId", [answer](const ScrArg& slot) {
        return answer(
            [](const UserData::Chara& chara, int index) -> std::string {
                const auto& slots = chara.AcsSlots();
                // A negative index, one past the last slot or a slot with no accessory gives an
                // empty string, unlike the absent one given when nobody is chosen.
                if (index < 0 || size_t(index) >= slots.size() || !slots[size_t(index)].value) return "";
                return Singleton<Accessory_BaseTableAccessor>::Instance()
                    ->getKeyFromHash(slots[size_t(index)])
                    .value_or("");
            },
            slot.I32());
    });
    binder.bindSA("getHandleName", [](const ScrArg& chara) { return ScrArg::ret(handleName(chara)); });
}

}
