#pragma once
#include "ui/motion/FadeIORootBase.h"

namespace engine {
class Animator;
}
namespace InputSystem {
class SystemButtonListener;
}
namespace UI {
class UIButtonEx;
class UIImageEx;
class UITextEx;
}

// Windows that cover the page: one frame with a title and a close button, and in it the body of a feature.
namespace Common::FullscreenWindow {

class BodyBase;

class RootFrame : public ComponentEx {
public:
    // The body's template, and whatever the body needs from the server. The template comes alone first.
    struct Loaded {
        engine::Ref<engine::Object> body;
        std::shared_ptr<const void> answer;
        bool isAll = false;
    };
    using OnSetup = std::function<void(BodyBase* body, const void* preLoaded)>;
    using OnClose = std::function<void(BodyBase* body)>; // null where the body never came

    // Makes the place of all windows and loads the frame, which the game scene does before any window opens.
    static void staticSetup(engine::Transform* parent, std::function<void()> onComplete);
    // Null while the frame isn't there: then nothing opens, and nobody is called.
    static RootFrame* showCore(const engine::Stream<Loaded>& loadPrefabStream, const std::string& title,
                               OnSetup onSetup, OnClose onClose, bool showCloseBtn);

    void close(); // unless the body refuses
    bool IsClosing() const { return isClosing_; }
    BodyBase* Body() const { return body_; }
    static const std::vector<RootFrame*>& AllRoots() { return allRoots_; } // the open ones
    static engine::RectTransform* FrameRoot() { return frameRoot_g; }      // where they are

    void created() override;
    void destroyed() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void showPlaceOf(const engine::Object& body); // behind it, where its template names one
    void takeBody(const Loaded& loaded, const OnSetup& onSetup);
    void giveUp(std::exception_ptr error); // the body doesn't come

    engine::Ref<engine::Animator> animator_;
    engine::Ref<engine::RectTransform> bodyRoot_;
    engine::Ref<::UI::UITextEx> titleLabel_;
    engine::Ref<engine::Object> titleFrame_;
    engine::Ref<::UI::UIButtonEx> closeBtn_;
    engine::Ref<::UI::UIImageEx> backdrop_;
    engine::Ref<InputSystem::SystemButtonListener> systemBtnListner_;

    engine::Serial bodyLoadingHandle_;
    engine::Ref<BodyBase> body_;
    bool isClosing_ = false;
    OnClose onClose_;

    static inline std::vector<RootFrame*> allRoots_;
    static inline engine::Ref<RootFrame> framePrefab_g;
    static inline engine::Ref<engine::RectTransform> frameRoot_g;
};

class BodyBase : public PageLayout::FadeIORootBase {
public:
    RootFrame* Parent() const { return parent_; }
    virtual bool IsEnableToClose() const { return true; }
    virtual void preSetup(RootFrame* parent) { parent_ = parent; }
    virtual void showBody() { showCore(false, true, 0); }
    virtual void hideBody() { hideCore(false, false, 0); }
    virtual void onCloseBtn() {
        if (parent_) parent_->close();
    }

protected:
    float FadeInLength() const override { return 300; }
    float FadeOutLength() const override { return 300; }
    float FadeInTimeLength() const override { return 0.35f; }
    float FadeOutTimeLength() const override { return 0.35f; }
    engine::Vector2 FadeDirection() const override { return {1, 0}; }
    bool UseMask() const override { return true; }
    bool DestroyWhenHidden() const override { return true; }

    using PreLoaded = std::shared_ptr<const void>;
    static engine::Stream<RootFrame::Loaded> load(const std::string& prefabName,
                                                  const engine::Stream<PreLoaded>& preLoadingProcess);
    static engine::Subscription showConnecting(float delay); // until it is disposed

private:
    engine::Ref<RootFrame> parent_;
};

// A body with its own type, and with that of what it asks for before it is shown.
template <class Impl, class PreLoadingParam>
class BodyBaseT : public BodyBase {
public:
    // Shows the body when its template and the result are there, and the frame has had a moment to come. Without a
    // process the result is a default one.
    static RootFrame* showCore(const std::string& prefabName, const std::string& title,
                               const std::optional<engine::Stream<PreLoadingParam>>& preLoadingProcess,
                               std::function<void(Impl* body, const PreLoadingParam& result)> onSetup,
                               std::function<void(Impl* body)> onClose, bool showCloseBtn) {
        auto process = preLoadingProcess.value_or(engine::Stream<PreLoadingParam>::value({}));
        auto result =
            process.map([](const PreLoadingParam& p) -> PreLoaded { return std::make_shared<PreLoadingParam>(p); });
        auto setup = [onSetup](BodyBase* body, const void* p) {
            if (onSetup) onSetup(static_cast<Impl*>(body), *static_cast<const PreLoadingParam*>(p));
        };
        auto close = [onClose](BodyBase* body) {
            if (onClose) onClose(static_cast<Impl*>(body));
        };
        return RootFrame::showCore(load(prefabName, result), title, setup, close, showCloseBtn);
    }

    // The same process, with the connecting effect when it takes longer than that.
    static engine::Stream<PreLoadingParam> toLazyLoading(const engine::Stream<PreLoadingParam>& process, float delay) {
        return engine::Stream<PreLoadingParam>::defer([process, delay] {
            return process.finally([effect = BodyBase::showConnecting(delay)] { effect.dispose(); });
        });
    }
};

}
