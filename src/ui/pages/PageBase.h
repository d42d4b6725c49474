#pragma once
#include "base/DateTime.h"
#include "core/ComponentEx.h"
#include <optional>

namespace Fx {
class IFader;
}

namespace Pages {

class PageRoot;

// All pages, from the root to the leaves. A name tells the class: HomeTop_MainPage is Pages::Frame::HomeTop::MainPage.
enum class PageType {
#define PAGE(Name, Parent, First) Name,
#define BRANCH(Name, Parent, First) Name,
#define PICTURED(Name, Parent, First) Name,
#include "ui/pages/Pages.def"
};

// A screen outside of battles. The root, the frame page, a page of the frame and mostly a leaf below that make up the
// one branch that there is. A page is made of the template of its name, "Pages_Frame_Config_MainPage", and lives until
// another one takes its place.
//
//     class MainPage : public PageBase {
//         void setup() override; // once, when all pages below it are set up
//     };
class PageBase : public ComponentEx {
public:
    // What a page is opened with. Each has a type of its own, which derives from this one.
    struct OpenParamBase {
        virtual ~OpenParamBase() = default;
    };
    using OpenParamPtr = std::shared_ptr<const OpenParamBase>;
    using Children = std::vector<engine::Ref<PageBase>>;

    static std::function<::Fx::IFader*()> faderGetter_g; // of what covers the screen in `transWithFading`

    PageType Type() const { return type_; }
    PageBase* ParentPage() const { return parentPage_; }
    const Children& ChildPages() const { return childPages_; }
    Pages::PageRoot* PageRoot();                                       // null outside of a tree
    std::optional<PageType> BeforePage() const { return beforePage_; } // on which the change began that made this one
    base::DateTime StartTime() const { return startTime_; }            // of the set-up
    // Null where the page was opened with something else, or nothing.
    template <class T>
    const T* OpenParam() const {
        const OpenParamBase* param = openParam_.get();
        return param && typeid(*param) == typeid(T) ? static_cast<const T*>(param) : nullptr;
    }

    // Changes the screen at once, so that there is a page of that type: the deepest page that is on the way to it
    // stays, and all below that is new. This page may be gone then. Features mostly use FramePageController, which
    // covers the screen before.
    PageBase* trans(PageType target, bool addMode, const OpenParamPtr& openParam = nullptr);
    void transWithFading(PageType target, const OpenParamPtr& openParam, float seconds);
    // Behind a cover: a change that fails is reported and leads to the restart, or the screen would stay covered.
    void transOrRestart(PageType target, const OpenParamPtr& openParam);
    PageBase* searchTargetPageVertically(PageType type); // the nearest from here upwards; may be null

    // With the given children, and below `parent`. Throws where the page has no template.
    static PageBase* create(PageType type, const Children& children = {}, engine::Transform* parent = nullptr);
    static PageBase* addChild(PageBase& parent, PageBase* child);
    void addBackGround(const std::string& textureName); // behind all else
    virtual PageBase* removeBranch(); // with all ancestors that have no other child; answers who is left

    virtual void setup() = 0;
    void coreSetup(std::optional<PageType> beforePage, const OpenParamPtr& openParam);

    struct Requires {
        static std::vector<const engine::ClassInfo* (*)()> list();
    };

private:
    struct Change {
        engine::Ref<PageBase> target, changedRoot;
    };
    Change coreTrans(PageType target, bool addMode);
    PageBase* replace(PageType type, const Children& children);

    PageType type_ = PageType::PageRoot;
    engine::Ref<PageBase> parentPage_;
    Children childPages_;
    std::optional<PageType> beforePage_;
    base::DateTime startTime_;
    OpenParamPtr openParam_;
};

}
