#pragma once
#include "ui/motion/FadeIORootBase.h"
#include <typeindex>

namespace InputSystem {
class SystemButtonListener;
}
namespace TexClusterForImage {
class ManagerRoot;
}
namespace UI {
class UIButtonEx;
}

namespace Common::PageLayout {

class SubPageBg;
class SubPageRootBase;

// What holds for a whole class of sub pages, and is known before there is one of them.
class SubPageStatics {
public:
    using PreLoaded = std::shared_ptr<const void>;

    virtual ~SubPageStatics() = default;
    virtual std::string PrefabName() const = 0;             // its template
    virtual std::string BgPrefabName() const { return ""; } // of the picture behind it; none
    virtual std::string BgmName() const { return ""; }      // none: the music goes on
    virtual std::string Title() const;                      // of the header; the one that is shown stays
    virtual void markForceReload() { forceReload_ = true; } // what it has from the server is out of date
    virtual engine::Stream<PreLoaded> preLoad(const void* loadPrm) = 0;

    static std::string nmlTitle(const std::string& type); // the text SYSTEM_MSG_AH_TTL_…

    // Of all classes that this program has.
    struct Entry {
        Entry(std::type_index type, SubPageStatics& (*statics)());
        SubPageStatics& (*statics)();
    };
    static SubPageStatics* of(std::type_index type);

protected:
    bool forceReload_ = false; // a class that keeps answers reads and clears it in `preLoadingProcess`
};

// A screen within a page: it slides in from the right, and from the left when the player comes back to it. It goes with
// its fade-out. One derives from SubPageBaseT below.
class SubPageBase : public FadeIORootBase {
public:
    using TexManager = TexClusterForImage::ManagerRoot;

    void onTappedBackBtn();
    void onBackProcess();
    void setBg(SubPageBg* bg);
    virtual void hide(bool isImmediate, bool fadeDirSign) { hideCore(isImmediate, fadeDirSign, 0); }
    virtual SubPageStatics& statics() const = 0;

    // Fades to other music, or to silence. What is called back comes when the new music plays; at once where it is the
    // same music by another name.
    static void playBgmWithFade(const std::string& bgmId, std::function<void()> onComplete = nullptr);
    static engine::Stream<engine::Unit> playBgmWithFadeStream(const std::string& bgmId);
    static bool isFadingBgmNow() { return static_cast<bool>(bgmFadeHdl_g); }

    void created() override;
    void eachUpdate() override;

    struct Requires {
        static std::vector<const engine::ClassInfo* (*)()> list();
    };

protected:
    // Each frame. False: the page goes, or is gone, and nothing in it is to be done any more.
    virtual bool update(float dt);
    virtual bool onTappedBackBtnCore() { return true; } // whether the player may go back
    virtual void onSetupBg(SubPageBg&) {}
    void confirmBy(::UI::UIButtonEx* button); // Return presses it: the one that leads on

    float FadeInLength() const override { return 300; }
    float FadeOutLength() const override { return 150; }
    float FadeInTimeLength() const override { return 0.35f; }
    float FadeOutTimeLength() const override { return 0.18f; }
    engine::Vector2 FadeDirection() const override { return {1, 0}; }
    bool UseMask() const override { return true; }
    bool DestroyWhenHidden() const override { return true; }

    TexManager* texManager_ = nullptr;
    engine::Ref<SubPageRootBase> parent_;
    engine::Ref<SubPageBg> bg_;

private:
    friend class SubPageRootBase;
    void show(SubPageRootBase& parent, bool isImmediate, bool fadeDirection, std::function<void()> onBack);

    engine::Ref<InputSystem::SystemButtonListener> systemButtonListener_;
    engine::Ref<::UI::UIButtonEx> confirmBtn_;
    std::function<void()> onBack_;
    static inline engine::Serial bgmFadeHdl_g;
};

// Impl derives from this, and has a `StaticParameters` that derives from StaticParametersBase. Where the server has to
// be asked first, there is also what one asks with and what comes back; `docs/pages.md` names an example.
template <class Impl, class PreSetupPrm = engine::Unit, class PreLoadPrm = engine::Unit, class Core = SubPageBase>
class SubPageBaseT : public Core {
public:
    class StaticParametersBase : public SubPageStatics {
    public:
        // Runs beside the loading of the template. Music and title are asked for after this call.
        virtual engine::Stream<PreLoadPrm> preLoadingProcess(const PreSetupPrm&) {
            return engine::Stream<PreLoadPrm>::value({});
        }

    private:
        engine::Stream<PreLoaded> preLoad(const void* loadPrm) final {
            return preLoadingProcess(*static_cast<const PreSetupPrm*>(loadPrm))
                .map([](const PreLoadPrm& result) -> PreLoaded { return std::make_shared<const PreLoadPrm>(result); });
        }
    };

    static constexpr bool AsksNothing = std::is_same_v<PreLoadPrm, engine::Unit>;
    using OnSetup =
        std::conditional_t<AsksNothing, std::function<void(Impl&)>, std::function<void(Impl&, const PreLoadPrm&)>>;
    struct Show {
        PreSetupPrm loadPrm = {};
        OnSetup onSetup = {};                // fills the new page, which fades in meanwhile
        std::function<void()> onLoaded = {}; // after that
        bool withFade = true;
    };
    static void showPage(SubPageRootBase& parent, Show show);
    static void markForceReload() { staticParameters().markForceReload(); }
    static auto& staticParameters() {
        static typename Impl::StaticParameters parameters;
        return parameters;
    }
    SubPageStatics& statics() const override { return entry_.statics(); }

private:
    static inline const SubPageStatics::Entry entry_{typeid(Impl),
                                                     []() -> SubPageStatics& { return staticParameters(); }};
};

}

#include "ui/pages/SubPageRoot.h"
