/*
 * Fixes the results of the small maths helpers, with most of the weight on their edges: empty
 * ranges, division by zero, the smallest integer, NaN and negative zero. The bit and digit helpers
 * are checked while compiling, the others at run time. Several helpers do the same job for
 * different number types but disagree in such edge cases, and the operator tables at the end
 * record these differences type by type.
 */
#include "math/Statics.h"
#include "base/Convert.h"
#include "math/BezierCurve.h"
#include "math/Bitwise.h"
#include "math/DigitHelper.h"
#include "math/DrawLine.h"
#include "math/NumericalOperators.h"
#include "math/Vectors.h"
#include <cmath>
#include <gtest/gtest.h>

using namespace PMath;
using engine::Vector2;
using engine::Vector3;

// Zero has no set bit, so both counts give the full width of 32 while msb and lsb give 0. In a
// constant expression an undefined shift wouldn't compile.
static_assert(Bitwise::nlz(5) == 29 && Bitwise::nlz(0) == 32 && Bitwise::ntz(8) == 3 && Bitwise::ntz(0) == 32);
static_assert(Bitwise::msb(0xF0) == 0x80 && Bitwise::lsb(0xF0) == 0x10 && Bitwise::lsb(0) == 0 && Bitwise::msb(0) == 0);
static_assert(Bitwise::reverse(1) == 0x80000000 && Bitwise::reverse(0x12345678) == 0x1E6A2C48);
// Going by the results, rol moves bit 0 down and round to bit 31, and ror moves it up to bit 1.
// Counts are taken modulo 32, so 33 acts like 1 and 32 changes nothing.
static_assert(Bitwise::rol(1, 1) == INT32_MIN && Bitwise::ror(1, 1) == 2 && Bitwise::ror(1, 33) == 2 &&
              Bitwise::rol(7, 32) == 7);
static_assert(DigitHelper::getDigitValue(1234, 0) == 4 && DigitHelper::getDigitValue(1234, 3) == 1);
// Places beyond the number, negative numbers and negative places all yield 0.
static_assert(DigitHelper::getDigitValue(1234, 4) == 0 && DigitHelper::getDigitValue(-5, 0) == 0 &&
              DigitHelper::getDigitValue(5, -1) == 0);

TEST(Statics, WrapsAndNormalises) {
    // 190 - 360 = -170. At the ends the sign flips: 180 becomes -180 and -180 becomes 180, so both
    // values can come out.
    std::pair<float, float> angles[] = {{190, -170}, {-190, 170}, {180, -180}, {-180, 180},
                                        {540, -180}, {-540, 180}, {360, 0}};
    for (auto [from, to] : angles) {
        EXPECT_EQ(Statics::normalizeDegree(from), to) << from;
        EXPECT_EQ(Statics::normalizeDegree(double(from)), to) << from;
        // The same numbers serve as radians here. Wrapping takes off whole turns, which leaves the
        // cosine as it was.
        EXPECT_NEAR(std::cos(Statics::normalizeRadian(from)), std::cos(from), 0.001);
    }
    // Coming from below, the float version lands on the upper bound, while the integer version
    // treats the bound as excluded and gives 0 for -3 in 0..3. An empty range returns its bound in
    // both.
    EXPECT_EQ(Statics::wrap(-1.f, 0.f, 1.f), 1);
    EXPECT_EQ(Statics::wrap(2.5f, 0.f, 1.f), 0.5f);
    EXPECT_EQ(Statics::wrap(2.5f, 3.f, 3.f), 3);
    // In the last two rows the distances no longer fit 32 bits: INT32_MIN..0 is 2^31 wide, and
    // INT32_MAX minus that is -1.
    int whole[][4] = {{-1, 0, 3, 2},
                      {-3, 0, 3, 0},
                      {3, 0, 3, 0},
                      {5, 2, 2, 2},
                      {INT32_MAX, INT32_MIN, 0, -1},
                      {INT32_MIN, 0, INT32_MAX, INT32_MAX - 1}};
    for (auto& [x, min, max, out] : whole) EXPECT_EQ(Statics::wrap(x, min, max), out) << x;
    EXPECT_EQ(Statics::divSafe(7, 0), 0);
    EXPECT_EQ(Statics::divSafe(-7, 2), -3);
    // The true quotient, 2^31, has no place in an int32_t, so the dividend comes back.
    EXPECT_EQ(Statics::divSafe(INT32_MIN, -1), INT32_MIN);
    EXPECT_TRUE(Statics::isIn(0, 0, 1) && !Statics::isIn(1, 0, 1));
}

TEST(Statics, DecaysByHalfLives) {
    // The half-life comes first, then the time: two half-lives leave 0.5^2 = 0.25. A half-life of
    // 0 leaves nothing, unless no time has passed.
    EXPECT_EQ(Statics::calcRateByHalfLife(1.f, 2.f), 0.25f);
    EXPECT_EQ(Statics::calcRateByHalfLife(0.f, 1.f), 0);
    EXPECT_EQ(Statics::calcRateByHalfLife(0.f, 0.f), 1); // a paused frame moves nothing
    double sum = 0;
    // Adds up 1000 slices, each taken at its middle, as an independent value for the integral.
    for (int i = 0; i < 1000; ++i) sum += Statics::calcRateByHalfLife(0.5, (i + 0.5) / 1000) / 1000;
    EXPECT_NEAR(Statics::calcRateIntegralByHalfLife(0.5, 1.), sum, 1e-5);
    EXPECT_NEAR(Statics::calcRateIntegralByHalfLife(0.5f, 1.f), sum, 1e-5);
}

