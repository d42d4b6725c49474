#pragma once
#include "base/Value.h"
#include "engine/animation/ControllerData.h"

// How clips and controllers are written, by people and by the packer.
//
//     clip: {"name": "wave", "length": 1.5, "loop": true,
//            "tracks": [{"path": "arm/hand", "field": "rotation", "keys": [[[0, 0], [1.5, 90]], [], []]}],
//            "events": [{"time": 0.5, "call": "onWave", "with": 3}]}
//
// A key is [time, value] or [time, value, in tangent, out tangent]; a curve that is a number holds it. A reference has
// "assets": [[0, "ui/sun"], [0.5, "ui/moon"]] in place of keys.
//
//     controller: {"parameters": {"Visible": false, "Go": "trigger", "Amount": 0, "Speed": 0.5},
//                  "layers": [{"name": "Base Layer", "entry": "Idle", "states": [
//                      {"name": "Idle", "clip": "idle", "to": [{"state": "Wave", "if": ["Go", "!Visible", "Amount >
//                      2"]}]},
//                      {"name": "Wave", "clip": "wave", "to": [{"state": "Idle", "at": 1, "fade": 0.2}]}]}],
//                  "clips": [{…}, "animations/wave.anim"]}
//
// Or {"line": "Panel"}, as components write it.
namespace engine {

base::Value write(const ClipData& clip);
base::Value write(const ControllerData& controller);

// Both throw std::runtime_error that names what is wrong and where. `find` gives the clip that a controller names by
// its path; none there is an error too.
using ClipFinder = std::function<std::shared_ptr<const ClipData>(std::string_view path)>;
ClipData readClip(const base::Value& value);
ControllerData readController(const base::Value& value, const ClipFinder& find = {});

}
