/*
 * Plays scripts from short texts and compares what comes of them, mostly as one string. The parser
 * tests print the tree as a line, while the tests on LegacyScripts go further: add parses a text
 * and keeps its tree and messages in a map, the player asks for them through loader hooks, and
 * play returns what was logged on the way. Those hooks and the load targets are global, so they
 * are set before a test and put back after it. The remaining tests drive messages, casts, streamed
 * text and the tag filter directly.
 */
#include "app/Configs.h"
#include "base/Json.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/widgets/Text.h"
#include "scenario/legacy/Effects.h"
#include "scenario/legacy/Lexer.h"
#include "scenario/legacy/Parser.h"
#include "scenario/legacy/Player.h"
#include "scenario/legacy/Text.h"
#include "tests/engine/Page.h"
#include "tests/tools/TestParameters.h"
#include "ui/text/StoryTextPlayer.h"
#include <gtest/gtest.h>
#include <random>

using namespace Script;

namespace {

// assign(a, add(1, 2)): names and texts, without places.
std::string shown(const base::XmlNode& node) {
    if (node.isText()) return node.text();
    std::string inner;
    for (const auto& child : node.children()) inner += (inner.empty() ? "" : ", ") + shown(*child);
    // The id goes in front of the children, so an assign with the id x and one integer child gives
    // assign(x, integer(2)), and a node with neither gives block().
    const std::string id = node.attribute("id", "");
    if (!id.empty()) inner = id + (inner.empty() ? "" : ", " + inner);
    return node.name() + "(" + inner + ")";
}

// Statements are joined by blanks. A refused text gives its error message instead of a tree, so
// one table can hold both.
std::string parsed(const std::string& text) {
    Parser parser;
    // Labels and functions without a prefix get this name, hence label(s:here) for *here, while
    // *t:there keeps its own t.
    if (!parser.process("s", text)) return parser.ErrorMessage();
    std::string all;
    for (const auto& statement : parser.XmlDoc()->firstChild()->children())
        all += (all.empty() ? "" : " ") + shown(*statement);
    return all;
}

// Plays texts, with a host that writes down what they say.
struct LegacyScripts : testing::Test {
    LegacyScripts() {
        useTestParameters();
        parsed("x\n"); // the count of lines begins anew
        // Errors go to the same log as the notes of a script, so an expected string also fixes the
        // order in which they came.
        Interpreter::debugError_g = [this](const std::string& error) { log += error + " "; };
        Interpreter::loadFile_g = [this](std::string, std::string name) { return read(this, name); };
        Interpreter::loadLocalFile_g = [this](std::string name) { return read(this, name); };
        Configs::setLoadTargets(Configs::LoadTarget::Server, Configs::LoadTarget::Server, Configs::LoadTarget::Server);
        player.setup(false, false, false);
        Functions& functions = player.CurrentEnvironment()->Functions();
        functions.bind("note", [this](std::string text) { log += text + " "; });
        functions.bind("sum", [](int a, int b) { return a + b; });
        functions.bind("fails", [] { throw std::runtime_error("the host fails"); });
        // The value comes a frame after the call. A script that calls this has to wait in the
        // middle of an expression, as in sum(1, later(3)), which gives 1 + 6 = 7.
        functions.bind("later", std::function<Functions::Answer(int)>(later));
    }
    // The hooks hold a pointer to this fixture and outlive it, so they have to go. The player is
    // stopped first, while they can still be called.
    ~LegacyScripts() override {
        player.stop();
        Interpreter::debugError_g = nullptr;
        Interpreter::loadFile_g = nullptr;
        Interpreter::loadLocalFile_g = nullptr;
        Configs::setLoadTargets(Configs::LoadTarget::Local, Configs::LoadTarget::Local, Configs::LoadTarget::Local);
    }

