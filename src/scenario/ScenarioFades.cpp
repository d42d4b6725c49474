// What comes and goes by degrees: the layout's faders, figures and objects.
#include "app/Configs.h"
#include "avatar/MirelAvatarProvider.h"
#include "base/Text.h"
#include "core/time/TimerStatics.h"
#include "engine/drawing/Renderer.h"
#include "engine/widgets/Canvas.h"
#include "scenario/Loads.h"
#include "scenario/ScenarioPlayer.h"
#include "scenario/ScriptFunctions.h"
#include "scenario/view/EffectCtrl.h"
#include "scenario/view/MirelLayoutComponents.h"
#include "ui/covers/UniversalFader.h"

namespace Scenario {

using base::Hash, base::hashName;
using Common::UniversalFader::UniversalFadeCtrl, Common::UniversalFader::UniversalFader;
using Diagnostics::Error;
using engine::clamp01, engine::nextFrame, engine::Routine, engine::Unit;

// --- faders of the layout

static UniversalFader* faderOf(const ScenarioPlayer& player, Hash name) {
    // Null without a layouter as well as for an unknown name. Callers that want to stay silent
    // before there is a layout therefore test Layouter() first.
    const auto* found = player.Layouter() ? player.Layouter()->FadeMap().find(name) : nullptr;
    return found ? found->get() : nullptr;
}

// A picture that flashes between two levels, there and back or not.
struct Flash {
    // Tested on every step, because the control may go while the flash is still playing; the flash
    // then ends.
    engine::Ref<UniversalFadeCtrl> control;
    NodeActions::Ease ease;
    // The length of one way, not of the whole flash: sFadePlay halves the time when the picture
    // goes there and back. src and des say how much is covered, from 0 to 1.
    float sec, src, des;
    bool isPingPong, isLoop;
    // Time since the present way began. With isForward it is the state that step carries from one
    // call to the next.
    float t = 0;
    bool isForward = true;

