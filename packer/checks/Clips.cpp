/*
 * Finds the clip tracks and events that have no target on the object whose animator plays them.
 * Each look goes through one made template, and missing_ keeps, by controller data, only what was
 * absent everywhere so far. tell reads what is left and throws it under the controller's file, so
 * it has to follow the last look: an earlier one would blame gaps that a later template fills.
 */
#include "packer/checks/Clips.h"
#include "engine/Object.h"
#include "engine/Operations.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/animation/AnimatorPose.h"
#include "packer/Proof.h"

namespace packer {

static std::set<std::string> missingIn(engine::Object& object, const engine::ControllerData& controller) {
    std::set<std::string> missing;
    engine::AnimatorPose pose(object);
    for (const auto& clip : controller.clips) {
        for (const engine::ClipTrack& track : clip->tracks) {
            if (pose.has(track)) continue;
            std::string place;
            for (const std::string& part : {track.path, track.component, track.field})
                if (!part.empty()) place += " \"" + part + "\"";
            missing.insert("no template that plays this has" + place);
        }
        for (const engine::ClipEvent& event : clip->events)
            if (!engine::hasOperation(object, event.operation))
                missing.insert("no component beside the animator has \"" + event.operation + "\"");
    }
    return missing;
}

void Clips::look(const engine::Object& made) {
    made.visit(true, [&](engine::Object& object) {
        const auto* animator = object.get<engine::Animator>();
        const auto data = animator && animator->controller() ? animator->controller()->data() : nullptr;
        if (!data) return false;
        const std::set<std::string> missing = missingIn(object, *data);
        // A first look stores its whole set, and the erasing then removes nothing. Later ones
        // leave the intersection: if one template lacks a and b and the next lacks b and c, only b
        // stays.
        const auto [known, isNew] = missing_.emplace(data, missing);
        std::erase_if(known->second, [&](const std::string& what) { return !missing.contains(what); });
        return false;
    });
}

void Clips::tell(const std::filesystem::path& file, const engine::AnimatorController& controller) const {
    if (const auto found = missing_.find(controller.data()); found != missing_.end()) // else only code plays it
        for (const std::string& what : found->second) attempt([&] { throwWithLine(file, what); });
}

}
