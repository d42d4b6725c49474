/*
 * Compiles short scripts, runs them and compares what they log or how they fail. Scripts holds
 * texts by name, compiles them through its builder and gathers what note writes. Most tests hand a
 * text to run and read the answer, while others fetch an interpreter with get and drive it with
 * play, to look at it between waits. The last ones damage compiled files and texts at random,
 * where an error is a fine outcome and a crash isn't.
 */
#include "script/runtime/BCInterpreterV100.h"
#include "tests/script/Scripts.h"
#include <gtest/gtest.h>

using Fennic::BCInterpreter;

TEST(ScriptLanguage, RunsWhatItSays) {
    // The log holds each noted value with a space after it, and the number of frames if the script
    // had to wait. Values worth knowing: 0 / 0 gives 0, an empty text is false but "0" is true,
    // and a bare return counts as 0, so f() + 1 is 1.
    struct {
        // Assigning to a parameter stays within its call: f("q", 1) gives "q1!", and the outer
        // call makes "pq1!" of it and adds its own mark, so "pq1!!". A jumpto to an unknown label
        // simply goes on with the next line.
        const char *text, *log;
    } cases[] = {
        // numbers
        {"note(7 / 2)\nnote(6 / 3)\nnote(0 / 0)\nnote(1 + 2 * 3)\nnote(-2 * 3)\nnote(2 - -1)", "3.5 2 0 7 -6 3 "},
        {"note(9223372036854775807 + 1)", "-9223372036854775808 "},
        {"a = 0.1\nnote(a + 0.2)\nnote(a . 1)", "0.3 0.11 "},
        {"a = 1.5 + 1\nnote(a)\nb = a\nnote(b)", "2.5 2.5 "},
        // comparisons: texts have no order, and a negated "less" is true
        {"note(1 == 1.0)\nnote(\"a\" == \"a\")\nnote(\"1\" == 1)\nnote(\"a\" < \"b\")\nnote(\"a\" >= \"b\")",
         "1 1 0 0 1 "},
        // a join takes all that follows it
        {"note(\"a\" . 1 + 2)\nnote(\"a\" . \"b\" == \"b\")", "a3 a1 "},
        // the second half is asked only where it matters
        {"func yes(x)\nnote(x)\nreturn 1\nend\nnote(0 && yes(1))\nnote(1 || yes(2))\nnote(1 && yes(3))\nnote(0 || 0)",
         "0 1 3 1 0 "},
        {"if \"\"\nnote(1)\nelif \"0\"\nnote(2)\nelse\nnote(3)\nend", "2 "},
        {"if 0\nnote(1)\nelif 0\nnote(2)\nelse note(3)\nend", "3 "},
        {"a = 1\nif a == 1\nif a == 2\nnote(1)\nelse\nnote(2)\nend\nnote(3)\nend", "2 3 "},
        // functions
        {"func fib(n)\nif n < 2\nreturn n\nend\nreturn fib(n - 1) + fib(n - 2)\nend\nnote(fib(15))", "610 "},
        {"func f(a, b)\nc = a . b\na = c . \"!\"\nreturn a\nend\nx = f(\"p\", f(\"q\", 1))\nnote(x)\nnote(f(1, 2))",
         "pq1!! 12! "},
        {"func f()\nreturn\nend\na = 5\nb = f() + 1\nnote(a)\nnote(b)", "5 1 "},
        {"total = 0\nfunc add(n)\ntotal = total + n\nend\nadd(2)\nadd(3)\nnote(total)", "5 "},
        // jumps
        {"i = 0\n*top\ni = i + 1\nif i < 4\ngoto \"top\"\nend\nnote(i)", "4 "},
        {"jumpto \"b\"\n*a\nnote(1)\n*b\nnote(2)\njumpto \"nowhere\"\nnote(3)", "2 3 "},
        {"func f(to)\njumpto to\n*x\nreturn \"x\"\n*y\nreturn \"y\"\nend\nnote(f(\"y\"))\nnote(f(\"x\"))", "y x "},
        // lines, waits, objects
        {"{ある朝}\na = {二つ目}\nnote(a . \"!\")\n{\n三つ目\n}", "<main:0> <main:1>! <main:2> (2 frames) "},
        {"note(later(4) + 1)", "9 (3 frames) "},
        {"o = object(5)\np = o\nnote(open(p))\no = 0\nnote(open(p))", "5 5 "},
        {"exit = 3 // a name as any other\nnote(exit)", "3 "},
    };
    // One set of Scripts serves all cases, so nothing may linger from one run to the next.
    Scripts scripts;
    for (auto& [text, log] : cases) EXPECT_EQ(scripts.run(text), log) << text;
}

