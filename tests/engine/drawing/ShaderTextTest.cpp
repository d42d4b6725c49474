#include "engine/drawing/ShaderText.h"
#include "engine/drawing/Shader.h"
#include "tests/tools/Allocations.h"
#include <gtest/gtest.h>

using namespace engine;

namespace {

// Needs the real compiler: a shader that doesn't compile shows only as a plain picture.
TEST(ShaderTextTest, EveryBuiltinShaderCompilesWithEachKeyword) {
    ASSERT_TRUE(gpu::open());
    for (std::string_view text : builtinShaders()) {
        ShaderText shader = ShaderText::read(text);
        std::vector<std::vector<std::string>> variants{{}};
        for (const std::string& keyword : shader.keywords) variants.push_back({keyword});
        for (const auto& pass : shader.passes)
            for (const auto& defined : variants) {
                std::string log;
                unsigned program =
                    gpu::compile(shader.code(pass, true, defined), shader.code(pass, false, defined), log);
                EXPECT_TRUE(program) << shader.name << " " << pass.name << "\n" << log;
            }
    }
}

TEST(ShaderTextTest, FaultsNameTheirLine) {
    struct {
        const char *text, *error;
    } cases[] = {{"shader A\nqueue many\n", "line 2: \"many\""},
                 {"shader A\npass\n  blnd 1 0\n", "line 3: \"blnd\""},
                 {"shader A\nvertex\n", "line 2: code outside"},
                 {"shader A\npass\n", "no code"}};
    for (auto& c : cases) {
        try {
            ShaderText::read(c.text);
            ADD_FAILURE() << c.text;
        } catch (const std::runtime_error& e) {
            EXPECT_NE(std::string(e.what()).find(c.error), std::string::npos) << e.what();
        }
    }
}

TEST(ShaderTest, PassesAreLeftOutWithTheirKeywords) {
    ASSERT_TRUE(gpu::open());
    const auto text = std::make_shared<const ShaderText>(
        ShaderText::read("shader A\nkeywords FLAT\nfragment\nvec4 white() { return vec4(1.0); }\nend\n"
                         "pass\nfragment\nvoid main() { oColour = white(); }\nend\n"
                         "pass\nunless FLAT\nfragment\nvoid main() { oColour = white(); }\nend\n"));
    const Ref<Shader> shader = new Shader(text, "A");
    EXPECT_TRUE(shader->program(0, {"FLAT"}).program);
    EXPECT_TRUE(shader->program(1, {}).program);
    EXPECT_FALSE(shader->program(1, {"FLAT"}).program);
    EXPECT_TRUE(shader->isSupported());
}

TEST(ShaderTest, GivesBackWhatTheDriverKeepsForIt) {
    const auto text = std::make_shared<const ShaderText>(ShaderText::read(*builtinShaders().begin()));
    const auto make = [&](int count) {
        for (; count > 0; count--) EXPECT_TRUE(Ref<Shader>(new Shader(text, "mine"))->isSupported());
    };
    make(5);
    const size_t before = __sanitizer_get_current_allocated_bytes();
    make(20);
    EXPECT_LT(__sanitizer_get_current_allocated_bytes(), before + 2'000'000);
}

}
