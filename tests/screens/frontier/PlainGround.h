/*
 * Puts together a HexGround for tests by creating each part as an object of its own and storing it
 * in the ground's field of that name.
 */
#pragma once
#include "screens/frontier/HexGround.h"
#include "screens/frontier/MatFaderCtrl.h"
#include "screens/frontier/StatueMdl.h"
#include "screens/frontier/VisInfoSetList.h"
#include "tests/FieldOf.h"

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

// A ground with all of its parts, without a template.
inline HexGround* plainGround(const engine::Ref<Ground::VisInfoSetList>& looks) {
    using engine::Object, engine::Ref;
    auto* ground = Object::create("Ground")->add<HexGround>();
    // The second argument is an empty reference that only tells the compiler the type T. The name
    // serves both as the object's name and as the field's, so it has to match a field of HexGround
    // that holds a Ref<T>.
    const auto part = [&]<class T>(const char* name, Ref<T>) {
        fieldOf<Ref<T>>(*ground, name) = Object::create(name)->add<T>();
    };
    for (const char* name : {"cMeshBase_", "cMeshUpper_", "cMeshSearch_"}) part(name, Ref<Ground::CellMesh>());
    for (const char* name : {"statues_", "statuesKeyHint_"}) part(name, Ref<Ground::StatueMdl::Root>());
    part("nMesh_", Ref<Ground::NetMesh>());
    part("lMesh_", Ref<Ground::LabelMesh>());
    part("siMesh_", Ref<Ground::StIconMesh>());
    part("matFaderCtrl_", Ref<Ground::MatFaderCtrl>());
    fieldOf<Ref<Ground::VisInfoSetList>>(*ground, "visInfos_") = looks;
    return ground;
}

}