TEST(ScriptLanguage, FailsWithPlaceAndReason) {
    // The error follows what was logged before it, as the leading 1 of the first case shows.
    struct {
        const char *text, *error;
    } cases[] = {
        {"note(1)\nfunc half()\nreturn 1 / 0\nend\nhalf()",
         "1 \n スクリプト名: main, エラー行数: 2\nAttempted to divide by zero."},
        {"nobody(1)", "'nobody' is not implemented in script, import and runtime."},
        {"func f(a, b)\nend\nf(1)", "argument count is invalid. func = f, argc = 2, call = 1"},
        {"func f()\nf()\nend\nf()", "call each other too deeply"},
        {"note(1 + \"a\")", "右辺が数値以外であるため演算できませんでした。type = TypeStrPtr, val = a"},
    };
    Scripts scripts;
    // Only a part has to match, since the place and other text may surround it.
    for (auto& [text, error] : cases) EXPECT_NE(scripts.run(text).find(error), std::string::npos) << scripts.run(text);
}

TEST(ScriptLanguage, TellsWhereItCantBeRead) {
    // Lines count from one. A label belongs to its function: the goto inside f doesn't find the *x
    // after its end. Parameters, functions and labels may each be defined only once.
    struct {
        const char* text;
        int line;
        const char* error;
    } cases[] = {
        {"a = 1\nnote(", 2, "syntax error line:2 pos:0 '\n'"},
        {"a == b == c", 1, "syntax error line:1 pos:9 '=='"},
        {"func f()\n\na = 1 ^ 2\nend", 3, "識別子として認識できません。:^"},
        {"a = 1\nb = \"x\n\"", 2, "文字列の途中での改行はできません。"},
        {"func f(a, a)\nend", 1, "引数名が多重定義されている:a"},
        {"func f()\nend\nfunc f()\nend", 3, "関数が多重定義されている:f"},
        {"a = 1\n\n{  }", 3, "invalid error: line = 3"},
        {"a = {never ends", 2, "invalid error: line = 2"},
        {"a = 1\nfunc f()\ngoto *a\nend", 3, "gotoのlabel指定が文字列になっていません。"},
        {"func f()\nb = 1\ngoto \"x\"\nend\n*x", 3, "goto文の飛び先ラベルが見つかりません"},
        {"return 1", 1, "グローバル領域にreturnがありました。"},
        {"*a\nb = 1\n*a", 3, "同じ名前のラベル"},
        {"note(1)\nnote(99999999999)", 2, "intergerで整数変換できませんでした"},
    };
    for (auto& [text, line, error] : cases) {
        try {
            Scripts::compile("main", text);
            // Reached only if the text compiled, which none of these may.
            ADD_FAILURE() << text;
        } catch (const Fennic::CompileError& e) {
            EXPECT_EQ(e.line, line) << text;
            EXPECT_NE(std::string(e.what()).find(error), std::string::npos) << e.what();
        }
    }
}

