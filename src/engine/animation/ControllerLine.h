#pragma once
#include "engine/animation/ControllerData.h"

namespace engine {

// Makes an animator's controller from the line that a component writes beside its animator field, where nobody has
// written a better one: the states that its code waits for and the operations that it wants to be called.
//
//     Panel                 flag "Visible": Hidden; on: FadeIn > Idle*; off, from every other state: FadeOut > Hidden
//     Panel on              the same, visible from the start
//     A                     a state that holds its end; the first one without flag or trigger is the entry
//     A > B                 goes on to B at its end
//     A*                    loops
//     A(op, op2=3@0.5)      calls op at its end and op2 with 3 when half of it is over
//     A[alpha_=0>1]         writes the component's field alpha_ from 0 to 1; A[x:CanvasGroup.alpha=1]: that of a child
//     A unless F            is entered only while flag F is off
//     F?: A > B             flag F leads there from the entry
//     T!: A                 trigger T leads there from every state
//     N#: A                 integer N leads through that many copies of A
//     F?  T!  N#            a state of that name; with a colon and nothing behind it, only the parameter
//     Shot{0..49}*          fifty states; {01..25..3} counts in steps of 3
//     6 layers              all of it on each of six layers
//
// Parts are separated by ";" or ",". In a panel a flag of its own leads from Idle to a state of its name while it is
// on, and a trigger's state or one that code plays goes back to Idle; but In, Out, ToIn and ToOut hold.
struct ControllerLineOptions {
    std::string component = {}; // the one that the line belongs to: bare fields are written on it
    bool canvasGroup = false;   // the object has one: states that show or hide fade it
    float length = 0.2f;        // seconds of a state
};
// Throws std::invalid_argument with what was expected where.
ControllerData controllerFromLine(std::string_view line, const ControllerLineOptions& options = {});

}
