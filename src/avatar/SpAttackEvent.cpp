/*
 * Registers the methods that clips call, each under its own name as text; a method renamed here
 * would no longer be found by clips that use the old name.
 */
#include "avatar/SpAttackEvent.h"

COMPONENT(SpAttackEvent)

void SpAttackEvent::fields(engine::Fields& f) {
    f.operation<&SpAttackEvent::Event>("Event", this);
    f.operation<&SpAttackEvent::playSe>("playSe", this);
    f.operation<&SpAttackEvent::playVoice>("playVoice", this);
    f.operation<&SpAttackEvent::stopSe>("stopSe", this);
    f.operation<&SpAttackEvent::playMusicFixTime>("playMusicFixTime", this);
    f.operation<&SpAttackEvent::playMusic>("playMusic", this);
    f.operation<&SpAttackEvent::stopMusic>("stopMusic", this);
    f.operation<&SpAttackEvent::playEffect>("playEffect", this);
}
