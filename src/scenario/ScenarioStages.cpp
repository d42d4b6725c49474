// Staged cut-ins and captions, chats, novels and television.
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/drawing/Camera.h"
#include "scenario/Loads.h"
#include "scenario/ScenarioPlayer.h"
#include "scenario/ScriptFunctions.h"
#include "scenario/view/Chat.h"
#include "scenario/view/EffectiveStage.h"
#include "scenario/view/EffectiveText.h"
#include "scenario/view/EffectiveTitle.h"
#include "scenario/view/Novel.h"
#include "scenario/view/TVShow.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"

namespace Scenario {

using base::Hash, base::hashName;
using Diagnostics::Error;
using engine::nextFrame, engine::Routine;
using TextBase = TextSystem::Base;

// --- cut-ins

void ScenarioPlayer::createEffectiveStageAsync(const ScrArg& handle, const ScrArg& templateName, const ScrArg& node,
                                               const ScrArg& cameraNode) {
    // The camera's node has to exist when the script calls this, though the stage itself is made
    // later. A missing node, or one without a ScenarioNode, is reported, and nothing is created.
    engine::Object* found = findNode(Util::convArgtoHash(cameraNode));
    if (!found) return Error::stop("createEffectiveStageAsync " + cameraNode.Str().value_or("") + "が見つかりません。");
    engine::Ref<PageCommon::ScenarioNode> lens = found->get<PageCommon::ScenarioNode>();
    if (!lens) return Error::stop("createEffectiveStageAsync ScenarioNodeが取得できません。");
    createObjectBase({.handle = Util::convArgtoHash(handle),
                      .templateName = templateName.Str().value_or(""),
                      .node = Util::convArgtoHash(node),
                      .type = ObjType::EStage,
                      .created = [self = engine::Ref<ScenarioPlayer>(this), lens](engine::Object& made) {
                          // Runs once the object has been made, perhaps many frames later, hence
                          // the captured references. Only now is the camera looked for below the
                          // leaf of the node's chain, so a chain that changed in between counts as
                          // it is now.
                          auto* stage = made.get<EffectiveStage>();
                          if (!stage) return Error::stop("createEffectiveStageAsync EffectiveStageを取得できません。");
                          stage->setup(lens->Leaf().object()->getInChildren<engine::Camera>(true), lens,
                                       [self] { return self && self->takeClick(); });
                      }});
}

// Reports what is missing itself, so callers just skip their work on null. A handle of a linked
// parent is found too.
static EffectiveStage* stageOf(const ScenarioPlayer& player, const ScrArg& handle) {
    const auto known = player.getLinkedOtherModels(Util::convArgtoHash(handle));
    if (!known) {
        Error::stop(" " + handle.Str().value_or("") + "が見つかりません。");
        return nullptr;
    }
    // A known handle can be without its object; that is reported like a missing component.
    auto* stage = known->Obj ? known->Obj->get<EffectiveStage>() : nullptr;
    if (!stage) Error::stop(" EffectiveStageを取得できません。");
    return stage;
}

static Routine playStage(engine::Ref<EffectiveStage> stage) {
    if (!stage) co_return;
    // The stage holds the handle of its own animation. The wait below ends with the animation or
    // with the stage, whichever goes first.
    keepLoad(stage->AnimHandle, stage->play(), "オブジェクトの生成に失敗");
    while (stage && stage->AnimHandle) co_await nextFrame();
}

// --- texts

static const char* noText = " TextSystemを取得できません。";

static void bindTexts(ScriptFunctions::Binder& binder, ScriptFunctions::Player p) {
    const auto id = Util::convArgtoHash;
    // Looks up the text system, reports if there is none and otherwise runs act on it, which
    // spares the commands below the same test. act runs before with returns, so it may capture by
    // reference.
    const auto with = [p, id](const ScrArg& handle, const std::function<void(TextBase&)>& act) {
        auto* system = p->getLinkedComponent<TextBase>(id(handle));
        if (!system) return Error::stop(noText);
        act(*system);
    };
    binder.bindSA("setTextSystemVisible", [with](const ScrArg& handle, const ScrArg& shown) {
        with(handle, [&](TextBase& system) { shown.Bool() ? system.show() : system.hide(); });
    });
    binder.bindSA("clearTextSystemMsg",
                  [with](const ScrArg& handle) { with(handle, [](TextBase& system) { system.clear(); }); });
    binder.bindSA("isPlayingTextSystemMsg", [with](const ScrArg& handle) {
        // Stays false where there is no such system, so a script that polls until the text has
        // finished isn't caught in a loop.
        bool isPlaying = false;
        with(handle, [&](TextBase& system) { isPlaying = system.isVisAnim(); });
        return ScrArg::ret(isPlaying);
    });
    binder.bindSA("playTextSystemBodyEffect", [with](const ScrArg& handle, const ScrArg& flag) {
        with(handle, [&](TextBase& system) { system.playBodyEffect(flag.Bool()); });
    });
    binder.bindSA("playTextSystemElemEffect", [with](const ScrArg& handle, const ScrArg& flag) {
        with(handle, [&](TextBase& system) { system.playElemEffect(flag.Bool()); });
    });
}

void ScriptFunctions::bindStages(Binder& binder, Player p) {
    binder.bindSA("createEffectiveStageAsync",
                  [p](const ScrArg& handle, const ScrArg& name, const ScrArg& node, const ScrArg& camera) {
                      p->createEffectiveStageAsync(handle, name, node, camera);
                  });
    binder.bindSA("addAnimEffectiveStage", [p](const ScrArg& handle, const ScrArg& actor, const ScrArg& state) {
        if (auto* stage = stageOf(*p, handle)) stage->addAnim(actor.I32(), text(state));
    });
    binder.bindSA("clearAnimEffectiveStage", [p](const ScrArg& handle, const ScrArg& actor) {
        if (auto* stage = stageOf(*p, handle)) stage->clearAnim(actor.I32());
    });
    // Avatars and actresses are filled side by side, so the same index means the same actor in
    // both. One actor who can't be found stops the whole call before anything is loaded.
    const auto setActors = [p](const ScrArg& handle, std::initializer_list<const ScrArg*> actors) {
        auto* stage = stageOf(*p, handle);
        if (!stage) return;
        EffectiveStage::Avatars avatars;
        std::vector<Hash> actresses;
        std::string key = text(handle);
        for (const ScrArg* actor : actors) {
            // The load is kept under handle and actors together: "cut" with "a" and "b" gives
            // "cutab". Another cast on the same stage thus has a load of its own, while the same
            // cast uses the same place again.
            key += text(*actor);
            avatars.push_back(p->getLinkedAvatarModels(id(*actor)));
            if (!avatars.back()) return Error::stop(" " + text(*actor) + "が見つかりません。");
            actresses.push_back(
                Singleton<Chara_BaseTableAccessor>::Instance()->getExActressId(avatars.back()->CharaBaseId));
        }
        keepLoad(p->texLoadHandle_[hashName(key)], stage->setActor(avatars, actresses), "オブジェクトの生成に失敗");
    };
    binder.bindSA("setActorEffectiveStageAsync",
                  [setActors](const ScrArg& handle, const ScrArg& actor) { setActors(handle, {&actor}); });
    binder.bindSA("setDuoActorEffectiveStageAsync",
                  [setActors](const ScrArg& handle, const ScrArg& actor0, const ScrArg& actor1) {
                      setActors(handle, {&actor0, &actor1});
                  });
    // Here the script waits for the animation. The stage is looked up at the call, and null makes
    // playStage end at once.
    binder.bindSAE("playEffectiveStage", [p](ScrArg handle) { return playStage(stageOf(*p, handle)); });

    binder.bindSA("createEffectiveTitleAsync", [p](const ScrArg& handle, const ScrArg& name, const ScrArg& node) {
        p->createObjectBase({.handle = id(handle),
                             .templateName = text(name),
                             .node = id(node),
                             .type = ScenarioPlayer::ObjType::ETitle});
    });
    binder.bindSA("playEffectiveTitle", [p](const ScrArg& handle, const ScrArg& message, const ScrArg& seconds) {
        auto* title = p->getLinkedComponent<EffectiveTitle>(id(handle));
        if (!title) return Error::stop(" EffectiveTitleを取得できません。");
        // Unlike playEffectiveStage this doesn't hold the script; the title keeps the handle of
        // its running animation.
        keepLoad(title->AnimHandle, title->play(text(message), seconds.F()), "オブジェクトの生成に失敗");
    });

    // Chats and novels.
    binder.bindSA("createTextSystemChatAcync",
                  [p](const ScrArg& handle, const ScrArg& name, const ScrArg& user, const ScrArg& partner,
                      const ScrArg& most, const ScrArg& unique, const ScrArg& node) {
                      // Arguments are turned into plain values now, as the lambda runs when the
                      // object has been made and the script's arguments can't be relied on then.
                      const auto setup = [p, user = id(user), partner = id(partner), most = most.I32(),
                                          isUnique = unique.Bool()](engine::Object& made) {
                          auto* chat = made.get<TextSystem::Chat>();
                          if (!chat) return Error::stop("createTextSystemChatAcync TextSystem");
                          chat->setup(p->TexManager(), user, partner, most, isUnique);
                      };
                      p->createObjectBase({.handle = id(handle),
                                           .templateName = text(name),
                                           .node = id(node),
                                           .type = ScenarioPlayer::ObjType::MsgSystem,
                                           .created = setup});
                  });
    binder.bindSA("createTextSystemNovelAcync", [p](const ScrArg& handle, const ScrArg& name, const ScrArg& node) {
        p->createObjectBase({.handle = id(handle),
                             .templateName = text(name),
                             .node = id(node),
                             .type = ScenarioPlayer::ObjType::MsgSystem});
    });

    using Add = std::function<void(TextBase & system, const MessageSetting& line)>;
    // Common to messages and stamps: gives the system the current line settings before adding, so
    // that they are in place for the new entry. The system is returned for waitForText to wait on;
    // null, already reported, makes that end at once.
    const auto addTo = [p](const ScrArg& handle, const Add& add) -> TextBase* {
        auto* system = p->getLinkedComponent<TextBase>(id(handle));
        if (!system) {
            Error::stop(noText);
            return nullptr;
        }
        system->setMessageSetting(*p->messageSetting_);
        add(*system, *p->messageSetting_);
        return system;
    };
    const auto addMsg = [p, addTo](const ScrArg& handle, const ScrArg& message) {
        return addTo(handle, [&](TextBase& system, const MessageSetting& line) {
            // The order matters: convMsg changes the words in place, and shownText works on its
            // result. convMessage is applied just to what the system gets, while the log has the
            // text from before it.
            std::string words = text(message);
            EffectiveText::convMsg(words);
            words = p->shownText(words, line);
            system.addMsg(line.msgSetting.tellerId, Util::convMessage(words));
            if (!line.isRecordLog) return;
            // A copy, because the log names the teller by handle name while the settings in use
            // for the scene must stay as they are.
            WindowSetting logged = line.msgSetting;
            logged.tellerType = WindowSetting::TellerType::HandleName;
            p->addLog(words + "\\@", logged, true);
        });
    };
    const auto addStamp = [addTo](const ScrArg& handle, const ScrArg& stamp, const ScrArg& width,
                                  const ScrArg& height) {
        return addTo(handle, [&](TextBase& system, const MessageSetting& line) {
            system.addStamp(line.msgSetting.tellerId, text(stamp), {width.F(), height.F()});
        });
    };
    binder.bindSA("addTextSystemMsg",
                  [addMsg](const ScrArg& handle, const ScrArg& message) { addMsg(handle, message); });
    binder.bindSAE("addTextSystemMsgWithWait", [p, addMsg](ScrArg handle, ScrArg message) {
        // Without the third argument the text isn't waited for: waitForText ends its animation at
        // once and then waits for the reader.
        return waitForText(p, addMsg(handle, message), false);
    });
    binder.bindSAE("addTextSystemMsgWithWait", [p, addMsg](ScrArg handle, ScrArg message, ScrArg isWaiting) {
        // True lets the text appear at its own pace before the reader's turn begins.
        return waitForText(p, addMsg(handle, message), isWaiting.Bool());
    });
    binder.bindSA("addTextSystemStamp", [addStamp](const ScrArg& handle, const ScrArg& stamp, const ScrArg& width,
                                                   const ScrArg& height) { addStamp(handle, stamp, width, height); });
    binder.bindSAE("addTextSystemStampWithWait",
                   [p, addStamp](ScrArg handle, ScrArg stamp, ScrArg width, ScrArg height) {
                       // Stamps follow the same rule as messages, but addStamp writes nothing to
                       // the log.
                       return waitForText(p, addStamp(handle, stamp, width, height), false);
                   });
    binder.bindSAE("addTextSystemStampWithWait",
                   [p, addStamp](ScrArg handle, ScrArg stamp, ScrArg width, ScrArg height, ScrArg isWaiting) {
                       return waitForText(p, addStamp(handle, stamp, width, height), isWaiting.Bool());
                   });
    binder.bindSA("setTextSystemInputEnabled", [p](const ScrArg& handle, const ScrArg& enabled) {
        auto* system = p->getLinkedComponent<TextBase>(id(handle));
        if (!system) return Error::stop(noText);
        system->setInputEnabled(enabled.Bool());
        // The system's checker is entered under its handle whether input is switched on or off, in
        // the same map as the layout's collider.
        p->inputChecker_.map_.set(id(handle), system->InsideChecker());
    });
    binder.bindSA("setTextSystemBGTexture", [p](const ScrArg& handle, const ScrArg& picture) {
        auto* system = p->getLinkedComponent<TextBase>(id(handle));
        if (!system) return Error::stop(noText);
        // Kept under the handle's own hash, so another picture for the same system goes to the
        // same place.
        keepLoad(p->texLoadHandle_[id(handle)], system->setBGTexture(id(picture)), "イメージの読み込みに失敗");
    });
    bindTexts(binder, p);

    // Television.
    binder.bindSA("createTVShowAcync", [p](const ScrArg& handle, const ScrArg& name, const ScrArg& node) {
        p->createObjectBase({.handle = id(handle),
                             .templateName = text(name),
                             .node = id(node),
                             .type = ScenarioPlayer::ObjType::TVShow});
    });
    // Reports a missing show and returns null, which the two commands below take as nothing to do.
    const auto show = [p](const ScrArg& handle) {
        auto* found = p->getLinkedComponent<TVShow>(id(handle));
        if (!found) Error::stop(" TVShowを取得できません。");
        return found;
    };
    binder.bindSA("setTVShowMessage", [show](const ScrArg& handle, const ScrArg& index, const ScrArg& message) {
        if (auto* found = show(handle)) found->setTelop(index.I32(), text(message));
    });
    binder.bindSA("setTVShowVisible", [show](const ScrArg& handle, const ScrArg& enabled) {
        if (auto* found = show(handle)) enabled.Bool() ? found->show() : found->hide();
    });
}

// Until the line has appeared, if that is wanted, and the reader goes on.
Routine ScriptFunctions::waitForText(Player p, engine::Ref<TextBase> system, bool isWaiting) {
    // Null comes from addTo, which has reported it already.
    if (!system) co_return;
    while (isWaiting && system && system->isVisAnim()) co_await nextFrame();
    if (isWaiting) p->takeClick(); // that which has finished it doesn't turn the page, too
    if (!system) co_return;
    // Ends an animation that is still running when nobody wanted to wait for it; after the loop
    // above it has run out already.
    system->endVisAnim();
    // The text is complete by now, so isReady needs no test. The system can be destroyed during
    // the wait, which is why show and progress test their reference first.
    co_await p->waitForReader({.isReady = [] { return true; },
                               .show =
                                   [system](bool isShown, bool isAuto) {
                                       if (system) system->showProgress(isShown, isAuto);
                                   },
                               .progress =
                                   [system](float rate) {
                                       if (system) system->rateProgress(rate);
                                   }});
    // Clears what showProgress and rateProgress left, unless the system has gone in the meantime.
    if (system) system->resetProgress();
}

}