    // Stores a script as two files, the packed tree under its name and the messages under the name
    // with the suffix. The line break is added because the grammar refuses a last line without
    // one.
    void add(const std::string& name, const std::string& text) {
        Parser parser;
        // A failed assertion leaves only this method: nothing is stored, and the caller goes on.
        ASSERT_TRUE(parser.process(name, text + "\n")) << parser.ErrorMessage();
        files[name] = Interpreter::packed(base::writeXml(*parser.XmlDoc()));
        files[name + Interpreter::MESSAGE_FILE_SUFFIX_NAME] = base::writeJson(parser.Message()->serialize());
    }
    // The end of the result tells how often the player reported the end: "over" for exactly once,
    // otherwise the number, so "0 calls" is a script that didn't load or was still running after
    // the given frames.
    std::string play(const std::string& name, int frames = 100) {
        log.clear();
        int calls = 0;
        player.play(name, [&calls] { ++calls; });
        world.frames(frames);
        player.play("", nullptr); // nothing of it goes on
        return log + (calls == 1 ? "over" : std::to_string(calls) + " calls");
    }
    std::string run(const std::string& text) {
        add("s", text);
        return play("s");
    }

    static Functions::Answer later(int value) {
        co_await engine::nextFrame();
        co_return Value(value * 2);
    }
    // The loaders are static coroutines that take the fixture as a parameter. A lambda that was
    // itself the coroutine would keep its captures in the lambda object, which may be gone when
    // the coroutine resumes.
    static Interpreter::Text read(LegacyScripts* self, std::string name) {
        co_await engine::nextFrame();
        co_return co_await readNow(self, name);
    }
    // Answers without letting a frame pass. A name that isn't in the map gives nullopt, which the
    // player reports as a failed load.
    static Interpreter::Text readNow(LegacyScripts* self, std::string name) {
        const auto found = self->files.find(name);
        co_return found == self->files.end() ? std::nullopt : std::optional(found->second);
    }

    // Members are destroyed from the last to the first, so the player goes before the log, the
    // files and the world it works with.
    engine::World world;
    std::map<std::string, std::string> files;
    std::string log;
    SimplePlayer player;
};

}

