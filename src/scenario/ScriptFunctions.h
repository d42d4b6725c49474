#pragma once
#include "engine/Routine.h"
#include "scenario/Util.h"
#include "script/FunctionBinder.h"

namespace Scenario {

class ScenarioPlayer;
namespace TextSystem {
class Base;
}

// What scripts can call of a scene. Also of a player that was never started: the packer tests scripts with it.
struct ScriptFunctions {
    using Binder = FunctionUtil::FunctionBinder;
    using Player = engine::Ref<ScenarioPlayer>;

    static void bindMessages(Binder& binder, Player p); // what is said next, and how
    static void bindScene(Binder& binder, Player p);    // layout, stage, choices, waits
    static void bindFaders(Binder& binder, Player p);
    static void bindFigures(Binder& binder, Player p);
    static void bindLooks(Binder& binder, Player p); // where figures look, cameras
    static void bindObjects(Binder& binder, Player p);
    static void bindStages(Binder& binder, Player p); // staged cut-ins, captions, chats
    static void bindNodes(Binder& binder, Player p);  // their places and moves
    static void bindFades(Binder& binder, Player p);  // of figures and objects
    static void bindEffects(Binder& binder, Player p);
    static void bindFields(Binder& binder);
    static void bindCharacters(Binder& binder, Player p); // which of the player's own take part
    static void bindSounds(Binder& binder, Player p);
    static void bindGame(Binder& binder, Player p);

    // Begins something and waits until it calls back, or until nobody is left who could.
    using Ended = std::function<void()>;
    static engine::Routine untilEnded(std::function<void(Ended ended)> begin);
    static base::Hash voiceOwner(base::Hash id); // of an actress or a character; 0: nobody knows her

private:
    static base::Hash id(const ScrArg& arg) { return Util::convArgtoHash(arg); }
    static std::string text(const ScrArg& arg) { return arg.Str().value_or(""); }

    static engine::Routine waitForText(Player p, engine::Ref<TextSystem::Base> system, bool isWaiting);
    static engine::Routine playMovie(Player p, std::string id);
};

}
