#pragma once
#include "ui/shapes/Shape.h"

namespace Common::UI::Unit {

// A ring, or an arc of it with rounded ends. Radii are shares of the rectangle's half size, angles are turns from the
// right counter-clockwise. A full turn begins at 0.
class Circle : public SpriteShape {
public:
    float RMin() const { return rMin_; }
    void RMin(float value) { change(rMin_, value); }
    float RMax() const { return rMax_; }
    void RMax(float value) { change(rMax_, value); }
    float AglMin() const { return aglMin_; }
    void AglMin(float value) { change(aglMin_, value); }
    float AglMax() const { return aglMax_; }
    void AglMax(float value) { change(aglMax_, value); }
    engine::Vector2 EdgeUVSpace() const { return edgeUVSpace_; }
    void EdgeUVSpace(engine::Vector2 value) { change(edgeUVSpace_, value); }
    bool KeepR() const { return keepR_; }
    void KeepR(bool value) { change(keepR_, value); }
    int PolyDivCnt() const { return polyDivCnt_; }
    void PolyDivCnt(int value) { change(polyDivCnt_, value); }

    void fields(engine::Fields& f) override;

protected:
    void fillMesh(engine::MeshFill& fill) override;

private:
    class Populater;

    float rMin_ = 0.4f, rMax_ = 0.6f, aglMin_ = 0, aglMax_ = 0.5f;
    engine::Vector2 edgeUVSpace_{0.005f, 0.005f}; // length of the ends; width of the two edges, where there is room
    bool keepR_ = false;                          // as thick across as upwards
    int polyDivCnt_ = 20;                         // in a full turn
};

}