// Nothing closes the condition of an "if", so the parser has to find where the statement begins.
// "if a - b * c" splits after a, as -b * c can stand alone, but "if a - b + c" is one condition
// with no statement. In the same way "* b" is a label at the end of a line and a multiplication
// when "+ c" follows.
TEST(LegacyParser, ReadsWhatTheGrammarLeavesOpen) {
    // The Japanese messages say that a label, a parameter or a function is defined twice.
    // Functions are told apart by name and number of parameters: f(a) and f(b) collide, while f(a)
    // and f(a, b) stand side by side.
    struct {
        const char *text, *tree;
    } cases[] = {
        // a join takes all that follows it, and a minus only its operand
        {"a + b . c + d\n", "add(var(a), join(var(b), add(var(c), var(d))))"},
        {"a . b == c\n", "join(var(a), eq(var(b), var(c)))"},
        {"-a . b\n", "neg(join(var(a), var(b)))"},
        {"a . b . c\n", "join(var(a), join(var(b), var(c)))"},
        {"-a * b\n", "mul(neg(var(a)), var(b))"},
        {"a - b - c * d\n", "sub(sub(var(a), var(b)), mul(var(c), var(d)))"},
        {"a || b && c == d + 1\n", "logor(var(a), logand(var(b), eq(var(c), add(var(d), integer(1)))))"},
        {"a == b == c\n", "syntax error line:1"},
        // where a condition ends
        {"if a - b * c\n", "if(var(a), mul(neg(var(b)), var(c)))"},
        {"if a - b + c\n", "if(add(sub(var(a), var(b)), var(c)))"},
        {"if a * b\n", "if(var(a), label(s:b))"},
        {"if a * t:b\n", "if(var(a), id(t:b))"},
        {"if a * b + c\n", "if(add(mul(var(a), var(b)), var(c)))"},
        {"if a (b)\n", "if(call(a, value_list(var(b))))"},
        {"if 1 (b)\n", "if(integer(1), var(b))"},
        {"if a == 1 x = 2\n", "if(eq(var(a), integer(1)), assign(x, integer(2)))"},
        {"if x\nelse\n", "if(var(x)) else()"},
        // statements
        {"*here\ngoto *here\ngosub *t:there\n", "label(s:here) goto(id(s:here)) gosub(id(t:there))"},
        {"def f(a, b)\n\nx = a\n\nend\nf(1, (2))\n",
         "function(s:f, identifire_list(id(a), id(b)), block(assign(x, var(a)))) "
         "call(f, value_list(integer(1), integer(2)))"},
        {"def f()\nend t:f()\n", "function(s:f, identifire_list(), block()) call(t:f)"},
        {"{ Hi [ a  b ] }\n\"\"\n1.5f\n2.\n", "message(s:0) string() float(1.50) number(2.)"},
        // mistakes
        {"", "syntax error line:1"},
        {"a = 1", "syntax error line:1"},
        {"a = 1\n// the end", "invalid error: line = 2"},
        {"{}\n", "invalid error: line = 1"},
        {"*a\n*a\n", "error: ラベル名が多重定義されている:*a line = 2"},
        {"def f(a, a)\nend\n", "error: 引数名が多重定義されている:a line = 1"},
        {"def f(a)\nend\ndef f(b)\nend\n", "error: 関数が多重定義されている:f line = 3"},
        {"def f(a)\nend\ndef f(a, b)\nend\n",
         "function(s:f, identifire_list(id(a)), block()) function(s:f, identifire_list(id(a), id(b)), block())"},
    };
    for (auto& [text, tree] : cases) {
        // This count outlives a Parser, so without a fresh start the line numbers in the expected
        // errors would depend on the cases before.
        parsed("x\n"); // the count of lines begins anew
        EXPECT_EQ(parsed(text), tree) << text;
    }
}

// A hundred brackets are still read. The last text is well formed but for its depth, so its
// refusal shows that nesting has a limit, which is reported as an ordinary syntax error and
// doesn't exhaust the stack.
TEST(LegacyParser, RefusesWhatIsNestedTooDeeply) {
    EXPECT_EQ(parsed(std::string(100, '(') + "a" + std::string(100, ')') + "\n"), "var(a)");
    EXPECT_EQ(parsed(std::string(200000, '(')), "syntax error line:1");
    EXPECT_EQ(parsed(std::string(200000, '-') + "a\n"), "syntax error line:1");
}

