/*
 * Builds a ground of randomly filled cells once, in started(), and from then on passes it the
 * frame time and the camera's transform. The ground is made from a scene resource, so target_ can
 * only be used after started() has run. The grid's size and the search mark come from the
 * serialized fields.
 */
#include "screens/frontier/GroundTester.h"
#include "assets/SceneResources.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/drawing/Camera.h"
#include "screens/frontier/HexGround.h"

namespace Pages::Frame::QuestTop::SubPages::FrontierMap::Ground {

COMPONENT(Tester)

void Tester::fields(engine::Fields& f) {
    f("camera_", camera_);
    f("cellNumX_", cellNumX_);
    f("cellNumZ_", cellNumZ_);
    f("searchPtX_", searchPtX_);
    f("searchPtY_", searchPtY_);
    f("searchRange_", searchRange_);
}

// A third of the cells is empty. Some bear the signs of what acts there.
void Tester::started() {
    using Icon = StIconMesh::Status;
    target_ = engine::instantiate(SceneResources::load<engine::Object>("FrontierGround"))->get<HexGround>();
    std::vector<HexGround::Looks> cells;
    for (int x = 0; x < cellNumX_; x++)
        for (int y = 0; y < cellNumZ_; y++) {
            if (engine::Random::range(0, 3) == 0) continue;
            const int kind = engine::Random::range(0, int(GlidType::Search));
            std::vector<Icon> icons;
            for (const Icon up : {Icon::PowUpEne, Icon::PowUpAct, Icon::PowUpRwd}) {
                // Only the two ends, -3 and 3, add an icon; a value between them adds none, so
                // most cells stay bare.
                const int power = engine::Random::range(-3, 4);
                if (power == -3) icons.push_back(up);
                // Counts on the enumerator right after each PowUp one being its counterpart.
                if (power == 3) icons.push_back(Icon(int(up) + 1));
            }
            cells.push_back({{x, y}, GlidType(kind), icons});
        }
    target_->buildCore({cellNumX_, cellNumZ_}, cells);
    target_->choose(nullptr);
    target_->appear();
    target_->showSearchGlid(searchPtX_, searchPtY_, searchRange_);
}

void Tester::eachUpdate() { target_->update(engine::Time::delta(), *camera_->transform()); }

}
