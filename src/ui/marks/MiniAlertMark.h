#pragma once
#include "core/ComponentEx.h"

namespace UI::NumericText {
class Root;
}

// A small mark on a button: how much there is to do behind it, or that there is something new.
namespace Common::MiniAlertMark {

class Body : public ComponentEx {
public:
    enum class Mode { AlertMark, NewMark, WarnMark, ExclaMark };
    struct AlertMark {
        engine::Ref<engine::Object> root, multiRoot, maxRoot; // with a number up to 99, and for more
        engine::Ref<::UI::NumericText::Root> multiLbl;
        void fields(engine::Fields& f);
    };

    int amount = 0; // set before each update
    void setup(Mode mode);
    void update(float dt);
    void fields(engine::Fields& f) override;

private:
    void hideAll();

    AlertMark alertMark_;
    engine::Ref<engine::Object> newMark_, warnMark_, exclaMark_;
    Mode mode_ = Mode::AlertMark;
};

class Handler : public ComponentEx {
public:
    engine::Ref<MiniAlertMark::Body> Body; // null before the set-up
    void setup(MiniAlertMark::Body::Mode mode);
    void update(float dt) {
        if (Body) Body->update(dt);
    }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<MiniAlertMark::Body> prefab_;
};

}
