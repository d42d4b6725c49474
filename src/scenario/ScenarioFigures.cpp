// The figures of a scene, by the handles that scripts give them.
#include "app/OptionParameters.h"
#include "avatar/AvatarBuilder.h"
#include "avatar/MirelAvatar.h"
#include "avatar/MirelAvatarProvider.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "core/containers/GameObjPool.h"
#include "core/time/AppTime.h"
#include "scenario/Loads.h"
#include "scenario/ScenarioPlayer.h"
#include "scenario/ScriptFunctions.h"
#include "scenario/stage/TheaterStage.h"
#include "scenario/view/EmotionAttitudeControl.h"
#include "scenario/view/MessageWindow.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/scenario/Out_EmotionTableAccessor.h"

namespace Scenario {

using base::Hash;
using Character::Avatar;
using Common::Avatar::MirelAvatarProvider;
using Diagnostics::Error;
using engine::nextFrame, engine::Routine, engine::Stream, engine::Unit;

// Where a motion or face starts if the script does not say.
constexpr float DefaultStart = MessageSetting::DefaultStart;

// --- made

void ScenarioPlayer::createAvatarAsync(Hash handle, Hash charaBaseId, Hash costumeId, Hash parentNodeId, Hash nodeId) {
    // The handle must have been declared before, by addAvatarAnimState or addAvatarAttachment,
    // because the figure is made inside that waiting entry.
    const auto* known = avatarModels_.find(handle);
    if (!known)
        return Error::stop(" addAvatarAnimStateが呼ばれる前にcreateAvatarが呼ばれました。addAvatarAnimStateでAnimState"
                           "を設定してください。");
    engine::Object* parent = findLeaf(parentNodeId);
    if (!parent) return Error::stop(" ノードIDは存在しません。");
    // A costume id of zero asks for the character's default costume.
    if (!costumeId.value) costumeId = Singleton<Chara_BaseTableAccessor>::Instance()->getDefaultCostume(charaBaseId);
    // A copy of the pointer, so the avatar stays alive here whatever happens to its entry in the
    // map.
    const auto avatar = *known;
    // A handle may be used again, so what it held before is released before the new figure is
    // made.
    avatar->release();
    // The load is kept in the avatar's own dispose, which is what createAvatar waits on.
    keepLoad(avatar->dispose, avatar->create(charaBaseId, costumeId, nodeId, parent, true, 1), "アバターの生成に失敗");
}

// The arguments come by value, because a coroutine may still run when its caller's own are gone.
Routine ScenarioPlayer::createAvatar(ScrArg handle, ScrArg charaBaseId, ScrArg costumeId, ScrArg node) {
    const Hash id = Util::convArgtoHash(handle), nodeId = Util::convArgtoHash(node);
    // A declared handle is in the map as well, so only one whose figure is already set up counts
    // as taken.
    if (const auto* known = avatarModels_.find(id); known && (*known)->IsSetuped())
        Error::stop(" " + std::to_string(id.value) +
                    "は既に登録済みです。handleIdを変更するか、別のhandleIdを指定してください。");
    // The one node serves twice, as the parent to hang the figure on and as the node id the avatar
    // keeps.
    createAvatarAsync(id, Util::convArgtoHash(charaBaseId), Util::convArgtoHash(costumeId), nodeId, nodeId);
    const auto* made = avatarModels_.find(id);
    if (!made) co_return;
    // destroyAvatar may erase the entry while the loop below waits, and this copy keeps the avatar
    // alive until then. The loop asks dispose once a frame and ends when it is empty.
    const auto avatar = *made;
    while (avatar->dispose) co_await nextFrame();
}

// Null for an unknown handle; unlike the declaring verbs, this makes no entry for it.
std::shared_ptr<Avatar> ScenarioPlayer::addAnimStateLoading(Hash handle) {
    auto avatar = getLinkedAvatarModels(handle);
    if (avatar) avatar->addAnimStateLoading();
    return avatar;
}

// --- driven

static MirelAvatarProvider* figureOf(const ScenarioPlayer& player, Hash handle) {
    // Null both for an unknown handle and for one that is declared but has no figure yet. The
    // pointer owns nothing, so the callers use it at once and do not keep it.
    const auto avatar = player.getLinkedAvatarModels(handle);
    return avatar ? avatar->provider() : nullptr;
}

// Returns whether there was a figure to play on.
bool ScenarioPlayer::playAvatarAnim(Hash handle, Hash state, float transDuration, float normalizedTime) {
    auto* figure = figureOf(*this, handle);
    if (!figure || !figure->Avatar()) return false;
    // A negative duration means no cross-fade, which is why playAnimAvatar passes -1. Zero still
    // goes the cross-fade way, unlike with the faces below.
    if (transDuration >= 0)
        figure->playAnimationCrossFade(state, transDuration, nullptr, normalizedTime);
    else
        figure->playAnimation(state, nullptr, normalizedTime);
    return true;
}

void ScenarioPlayer::playAvatarLipSync(Hash handle, const std::string& msg, bool isFullVoice, float speed) {
    auto* figure = figureOf(*this, handle);
    if (!figure) return;
    // The text goes through convTag first, and both kinds of lip sync get the result.
    const std::string words = MessageWindow::convTag(msg);
    const auto options = Singleton<Config::OptionParameters>::Instance();
    // The mouth follows the voice only if the line has one, voices are switched on and the volume
    // is above 0.1. At a volume of 0.05 it moves by the given speed instead, as for a line without
    // a voice.
    const bool isHeard = isFullVoice && options->IsEnableVoice.value() && options->VoiceVolume.value() > 0.1f;
    // One entry for each handle, made on first use, so the next line of the same figure takes the
    // place of the last. The stream is bound to the figure, which may go before the line ends.
    engine::track(lipsyncDisp_[handle],
                  (isHeard ? figure->playLipSync(words) : figure->playLipSyncProgress(words, speed)).bindTo(figure));
}

void ScenarioPlayer::setAvatarCheek(Hash handle, float rate) {
    if (auto* figure = figureOf(*this, handle)) figure->setsCheekColor(rate);
}

void ScenarioPlayer::setAvatarFace(Hash handle, const std::string& faceId, float transDuration, float normalizedTime) {
    auto* figure = figureOf(*this, handle);
    if (!figure) return;
    // Only a positive duration blends. setAvatarFace passes 0 and so changes the face at once.
    if (transDuration > 0)
        figure->playAnimCrossFadeFace(faceId, transDuration, normalizedTime);
    else
        figure->playAnimFace(faceId, normalizedTime);
}

void ScenarioPlayer::stopAvatarFace(Hash handle, float transDuration) {
    auto* figure = figureOf(*this, handle);
    if (!figure) return;
    // The same rule as in setAvatarFace: zero or less stops without a blend.
    if (transDuration > 0)
        figure->stopAnimCrossFadeFace(transDuration);
    else
        figure->stopAnimFace();
}

void ScenarioPlayer::setAllAvatarPhysics(bool isEnabled) {
    if (!request_) return;
    // A linked player acts on the figures of its parent and not on its own.
    const ScenarioPlayer* owner = linkedParent() ? linkedParent() : this;
    // A figure that is declared but not yet built has no AvatarBuilder and is passed over.
    for (auto& [id, avatar] : owner->avatarModels_)
        if (avatar->AvatarBuilder) avatar->AvatarBuilder->setSpringManagerActive(isEnabled);
}

// --- marks above heads

void ScenarioPlayer::playAvatarEmotion(const ScrArg& handle, const ScrArg& emotion) {
    playAvatarEmotion(Util::convArgtoHash(handle), Util::convArgtoHash(emotion));
}

void ScenarioPlayer::playAvatarEmotion(Hash handle, Hash emotion) {
    const auto* figure = figureOf(*this, handle);
    // Without a figure, or without this node on it, there is no mark and no report.
    const engine::Object* front = figure ? figure->getNodeObject("acs_front") : nullptr;
    // The mark hangs beside the node, under the same parent, not on the node itself.
    if (front) emotion_.play(emotion, front->transform()->parent(), theater_.stage);
}

// Makes one pool for each requested emotion, with its marks under parent. The stream ends when
// every load has ended, whether it succeeded or failed.
Stream<Unit> ScenarioPlayer::Emotion::createPool(engine::Transform* parent) {
    // The pools of an earlier load are dropped first, so only what requestList names now can be
    // played afterwards.
    poolList_ = {};
    std::vector<Stream<Unit>> loads;
    for (const Hash id : requestList) {
        const std::string name = Singleton<Out_EmotionTableAccessor>::Instance()->getFileName(id);
        // The parent is held by an engine reference, because the load may finish after the
        // transform is gone.
        auto load = loadAsset<engine::Object>(name).flatMap([this, id, parent = engine::Ref<engine::Transform>(parent)](
                                                                const engine::Ref<engine::Object>& source) {
            auto pool = std::make_shared<Pool>();
            // Entered before its marks are made, so that destroy also reaches a pool that is still
            // being filled.
            poolList_.set(id, pool);
            // Weak also because the pool holds the marks and each mark holds this callback: a
            // shared pointer here would close the circle, and neither would ever be freed.
            const auto comesBack = [weak = std::weak_ptr(pool)](Common::EffectBody* mark) { // which may outlive it
                // The cast holds because this pool hands out nothing but EmotionAttitudeControl.
                if (const auto owner = weak.lock()) owner->free(static_cast<EmotionAttitudeControl*>(mark), false);
            };
            return pool
                ->setupAsync(CAP, source, parent, [comesBack](EmotionAttitudeControl& mark) { mark.setup(comesBack); })
                .asUnit();
        });
        loads.push_back(load.catchError([](std::exception_ptr error) { // the others are made all the same
            reportFailure("エモーションの生成に失敗", error);
            return Stream<Unit>::value({});
        }));
    }
    return engine::whenAll(loads).asUnit();
}

void ScenarioPlayer::Emotion::play(Hash id, engine::Transform* parent, PageCommon::TheaterStage* stage) {
    const auto* pool = poolList_.find(id);
    // No mark if the emotion was not loaded, if there is no parent, or if the pool has none to
    // give.
    EmotionAttitudeControl* mark = pool && parent ? (*pool)->alloc() : nullptr;
    if (!mark) return;
    // The mark may have hung above another head before, so it is reset, and its parent, layer and
    // stage are all set anew before it plays.
    mark->reset();
    mark->Parent(parent);
    // Taken from the parent, since the mark was made under the stage and may carry another layer.
    mark->object()->setLayerOfBranch(parent->object()->layer());
    mark->setupStage(stage);
    mark->playOneShot();
}

void ScenarioPlayer::Emotion::lateUpdate() {
    // The marks get their time from here, so without this call they stand still. A place in the
    // pool's array may be empty.
    for (auto& [id, pool] : poolList_)
        for (const auto& mark : pool->Array())
            if (mark) mark->update(Common::AppTime::DeltaTime());
}

void ScenarioPlayer::Emotion::destroy() {
    // First, because the load it holds is the one that writes into poolList_.
    disp = nullptr;
    requestList.clear();
    // The list is already empty while the pools are cleared, so nothing called meanwhile can
    // change the map that is being walked.
    for (auto& [id, pool] : std::exchange(poolList_, {})) pool->clear();
}

// --- for scripts

void ScriptFunctions::bindFigures(Binder& binder, Player p) {
    // Whoever a scene speaks of before she is made gets an empty handle.
    const auto declared = [p](const ScrArg& handle) {
        // Linked figures are asked first, so a handle found there gets no second entry; a new one
        // goes into this player's own map.
        auto avatar = p->getLinkedAvatarModels(id(handle));
        if (!avatar) p->avatarModels_.set(id(handle), avatar = std::make_shared<Avatar>());
        return avatar;
    };
    // Has to come before the figure is made, since createAvatar turns away a handle that has no
    // entry.
    binder.bindSA("addAvatarAnimState", [declared](const ScrArg& handle, const ScrArg& state) {
        declared(handle)->addAnimState(text(state));
    });
    binder.bindSA("addAvatarAttachment", [declared](const ScrArg& handle, const ScrArg& attachment) {
        declared(handle)->addAttachmentList(id(attachment));
    });
    binder.bindSA("addAnimStateLoading", [p](const ScrArg& handle) { p->addAnimStateLoading(id(handle)); });
    binder.bindSAE("createAvatar", [p](ScrArg handle, ScrArg chara, ScrArg costume, ScrArg node) {
        return p->createAvatar(handle, chara, costume, node);
    });
    // Starts the same work as createAvatar, but the script goes on without waiting for it.
    binder.bindSA("createAvatarAsync",
                  [p](const ScrArg& handle, const ScrArg& chara, const ScrArg& costume, const ScrArg& node) {
                      p->createAvatarAsync(id(handle), id(chara), StrId::cnv(costume.Str()), id(node), id(node));
                  });
    binder.bindSA("destroyAvatar", [p](const ScrArg& handle) {
        // Looks only among this player's own figures, so one found only through a link is reported
        // as missing.
        const auto* known = p->avatarModels_.find(id(handle));
        if (!known)
            return Error::stop(" 存在しないhandleIdのモデルを破棄しようとしました。 : " +
                               std::to_string(id(handle).value));
        // Keeps the avatar alive past the erase, so that destroy can still run on it. By then the
        // handle is already free.
        const auto avatar = *known;
        p->avatarModels_.erase(id(handle));
        avatar->destroy();
    });

    // Only of this scene's own figures; others are reported.
    using Drive = std::function<void(MirelAvatarProvider & figure)>;
    const auto own = [p](const ScrArg& handle, const Drive& drive) {
        const auto* known = p->avatarModels_.find(id(handle));
        if (!known) return Error::stop(" " + text(handle) + "が見つかりません。");
        // A handle that is declared but has no figure yet is passed over without a report.
        if (auto* figure = (*known)->provider()) drive(*figure);
    };
    binder.bindSA("setAvatarAmbientColor", [own](const ScrArg& handle, const ScrArg& color) {
        // Capturing by reference is enough, because own calls the function before it returns.
        own(handle, [&](auto& figure) { figure.setPresetAmbientColor(text(color)); });
    });
    binder.bindSA("setupAvatarNobi", [own](const ScrArg& handle) {
        own(handle, [](auto& figure) {
            // The figure may be there before its Avatar is.
            if (figure.Avatar()) figure.Avatar()->setupNobiParam();
        });
    });
    binder.bindSA("setAvatarNobiPower", [own](const ScrArg& handle, const ScrArg& power) {
        own(handle, [&](auto& figure) {
            if (figure.Avatar()) figure.Avatar()->setNobiPower(power.F());
        });
    });
    binder.bindSA("beginAvatarStealthFade", [own](const ScrArg& handle, const ScrArg& hides, const ScrArg& seconds) {
        own(handle, [&](auto& figure) { figure.beginStealthFade(hides.Bool(), seconds.F()); });
    });
    binder.bindSA("stopAvatarStealthFade",
                  [own](const ScrArg& handle) { own(handle, [](auto& figure) { figure.stopStealthFade(); }); });

    // Motions and faces.
    binder.bindSA("playAnimAvatar", [p](const ScrArg& handle, const ScrArg& state) {
        // The -1 chooses the plain change without a cross-fade.
        p->playAvatarAnim(id(handle), id(state), -1, DefaultStart);
    });
    binder.bindSA("playAnimAvatar", [p](const ScrArg& handle, const ScrArg& state, const ScrArg& begin) {
        p->playAvatarAnim(id(handle), id(state), -1, begin.F());
    });
    // A transition of 0 is still handed on as a cross-fade; only a negative one falls back to the
    // plain change.
    binder.bindSA("playAnimAvatarCrossFade", [p](const ScrArg& handle, const ScrArg& state, const ScrArg& transition) {
        p->playAvatarAnim(id(handle), id(state), transition.F(), DefaultStart);
    });
    binder.bindSA("playAnimAvatarCrossFade",
                  [p](const ScrArg& handle, const ScrArg& state, const ScrArg& transition, const ScrArg& begin) {
                      p->playAvatarAnim(id(handle), id(state), transition.F(), begin.F());
                  });
    binder.bindSA("setAvatarFace", [p](const ScrArg& handle, const ScrArg& face) {
        p->setAvatarFace(id(handle), text(face), 0, DefaultStart);
    });
    binder.bindSA("setAvatarFace", [p](const ScrArg& handle, const ScrArg& face, const ScrArg& begin) {
        p->setAvatarFace(id(handle), text(face), 0, begin.F());
    });
    // Here a transition of 0 changes the face at once, as setAvatarFace does.
    binder.bindSA("setAvatarFaceCrossFade", [p](const ScrArg& handle, const ScrArg& face, const ScrArg& transition) {
        p->setAvatarFace(id(handle), text(face), transition.F(), DefaultStart);
    });
    binder.bindSA("setAvatarFaceCrossFade",
                  [p](const ScrArg& handle, const ScrArg& face, const ScrArg& transition, const ScrArg& begin) {
                      p->setAvatarFace(id(handle), text(face), transition.F(), begin.F());
                  });
    binder.bindSA("stopAvatarFace", [p](const ScrArg& handle) { p->stopAvatarFace(id(handle), 0); });
    binder.bindSA("stopAvatarFaceCrossFade", [p](const ScrArg& handle, const ScrArg& transition) {
        p->stopAvatarFace(id(handle), transition.F());
    });
    binder.bindSA("setAvatarCheek",
                  [p](const ScrArg& handle, const ScrArg& rate) { p->setAvatarCheek(id(handle), rate.F()); });
    // Passes false for a full voice, so the mouth moves by the given speed whatever the voice
    // options are.
    binder.bindSA("playAvatarLipSync", [p](const ScrArg& handle, const ScrArg& message, const ScrArg& speed) {
        p->playAvatarLipSync(id(handle), text(message), false, speed.F());
    });

    // Emotions.
    binder.bindSA("requestAvatarEmotion", [p](const ScrArg& emotion) {
        auto& wanted = p->emotion_.requestList;
        // Each emotion is kept once, because createPool makes a pool for every entry. The request
        // alone loads nothing.
        if (std::find(wanted.begin(), wanted.end(), id(emotion)) == wanted.end()) wanted.push_back(id(emotion));
    });
    // Loads what has been requested up to now; an emotion asked for later needs another load.
    // Without a stage there is no parent for the marks, and nothing is loaded.
    const auto loadEmotions = [p](Ended ended) {
        if (!p->theater_.stage) return;
        keepLoad<Unit>(p->emotion_.disp, p->emotion_.createPool(p->theater_.stage->transform()),
                       "エモーションの生成に失敗", {}, std::move(ended));
    };
    binder.bindSAE("loadAvatarEmotion", [loadEmotions] { return untilEnded(loadEmotions); });
    binder.bindSA("loadAvatarEmotionAsync", [loadEmotions] { loadEmotions(nullptr); });
    binder.bindSA("playAvatarEmotion",
                  [p](const ScrArg& handle, const ScrArg& emotion) { p->playAvatarEmotion(handle, emotion); });

    // Switches.
    binder.bindSA("setAvatarPhysics", [p](const ScrArg& handle, const ScrArg& enabled) {
        // Asks the linked figures as well, unlike the calls that go through own.
        const auto avatar = p->getLinkedAvatarModels(id(handle));
        if (!avatar) return Error::stop(" " + text(handle) + "が見つかりません。");
        if (avatar->AvatarBuilder) avatar->AvatarBuilder->setSpringManagerActive(enabled.Bool());
    });
    binder.bindSA("setAvatarActive", [p](const ScrArg& handle, const ScrArg& active) {
        const auto avatar = p->getLinkedAvatarModels(id(handle));
        // An unknown handle or a figure not yet built is ignored here, where setAvatarPhysics
        // reports the unknown one.
        if (avatar && avatar->AvatarBuilder) avatar->AvatarBuilder->setVisible(active.Bool(), true, true);
    });
    binder.bindSA("setAvatarShadowEnable", [p](const ScrArg& handle, const ScrArg& enabled) {
        if (auto* figure = figureOf(*p, id(handle))) figure->setAvatarShadowEnable(enabled.Bool());
    });
    binder.bindSA("setAvatarEnableWink", [p](const ScrArg& handle, const ScrArg& enabled) {
        if (auto* figure = figureOf(*p, id(handle))) figure->EnableWink(enabled.Bool());
    });
    binder.bindSA("setAvatarAttribute", [p](const ScrArg& handle, const ScrArg& attribute, const ScrArg& enabled) {
        const auto avatar = p->getLinkedAvatarModels(id(handle));
        // Only the exact word "noskip" names an attribute; any other is passed on as None.
        if (avatar) avatar->setAttribute(text(attribute) == "noskip" ? Avatar::NoSkip : Avatar::None, enabled.Bool());
    });
}

}
