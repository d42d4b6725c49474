#pragma once
#include "engine/Math.h"

// Geometry and easing of the battle: bullets, funnels, event moves, the camera.
class MathUtil {
public:
    using Vector3 = engine::Vector3;
    using Quaternion = engine::Quaternion;

    enum class EaseType { Linear, EaseIn, EaseOut, EaseInOut, EaseOutIn, EaseInCubic, EaseOutCubic };

    static constexpr int MaxVertexDeltaCone = 4;
    static constexpr int MaxVertexWingForm = 6;

    static Vector3 RandomVector();             // of length 1
    static Vector3 RandomVector(Vector3 mask); // each part up to the mask's, either way

    // -180 to 180; negative when vec2 lies to the left, or on the far side of `n`.
    static float CalcAngle(Vector3 vec1, Vector3 vec2);
    static float CalcAngle(Vector3 vec1, Vector3 vec2, Vector3 n);

    static constexpr Vector3 XYtoXZ(Vector3 from) { return {from.x, 0, from.y}; }
    static constexpr Vector3 XZtoXY(Vector3 from) { return {from.x, from.z, 0}; }
    static constexpr Vector3 CenterPosition(Vector3 a, Vector3 b) { return (a - b) * 0.5f + b; }

    // Whether b lies beside or behind a, seen from above. Then the crossing is the point of a's line of sight nearest
    // to b, else a itself.
    static bool isOverOrthogonalLineXZ(Vector3 aPosition, Quaternion aRotation, Vector3 bPosition,
                                       Vector3& crossPosition);
    // The point level with b on the line that goes through a from side to side.
    static Vector3 getSideForwardCornerXZ(Vector3 aPosition, Quaternion aRotation, Vector3 bPosition);

    // Where a shot of speed `ps` from `p` meets a target at `t` that moves along `tvn` with speed `ts`. False and zero
    // when it never does.
    static bool CalcDeviationPosition(Vector3& q, Vector3 p, float ps, Vector3 t, Vector3 tvn, float ts);

    static constexpr EaseType intToEaseType(int type) {
        return type >= 1 && type <= 6 ? EaseType(type) : EaseType::Linear;
    }
    static float easeRatio(EaseType easeType, float value); // `value` isn't clamped

    // Places in a formation, by any index from 0.
    static Vector3 deltaCone(int index);
    static Vector3 wingForm(int index);

    // Rises, stays and falls, each in its time, and trails a little behind.
    class CustomEase {
    public:
        enum class Phase { None, In, Keep, Out, Finish };

        void setup(EaseType inType, EaseType outType, float inSec, float keepSec, float outSec);
        void reset();
        float update(float deltaTime, Phase& phase);
        float execInEase(float sec) const;
        float execOutEase(float sec) const;

    private:
        EaseType inType_ = EaseType::Linear, outType_ = EaseType::Linear;
        float inSec_ = 0, keepSec_ = 0, outSec_ = 0, totalSec_ = 0;
        float execSec_ = 0;
        float prevResult_ = 0;
    };
};
