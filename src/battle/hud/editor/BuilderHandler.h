#pragma once
#include "core/ComponentEx.h"
#include "engine/Stream.h"
#include <functional>
#include <optional>

namespace TexClusterForImage {
class ManagerRoot;
}

namespace BattleUI::Builder {

// Opens the editor of the battle's display. It lies on whatever has a button for that.
class Handler : public ComponentEx {
public:
    using TexMngr = TexClusterForImage::ManagerRoot;

    void show(TexMngr* texMngr, engine::Transform* parent, std::function<void(int slot)> onClose);

    void destroyed() override { restoreArea(); }
    void fields(engine::Fields& f) override;

private:
    void open(const engine::Object* source, std::function<void(int)> onClose);
    void restoreArea();

    engine::Ref<engine::Object> rootPrefab_, root_; // what the editor hangs on; it may be left out
    engine::Serial disp_;
    std::optional<bool> forced9x16_; // as the player has it: the editor uses the whole screen
};

}
