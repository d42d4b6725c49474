#pragma once
#include "ui/shapes/Shape.h"

namespace Common::UI::Unit {

// Bars around the centre, at equal angles. Lengths are shares of the rectangle's half size, widths pixels.
class Segments : public SpriteShape {
public:
    float Width() const { return width_; }
    void Width(float value) { change(width_, value); }
    float XMin() const { return xMin_; }
    void XMin(float value) { change(xMin_, value); }
    float XMax() const { return xMax_; }
    void XMax(float value) { change(xMax_, value); }
    float Y() const { return y_; }
    void Y(float value) { change(y_, value); }
    engine::Vector2 EdgeMargin() const { return edgeMargin_; }
    void EdgeMargin(engine::Vector2 value) { change(edgeMargin_, value); }
    float Rot() const { return rot_; }
    void Rot(float value) { change(rot_, value); }
    int SegmentNum() const { return segmentNum_; }
    void SegmentNum(int value) { change(segmentNum_, value); }

    void fields(engine::Fields& f) override;

protected:
    void fillMesh(engine::MeshFill& fill) override;

private:
    float width_ = 10;
    float xMin_ = 0, xMax_ = 0; // where a bar begins and ends, from the centre
    float y_ = 0;               // how far it lies beside that line
    engine::Vector2 edgeMargin_{5, 5};
    float rot_ = 0; // turns of the first one
    int segmentNum_ = 3;
};

}
