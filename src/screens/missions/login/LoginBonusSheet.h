#pragma once
#include "base/EnumNames.h"
#include "core/ComponentEx.h"
#include "net/webapi/records/CommonMission.h"
#include "ui/input/FingerInput.h"

namespace Common::CatalogIcon {
class AutoHandler;
}
namespace InputSystem {
class SystemButtonListener;
}
namespace TexClusterForImage {
class ImageWithTexCluster;
class ManagerRoot;
}
namespace UI {
class UIButtonEx;
class UIGraphicPointerInsideChecker;
class UITextEx;
}
namespace engine {
class Animator;
}

namespace Common::LoginBonusWin {

class Elem;

// The days of a login event with what each of them brings, and a stamp on today's. Every event has a sheet of its own.
class Body : public ComponentEx {
public:
    using TexMngr = TexClusterForImage::ManagerRoot;
    using Detail = WebApi::Decoder::CommonEventProgressType::DetailType;
    using Action = std::function<void()>;
    struct Looks {
        bool isTitleShown, isReplay;
    };
    // Shows what a day with several rewards brings; without rows there is none.
    struct Package {
        std::vector<engine::Ref<Elem>> itemList_;
        void fields(engine::Fields& f) { f("itemList_", itemList_); }
    };

    // `onClose` runs when the sheet has gone, and at once where it can't be had.
    static void create(TexMngr* texMngr, engine::RectTransform* parent, const Detail& detail, Looks looks,
                       Action onClose);
    void setup(TexMngr* texMngr, const Detail& detail, Looks looks, Action onClose);

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void showTexts(const Detail& detail);
    void showDays(const Detail& detail, bool isReplay);
    void beginClosing();
    engine::Routine begin();
    engine::Routine end();
    engine::Routine ioAnim(std::string trigger);
    void animMoveNext() { animMoveNext_ = true; }
    void openDetailOfTouched();
    void showDetailWin(Elem& elem, Action onClose);

    engine::Ref<engine::Animator> anim_;
    engine::Ref<::UI::UITextEx> title_, comment_, heldPeriod_;    // the last may be missing
    engine::Ref<TexClusterForImage::ImageWithTexCluster> banner_; // may be missing
    std::vector<engine::Ref<Elem>> itemList_;
    Package package_;
    engine::Ref<engine::RectTransform> rotObj_; // points at the day with several rewards; may be missing
    engine::Ref<::UI::UIButtonEx> closeBtn_;
    engine::Ref<::UI::UIGraphicPointerInsideChecker> bgPIC_;
    engine::Ref<InputSystem::SystemButtonListener> backKey_;

    std::vector<engine::Ref<Elem>> elems_; // with those of the package
    TexMngr* texMngr_ = nullptr;
    Action onClose_;
    bool animMoveNext_ = false, isUpdate_ = false;
    bool isStampDue_ = false; // who presses on from the title sees it before the sheet closes
    InputSystem::FingerInput fInput_{true}, closeInput_{true};
};

// A day, or one of the rewards of a day.
class Elem : public ComponentEx {
public:
    enum class Mode { None, Normal, Rich, Package, Innner };
    struct TglObj {
        Mode mode_ = Mode::Normal;
        engine::Ref<engine::Object> obj_; // seen in this mode only
        void fields(engine::Fields& f);
    };
    struct Day {
        int64_t progress; // the day that was reached
        int idx;
        bool isReplay;
    };
    using Reward = WebApi::Decoder::CommonRewardType;

    base::Hash Id; // what it brings; 0: nothing, or several things
    int64_t Level = 0, Amount = 0;

    void setup(); // hides it
    void setup(Body::TexMngr* texMngr, const WebApi::Decoder::CommonEventLoginContentsType& content, const Day& day,
               const Body::Package& package);
    void setupInner(Body::TexMngr* texMngr, const Reward& reward, const Day& day);
    void effect();
    void effectClose();
    void showParticles(bool visible);
    void resetButton(); // which may have been pressed when something opened over it
    bool IsPointerInside() const;
    bool WasPointerInside() const; // when a finger was just lifted
    void fields(engine::Fields& f) override;

private:
    void load(Body::TexMngr* texMngr, const Reward& reward);
    void setupStatus(const Day& day);
    void setupMode(Mode mode);
    void iconEffect();
    void animInnerEffect(int index);
    void animMoveNext() {}

    engine::Ref<engine::Object> obj_;
    engine::Ref<engine::Animator> anim_;
    engine::Ref<CatalogIcon::AutoHandler> icon_;
    engine::Ref<::UI::UIGraphicPointerInsideChecker> insideChecker_;
    engine::Ref<::UI::UIButtonEx> btn_; // may be missing, like the next two
    engine::Ref<engine::Object> packageObj_;
    engine::Ref<::UI::UITextEx> day_;
    std::vector<TglObj> tglObj_;
    std::vector<engine::Ref<engine::Object>> particleRoot_;
    std::vector<engine::Ref<Elem>> inner_; // of its package
    int transId_ = 0, statusId_ = 0;
};
ENUM_NAMES(Elem::Mode, {"None", 0}, {"Normal", 1}, {"Rich", 2}, {"Package", 3}, {"Innner", 4})

}
