/*
 * Lets page tests write their templates as short texts instead of loading real ones. A text is
 * parsed, packed and written into a bundle in the temporary folder, which is then opened and
 * loaded in full, so the code under test finds its pages through the usual resources. Tests may
 * call templates again halfway to replace what can be found.
 */
#pragma once
#include "base/MsgPack.h"
#include "core/SingletonClassCollection.h"
#include "engine/Time.h"
#include "engine/files/Bundle.h"
#include "engine/files/BundleFile.h"
#include "engine/files/Files.h"
#include "engine/files/Template.h"
#include "engine/files/TextForm.h"
#include "tests/engine/Page.h"
#include "tests/tools/TestParameters.h"

// A screen whose templates a test writes itself.
struct PageWorld : Page {
    void SetUp() override {
        Page::SetUp();
        engine::Time::setVirtual(true); // frames wait for what is being read
        useTestParameters();
        read("Scene\n    @SceneResources  isAutoLogin_=false  isSharedAssetLoad_=false  isGlobalAssetLoad_=false  "
             "isScriptAssetLoad_=false");
    }
    // Undoes SetUp from the end: singletons are released while the world still exists, and Page
    // comes last.
    void TearDown() override {
        SingletonClassCollection::release();
        engine::Time::setVirtual(false);
        Page::TearDown();
    }

    // Each begins at the left with its name.
    static void templates(const std::vector<std::string>& texts) {
        std::vector<engine::BundleFile::Entry> entries;
        std::vector<std::string> names;
        std::vector<base::Bytes> trees;
        for (const std::string& text : texts) {
            // The name ends at the first space or line break, so "Numbered1  margin=..." is stored
            // as "Numbered1.template"; a text of one word is all name.
            names.push_back(text.substr(0, text.find_first_of(" \n")) + ".template");
            trees.push_back(MsgPack::JsonTablePacker::Pack(engine::TextForm::read(text).toValue()));
        }
        // A second loop, because names and trees have stopped growing by now and any view an entry
        // takes of them stays valid until the file is written.
        for (size_t i = 0; i < texts.size(); i++) entries.push_back({names[i], "template", trees[i], {}});
        const std::string file = engine::Files::temporaryPath() + "/pages.bundle";
        engine::Files::write(file, engine::BundleFile::write("packaged", entries));
        engine::Resources::open(file);
        engine::Resources::bundle()->loadAll(); // or one comes whenever it has been read
    }
    static engine::Object* read(const std::string& text) {
        auto fault = [](auto& place, auto& what) { ADD_FAILURE() << place << ": " << what; };
        engine::World::Building building;
        return engine::TemplateReader(engine::findAsset, fault).read(engine::TextForm::read(text).toValue());
    }
};