TEST(ScriptLanguage, ScriptsShareWhatTheyImport) {
    Scripts scripts;
    // tools and deep both define add. A plain add(1, 2) finds the one in tools, and deep:add
    // reaches the other by its script's name, though main doesn't import deep itself.
    scripts.texts["tools"] =
        "import deep\ncount = \"t\" . \"1\"\nfunc add(a, b)\ncount = count . \"+\"\nreturn a + b\nend\n"
        "func slow(a)\nreturn later(a)\nend\nfunc broken()\nreturn 1 / 0\nend";
    scripts.texts["deep"] = "func deep()\nreturn \"deep\"\nend\nfunc add(a, b)\nreturn \"other\"\nend";
    // The assignment in the branch that isn't taken mustn't make count a variable of main's own:
    // it still reads "t1" with the "+" that add appended in tools.
    EXPECT_EQ(
        scripts.run(
            "import tools\nnote(add(1, 2))\nnote(count)\nif 0\ncount = 0\nend\nnote(deep())\nnote(deep:add(1, 2))"),
        "3 t1+ deep other ");
    EXPECT_EQ(scripts.run("import tools\nnote(slow(4))"), "8 (3 frames) ");
    // The script's own add comes before the imported one, and a prefix picks either of them.
    EXPECT_EQ(
        scripts.run("func add(a)\nreturn a\nend\nimport tools\nnote(add(5))\nnote(main:add(6))\nnote(tools:add(1, 2))"),
        "5 6 3 ");
    EXPECT_NE(scripts.run("import tools\nadd(1)").find("func = add, argc = 2, call = 1"), std::string::npos);
    // A copy begins with what the imports' own code has left, and two copies don't meet.
    auto first = scripts.get("main"), second = scripts.get("main");
    scripts.log = "";
    scripts.texts["main"] = "import tools\nnote(count)\ncount = 7\n";
    // Without this the builder could go on using what it has compiled of the former main.
    scripts.builder.clear();
    scripts.get("main")->play();
    // The first copy has set count to 7 by now, and this one must still begin with t1.
    scripts.get("main")->play();
    EXPECT_EQ(scripts.log, "t1 t1 ");
}

TEST(ScriptLanguage, CallerGoesOnAfterAnImportFailed) {
    Scripts scripts;
    // The join leaves a text in a local variable before the division fails, so there is something
    // to clear away in the middle of the call.
    scripts.texts["tools"] = "func broken(a)\nb = a . \"x\"\nreturn 1 / 0\nend";
    scripts.texts["main"] = "import tools\nfunc f()\nx = 3\nbroken(1)\nreturn x\nend\nnote(f())";
    auto script = scripts.get("main");
    // The failure in tools ends only that call. f goes on with its own x, which must still be 3,
    // and the error can be asked for afterwards.
    EXPECT_EQ(script->play(), BCInterpreter::StateEnd);
    EXPECT_EQ(scripts.log, "3 ");
    EXPECT_NE(script->getErrorStr().find("スクリプト名: tools"), std::string::npos);
}

TEST(ScriptLanguage, ImportsInACircleAreRefused) {
    // main imports b and b imports main, which would never come to an end. The message shows the
    // chain.
    Scripts scripts;
    scripts.texts["b"] = "import main";
    EXPECT_EQ(scripts.run("import b"), "インポートの循環参照が起きています。:\n->main\n  b->main\n\n");
    EXPECT_EQ(scripts.run("import nobody"), "missing nobody\n");
}

TEST(ScriptLanguage, TheGameCallsInBetween) {
    Scripts scripts;
    scripts.texts["tools"] = "func other(a)\nreturn a . \"!\"\nend";
    scripts.texts["main"] = "import tools\nfunc twice(a)\nreturn a * 2\nend\nfunc wait()\nreturn later(1)\nend\n"
                            "i = 1\nnote(later(5))\nnote(i)";
    auto script = scripts.get("main");
    // The script now waits in later(5), and the calls below come in between without disturbing it.
    EXPECT_EQ(script->play(), BCInterpreter::StateContinue);
    auto call = [&](const char* name, std::vector<ScrArg> args) { return *script->callFromOuter(name, args).text(); };
    EXPECT_EQ(call("twice", {ScrArg(4)}), "8");
    EXPECT_EQ(call("other", {ScrArg("hey")}), "hey!");
    // An unknown name gives 0 and, as the next line checks, leaves no error.
    EXPECT_EQ(call("nobody", {}), "0");
    EXPECT_EQ(script->getErrorStr(), "");
    // A call from outside can't wait for a frame, so wait ends with 0 and an error, while the main
    // script can still go on.
    EXPECT_EQ(call("wait", {}), "0"); // given up
    EXPECT_NE(script->getErrorStr().find("'wait' waits"), std::string::npos);
    while (script->play() == BCInterpreter::StateContinue) {
    }
    // later(5) gives 10, and i still has its 1 after all the calls.
    EXPECT_EQ(scripts.log, "10 1 ");
}

