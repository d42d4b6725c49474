#pragma once
#include "engine/Object.h"
#include <functional>

// Object templates by name, for an area that must go on whatever happens: a missing one is reported and comes as null.
// Nothing comes once `owner` is gone.
struct LoadTemplate {
    using Callback = std::function<void(engine::Object*)>;

    static void fromScene(engine::Component* owner, const std::string& name, Callback callback);
    // From a bundle that is named like it, once the one is there from which it borrows (PremiseAssetProxy).
    static void fromOwnBundle(engine::Component* owner, const std::string& name, Callback callback);

    // Where templates come from while there are no lists of bundles: tests have none.
    using Source = std::function<engine::Ref<engine::Object>(const std::string& name)>;
    static void setSource(Source source);
};
