/*
 * Holds one instance of a template below its object, made on creation or by an earlier Body() call
 * while the object is active.
 */
#include "gfx/TemplateNest.h"

COMPONENT(Core::TemplateNest::TemplateNest)

namespace Core::TemplateNest {

void TemplateNest::fields(engine::Fields& f) { f("template_", template_); }

TemplateNest::Status TemplateNest::CurStatus() const {
    return !template_ ? Status::Disconnected : body_ ? Status::Connected : Status::Invalid;
}

engine::Object* TemplateNest::Body() {
    if (!body_ && !isBegan_ && object()->isActiveInHierarchy()) remake();
    return body_;
}

void TemplateNest::remake() {
    // Set first, so that Body() doesn't start another remake() while this one runs.
    isBegan_ = true;
    if (body_) engine::destroyNow(body_.get());
    body_ = template_ ? engine::instantiate(template_.get(), transform()) : nullptr;
}

}
