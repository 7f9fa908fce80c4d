/*
 * Sets up a temporary content folder and an engine for tests, with two types made to be filled
 * from JSON. Sign is a component and Book an asset; their Describe functions name the fields that
 * content may set. The constructor registers the types before a test writes or loads anything.
 */
#pragma once

#include "engine/assets/Assets.h"
#include "engine/assets/Template.h"
#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/TestEngine.h"
#include "engine/Types.h"

namespace Engine {

/// A component with reference fields for tests to fill.
class Sign final : public Component {
public:
    static void Describe(TypeBuilder<Sign>& type) {
        type.Name("Sign")
            .Base<Component>()
            .Field("text", &Sign::text)
            .Field("size", &Sign::size)
            .Field("next", &Sign::next)
            .Field("post", &Sign::post)
            .Field("copies", &Sign::copies)
            .Field("book", &Sign::book);
    }

    std::string text;
    float size = 1;
    Ref<Sign> next;
    Ref<SceneObject> post;
    Ref<Template> copies;
    Ref<class Book> book;
};

/// An asset that refers to other assets.
class Book final : public Asset {
public:
    static void Describe(TypeBuilder<Book>& type) {
        type.Name("Book").Base<Asset>().Field("pages", &Book::pages).Field("sequel", &Book::sequel);
    }

    // A part that names no type becomes a Book.
    const Type* PartType() const override { return &Type::Of<Book>(); }
    void OnLoaded() override { isLoaded = true; }

    // Stays at 100 where a file gives no pages, which tells an unfilled book from a filled one.
    int pages = 100;
    Ref<Book> sequel;
    bool isLoaded = false;
};

/// A fixture whose content files are written by the test.
class TestContent {
public:
    TestContent() {
        RegisterEngineTypes();
        Type::Register<Sign>();
        Type::Register<Book>();
        Assets::SetFolders(folder.path);
    }

    void Write(const std::string& file, const std::string& text) const {
        Files::MakeFolder(std::filesystem::path(folder / file).parent_path());
        Files::Write(folder / file, text);
    }

    // Declared before the engine, so it is destroyed only after the engine has gone.
    TemporaryFolder folder;
    TestEngine engine;
};

}  // namespace Engine