TEST(Statics, RotationsAndColours) {
    // A quaternion of length 2 must give the plain identity, so its length may not scale the
    // matrix. The diagonal sits at 0, 5, 10 and 15.
    auto m = Statics::Qua2Mat({0, 0, 0, 2});
    for (int i = 0; i < 16; ++i) EXPECT_EQ(m.m[i], i % 5 == 0);
    auto q = engine::Quaternion::euler(10, 200, 30);
    // q and -q are the same rotation, and the way back from a matrix picks the one whose w isn't
    // negative.
    EXPECT_TRUE(Statics::Mat2Qua(Statics::Qua2Mat(q)) == (q.w < 0 ? engine::Quaternion{-q.x, -q.y, -q.z, -q.w} : q));
    EXPECT_LT(distance(Statics::Qua2Mat(q).direction({1, 2, 3}), q * Vector3(1, 2, 3)), 1e-5);

    EXPECT_EQ(Statics::rgb2hsv({1, 0, 0, 1}), (engine::Vector4{0, 1, 1, 1}));
    // Hue is counted in whole turns, so 0, 1 and -1 are all red.
    for (float hue : {0.f, 1.f, -1.f}) EXPECT_EQ(Statics::hsv2rgb({hue, 1, 1, 1}), (engine::Colour{1, 0, 0, 1}));
    // Black and the greys have no hue of their own, so black and white test that the way back
    // doesn't depend on it. Alpha has to pass through unchanged.
    for (engine::Colour c :
         {engine::Colour{0.2f, 0.4f, 0.6f, 0.5f}, {0.9f, 0.1f, 0.3f, 1}, {0, 0, 0, 1}, {1, 1, 1, 0}}) {
        EXPECT_LT((Statics::hsv2rgb(Statics::rgb2hsv(c)).vector() - c.vector()).length(), 1e-5);
    }
}

TEST(Statics, AnglesGoClockwise) {
    struct Case {
        Vector2 to;
        float half, whole;
    } cases[] = {{{1, 0}, 90, 90}, {{-1, 0}, -90, 270}, {{0, -1}, -180, 180}, {{0, 1}, 0, 0}};
    for (auto& c : cases) {
        EXPECT_NEAR(Vector2Helper::angleS180({0, 1}, c.to), c.half, 0.001);
        EXPECT_NEAR(Vector2Helper::angleU360({0, 1}, c.to), c.whole, 0.001);
    }
}

TEST(BezierCurve, StaysFiniteWithManyPoints) {
    Vector3 three[] = {{0, 0, 0}, {1, 2, 0}, {2, 0, 0}};
    // The weights are 0.25, 0.5 and 0.25, so y = 0.5 * 2 = 1.
    EXPECT_EQ(BezierCurve::evaluate(three, 0.5f), Vector3(1, 1, 0));
    EXPECT_EQ(BezierCurve::evaluate({three + 1, 1}, 7), Vector3(1, 2, 0));
    EXPECT_EQ(BezierCurve::evaluate({}, 0.5f), Vector3());
    std::vector<Vector3> line;
    // Evenly spaced points on a line give x = 200 * t. With 201 points the middle binomial is
    // about 9e58, beyond the range of float, so weights computed that way would be infinite.
    for (int i = 0; i <= 200; ++i) line.emplace_back(static_cast<float>(i), 0);
    for (float t : {0.f, 0.25f, 0.5f, 1.f}) EXPECT_NEAR(BezierCurve::evaluate(line, t).x, 200 * t, 0.01);
}

TEST(DrawLine, WalksTheGrid) {
    auto walk = [](int x, int y, int toX, int toY, bool first, bool edges) {
        std::string out;
        DrawLine::bresenham(
            x, y, toX, toY, [&](int x, int y) { out += std::to_string(x) + "," + std::to_string(y) + " "; }, first,
            edges);
        return out;
    };
    EXPECT_EQ(walk(0, 0, 3, 1, true, false), "0,0 1,0 2,1 3,1 ");
    // Without the first cell the start is left out. With edges a diagonal step takes two moves:
    // 1,0 to 2,1 passes through 2,0, so neighbouring cells share a side.
    EXPECT_EQ(walk(0, 0, 3, 1, false, true), "1,0 2,0 2,1 3,1 ");
    EXPECT_EQ(walk(0, 0, -1, 3, true, false), "0,0 0,1 -1,2 -1,3 ");
    EXPECT_EQ(walk(0, 0, 0, -3, false, false), "0,-1 0,-2 0,-3 ");
    EXPECT_EQ(walk(2, 2, 2, 2, true, true), "2,2 ");
    EXPECT_EQ(walk(2, 2, 2, 2, false, true), "");
    EXPECT_EQ(walk(0, 0, 2, 2, true, false), "0,0 1,1 2,2 ");
}

