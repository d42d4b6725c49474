#pragma once
#include "base/Hash.h"
#include "base/OrderedMap.h"
#include "engine/Stream.h"
#include "engine/drawing/Texture.h"
#include <unordered_map>

namespace UI {
class UIRawImageEx;
}
namespace UserData {
class Unit;
}

namespace BattleUI {

// The pictures of the party: faces, skills, and busts between areas. Widgets ask by the names that tables have.
class UITextures {
public:
    enum class LoadType : int {
        Face = 1,
        SP = 2,
        SPLogo = 4,
        Arm = 8,
        Leg = 16,
        Bustshot = 32,
        BattleInit = 31, // all but busts
        All = 255
    };
    static bool isLoadType(LoadType a, LoadType b) { return int(a) & int(b); }

    // Gives one value when all is there, or has failed.
    engine::Stream<engine::Unit> loadAllUnitIcons(LoadType loadType, bool clear);
    void loadRequest(LoadType loadType, const UserData::Unit& unit, bool isMyUnit);
    void addRequest(LoadType loadType, const std::string& id, const std::string& abName = "");
    engine::Stream<engine::Unit> load();

    void add(LoadType loadType, engine::Texture* texture);
    bool has(base::Hash name) const { return dic_.contains(name); }
    engine::Texture* get(base::Hash name) const; // null, with a warning, where there is none
    engine::Texture* get(const std::string& id) const;
    bool setTexture(const std::string& id, std::initializer_list<UI::UIRawImageEx*> images) const;
    void onRemove() { dic_.clear(); }
    void onRemove(LoadType loadType);

private:
    struct LoadId {
        LoadType loadType{};
        std::string abName;
    };
    struct LoadTex {
        LoadType loadType{};
        engine::Ref<engine::Texture> tex;
    };
    engine::Stream<engine::Unit> load(LoadType loadType, const std::string& id, const std::string& abName);

    base::OrderedMap<std::string, LoadId> loadIds_;
    std::unordered_map<base::Hash, LoadTex> dic_;
};

}
