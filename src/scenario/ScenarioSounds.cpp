// The music, effects and voices of a scene.
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "scenario/Loads.h"
#include "scenario/ScenarioPlayer.h"
#include "scenario/ScriptFunctions.h"
#include "sound/Player.h"
#include "tables/characters/ActressTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/scenario/Actress_VoiceTableAccessor.h"
#include "tables/scenario/Actress_Voice_SituationTableAccessor.h"
#include "tables/scenario/MusicTableAccessor.h"
#include "tables/scenario/NpcTableAccessor.h"

namespace Scenario {

using base::Hash, base::hashName;
using engine::Stream, engine::Unit;
using Voices = Sound::MirelVoicePlayer;

// --- whose voice it is

Hash ScriptFunctions::voiceOwner(Hash id) {
    const auto charas = Singleton<Chara_BaseTableAccessor>::Instance();
    // Three tables in turn: an id with a voice of its own is its own owner, a character leads to
    // its ex-actress, and anything else is taken for an actress and gives her default one. Callers
    // test the result's value, since it can be empty.
    if (Singleton<Actress_VoiceTableAccessor>::Instance()->containsKeyHash(id)) return id;
    return charas->containsKeyHash(id) ? charas->getExActressId(id)
                                       : Singleton<ActressTableAccessor>::Instance()->getDefaultExId(id);
}

// Of an actress whom only her name tells.
static Hash calcExId(const std::string& text) { return text.starts_with("actress") ? hashName("ex" + text) : Hash(); }

// A hit in the tables comes before the name. Failing those, "actress_a" becomes the hash of
// "exactress_a", and a text with another beginning gives an empty hash.
static Hash ownerNamed(Hash id, const std::string& text) {
    if (const Hash known = ScriptFunctions::voiceOwner(id); known.value) return known;
    return Singleton<Actress_Voice_SituationTableAccessor>::Instance()->containsKeyHash(id) ? id : calcExId(text);
}

// For callers that have just an id: it comes back unchanged where voiceOwner knows nothing, and
// hasVoice then decides about it.
static Hash ownerOr(Hash id) {
    const Hash known = ScriptFunctions::voiceOwner(id);
    return known.value ? known : id;
}

static bool isNpc(Hash id) { return Singleton<NpcTableAccessor>::Instance()->containsKeyHash(id); }

static std::string sheetOf(Hash owner, Voices::AssetType type) {
    const auto voices = Voices::Instance();
    return isNpc(owner) ? Singleton<NpcTableAccessor>::Instance()->getVoiceId(owner)
           : voices     ? voices->getCueSheet(owner, type)
                        : "";
}

static Stream<Unit> loadSheet(Hash owner, Voices::AssetType type) {
    const auto voices = Voices::Instance();
    // Without a voice player the load counts as done, so a script waiting for it goes on.
    if (!voices) return Stream<Unit>::value({});
    if (!isNpc(owner)) return voices->loadVoiceAsset(owner, type);
    const std::string sheet = sheetOf(owner, type);
    return voices->loadVoiceAsset(Singleton<NpcTableAccessor>::Instance()->getVoiceAB(owner), sheet, sheet);
}

static bool hasVoice(Hash owner) {
    return isNpc(owner) || Singleton<Actress_VoiceTableAccessor>::Instance()->containsKeyHash(owner) ||
           Singleton<Actress_Voice_SituationTableAccessor>::Instance()->containsKeyHash(owner);
}

// Each owner once for a scene. A sheet that is there already belongs to somebody else, such as a battle's unit: the
// scene doesn't take it along when it ends.
void ScenarioPlayer::loadVoice(Hash owner, std::function<void()> over) {
    // An unknown owner is reported, and the test below sends it the same way out as a sheet that
    // is there: over still runs, so that a waiting script isn't held forever.
    if (!hasVoice(owner)) Diagnostics::Error::stop(" 指定したVOICEは存在しません。");
    const auto voices = Voices::Instance();
    const std::string sheet = sheetOf(owner, VoiceAssetType());
    const bool isThere = voices && voices->isLoadedVoiceAsset(sheet);
    if (isThere || voiceLoadHandle_.contains(owner) || !hasVoice(owner)) {
        if (over) over();
        return;
    }
    VoiceLoad& load = voiceLoadHandle_[owner];
    // The sheet's name is kept in the entry because release needs it later, when the owner is no
    // longer at hand.
    load.sheet = sheet;
    keepLoad<Unit>(load, loadSheet(owner, VoiceAssetType()), "VOICEの読み込みに失敗", {}, std::move(over));
}

void ScenarioPlayer::loadVoiceAsync(Hash id) { loadVoice(isNpc(id) ? id : ownerOr(id), nullptr); }

void ScenarioPlayer::removeVoice(Hash id) {
    const Hash owner = isNpc(id) ? id : ownerOr(id);
    const auto load = voiceLoadHandle_.find(owner);
    // Sheets that loadVoice left to others have no entry, so they stay loaded.
    if (load == voiceLoadHandle_.end()) return;
    // Must come before erase, which takes the sheet's name away with the entry.
    load->second.release();
    voiceLoadHandle_.erase(owner);
}

void ScenarioPlayer::VoiceLoad::release() {
    dispose();
    // The name is empty where an ordinary voice was asked for without a voice player; then there
    // is nothing to remove.
    if (const auto voices = Voices::Instance(); voices && !sheet.empty()) voices->removeVoiceAssetCueSheet(sheet);
}

const ScrArg* ScenarioPlayer::playVoice(const ScrArg& id, const ScrArg& voiceId) {
    const std::string name = id.Str().value_or("");
    const auto voices = Voices::Instance();
    // Scripts get the handle to pass to stopVoice, or -1 without a voice player.
    return ScrArg::ret(
        voices ? voices->playVoice(ownerNamed(hashName(name), name), VoiceAssetType(), voiceId.Str().value_or(""), -1)
               : -1);
}

// --- for scripts

void ScriptFunctions::bindSounds(Binder& binder, Player p) {
    using Sound::Player;
    binder.bindSA("requestBGM", [p](const ScrArg& music) {
        if (!Singleton<MusicTableAccessor>::Instance()->containsKeyHash(id(music)))
            return Diagnostics::Error::stop(" 指定したBGMは存在しません。:" + text(music));
        // Only noted here. loadBGM or unloadBGM, whichever comes next, takes the whole list and
        // leaves it empty.
        p->loadBGMList_.push_back(text(music));
    });
    binder.bindSA("loadBGM", [p] {
        const auto wanted = std::exchange(p->loadBGMList_, {});
        keepLoad(p->loadBGMDisp_, Player::loadBGM(wanted), "BGMの読み込みに失敗");
    });
    binder.bindSA("unloadBGM", [p] {
        const auto wanted = std::exchange(p->loadBGMList_, {});
        // After requestBGM("a") just "a" is unloaded; with nothing requested, the call without
        // names is made.
        wanted.empty() ? Player::unloadBGM() : Player::unloadBGM(wanted);
    });
    binder.bindSA("playBGM", [](const ScrArg& music) { Player::playBGM(text(music)); });
    binder.bindSA("stopBGM", [](const ScrArg& seconds) { Player::stopBGM(seconds.F()); });

    const auto playSE = [p](const ScrArg& effect, bool isLeftAlone) {
        const int handle = Player::playSE(text(effect));
        // Each effect is noted in the first list, and one to be left alone in the second as well,
        // so stopSE has to take a handle out of both.
        p->seHashList_.push_back(handle);
        if (isLeftAlone) p->seIgnoreHashList_.push_back(handle);
        return ScrArg::ret(handle);
    };
    binder.bindSA("playSE", [playSE](const ScrArg& effect) { return playSE(effect, false); });
    binder.bindSA("playSE",
                  [playSE](const ScrArg& effect, const ScrArg& ignore) { return playSE(effect, ignore.Bool()); });
    binder.bindSA("stopSE", [p](const ScrArg& handle) {
        std::erase(p->seHashList_, handle.I32());
        std::erase(p->seIgnoreHashList_, handle.I32());
        Player::stopSE(handle.I32());
    });
    binder.bindSA("stopAllSE", [p] {
        p->seHashList_.clear();
        Player::stopAllSE();
    });

    const auto ownerOf = [](const ScrArg& owner) {
        // NPCs are tested first, as voiceOwner doesn't ask their table and would look for an
        // actress.
        return isNpc(id(owner)) ? id(owner) : ownerNamed(id(owner), text(owner));
    };
    binder.bindSAE("loadVoice", [p, ownerOf](ScrArg owner) {
        // loadVoice calls ended at once if there is nothing to load, so the script isn't left
        // waiting in that case.
        return untilEnded([=](Ended ended) { p->loadVoice(ownerOf(owner), std::move(ended)); });
    });
    binder.bindSA("loadVoiceAsync", [p, ownerOf](const ScrArg& owner) { p->loadVoice(ownerOf(owner), nullptr); });
    binder.bindSA("removeVoice", [p](const ScrArg& owner) { p->removeVoice(id(owner)); });
    binder.bindSA("removeAllVoice", [p] {
        // The loads are dropped without release, since removeVoiceAssetAll takes the sheets away
        // in one go.
        for (auto& [owner, load] : p->voiceLoadHandle_) load = nullptr;
        p->voiceLoadHandle_.clear();
        if (const auto voices = Voices::Instance()) voices->removeVoiceAssetAll();
    });
    binder.bindSA("playVoice", [p](const ScrArg& owner, const ScrArg& voice) { return p->playVoice(owner, voice); });
    binder.bindSA("stopVoice", [](const ScrArg& handle) {
        if (const auto voices = Voices::Instance()) voices->stopVoice(handle.I32());
    });
    binder.bindSA("stopAllVoice", [] {
        if (const auto voices = Voices::Instance()) voices->stopVoiceAll();
    });
}

}
