#pragma once

// What a battle brought.
class BattleResult {};
