/*
 * Walks the cells of a line in whole numbers along its longer side, while an error term tells when
 * to step sideways.
 */
#include "math/DrawLine.h"
#include <cstdlib>

namespace PMath {

void DrawLine::bresenham(int beginX, int beginY, int endX, int endY, const std::function<void(int, int)>& f,
                         bool includeFirstPoint, bool drawEdgePoint) {
    int x = beginX, y = beginY;
    int stepX = endX > beginX ? 1 : -1, stepY = endY > beginY ? 1 : -1;
    if (includeFirstPoint) f(x, y);
    if (beginX == endX) {
        while (y != endY) f(x, y += stepY);
        return;
    }
    int64_t wide = std::abs(static_cast<int64_t>(endX) - beginX), high = std::abs(static_cast<int64_t>(endY) - beginY);
    if (high < wide) {
        // Starting at half the threshold rounds to the nearest row. From (0, 0) to (4, 2) the
        // error runs 4, 8, 4, 8, 4, less 8 at each step, which gives (1, 1), (2, 1), (3, 2), (4,
        // 2).
        for (int64_t error = wide; x != endX;) {
            error += 2 * high;
            if (error >= 2 * wide) {
                error -= 2 * wide;
                // Half a row or more past the border goes round by y first, otherwise by x.
                if (drawEdgePoint) error >= wide ? f(x, y + stepY) : f(x + stepX, y);
                y += stepY;
            }
            f(x += stepX, y);
        }
    } else {
        for (int64_t error = high; y != endY;) {
            error += 2 * wide;
            if (error >= 2 * high) {
                error -= 2 * high;
                if (drawEdgePoint) error >= high ? f(x + stepX, y) : f(x, y + stepY);
                x += stepX;
            }
            f(x, y += stepY);
        }
    }
}

}