// Each text runs in the same player, one after another. In the case with f(5) + f(a), the first
// call leaves 5 in a and gives 10, the second reads that 5 and gives 10 again, so b is 20 and a
// stays 5. In the "if" case the integer 1 isn't a truth value, so note(3) is skipped and the
// "else" after it runs. An error ends the script, and its end is still reported.
TEST_F(LegacyScripts, DoWhatTheySay) {
    struct {
        const char *text, *log;
    } cases[] = {
        {"note(7 / 2)\nnote(7.0 / 2)\nnote(7 / 0)\nnote(7 % 0)\nnote(-7 % 3)", "3 3.5 0 0 -1 over"},
        {"note((-2147483647 - 1) / -1)\nnote(2147483647 + 1)", "-2147483648 -2147483648 over"},
        {"note(0.1 + 0.2 == 0.3)\nnote(\"ab\" == \"cd\")\nnote(\"ab\" >= \"cd\")\nnote(\"abc\" < \"z\")",
         "True False True False over"},
        {"note(\"a\" . 1 + 2)\nnote(true . 0.5)", "a3 True0.5 over"},
        // "if" asks for a truth value, and "else" remembers the last one
        {"if 1 == 2 note(1)\nelse note(2)\nif 1 note(3)\nelse note(4)", "2 4 over"},
        {"i = 0\n*top\ni = i + 1\nif i < 4 goto *top\nnote(i)", "4 over"},
        {"gosub *sub\nnote(2)\ngoto *done\n*sub\nnote(1)\nexitsub\n*done\nnote(3)", "1 2 3 over"},
        {"gosub *sub\nnote(2)\n*sub\nnote(1)", "1 over"}, // it doesn't return: all is over
        // a function's parameters are variables of whoever calls it
        {"def f(a)\nreturn a * 2\nend\na = 1\nb = f(5) + f(a)\nnote(b)\nnote(a)", "20 5 over"},
        {"note(sum(1, later(3)))\nsum(1, 1)", "7 over"},
        {"who = \"Ako\"\na = {Hi [ who ]}\nnote(a)", "Hi Ako over"},
        {"fails()\nnote(1)", "error: the host fails file = s line = 1 over"},
        {"\nnobody(1, 2)\nnote(1)", "error: function not found: void nobody( 1 2 ) file = s line = 2 over"},
        {"a = nobody\nnote(1)", "error: variable not found: nobody file = s line = 1 over"},
        {"def f(a, b)\nx = 1\nend\nf(1)",
         "error: error: different number of arguments call(1) def( 2 ) file = s line = 1 over"},
    };
    for (auto& [text, expected] : cases) EXPECT_EQ(run(text), expected) << text;
    // f calls itself without end and has to be stopped by the limit on calls. Only the beginning
    // and the last word are compared, which leaves the middle of the message open.
    const std::string deep = run("def f()\nf()\nend\nf()");
    EXPECT_EQ(deep.find("error: too many calls file = s"), 0u) << deep;
    EXPECT_EQ(deep.substr(deep.rfind(' ')), " over");
}

TEST_F(LegacyScripts, ImportWhatOthersHave) {
    add("tools", "def twice(a)\nreturn a * 2\nend\n*hello\nnote(\"hello\")\nexitsub");
    // The second import of the same script must do no harm. Importing runs nothing of it: "hello"
    // is logged once, by the gosub.
    add("main", "import tools\nimport tools\nnote(tools:twice(4))\ngosub *tools:hello");
    EXPECT_EQ(play("main"), "8 hello over");
}

TEST_F(LegacyScripts, NobodyWaitsForDamagedOnes) {
    // When the first script itself can't be loaded, the end isn't reported at all. When an import
    // fails, a script is already running, and its end is reported after the error.
    EXPECT_EQ(play("nobody"), "error: file load faild: nobody 0 calls");
    add("main", "note(1)\nimport half\nnote(2)");
    EXPECT_EQ(play("main"), "1 error: file load faild: half file = main line = 2 over");
    add("half", "note(3)");
    // Written over what add has stored, so the load succeeds and the parsing fails, first on text
    // that can't be unpacked, then on XML that is never closed.
    files["half"] = "no Base64 at all";
    EXPECT_EQ(play("main").find("1 error: file parse faild: half"), 0u);
    files["half"] = "<root>";
    EXPECT_EQ(play("main").find("1 error: file parse faild: half"), 0u);
}