    // Moves the flash on by one tick, writes the level and returns true once it is over. From 0 to
    // 1 and back in 2 seconds, sec is 1: the first second rises to 1, isForward flips, and the
    // next second falls to 0 and ends it.
    bool step(NTFunc::Status status) {
        if (!control) return true;
        t += Timer::Statics::fixedDeltaT(2, false);
        // Without a positive length the way counts as finished at once, which also avoids dividing
        // by zero.
        const float share = sec > 0 ? clamp01(t / sec) : 1;
        bool isOver = status != NTFunc::Status::Play;
        // The way back runs the same curve mirrored: a quarter of the way in, the level is 0.75.
        const float level = isForward ? share : 1 - share;
        if (share >= 1) {
            // A loop never ends by itself. A single way ends at its first finish, there and back
            // only at the finish of the way back, so this has to be asked before isForward is
            // flipped.
            isOver = isOver || (!isLoop && (!isPingPong || !isForward));
            if (isPingPong) isForward = !isForward;
            // What ran past the end is dropped. A loop that does not go back starts again from
            // src.
            t = 0;
        }
        // Once over, the picture rests exactly on its end level, even if it was stopped halfway:
        // des for a single way, src for there and back. The clamp holds curves that swing past
        // their ends.
        const float covered = clamp01(!isOver ? ease(src, des, level) : isPingPong ? src : des);
        // The cutoff runs the other way round: a quarter covered means a cutoff of 0.75.
        control->setCutoff(1 - covered);
        // Drawing is switched off only at the end and only if nothing is covered. During play it
        // stays on, even at level 0.
        control->setDrawEnabled(!isOver || covered > 0);
        return isOver;
    }
};

void ScriptFunctions::bindFaders(Binder& binder, Player p) {
    binder.bindSA("sFadeSetting", [p](const ScrArg& name, const ScrArg& setting) {
        if (!p->Layouter()) return;
        UniversalFader* fader = faderOf(*p, id(name));
        if (!fader || !fader->Ctrl()) return Error::stop(" 指定したFaderは存在しません。 : " + text(name));
        // The load is held under the fader's name, so setting the same fader again uses the same
        // entry.
        keepLoad(p->texLoadHandle_[hashName(text(name))], fader->Ctrl()->setup(id(setting).value),
                 "フェードの設定に失敗");
    });

    // Shared by all the sFade verbs that let the fader itself do the work. The waiting ones hand
    // over an Ended to be told of the end, the Async ones null.
    const auto fade = [p](const ScrArg& name, float level, const ScrArg& seconds, Ended ended) {
        if (!p->Layouter()) return;
        UniversalFader* fader = faderOf(*p, id(name));
        if (!fader) return Error::stop(" 指定したFaderは存在しません。");
        // sFadePlay switches the fader off, so it has to be switched on again before it can play.
        fader->setEnabled(true);
        fader->play(level, seconds.F(), std::move(ended), false, false);
    };
    binder.bindSAE("sFadeWithLevel", [fade](ScrArg name, ScrArg level, ScrArg seconds) {
        return untilEnded([=](Ended ended) { fade(name, level.F(), seconds, std::move(ended)); });
    });
    binder.bindSA("sFadeWithLevelAsync", [fade](const ScrArg& name, const ScrArg& level, const ScrArg& seconds) {
        fade(name, level.F(), seconds, nullptr);
    });
    // Fading in plays to level 0 and fading out to level 1. Each verb is bound twice, once to wait
    // and once with "Async" added to its name.
    for (const auto& [verb, level] : {std::pair("sFadeIn", 0.f), std::pair("sFadeOut", 1.f)}) {
        binder.bindSAE(verb, [fade, level](ScrArg name, ScrArg seconds) {
            return untilEnded([=](Ended ended) { fade(name, level, seconds, std::move(ended)); });
        });
        binder.bindSA(verb + std::string("Async"), [fade, level](const ScrArg& name, const ScrArg& seconds) {
            fade(name, level, seconds, nullptr);
        });
    }

    binder.bindSA("sFadePlay", [p](const ScrArg& name, const ScrArg& seconds, const ScrArg& src, const ScrArg& des,
                                   const ScrArg& easeType, const ScrArg& isPingPong, const ScrArg& isLoop,
                                   const ScrArg& red, const ScrArg& green, const ScrArg& blue) {
        const Hash of = hashName(text(name));
        UniversalFader* fader = faderOf(*p, of);
        if (!fader || !fader->Ctrl()) return Error::warn(" 指定したfaderNanmeが見つかりません。 :" + text(name));
        // An unknown curve ends the call quietly, before anything about the fader has been
        // changed.
        const NodeActions::Ease* ease = NodeActions::findEase(text(easeType));
        if (!ease) return;
        // From here on Flash writes to the control directly, so the fader must not drive it as
        // well.
        fader->setEnabled(false);
        fader->Ctrl()->setColor({red.F(), green.F(), blue.F(), 1});
        // There and back shares the given time between both ways: 3 seconds become 1.5 each. The
        // clock and the direction keep their defaults, so every flash starts forward from zero.
        Flash flash{.control = fader->Ctrl(),
                    .ease = *ease,
                    .sec = isPingPong.Bool() ? seconds.F() / 2 : seconds.F(),
                    .src = src.F(),
                    .des = des.F(),
                    .isPingPong = isPingPong.Bool(),
                    .isLoop = isLoop.Bool()};
        // Mutable, because step changes the clock and direction in the captured copy. The fader's
        // hash is the key by which a flash can be stopped.
        p->actions_.add({of, [flash](NTFunc::Status status) mutable { return flash.step(status); }}); // taps leave it
    });
    // Only changes the status. The flash sees it on its next step, goes to its end level and
    // reports that it is over.
    binder.bindSA("sFadeStop", [p](const ScrArg& name) { p->actions_.setStatus(id(name), NTFunc::Status::Stop); });
}

// --- figures and objects

// What shows how much of an object can be seen.
static std::function<void(float alpha)> alphaOf(engine::Object& object) {
    // The first of three that the object has is used: a fade control, a canvas group, then a
    // renderer whose material knows "_Cutoff". Each returned function tests its reference again,
    // since the object may go during the fade.
    if (engine::Ref<UniversalFadeCtrl> control = object.get<UniversalFadeCtrl>())
        return [control](float alpha) {
            if (control) control->setCutoff(1 - alpha);
        };
    if (engine::Ref<engine::CanvasGroup> group = object.get<engine::CanvasGroup>())
        return [group](float alpha) {
            if (group) group->setAlpha(alpha);
        };
    engine::Ref<engine::Renderer> renderer = object.get<engine::Renderer>();
    // A function that does nothing instead of an empty one, so callers can call it without asking.
    if (!renderer || !renderer->material() || !renderer->material()->hasProperty("_Cutoff")) return [](float) {};
    return [renderer](float alpha) {
        if (!renderer) return;
        // Here the alpha goes in as it is, not turned round as for the fade control.
        for (const auto& material : renderer->materials()) material->setNumber("_Cutoff", alpha);
    };
}

// Makes a plain setter out of a figure and one of its methods. The figure is tested on every call,
// so a fade that outlasts it does nothing more.
static std::function<void(float)> ofFigure(engine::Ref<Common::Avatar::MirelAvatarProvider> figure,
                                           void (Common::Avatar::MirelAvatarProvider::*set)(float)) {
    return [figure, set](float value) {
        if (figure) (figure.get()->*set)(value);
    };
}

// In frames, not in time.
static Routine fadeInFrames(std::function<void(float)> set, float src, float des, float sec) {
    set(sec > 0 ? src : des);
    // Without a positive length, des has been set just above and the routine ends without waiting
    // for a frame.
    if (!(sec > 0)) co_return;
    // The share of the way for one frame. At a target of 30 frames and 2 seconds it is 1/60, so
    // the fade takes about sixty frames, however long each one really lasts.
    const float step = 1 / Configs::TargetFrameRate() / sec;
    for (float share = 0; share < 1;) {
        // Raised before it is used, so that the last pass is clamped to 1 and ends on des itself.
        share += step;
        set(src + (des - src) * clamp01(share));
        co_await nextFrame();
    }
}

// The type word decides how the argument is read, whatever its case. An unknown word still yields
// the key, but with an empty value.
static EffectCtrl::Param::Anim animOf(const std::string& key, const std::string& type, const ScrArg& value) {
    const std::string kind = base::toLower(type);
    if (kind == "bool") return {key, value.Bool()};
    if (kind == "int") return {key, value.I32()};
    if (kind == "float") return {key, value.F()};
    return {key, {}};
}

void ScriptFunctions::bindFades(Binder& binder, Player p) {
    using Figure = Common::Avatar::MirelAvatarProvider;
    // Enters a linear change under the handle, together with the attribute of the node that the
    // figure or object stands on.
    const auto fade = [p](const ScrArg& handle, const ScrArg& src, const ScrArg& des, const ScrArg& seconds, Hash node,
                          std::function<void(float)> set) {
        p->actions_.playLinear(id(handle), NodeActions::attributeOf(p->findNode(node)), src.F(), des.F(), seconds.F(),
                               std::move(set));
    };
    // A handle that nobody has stops with an error, while a figure already released is only warned
    // about. The method passed in decides what is faded.
    const auto fadeFigure = [p, fade](const ScrArg& handle, const ScrArg& src, const ScrArg& des, const ScrArg& seconds,
                                      void (Figure::*set)(float)) {
        const auto avatar = p->getLinkedAvatarModels(id(handle));
        if (!avatar) return Error::stop(" 指定したハンドルが見つかりません。");
        if (!avatar->provider()) return Error::warn(" 開放済みアバターへのアクセス");
        fade(handle, src, des, seconds, avatar->NodeId, ofFigure(avatar->provider(), set));
    };
    binder.bindSA("phantomAvatar",
                  [fadeFigure](const ScrArg& handle, const ScrArg& src, const ScrArg& des, const ScrArg& seconds) {
                      fadeFigure(handle, src, des, seconds, &Figure::setPhantomRate);
                  });
    binder.bindSA("fadeAvatar",
                  [fadeFigure](const ScrArg& handle, const ScrArg& src, const ScrArg& des, const ScrArg& seconds) {
                      fadeFigure(handle, src, des, seconds, &Figure::setAvatarAlpha);
                  });
    // Runs as a routine of its own and is not entered in actions_ like fadeAvatar.
    binder.bindSAE("fadeAvatarWithWait", [p](ScrArg handle, ScrArg src, ScrArg des, ScrArg seconds) {
        const auto avatar = p->getLinkedAvatarModels(id(handle));
        if (!avatar) Error::stop(" 存在しないhandleIdのキャラフェードを操作しようとしました。 : " + text(handle));
        // Covers both the unknown handle reported above and a known one without a figure, which
        // passes quietly. Either way the script gets an empty routine.
        if (!avatar || !avatar->provider()) return Routine();
        return fadeInFrames(ofFigure(avatar->provider(), &Figure::setAvatarAlpha), src.F(), des.F(), seconds.F());
    });

    binder.bindSA("fadeObject",
                  [p, fade](const ScrArg& handle, const ScrArg& src, const ScrArg& des, const ScrArg& seconds) {
                      const auto object = p->getLinkedOtherModels(id(handle));
                      if (!object || !object->Obj) return Error::stop(" 指定したハンドルが見つかりません。");
                      // What is to be faded is found once, at the start, and not again for each
                      // frame.
                      fade(handle, src, des, seconds, object->NodeId, alphaOf(*object->Obj));
                  });
    binder.bindSA("fadeObjectRuleSetting", [p](const ScrArg& handle, const ScrArg& texture, const ScrArg& step) {
        if (!p->getLinkedOtherModels(id(handle))) return Error::stop(" 指定したハンドルが見つかりません。");
        engine::Ref<UniversalFadeCtrl> control = p->getLinkedComponent<UniversalFadeCtrl>(id(handle));
        if (!control) return Error::stop(" 指定したハンドルはUniversalFadeではありません。");
        // The step is set only once the texture is there, and only if the control still is. Its
        // width is read now, because the script's argument is only a reference.
        keepLoad<UniversalFadeCtrl::Painted>(p->texLoadHandle_[hashName(text(texture))],
                                             control->setTexture(text(texture), UniversalFadeCtrl::TexType::Rule),
                                             "UniversalFadeの設定に失敗", [control, width = step.F()](const auto&) {
                                                 if (control) control->setStep(width);
                                             });
    });

    // Both forms of playObjectEffect end here. Each fills one half of the param, active or anim,
    // and leaves the other empty.
    const auto control = [p](const ScrArg& handle, const EffectCtrl::Param& param) {
        const auto object = p->getLinkedOtherModels(id(handle));
        if (!object || !object->Obj) return Error::warn(" 存在しないhandleIdが指定されました。");
        auto* effect = object->Obj->get<EffectCtrl>();
        if (!effect) return Error::warn(" 指定したオブジェクトはEffectCtrlを持っていません。 ");
        effect->ctrl(param);
    };
    binder.bindSA("playObjectEffect", [control](const ScrArg& handle, const ScrArg& active) {
        control(handle, {.active = active.Bool(), .anim = {}});
    });
    // The same verb with four arguments instead of two.
    binder.bindSA("playObjectEffect",
                  [control](const ScrArg& handle, const ScrArg& key, const ScrArg& type, const ScrArg& value) {
                      control(handle, {.active = {}, .anim = animOf(text(key), text(type), value)});
                  });
}

}
