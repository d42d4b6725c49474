#pragma once
#include "ui/shapes/Shape.h"

namespace Common::UI::Unit {

// The outline of a rectangle with rounded corners. The picture lies across the line, its top outside; its edges keep
// their width where the line is wide enough.
class RoundSquareLine : public SpriteShape {
public:
    float Width() const { return width_; }
    void Width(float value) { change(width_, value); }
    float EdgeMargin() const { return edgeMargin_; }
    void EdgeMargin(float value) { change(edgeMargin_, value); }
    float RoundR() const { return roundR_; }
    void RoundR(float value) { change(roundR_, value); }
    int RoundDivCnt() const { return roundDivCnt_; }
    void RoundDivCnt(int value) { change(roundDivCnt_, value); }

    void fields(engine::Fields& f) override;

protected:
    void fillMesh(engine::MeshFill& fill) override;

private:
    class Populater;

    float width_ = 5, edgeMargin_ = 1, roundR_ = 7;
    int roundDivCnt_ = 20; // steps of a corner
};

}
