#pragma once
#include "engine/Math.h"

namespace engine {

// Marks in an editor's view. There is no editor here, so nothing is drawn.
struct Gizmos {
    static void setColour(Colour) {}
    static void setMatrix(const Matrix4&) {}
    static void line(Vector3, Vector3) {}
    static void box(Vector3, Vector3) {}
    static void wireBox(Vector3, Vector3) {}
    static void sphere(Vector3, float) {}
    static void wireSphere(Vector3, float) {}
};

}
