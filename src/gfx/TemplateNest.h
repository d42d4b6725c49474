#pragma once
#include "core/ComponentEx.h"

namespace Core::TemplateNest {

// Puts another template in its place, below itself, when it is created.
class TemplateNest : public ComponentEx {
public:
    enum class Status { Disconnected, Connected, Invalid };

    Status CurStatus() const;
    engine::Object* Body(); // null where there is none; it isn't made again after somebody has destroyed it
    void remake();

    void loaded() override { isBegan_ = false; }
    void created() override { remake(); }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Object> template_, body_;
    bool isBegan_ = false;
};

}
