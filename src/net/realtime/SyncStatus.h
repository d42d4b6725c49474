#pragma once

// What the players of a battle wait for together, in its order. Scripts use numbers of their own beside these.
enum class SyncStatus : int {
    NotReady = 0,
    Ready = 3,
    Result = 90,
    PrepareStart = 100,
    SyncStart,
    StartStage,
    CollectResult,
    PrepareEnd,
    EndStage,
    LoadFile = 500,
    LoadMap = 980,
    StartDemo = 1000,
    WaitBattle = 1020,
    WaitAction = 1200,
    ForceExit = 1210,
    ForceRetry = 1220,
    AreaResult = 1230,
};