// Whatever becomes of a text, it is read, or refused, and what was read ends.
TEST_F(LegacyScripts, SurviveDamage) {
    const std::string source = "import t\n*a\nx = 1 + -2 * (3 . \"b\")\ndef f(a, b)\nreturn a - b\nend\n{Hi [ x ]\\!}\n"
                               "if x >= 2 && true goto *a\nelse f(1.5f, 2.0)\ngosub *a\nexitsub // end\n";
    // The fixed seed repeats the same run of random numbers, so a failure can be met again.
    std::mt19937 random(7);
    int read = 0;
    for (int i = 0; i < 3000; ++i) {
        std::string text = source;
        for (int change = 0; change < 3; ++change) {
            // A change removes at most five characters, fifteen in the three rounds, so the text
            // never becomes empty and the remainder is always defined.
            const size_t at = random() % text.size(), from = random() % source.size();
            if (random() % 2)
                text[at] = char(random() % 128);
            else
                text.replace(at, random() % 6, source.substr(from, random() % 12));
        }
        Parser parser;
        if (!parser.process("s", text)) continue;
        ++read;
        // The tree is stored as plain XML here, not packed as in add. The player takes both.
        files["s"] = base::writeXml(*parser.XmlDoc());
        files[std::string("s") + Interpreter::MESSAGE_FILE_SUFFIX_NAME] =
            base::writeJson(parser.Message()->serialize());
        // No end is awaited. A damaged "goto" may go round for ever, and the next play puts an end
        // to it.
        player.play("s", nullptr);
        world.frames(4);
    }
    // Shows that enough damaged texts still got past the parser for the player to be tried as
    // well.
    EXPECT_GT(read, 100);
}

// Trees come from outside, too: statements without what belongs to them, or within one another.
TEST_F(LegacyScripts, SurviveDamagedTrees) {
    Parser parser;
    ASSERT_TRUE(parser.process("s",
                               "x = 1 + -2 * sum(3, later(4)) . \"b\"\ndef f(a, b)\nreturn a - b\nend\n{Hi [ x ]}\n"
                               "*a\nif x == 2 goto *a\nelse f(1, 2)\nif later(1) == 2 note(x)\ngosub *a\nexitsub\n"));
    std::mt19937 random(7);
    // Lists the elements breadth first and picks one, the root included. The loop goes by index
    // because the list grows while it runs, which could invalidate iterators. Text nodes are left
    // out.
    const auto any = [&](base::XmlNode& root) {
        std::vector<base::XmlNode*> all{&root};
        for (size_t i = 0; i < all.size(); ++i)
            for (const auto& child : all[i]->children())
                if (!child->isText()) all.push_back(child.get());
        return all[random() % all.size()];
    };
    files[std::string("s") + Interpreter::MESSAGE_FILE_SUFFIX_NAME] = base::writeJson(parser.Message()->serialize());
    for (int i = 0; i < 2000; ++i) {
        // Each round damages a fresh copy, so the damage of one round doesn't add to that of the
        // next.
        const auto tree = parser.XmlDoc()->copy();
        for (int change = 0; change < 3; ++change) {
            // The root has no parent and can't be taken out; picking it leads to the other change.
            // There a copy is added, not the node itself, so an element can land within itself
            // without making a cycle.
            if (base::XmlNode* lost = any(*tree); random() % 2 && lost->parent())
                lost->parent()->take(*lost);
            else
                any(*tree)->add(any(*tree)->copy());
        }
        files["s"] = base::writeXml(*tree);
        const std::string log = play("s", 12);
        // A damaged tree may end, fail with an error or still be running after twelve frames. What
        // isn't accepted is, say, "2 calls" without an error: an end that is reported twice.
        EXPECT_TRUE(log.ends_with("over") || log.find("error: ") != log.npos || log.ends_with("0 calls")) << log;
    }
    files["s"] = "<root/>";
    EXPECT_EQ(play("s"), "over");
}

// Who is told of the end may play the next script at once, however fast scripts are read.
TEST_F(LegacyScripts, FollowOneAnother) {
    // With loading that takes no frame, the second play starts inside the end callback of the
    // first script, while the player is still busy with that one.
    Interpreter::loadFile_g = [this](std::string, std::string name) { return readNow(this, name); };
    add("first", "note(1)");
    add("second", "note(2)\nwaitFor = later(1)\nnote(3)");
    bool isOver = false;
    player.play("first", [&] { player.play("second", [&] { isOver = true; }); });
    world.frames(5);
    EXPECT_EQ(log, "1 2 3 ");
    EXPECT_TRUE(isOver);
    // All up to later(1) happens within this call: the first script notes 1, its callback starts
    // the second, and that one notes 2 and waits. The stop comes then, so 3 is never noted.
    player.play("first", [&] { player.play("second", nullptr); });
    player.stop();
    world.frames(5);
    EXPECT_EQ(log, "1 2 3 1 2 ") << "also the second one can be stopped";
}

