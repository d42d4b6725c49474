#pragma once
#include "avatar/ModelMode.h"
#include "base/OrderedMap.h"
#include "engine/files/DataAsset.h"

namespace Common::Avatar {
ENUM_NAMES(AvatarModelMode, {"Invalid", -1}, {"Battle", 0}, {"Home", 1}, {"Organization", 2}, {"NoAlpha_Home", 3},
           {"Custom_Home1", 4}, {"Custom_Home2", 5}, {"Custom_Home3", 6}, {"Custom_Home4", 7})
}

namespace Sandbox::MirelViewer {

// Figures that somebody has put together and given a name.
class ModelSetting : public engine::DataAsset {
public:
    using ModelMode = Common::Avatar::AvatarModelMode;
    struct DataSet {
        ModelMode modelMode = ModelMode::Battle;
        std::string bodyId, armId, legId, shotWepId, meleeWepId, spWepId;
        std::vector<std::string> accessoryIds;
        void fields(engine::Fields& f);
        bool operator==(const DataSet&) const = default;
    };
    struct DataPair {
        std::string name;
        DataSet data;
        void fields(engine::Fields& f);
    };

    const base::OrderedMap<std::string, DataSet>& DataMap() const { return dataMap_; }
    void save(const std::string& name, const DataSet& data, bool isOverride); // one that is replaced goes to the end
    void delete_(const std::string& name);

    void loaded() override;
    void fields(engine::Fields& f) override;

private:
    int version = 0;
    std::vector<DataPair> dataPairList_; // each name once
    base::OrderedMap<std::string, DataSet> dataMap_;
};

// What the viewer shows at the moment. It is forgotten at the end of the program.
class ModelSettingManager {
public:
    using ModelData = ModelSetting::DataSet;
    struct AnimData {
        enum class Mode { SelectPersonal, SelectCharacter, DependParts };
        Mode mode = Mode::SelectPersonal;
        std::string personalId = "001"; // whose motions she has at home
        std::string characterId;
    };

    static ModelSettingManager& Instance();

    ModelData Current;
    AnimData Anim;
};

}
