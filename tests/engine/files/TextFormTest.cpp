/*
 * Pins down the text format of templates in both directions. Reading turns indented lines into a
 * tree of nodes with fields, components and children, and toValue() gives the plain tree that is
 * compared. Writing has to give back the same text, with theme names and quotes where they are
 * needed. Faulty texts must raise an error that names the line and what was expected there.
 */
#include "engine/files/TextForm.h"
#include <gtest/gtest.h>

using base::Value;
using engine::TextForm;

TEST(TextForm, ReadsObjectsComponentsAndEveryKindOfValue) {
    TextForm::Theme theme;
    theme.set("panel", Value("blue"));
    TextForm::Node window = TextForm::read(R"(# a window
Window  size=(640, 860)  active=false  # closed

    @Title.TermsWindow
        agreeBtn_ = Panel/Begin
        pages_ = [
            {text = "One, \"two\"\n", at = 1.5},   # first
            {text = null, at = -2}
        ]
    Panel
        @UI.Image  sprite=$panel  color=#ff000080
        Begin
    Last
)",
                                           theme);
    // Compares whole trees, so a field too many fails as well. $panel has become its theme value,
    // the colour four parts from 0 to 1 with 0x80 as 128 / 255, and Panel/Begin is plain text:
    // references are not looked up while parsing. Begin and Last have no keys for what they lack.
    EXPECT_TRUE(Value::alike(
        window.toValue(),
        Value::map(
            {{"name", "Window"},
             {"fields", Value::map({{"size", Value::list({640, 860})}, {"active", false}})},
             {"components",
              Value::list({Value::map(
                  {{"name", "Title.TermsWindow"},
                   {"fields",
                    Value::map({{"agreeBtn_", "Panel/Begin"},
                                {"pages_", Value::list({Value::map({{"text", "One, \"two\"\n"}, {"at", 1.5}}),
                                                        Value::map({{"text", nullptr}, {"at", -2}})})}})}})})},
             {"children",
              Value::list(
                  {Value::map(
                       {{"name", "Panel"},
                        {"components",
                         Value::list({Value::map(
                             {{"name", "UI.Image"},
                              {"fields", Value::map({{"sprite", "blue"},
                                                     {"color", Value::list({1.0f, 0.0f, 0.0f, 128 / 255.0f})}})}})})},
                        {"children", Value::list({Value::map({{"name", "Begin"}})})}}),
                   Value::map({{"name", "Last"}})})}})))
        << window.toValue().describe();
    EXPECT_EQ(window.components[0].fields.at("pages_").line, 6);
    EXPECT_EQ(window.children[0].components[0].line, 11);
}

TEST(TextForm, WritesWhatItReads) {
    TextForm::Theme theme;
    theme.set("panel", Value::list({1.0f, 0.0f, 0.0f, 1.0f}));
    // Reading loses the layout, so the text must already be laid out as write() does it. "7",
    // "true" and "" need their quotes, or they would come back as a number, a truth value and
    // nothing; plain can do without. The quotes around "@jet one" keep an object from being read
    // as a component.
    const std::string text = R"(Window  size=(640, 860.5)  active=false
    @Title.TermsWindow
        agreeBtn_ = Panel/Begin
        pages_ = [{text = "One, \"two\"\n", at = 1.5}, {text = null, at = -2}]
        names_ = ["7", "true", "", "two words", plain]
    Panel
        @UI.Image  color=$panel
    "@jet one"  active=false
)";
    const Value tree = TextForm::read(text, theme).toValue();
    // The colour in the tree is a plain list by now. write() finds that it equals the theme's
    // panel and puts the name $panel back.
    EXPECT_EQ(TextForm::write(tree, theme), text);
}

TEST(TextForm, TellsLineAndExpectation) {
    struct {
        const char *text, *what;
        int line;
    } cases[] = {
        {"A\n  B", "four blanks", 2},
        {"A\n        B", "four blanks", 2},
        {"A\nB", "one object", 1},
        {"A\n    x = ", "a value", 2},
        {"A\n    x = 1\n    x = 2", "twice", 3},
        {"A x=[1, 2\n    B", "\",\"", 2},
        {"A\n    x = (1 2)", "\",\"", 2},
        {"A\n    x = \"open", "quote", 2},
        {"A\n    x = #12", "colour", 2},
        {"A\n    x = $none", "theme", 2},
        {"A x", "\"=\"", 1},
        {"A\n    x = 1 y", "end of the line", 2},
        {"", "one object", 1},
    };
    for (const auto& c : cases) {
        try {
            TextForm::read(c.text);
            // Reached only if read() accepted the faulty text; without it such a case would pass
            // in silence.
            ADD_FAILURE() << c.text;
        } catch (const TextForm::Error& error) {
            EXPECT_EQ(error.line, c.line) << c.text;
            EXPECT_NE(std::string(error.what()).find(c.what), std::string::npos) << c.text << ": " << error.what();
        }
    }
}
