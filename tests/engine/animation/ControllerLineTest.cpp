/*
 * Builds controllers from one-line descriptions, drives them with short scripts and compares the
 * states passed and the events fired with an expected string. Each word of a script acts on the
 * same AnimatorMachine, steps it once and appends the notes taken from it, so the output follows
 * the order of the words. The other tests sample the curves a line produces at the end of their
 * clips, and expect std::invalid_argument for lines that make no sense.
 */
#include "engine/animation/ControllerLine.h"
#include "engine/animation/AnimatorMachine.h"
#include <gtest/gtest.h>

using namespace engine;

namespace {

// What code does with the animator, one word each, and what comes back: the states passed and the operations called.
//     +Flag  -Flag  !Trigger  Number=3  ~State (played by name)  . (2 s pass)
std::string run(const ControllerData& data, std::string_view script) {
    AnimatorMachine machine(std::make_shared<ControllerData>(data));
    std::string out;
    while (!script.empty()) {
        // Without a further blank, find() gives npos: the word is then the whole rest, and the
        // empty script ends the loop. Words are parted by exactly one blank, since an empty word
        // would make substr(1) below throw std::out_of_range.
        const size_t blank = script.find(' ');
        const std::string word(script.substr(0, blank));
        script = blank == script.npos ? "" : script.substr(blank + 1);
        const std::string name = word.substr(1);
        // The sign '=' is looked for first, so "Amount=3" splits into "Amount" and 3. Other words
        // lose their first character: "+Visible" and "!Get" both set a flag, "-Visible" clears
        // one, and "." fits no branch and just lets time pass.
        if (const size_t equal = word.find('='); equal != word.npos)
            EXPECT_TRUE(machine.setNumber(word.substr(0, equal), std::stof(word.substr(equal + 1)))) << word;
        else if (word[0] == '~')
            EXPECT_TRUE(machine.start(name, {.at = 0})) << word;
        else if (word[0] != '.')
            EXPECT_TRUE(machine.setFlag(name, word[0] != '-')) << word;
        // A step of 0 lets conditions act before the next word without any time passing. So
        // "+Visible -Visible ." enters FadeIn and then FadeOut, but not Idle.
        machine.step(word == "." ? 2 : 0);
        for (const auto& note : machine.takeNotes()) {
            std::string told;
            if (note.kind == AnimatorMachine::Note::Kind::ClipEvent) {
                // An event whose argument isn't a string is shown with empty brackets.
                told = note.event->operation + "()";
                if (const auto* text = std::get_if<std::string>(&note.event->argument))
                    told = note.event->operation + "(" + *text + ")";
            }
            // A note holds an id instead of a text, so the name is found by comparing ids with the
            // states of layer 0. Entries on further layers are left out, which keeps the row with
            // 6 layers down to "Idle FadeIn".
            if (note.kind == AnimatorMachine::Note::Kind::Entry)
                for (const auto& state : data.layers[0].states)
                    if (NameId(state.name) == note.state.name && note.layer == 0) told = state.name;
            // Other kinds of notes leave told empty and add nothing, not even a blank.
            if (!told.empty()) out += (out.empty() ? "" : " ") + told;
        }
    }
    return out;
}

}

