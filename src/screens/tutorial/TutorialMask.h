#pragma once
#include "base/Hash.h"
#include "engine/Stream.h"
#include "screens/tutorial/Arrow.h"

namespace UI {
class UIButtonEx;
}

// What explains the game: arrows, words of a character, and waits during which nothing can be pressed. Each is a step,
// and a screen chains them. The subscription ends with the screen:
//
//     auto* guide = TutorialMask::Root::Instance();
//     guide->showHitokoe("hangar_welcome")
//         .flatMap([=](engine::Unit) { return guide->showArrow(changeBtn_, "HANGAR_CHANGE", false, Mode::Block); })
//         .flatMap(guide->blockWaitSt<ListWindow>())
//         .flatMap([=](engine::Unit) { return guide->advanceMainTutoStep(); })
//         .bindTo(*this)
//         .subscribe();
namespace Common::TutorialMask {

class Hitokoe;
class ScHitokoe;

class Root : public ComponentEx {
public:
    using Target = TutorialMask::Target;            // not the engine's
    using Step = engine::Stream<engine::Unit>;      // gives one value when the player has done it
    using Next = std::function<Step(engine::Unit)>; // for `flatMap`
    using Mode = Arrow::Mode;
    using Texts = std::vector<std::string>;
    using Desc = std::optional<std::string>;

    static Root* Instance() { return instance_g; } // null outside of the game's scene

    // --- arrows. One at a time: a new one hides that before, whose step then gives nothing.
    Step showArrow(const Target& target, const Desc& desc, bool hFlip, Mode mode);
    Step showArrow(::UI::UIFlipButton* target, const Desc& desc, bool hFlip, Mode mode);
    Step showArrow(Common::UI::TabButton::Elem* target, const Desc& desc, bool hFlip, Mode mode);
    Step showArrow(Sub::UI::FastScrollHolder::ElemBaseInnerTrick* target, const Desc& desc, bool hFlip, Mode mode);
    Step showArrow(const std::string& desc); // words alone, until the subscription ends

    // --- words of a character. An id is a row of the table of hints; those can go on with another one.
    Step showHitokoe(base::Hash hitokoeId);
    Step showHitokoe(const std::string& hitokoeId) { return showHitokoe(base::hashName(hitokoeId)); }
    Step showHitokoe(const std::string& iconName, const Texts& msgLst);
    Step showHitokoe(const std::string& iconName, const std::string& msg) { return showHitokoe(iconName, Texts{msg}); }
    Step showHitokoe_OLD(const std::string& charaId, const Texts& msgLst); // of texts TUTO_MSG_…
    Step showHitokoe_OLD(const std::string& charaId, const std::string& msg) {
        return showHitokoe_OLD(charaId, Texts{msg});
    }
    Step playHitokoeScript(const std::string& scriptName, const std::string& scriptLabel);
    Step showHitokoeWithArrow(const std::string& iconName, const Texts& msgLst, const Target& target, bool hFlip);
    Step showHitokoeWithArrow(const std::string& iconName, const std::string& msg, const Target& target, bool hFlip) {
        return showHitokoeWithArrow(iconName, Texts{msg}, target, hFlip);
    }
    Step showHitokoeWithArrow_OLD(const std::string& charaId, const Texts& msgLst, const Target& target, bool hFlip);

    // --- waits: for some seconds, or until there is a T. Then `proc` comes, which gives a step or nothing.
    Next blockWaitSt(double sec) { return blockWait(engine::timer(sec).asUnit(), nullptr); }
    template <class F>
    Next blockWaitSt(double sec, F proc) {
        return blockWait(engine::timer(sec).asUnit(), toNext(std::move(proc)));
    }
    template <class T>
    Next blockWaitSt() {
        return blockWait(whenThere([] { return Target::find<T>().Comp() != nullptr; }), nullptr);
    }
    template <class T, class F>
    Next blockWaitSt(F proc) {
        return blockWait(whenThere([] { return Target::find<T>().Comp() != nullptr; }), toNext(std::move(proc)));
    }

    // --- the player's progress: changed here at once, and told to the server by the subscription
    Step advanceMainTutoStep();
    Step advanceFroTutoStep();

    // --- a tap on the disabled button tells why; by a row of the table only as long as its flag says
    void setDisblBtnHitokoe(::UI::UIButtonEx* btn, base::Hash hitokoeId);
    void setDisblBtnHitokoe(::UI::UIButtonEx* btn, const std::string& hitokoeId) {
        setDisblBtnHitokoe(btn, base::hashName(hitokoeId));
    }
    void setDisblBtnHitokoe(::UI::UIButtonEx* btn, const std::string& iconName, const Texts& msgLst);
    void setDisblBtnHitokoe(::UI::UIButtonEx* btn, const std::string& iconName, const std::string& msg) {
        setDisblBtnHitokoe(btn, iconName, Texts{msg});
    }

    void forceHideAll();

    void created() override { instance_g = this; }
    void fields(engine::Fields& f) override;

private:
    template <class F>
    static Next toNext(F proc) {
        if constexpr (std::is_null_pointer_v<F>) {
            return nullptr;
        } else if constexpr (std::is_invocable_v<F, engine::Unit>) {
            return toNext([proc = std::move(proc)] { return proc(engine::Unit{}); });
        } else if constexpr (std::is_void_v<std::invoke_result_t<F>>) {
            return [proc = std::move(proc)](engine::Unit) {
                proc();
                return Step::value({});
            };
        } else {
            return [proc = std::move(proc)](engine::Unit) -> Step { return proc(); };
        }
    }
    Next blockWait(const Step& wait, Next proc);
    Step whenThere(std::function<bool()> isThere);

    Step point(std::function<void(Arrow&, std::function<void()> onFinish)> setup);
    void explain(const ::UI::UIButtonEx& btn, const std::string& iconName, const Texts& msgLst);

    engine::Ref<Arrow> arrowPrefab_, arrow_;
    engine::Ref<Hitokoe> hitokoePrefab_, hitokoe_;
    engine::Ref<ScHitokoe> scHitokoePrefab_, scHitokoe_;
    static inline engine::Ref<Root> instance_g;
};

// Held by a routine that explains: its page may be left in the middle, and words and arrows go with it. A subscription
// takes them along by itself.
struct Explanation {
    Explanation() = default;
    Explanation(const Explanation&) = delete;
    ~Explanation() {
        if (Root* root = Root::Instance()) root->forceHideAll();
    }
};

}
