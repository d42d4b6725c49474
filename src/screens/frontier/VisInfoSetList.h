#pragma once
#include "engine/files/DataAsset.h"
#include "screens/frontier/GroundMeshes.h"
#include "screens/frontier/HexKinds.h"
#include <array>

namespace Pages::Frame::QuestTop::SubPages::FrontierMap::Ground {

namespace StatueMdl {
class Elem;
}

// How one kind of cell looks.
struct VisInfoSet {
    VisInfo cellVis_;
    engine::Ref<engine::Material> labelMat_; // null: no label
    engine::Ref<StatueMdl::Elem> statue_;    // what stands there; null: nothing
    void fields(engine::Fields& f);
};

// All of them: `lockedEnemy_` is that of GlidType::LockedEnemy.
class VisInfoSetList : public engine::DataAsset {
public:
    const VisInfoSet& get(GlidType kind) const { return sets_.at(size_t(kind)); }
    void fields(engine::Fields& f) override;

private:
    std::array<VisInfoSet, GlidTypes> sets_;
};

}