TEST(ScriptLanguage, TheGameKnowsWhichLineAsks) {
    Scripts scripts;
    scripts.texts["tools"] = "b = 1\nfunc f()\n    where()\nend";
    scripts.texts["main"] = "import tools\na = 1\nwhere()\nf()\nwhere()";
    // Declared ahead of the function that reads it by reference. It stays empty until get returns,
    // so no script may call where before play.
    std::unique_ptr<Fennic::BCInterpreter> script;
    std::string places;
    scripts.functions->bindSA("where", [&] { places += script->place() + "\n"; });
    script = scripts.get("main");
    ASSERT_TRUE(script) << scripts.error;
    while (script->play() == Fennic::BCInterpreter::StateContinue) {
    }
    // The calling script comes first and the one it called after it, joined by an arrow.
    EXPECT_EQ(places, "main:3\nmain:4 > tools:2\nmain:5\n");
}

TEST(ScriptLanguage, ConstantsComeFromTheGame) {
    Scripts scripts;
    // Added before anything is compiled. They reach imported scripts too, as name() shows, and a
    // name that nobody defined reads as 0.
    scripts.builder.addConstValue("LEVEL", int64_t{3});
    scripts.builder.addConstValue("NAME", std::string("Ako"));
    scripts.texts["tools"] = "func name()\nreturn NAME\nend";
    EXPECT_EQ(scripts.run("import tools\nnote(LEVEL + 1)\nnote(NAME . \"!\")\nnote(name())\nnote(UNKNOWN)"),
              "4 Ako! Ako 0 ");
}

// Whatever the bytes are: an error, never more.
TEST(ScriptLanguage, DamagedFilesDoNoHarm) {
    Scripts scripts;
    scripts.texts["tools"] = "func add(a, b)\nreturn a . b\nend";
    // This text uses imports, calls, joins, objects, jumps and a line, so that the damage meets
    // many kinds of commands.
    base::Bytes good =
        Scripts::compile("main", "import tools\nfunc f(a)\nb = a . \"x\"\nreturn b\nend\nfunc g(a)\nreturn a\nend\ni = "
                                 "g(0)\n*top\ni = i + 1\nif i < 3\ngoto \"top\"\n"
                                 "end\nx = f(object(i))\njumpto \"out\"\nnote(add(x, 2.5))\n{hello}\n*out\nnote(x)");
    uint32_t seed = 1;
    // A fixed seed gives the same damage on each run, so a failure can be repeated. The lowest
    // bits of such a generator repeat quickly, hence the shift by 8.
    auto random = [&] { return seed = seed * 1664525 + 1013904223, seed >> 8; };
    for (int i = 0; i < 3000; ++i) {
        base::Bytes bad = good;
        // Each offset comes up twice, with i = 10 and 11 both giving 5: the even turn writes four
        // bytes, the odd one a single 0xff.
        const auto at = static_cast<size_t>(i) / 2;
        if (at + 4 <= bad.size()) { // each number once too large and once too small
            const base::Bytes number = i % 2 ? base::Bytes{0xff} : base::Bytes{0, 0, 0, 0x80};
            std::copy(number.begin(), number.end(), bad.begin() + static_cast<std::ptrdiff_t>(at));
        } else {
            // Once the offsets have passed the end, one to four bytes change at random, and about
            // one file in eight is cut short as well.
            for (uint32_t n = random() % 4 + 1; n > 0; --n) bad[random() % bad.size()] = static_cast<uint8_t>(random());
            if (random() % 8 == 0) bad.resize(random() % bad.size());
        }
        scripts.files["main"] = bad;
        // Makes the builder load the damaged file instead of one it has already.
        scripts.builder.clear();
        scripts.error.clear();
        scripts.log.clear();
        auto script = scripts.get("main");
        // Refused while loading, which is as good as an error later on.
        if (!script) continue;
        auto& damaged = static_cast<Fennic::BCInterpreterV100&>(*script);
        auto end = static_cast<int>(damaged.Data().byteCodeList.size());
        try { // in small steps, since a changed jump can go round for ever
            // The bound ends scripts that loop, and leaving the loop early is no failure: nothing
            // is expected here but to get through.
            for (int n = 0; n < 2000; ++n) {
                damaged.runSteps(random() % 5);
                // The position is checked before a command is dispatched by hand, since a changed
                // jump may have led outside the list.
                if (damaged.Bcc() < 0 || damaged.Bcc() >= end) break;
                damaged.dispatchCommand();
                // runSteps isn't in charge of this command, so the position has to be moved on by
                // hand.
                damaged.setBcc(damaged.Bcc() + 1);
            }
        } catch (const std::exception&) {
        }
    }
}

