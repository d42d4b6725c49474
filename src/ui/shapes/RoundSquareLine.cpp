/*
 * Builds the outline from four sides that run clockwise and the corners between them. The
 * constructor turns the width and margin into rows; filling then adds the sides' end vertices,
 * links them into bands and sweeps each round corner from one side's right end to the next one's
 * left end. Corners use vertices that the sides already own, so the sides come first.
 */
#include "ui/shapes/RoundSquareLine.h"
#include <array>
#include <cmath>

namespace Common::UI::Unit {

COMPONENT(RoundSquareLine)

using engine::Rect, engine::Vector2;

void RoundSquareLine::fields(engine::Fields& f) {
    SpriteShape::fields(f);
    f("width_", width_);
    f("edgeMargin_", edgeMargin_);
    f("roundR_", roundR_);
    f("roundDivCnt_", roundDivCnt_);
}

// The line consists of bands between rows, which lie at a depth below the outer edge. Rows above the radius run round
// the corner's centre; those below it meet the next side's on the diagonal, and share the point there.
class RoundSquareLine::Populater {
public:
    Populater(const RoundSquareLine& line, engine::MeshFill& fill)
        : fill_(fill),
          colour_(line.colour()),
          half_(line.pixelAdjustedRect().size() * 0.5f),
          radius_(line.roundR_),
          steps_(line.roundDivCnt_) {
        const Rect uv = line.spriteUV();
        // Without a sprite the picture's area is all zero, so the height becomes 1 to let the
        // rates span the material's texture.
        uv_ = {uv.x + uv.width / 2, uv.y, 0, line.Sprite() ? uv.height : 1};
        // A width of 5 with a margin of 1 gives depths 0, 1, 4 and 5. A margin of 3 is held to
        // 2.5, where both edges meet in a single row.
        const float width = line.width_, edge = std::min(width / 2, line.edgeMargin_);
        if (2 * line.edgeMargin_ < width)
            rows_ = {{0, 1}, {edge, 0.5f}, {width - edge, 0.5f}, {width, 0}};
        else
            rows_ = {{0, 1}, {edge, 0.5f}, {width, 0}};
    }

    void fill() {
        // Left ends are added for every side before any right end, since a right end at or below
        // the radius takes over the next side's left vertex.
        for (Side& side : sides_)
            for (size_t i = 0; i < rows_.size(); ++i) side.left[i] = add(end(-side.way, side.out, rows_[i].depth), i);
        for (size_t s = 0; s < 4; ++s)
            for (size_t i = 0; i < rows_.size(); ++i) {
                const Side& side = sides_[s];
                sides_[s].right[i] =
                    radius_ > rows_[i].depth ? add(end(side.way, side.out, rows_[i].depth), i) : next(s).left[i];
            }
        // Only a radius that ends inside the line needs a centre vertex; otherwise it stays -1 and
        // is not used.
        if (radius_ > 0 && radius_ < rows_.back().depth)
            for (Side& side : sides_) side.centre = add(end(-side.way, side.out, radius_), rateAt(radius_));
        for (size_t s = 0; s < 4; ++s) straight(sides_[s], next(s).centre);
        if (radius_ > 0)
            for (size_t s = 0; s < 4; ++s) corner(sides_[s], next(s));
    }

private:
    struct Row {
        float depth, rate; // where it lies in the picture
    };
    using Ends = std::array<int, 4>; // a vertex for each row
    struct Side {                    // clockwise: its right end meets the next one's left end
        Vector2 way, out;
        Ends left = {}, right = {};
        int centre = -1; // of the corner at its left end, where that lies in the line
    };

    Side& next(size_t side) { return sides_[(side + 1) % 4]; }

    // On the top side with half sizes 50 and 30 and radius 7, depth 0 ends at (43, 30) and depth
    // 10 at (40, 20), on the corner's diagonal.
    Vector2 end(Vector2 way, Vector2 out, float depth) const {
        return out * half_ - out * depth + way * half_ - way * std::max(radius_, depth);
    }
    int add(Vector2 at, float rate) { return fill_.add(at, colour_, {uv_.x, uv_.y + uv_.height * rate}); }
    int add(Vector2 at, size_t row) { return add(at, rows_[row].rate); }

    // The depth must be less than the last row's, or the search runs past the end.
    float rateAt(float depth) const {
        size_t i = 1;
        while (depth >= rows_[i].depth) ++i;
        const Row &above = rows_[i - 1], &below = rows_[i];
        return above.rate + (below.rate - above.rate) * (depth - above.depth) / (below.depth - above.depth);
    }

    void quad(int a, int b, int c, int d) {
        fill_.triangle(a, b, c);
        fill_.triangle(a, c, d);
    }

    void straight(const Side& side, int rightCentre) {
        for (size_t i = 0, j = 1; j < rows_.size(); ++i, ++j) {
            // The band that holds the radius is split there, because its ends run straight down to
            // the centre and then turn along the diagonal.
            if (side.centre >= 0 && rows_[i].depth <= radius_ && radius_ < rows_[j].depth) {
                quad(side.left[i], side.centre, rightCentre, side.right[i]);
                quad(side.centre, side.left[j], side.right[j], rightCentre);
            } else {
                quad(side.left[i], side.left[j], side.right[j], side.right[i]);
            }
        }
    }

    void corner(const Side& side, const Side& next) {
        const Vector2 centre = end(side.way, side.out, radius_);
        Ends before = side.right;
        for (int k = 1; k < steps_; ++k) {
            const float angle = float(k) * 1.5707964f / float(steps_), c = std::cos(angle), s = std::sin(angle);
            // This is the outward direction turned clockwise: from the top side it goes from (0,
            // 1) towards (1, 0).
            const Vector2 way{c * side.out.x + s * side.out.y, c * side.out.y - s * side.out.x};
            before = join(before, next.centre,
                          [&](size_t row) { return add(centre + way * (radius_ - rows_[row].depth), row); });
        }
        join(before, next.centre, [&](size_t row) { return next.left[row]; });
    }
    // The rows above the radius are joined with the column before, and the last of them with the centre.
    template <class F>
    Ends join(const Ends& before, int centre, F at) {
        Ends now{at(0)};
        for (size_t i = 1; i < rows_.size(); ++i) {
            // Below the radius there is nothing to sweep, so a triangle to the centre closes the
            // wedge.
            if (radius_ < rows_[i].depth) {
                fill_.triangle(centre, now[i - 1], before[i - 1]);
                break;
            }
            now[i] = at(i);
            quad(before[i], now[i], now[i - 1], before[i - 1]);
        }
        return now;
    }

    engine::MeshFill& fill_;
    engine::Colour32 colour_;
    Vector2 half_;
    float radius_;
    int steps_;
    Rect uv_;
    std::vector<Row> rows_;
    std::array<Side, 4> sides_{{{{1, 0}, {0, 1}}, {{0, -1}, {1, 0}}, {{-1, 0}, {0, -1}}, {{0, 1}, {-1, 0}}}};
};

void RoundSquareLine::fillMesh(engine::MeshFill& fill) { Populater(*this, fill).fill(); }

}