TEST(Vectors, CountInTheirOwnWidth) {
    EXPECT_EQ(Int2(3, 4).norm(), 5);
    EXPECT_EQ(Int2(7, -7) / 2, Int2(3, -3));
    EXPECT_EQ(Int2(1, 0).cross({0, 1}), 1);
    EXPECT_EQ(Int3(1, 0, 0).cross({0, 1, 0}), Int3(0, 0, 1));
    // The remainder takes the sign of the dividend, as with fmod.
    EXPECT_EQ(Double3(5.5, -5.5, 1) % 2, Double3(1.5, -1.5, 1));
    EXPECT_TRUE(std::isnan(Float3().normalized().x));
    engine::Quaternion q = Float4(1, 2, 3, 4);
    EXPECT_EQ(q.w, 4);
    EXPECT_EQ(Float4(q), Float4(1, 2, 3, 4));
    Float3 back = Vector3(1, 2, 3);
    EXPECT_EQ(2 * back, Float3(2, 4, 6));
    static_assert(sizeof(Float3) == 12 && sizeof(Float4) == 16);
}

TEST(NumericalOperators, KeepToTheirTable) {
    auto& i = NumericalOperatorsInt::Instance();
    // Both names must lead to one shared table.
    EXPECT_EQ(&i, &NumericalOperators<int32_t>::Instance());
    EXPECT_EQ(i.Div(7, -2), -3);
    EXPECT_EQ(i.Mod(-7, 2), -1);
    EXPECT_EQ(i.Div(INT32_MIN, -1), INT32_MIN);
    EXPECT_EQ(i.Mod(INT32_MIN, -1), 0);
    EXPECT_EQ(i.Div(7, 0), 0);
    EXPECT_EQ(i.ModInt(7, 0), 0);
    EXPECT_EQ(i.Add(INT32_MAX, 1), INT32_MIN);
    EXPECT_EQ(i.CreateFromDouble(-2.9), -2);
    EXPECT_EQ(i.CreateFromFloat(3e9f), INT32_MAX);
    EXPECT_EQ(i.MultFloat(-3, 0.5f), -1);
    EXPECT_EQ(i.Sqrt(15), 3);
    EXPECT_EQ(i.Sqrt(-4), 0);
    // The integer table returns the difference, not just its sign; callers may rely on no more
    // than the sign, as the other tables give 1 or -1.
    EXPECT_EQ(i.CompareTo(3, 10), -7);
    EXPECT_THROW(i.Abs(INT32_MIN), base::NumberOverflow);

    auto& l = NumericalOperatorsLong::Instance();
    EXPECT_EQ(l.Sqrt(1'000'000'000'000'000'000), 1'000'000'000);
    // A difference cut to 32 bits would be 0 here and call the two equal.
    EXPECT_EQ(l.CompareTo(0, 4294967296), -1);
    EXPECT_EQ(l.MultFloat(16777217, 1), 16777216); // in single precision

    float nan = std::nanf("");
    auto& f = NumericalOperatorsFloat::Instance();
    EXPECT_EQ(f.CompareTo(nan, 1), 1);
    EXPECT_EQ(f.CompareTo(0.f, -0.f), 0);
    // A comparison with NaN is false, so the second operand is returned, and the order of the
    // arguments decides. The double table below gives NaN either way.
    EXPECT_EQ(f.Max(nan, 1), 1);
    EXPECT_TRUE(std::isnan(f.Max(1, nan)));
    EXPECT_EQ(f.ModDouble(5.5f, 2), 1.5f);
    EXPECT_FALSE(std::signbit(f.Abs(-0.f)));

    auto& d = NumericalOperatorsDouble::Instance();
    EXPECT_TRUE(std::isnan(d.Max(nan, 1)) && std::isnan(d.Min(1, nan)));
    EXPECT_TRUE(std::signbit(d.Abs(-0.)));

    auto& v = NumericalOperatorsVector2::Instance();
    // Vectors compare by x first and by y when x is equal, whereas Max works on each component by
    // itself.
    EXPECT_EQ(v.CompareTo({1, 5}, {1, 2}), 1);
    EXPECT_EQ(v.CompareTo({0, 9}, {1, 0}), -1);
    EXPECT_EQ(v.Max({1, 4}, {3, 2}), (Vector2{3, 4}));
    EXPECT_EQ(v.ModFloat({5.5f, -5.5f}, 2), (Vector2{1.5f, -1.5f}));
    // The float components divide to infinity, unlike the integer table, where division by 0 gives
    // 0.
    EXPECT_EQ(v.DivInt({1, -2}, 0).y, -INFINITY);
    EXPECT_EQ(NumericalOperatorsVector3::CompareTo({1, 2, 3}, {1, 2, 4}), -1);
    EXPECT_EQ(NumericalOperatorsVector3::CreateFromInt(2), Vector3(2, 2, 2));
}
