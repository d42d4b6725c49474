#pragma once
#include <functional>

namespace PMath {

class DrawLine {
public:
    // Calls `f` for each cell of a line, in order. With `drawEdgePoint` each diagonal step goes round a corner, so that
    // neighbours share a side.
    static void bresenham(int beginX, int beginY, int endX, int endY, const std::function<void(int, int)>& f,
                          bool includeFirstPoint = true, bool drawEdgePoint = false);
};

}
