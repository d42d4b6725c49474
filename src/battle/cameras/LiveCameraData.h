#pragma once
#include "engine/Math.h"
#include "gfx/Shaker.h"
#include <string>

// One step of the camera that films a special attack. Places are seen from the character, angles are degrees, and times
// are frames until the camera prepares them.
struct LiveCameraData {
    enum class MoveMode : int { Slerp, Lerp, Turnning }; // half a circle, straight, around the character
    enum class CameraType : int { In, Loop, Out };       // once, until the attack tells the end of its loop, after that
    enum class EasingType : int { linear, inQuad, outQuad, inOutQuad, inCublic, outCubic, inOutCubic };
    using ShakeType = Sub::Fx::Shaker::ShakeType;

    // From a column of the table: "[x, y, z, roll, move, wait, mode, look x, y, z, …]". Raises an error.
    static LiveCameraData convertStringToData(const std::string& text);

    engine::Vector3 startPosition, targetPosition;
    float transitionTime = 0, waitTime = 0;
    float startRotationZ = 0, targetRotationZ = 0;
    MoveMode moveMode = MoveMode::Slerp;
    engine::Vector3 startLookAtOffset, targetLookAtOffset;
    CameraType cameraType = CameraType::In;
    float turnningAngle = 0, turnningRadius = 0;
    EasingType easingType = EasingType::linear;
    bool isInterpolateLookAt = true, isInterpolateZRotation = true; // else it jumps there
    ShakeType shakeType = ShakeType::None;
    engine::Vector2 shakeForce; // in pixels
    float shakeDelay = 0, shakeTime = 0, shakeCycle = 0;
    bool isShakeRand = false;
    std::string uiKey; // which picture shows meanwhile
    float uiDelay = 0, uiTime = 0;
};
