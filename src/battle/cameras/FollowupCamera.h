#pragma once

// One camera move.
class FollowupCamera {};
