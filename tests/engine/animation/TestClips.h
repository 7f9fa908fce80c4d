#pragma once

#include "engine/animation/AnimationClip.h"
#include "engine/assets/TestContent.h"

namespace Engine {

/// Records the calls that animation clips make.
class Puppet final : public Component {
public:
    static void Describe(TypeBuilder<Puppet>& type) {
        type.Name("Puppet").Base<Component>().Field("mood", &Puppet::mood).Field("book", &Puppet::book);
        type.Operation("Note", &Puppet::Note).Operation("Leave", &Puppet::Leave);
    }

    void Note(const std::string& text) { notes += text + " "; }
    void Leave() { GetObject().SetActive(false); }
    void OnFilled() override { ++timesFilled; }

    std::string notes;
    int mood = 0, timesFilled = 0;
    Ref<Book> book;
};

/// A fixture with a puppet that has one arm and plays clips defined by the test.
class TestClips : public TestContent {
public:
    TestClips() { Type::Register<Puppet>(); }

    SceneObject& object = SceneObject::Create("puppet");
    SceneObject& arm = SceneObject::Create("arm", &object);
    Puppet& puppet = object.Add<Puppet>();
};

}  // namespace Engine
