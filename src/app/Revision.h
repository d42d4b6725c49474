/*
 * Constants that name the build; SessionKeeper falls back on NUMBER for asset versions.
 */
#pragma once

class Revision {
public:
    static constexpr int NUMBER = 23094;
    static constexpr const char* name_g = "release_20190819102827_rev_23094";
};