TEST(ScriptLanguage, UnknownCommandsAreTold) {
    Scripts scripts;
    // The offset used below fits what this very text compiles to, so another text would need
    // another one.
    scripts.files["main"] = Scripts::compile("main", "note(1)");
    *(scripts.files["main"].end() - 11) = 40; // the last command
    auto script = scripts.get("main");
    // The unknown command comes back as a state with a message and isn't thrown.
    EXPECT_EQ(script->play(), BCInterpreter::StateError);
    EXPECT_TRUE(script->getErrorStr().find("不定のエラーが起きました。") != std::string::npos) << script->getErrorStr();
}

// Nor do damaged texts: what can't be compiled is told.
TEST(ScriptLanguage, DamagedTextsAreRefused) {
    const std::string good =
        "import tools\nfunc f(a, b)\n  if a == 1 || b && -a\n    return a . \"x\" . b\n  elif !a\n  end\n"
        "end\n*top\ni = f(1, 2.5) * (3 - i)\ngoto \"top\"\njumpto \"x\"\n{はい[ruby name]}\n// end\n";
    // Brackets, quotes and block words upset the structure, while \xFF is a byte that can't occur
    // in UTF-8.
    const std::string pieces[] = {"(", "{",  "\"", "end\n", "if 1\n", "func g()\n", "*",
                                  ".", "\n", "-",  "\xFF",  "）",     "[a b]",      "elif 1\n"};
    uint32_t seed = 7;
    auto random = [&] { return seed = seed * 1664525 + 1013904223, seed >> 8; };
    for (int i = 0; i < 5000; ++i) {
        std::string bad = good;
        for (uint32_t n = random() % 4 + 1; n > 0; --n) {
            // At most four cuts of up to five characters are made, far fewer than the text has, so
            // the size here is never zero.
            size_t at = random() % bad.size();
            if (random() % 2)
                bad.insert(at, pieces[random() % std::size(pieces)]);
            else
                bad.erase(at, random() % 6);
        }
        try {
            Scripts::compile("main", bad);
        } catch (const Fennic::CompileError&) {
        }
    }
    // Nested 3000 deep, each of these has to be refused with an error before the compiler's own
    // calls use up the stack.
    for (const char* endless : {"(", "-", "a . ", "a + ", "if 1\n", "f(", "{a} . ", "if 1\nelif 1\n"}) {
        std::string text = "a = ";
        // An if begins a statement and can't follow an assignment.
        if (std::string_view(endless).starts_with("if")) text.clear();
        for (int i = 0; i < 3000; ++i) text += endless;
        EXPECT_THROW(Scripts::compile("main", text), Fennic::CompileError) << endless;
    }
}
