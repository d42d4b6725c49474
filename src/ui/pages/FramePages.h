#pragma once
#include "ui/pages/PageBase.h"

namespace engine {
class CanvasGroup;
class Sprite;
}
namespace UI {
class UIImageEx;
}

namespace Pages {

// Holds the page that is open. With it come the controller that leads from one to the next, and the picture that lies
// behind all of them.
class FramePage : public PageBase {
public:
    void interactable(bool active);                      // or neither seen nor pressed
    engine::Object* addPicture(engine::Sprite* picture); // over the one that all pages share; null where there is none
    void visible() { interactable(true); }
    void invisible() { interactable(false); }

    void setup() override;
    void enabled() override { showBackdrop(true); }
    void disabled() override { showBackdrop(false); }
    void destroyed() override;

private:
    void makeBackdrop();
    void showBackdrop(bool isShown);

    engine::Ref<engine::CanvasGroup> group_;
    engine::Ref<engine::Object> backdrop_;
};

namespace Frame {

// The branches. Some have a picture of their own behind their leaves.
#define PAGE(Name, Parent, First)
#define BRANCH(Name, Parent, First)                                                                                    \
    struct Name : PageBase {                                                                                           \
        void setup() override {}                                                                                       \
    };
#define PICTURED(Name, Parent, First)                                                                                  \
    struct Name : PageBase {                                                                                           \
        void setup() override { addBackGround("Pages_Frame_" #Name); }                                                 \
    };
#include "ui/pages/Pages.def"

class ArmamentTopPage : public PageBase {
public:
    void baseClear(); // its own picture goes
    void setup() override {}
    void fields(engine::Fields& f) override;

private:
    engine::Ref<UI::UIImageEx> base_;
};

// Chooses the first screen. Whoever leads back to the pages says which.
class BootupPage : public PageBase {
public:
    enum class Page { Tutorial, Home, Quest, BattleStarting, Party, Actress, Gacha, Multi, Result, ResultMulti };
    static inline Page startPage_g = Page::Home; // and again after each use

    void setup() override;

private:
    engine::Routine dispatch();
};

// Has nothing but a curtain that opens, and silence.
struct DummyPage : PageBase {
    void setup() override;
};

}

}