TEST(ControllerLine, reachesWhatTheCodeWaitsFor) {
    struct Case {
        const char *line, *script, *passed;
    };
    // The state a machine starts in is part of the result: "Entry" where the line names none to
    // begin with. h{01..25..3} counts by 3 and keeps the leading zero: h01, h04 and so on up to
    // h25. With Amount#, setting 3 passes Show1 and Show2 on the way to Show3, and each fires its
    // event.
    for (const Case& c : {
             Case{"Panel", ". +Visible . -Visible .", "Hidden FadeIn Idle FadeOut Hidden"},
             {"Panel", "+Visible -Visible .", "Hidden FadeIn FadeOut Hidden"},
             {"Panel on", ". -Visible .", "Hidden FadeIn Idle FadeOut Hidden"},
             {"Panel on; FadeOut(_AnimEv_EndFx)", ". -Visible .", "Hidden FadeIn Idle FadeOut _AnimEv_EndFx() Hidden"},
             {"Panel; Select?", "+Visible . +Select . -Select . +Select -Visible .",
              "Hidden FadeIn Idle Select Idle Select FadeOut Hidden"},
             {"Panel; Get!; Big", "+Visible . !Get . ~Big .", "Hidden FadeIn Idle Get Idle Big Idle"},
             {"Panel; Get!", "!Get . +Visible .",
              "Hidden FadeIn Idle Get Idle"}, // nothing flashes up while it is hidden
             {"Panel; Out!", "+Visible . !Out . .", "Hidden FadeIn Idle Out"},
             {"Panel; PreWait?:", "+PreWait +Visible .", "Hidden FadeIn Idle"},
             {"Panel; FadeIn(_AnimEv_OnBegin) unless Opening; FadeOut(_AnimEv_OnHidden); CamFx_Flash!",
              "+Opening +Visible . -Opening . !CamFx_Flash . -Visible .",
              "Hidden FadeIn _AnimEv_OnBegin() Idle CamFx_Flash Idle FadeOut _AnimEv_OnHidden() Hidden"},
             {"", ".", "Entry"},
             {"(stop)", ".", "Main stop()"},
             {"{0..9} > end", "~3 . ~9 .", "0 3 end 9 end"},
             {"k02 > moveBlendTree*; k04 > k01*; l02 > l03*; l04 > l01*", "~k02 . ~k04 . ~l02 . ~l04 .",
              "k02 k02 moveBlendTree k04 k01 l02 l03 l04 l01"},
             {"h{01..25..3}(Event=ControlleOff@0, Event=ShotEvent); h{03..27..3}(Event=ControlleOn)", "~h25 . ~h27 .",
              "h01 h25 Event(ControlleOff) Event(ShotEvent) h27 Event(ControlleOn)"},
             {"Idle; FadeOut_Complete; FadeIn_SlideUp1 > FadeIn_Complete", "~FadeIn_SlideUp1 .",
              "Idle FadeIn_SlideUp1 FadeIn_Complete"},
             {"ChangeLoop*; Change!: ChangeOut > CoolTime", ". !Change . ~ChangeLoop",
              "ChangeLoop ChangeOut CoolTime ChangeLoop"},
             {"FadeIn > Idle*; FadeOut > Hidden", ". ~FadeOut .", "FadeIn Idle FadeOut Hidden"},
             {"ToOut!: Out", ". !ToOut .", "Entry Out"},
             {"Begin > Hidden", ".", "Begin Hidden"},
             {"In!: In(onAnimEnd); Out!: Out(onAnimEnd)", "!In . !Out .", "Entry In onAnimEnd() Out onAnimEnd()"},
             {"Hidden; Visible!: Show > Hidden", ". !Visible .", "Hidden Show Hidden"},
             {"Wait; Shot{0..49}*(AnimEventEndAnimShot)", ". ~Shot1 . ~Shot49 .",
              "Wait Shot1 AnimEventEndAnimShot() Shot49 AnimEventEndAnimShot()"},
             {"BeginWait; Main > End", ". ~Main .", "BeginWait Main End"},
             {"Begin?: Main > End", ". +Begin .", "Entry Main End"},
             {"Amount#: Show(_AnimEv_CntTktShown)", ". Amount=3 . .",
              "Entry Show1 _AnimEv_CntTktShown() Show2 _AnimEv_CntTktShown() Show3 _AnimEv_CntTktShown()"},
             {"Idle; FadeIn; Hidden; 6 layers", ". ~FadeIn .", "Idle FadeIn"},
             {"motion{1..3}!: Motion{1..3} > end", "!motion2 .", "Entry Motion2 end"},
             {"End?: Out > Hidden", ". +End .", "Entry Out Hidden"},
         })
        EXPECT_EQ(run(controllerFromLine(c.line), c.script), c.passed) << c.line << "\n    " << c.script;
}

TEST(ControllerLine, writesFields) {
    // A field without a component gets "Window", so alpha_ becomes Window.alpha_, while
    // rootCG_:CanvasGroup.blocksRaycasts brings its own path and component, and active has
    // neither. The line doesn't mention the root's CanvasGroup, yet its tracks are expected too,
    // ending at 1 in FadeIn and at 0 in Out.
    const ControllerData data =
        controllerFromLine("Panel; FadeIn[alpha_=0>1, rootCG_:CanvasGroup.blocksRaycasts=1]; Out!: Out[active=0]",
                           {.component = "Window", .canvasGroup = true});
    // Each track is one line of text with its value at the end of the clip, so alpha_=0>1 shows as
    // 1. int() cuts off fractions: a curve that ends at 0.99 would show as 0. The order of clips
    // and tracks counts as well.
    std::string all;
    for (const auto& clip : data.clips)
        for (const auto& track : clip->tracks)
            if (clip->name == "FadeIn" || clip->name == "Out")
                all += track.path + "/" + track.component + "." + track.field + " " +
                       std::to_string(int(track.parts[0].evaluate(clip->length))) + "\n";
    EXPECT_EQ(
        all, "/CanvasGroup.alpha 1\n/CanvasGroup.blocksRaycasts 1\n/Window.alpha_ 1\n"
             "rootCG_/CanvasGroup.blocksRaycasts 1\n/CanvasGroup.alpha 0\n/CanvasGroup.blocksRaycasts 0\n/.active 0\n");
}

TEST(ControllerLine, saysWhatItDoesNotUnderstand) {
    // Among these are brackets without a partner, a range that runs down (A{5..1}), a condition
    // without its ? or ! (A: B) and one name used for two kinds of parameter (F?; F!). Another
    // type of exception fails the test too.
    for (const char* line : {"A(", "A)", "A: B", "F?: A: B", "> A", "A >", "A{1}", "A{5..1}", "A[x]", "A[x=y]",
                             "A(op@2)", "A* B", "0 layers", "F?; F!", "T![x=1]"})
        EXPECT_THROW(controllerFromLine(line), std::invalid_argument) << line;
}
