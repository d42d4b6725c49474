#pragma once
#include "core/ComponentEx.h"
#include "screens/frontier/GroundMeshes.h"
#include "screens/frontier/HexData.h"
#include "screens/frontier/HexKinds.h"

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

namespace Ground {
class MatFaderCtrl;
class VisInfoSetList;
namespace StatueMdl {
class Elem;
class Root;
}
}

// The hexes of a map, lying on the ground.
class HexGround : public ComponentEx {
public:
    struct Looks {
        Cell cell;
        Ground::GlidType kind;
        std::vector<Ground::StIconMesh::Status> icons;
        const HexData* hex = nullptr; // null: there is only its cell
    };
    void build(const MapData& map);
    void buildCore(HexGrid grid, const std::vector<Looks>& cells);
    void showSearchGlid(int centreX, int centreY, int range); // over hidden cells around that one
    void appear();                                            // fades in
    void update(float dt, const engine::Transform& eye);
    void choose(const HexData* hex); // null: none

    void fields(engine::Fields& f) override;

private:
    void raiseStatues();

    engine::Ref<Ground::VisInfoSetList> visInfos_;
    Ground::VisInfo baseCVI_; // lies under each of them
    float lblOfsY3D_ = 1;     // of labels and icons, above the ground
    engine::Ref<Ground::CellMesh> cMeshBase_, cMeshUpper_, cMeshSearch_;
    engine::Ref<Ground::NetMesh> nMesh_;
    engine::Ref<Ground::LabelMesh> lMesh_;
    engine::Ref<Ground::StIconMesh> siMesh_;
    engine::Ref<Ground::StatueMdl::Root> statues_, statuesKeyHint_;
    engine::Ref<Ground::StatueMdl::Elem> keyHint_;
    engine::Ref<Ground::MatFaderCtrl> matFaderCtrl_;
    engine::Ref<engine::Object> chosen_;
    float raised_ = -1; // how far what stands on it has come up
    base::Hash mapId_;
    HexGrid grid_;
    std::vector<Cell> hidden_;
    bool hasNet_ = false;
};

}
