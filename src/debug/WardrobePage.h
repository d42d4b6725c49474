#pragma once
#include "engine/Component.h"
#include "engine/Math.h"
#include "engine/Stream.h"
#include "tables/items/CatalogTableAccessor.h"

namespace Common::Avatar {
class AvatarBuilder;
}
namespace engine {
class Texture;
}

namespace Debug {

// All that a player can own and see on a girl, four at a time, each on a figure with its name and icon. What has no
// mesh there is reported, and so is what looks like something else.
class WardrobePage : public engine::Component {
public:
    void started() override;
    void immediateGui() override;
    void destroyed() override;

private:
    using Builder = Common::Avatar::AvatarBuilder;
    using Kind = CatalogTableAccessor::Category;
    struct Thing {
        std::string id, name, icon;
        Kind kind;
    };
    struct Shown {
        Thing thing;
        std::shared_ptr<Builder> builder;
        engine::Ref<engine::Texture> icon;
    };

    void collect();
    engine::Routine showPage(size_t page);
    engine::Routine wear(Shown& shown, size_t place);
    void clear();

    std::vector<Thing> things_;
    std::vector<std::unique_ptr<Shown>> shown_;
    size_t page_ = 0;
    bool isReady_ = false;
};

}