static bool isClicked;
static engine::Routine untilClicked() {
    co_await engine::until([] { return isClicked; });
}

// A click shows the rest of a message; it stands until the next click.
TEST_F(Page, LegacyMessagesStandUntilTheyAreRead) {
    engine::Object* place = engine::Object::createRect("message", canvas->transform());
    place->add<engine::Text>();
    auto* text = place->add<UI::StoryTextPlayer>();
    auto* message = place->add<EffectiveText>();
    // The flag is up for a single frame, so one click can't count twice. The five frames after it
    // let the message act on it.
    const auto click = [&] {
        isClicked = true;
        world.frames(1);
        isClicked = false;
        world.frames(5);
    };
    message->setup(text, untilClicked, [] { return isClicked; });
    message->Speed(0);
    // Each \! holds the message until it is clicked away. The first click completes the first
    // part, the second brings the next part, and it takes two more until the message counts as
    // flushed.
    message->play("a long message\\!and another\\!");
    world.frames(10);
    click();
    EXPECT_EQ(place->get<engine::Text>()->text(), "a long message");
    click();
    EXPECT_EQ(text->Text(), "and another");
    click();
    EXPECT_FALSE(message->IsFlushed());
    click();
    EXPECT_TRUE(message->IsFlushed());
}

TEST(LegacyValues, BecomeEachOther) {
    EXPECT_TRUE(Cast::auto_cast<bool>(Value(0.0f))); // as it always was
    EXPECT_FALSE(Cast::auto_cast<bool>(Value(int32_t(0))));
    EXPECT_EQ(Cast::auto_cast<int32_t>(Value(std::string("12"))), 12);
    // An empty value is refused by auto_cast, but numeric_cast turns it into 0, so its callers
    // can't tell nothing from zero.
    EXPECT_THROW(Cast::auto_cast<int32_t>(Value()), CastError);
    EXPECT_EQ(Cast::numeric_cast<int32_t>(Value()), 0);
}

TEST(StreamText, ShowsLetterByLetter) {
    // Virtual time makes the number of letters in a frame independent of the machine. The setting
    // is global and is taken back at the end.
    engine::Time::setVirtual(true);
    engine::World world;
    world.frames(2);
    StreamText text;
    text.Delay = 0.007f; // a frame has time for two
    text.setText("\nあbc");
    // One step shows one visible letter and takes a line break before it along. The letter has
    // three bytes in UTF-8, so steps must go by characters and not by bytes.
    text.step();
    EXPECT_EQ(text.Text(), "\nあ");
    text.setText("abc");
    text.update();
    EXPECT_EQ(text.Text(), "ab");
    text.update();
    EXPECT_TRUE(text.IsDone());
    text.setText("abc");
    // Without a delay a single update shows the whole text.
    text.Delay = 0;
    text.update();
    EXPECT_EQ(text.Text(), "abc");
    engine::Time::setVirtual(false);
}

TEST(StringFilter, CoversTags) {
    const StringFilter tags;
    // Each character of a tag becomes one star: three for <b>, four for </b> and fifteen for the
    // colour, while the letter between them stays.
    EXPECT_EQ(tags.filter("<b>あ</b><color=#ffffff>"), "***あ****" + std::string(15, '*'));
    EXPECT_TRUE(tags.isIncludedUnusable("a<i>"));
    // The flag decides about tags when words are given: with true they stay and only "bad" is
    // covered, with false both are, which makes six stars.
    EXPECT_EQ(StringFilter::create({"bad"}, true).filter("<b>bad"), "<b>***");
    EXPECT_EQ(StringFilter::create({"bad"}, false).filter("<b>bad"), "******");
}
