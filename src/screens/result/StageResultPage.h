#pragma once
#include "ui/pages/PageBase.h"

namespace engine {
class Animator;
}
namespace UI {
class UITextEx;
}

namespace Pages::Frame {

// What every battle ends on. It names the stage; what the battle brought stands on the sub pages of its leaf.
class StageResultPage : public PageBase {
public:
    void setup() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> stageName_;
    engine::Ref<engine::Animator> bgAnim_;
};

namespace StageResult {

class SubPageRoot;

class BootupPage : public PageBase {
public:
    void setup() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<SubPageRoot> subPageRoot_;
};

}

}
