#pragma once

// With whom and where the battle begins.
class BattleStartSetting {};
