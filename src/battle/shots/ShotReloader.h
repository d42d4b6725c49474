#pragma once

// Whether a weapon is loaded.
class ShotReloader {
public:
    bool IsEnableShot() const { return true; }
};
