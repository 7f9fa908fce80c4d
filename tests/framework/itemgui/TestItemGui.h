/*
 * Sets up a player, cameras and an active canvas on which tests place single item widgets. Part
 * creates a component and files it under a name. JSON passed later to Add or Fill can refer to
 * that name, so parts must be made before whatever points to them.
 */
#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/drawing/Camera.h"
#include "entities/TestEntities.h"
#include "gui/windows/GUIManager.h"
#include "itemgui/Types.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/GamePricing.h"

namespace Tolvar::SDK {

/// A player with the items of TestItems, and a canvas for item widgets.
class TestItemGui : public TestEntities {
public:
    explicit TestItemGui(const std::string& records = Records, void (*registerTypes)() = RegisterItemGuiTypes)
        : TestEntities(records, registerTypes) {
        SceneObject::Create("pricing").Add<GamePricing>();
        SceneObject& view = SceneObject::Create("view");
        view.SetTag("MainCamera");
        view.Add<Camera>();
        Camera& eye = SceneObject::Create("eye").Add<Camera>();
        // The canvas is inactive while it gets its components and fields, so that they start up
        // complete.
        root.SetActive(false);
        root.Add<Canvas>().SetCamera(&eye);
        // Has to be filed before the next line, whose JSON looks it up.
        parts["#eye"] = &eye;
        Fill(root.Add<GUIManager>(), R"({"canvasCamera": "#eye"})");
        root.SetActive(true);
        Step(10);
    }

    static PlayerItems& Items() { return *PlayerItems::Current(); }
    /// Sets the player's count of `item`.
    static void Own(std::string_view item, double count) {
        const int id = Record(item)->ID();
        // Adds the difference, which is negative if the player has more: going from 7 to 5 adds
        // -2.
        Items().AddItem(id, count - Items().ItemCount(id), nullptr, ProcessMethod::NoCheck, DisplayType::Hidden);
    }
    static const Ref<ItemData>& Record(std::string_view name) { return TestItems::Record(name); }

    /// Adds a component with JSON `fields`, in which names such as "#text" refer to parts of this fixture.
    template<class T>
    T& Add(const std::string& fields = "{}", SceneObject* parent = nullptr) {
        SceneObject& object = SceneObject::Create(std::string(Type::Of<T>().ShortName()), parent ? parent : &root);
        // The object is still inactive when it is returned, so a test can add to it or change it
        // first and must then activate it itself. Part does so at once.
        object.SetActive(false);
        object.Add<Rect>();
        T& added = object.Add<T>();
        Fill(added, fields);
        return added;
    }
    template<class T>
    T& Part(const std::string& name) {
        T& part = Add<T>();
        parts[name] = &part;
        part.GetObject().SetActive(true);
        return part;
    }
    void Fill(Tracked& object, const std::string& fields) const {
        struct Parts final : FieldContext {
            explicit Parts(const std::map<std::string, Object*, std::less<>>& known) : parts(known) {}
            Object* Find(std::string_view reference, const Type&) override {
                const auto found = parts.find(reference);
                // A name that isn't a part is taken for an asset, so a misspelt part ends up as an
                // asset lookup.
                return found != parts.end() ? found->second : Assets::Get<Asset>(reference).Get();
            }
            void Report(const std::string& path, std::string_view expected) override {
                // A value of the wrong kind in the JSON fails the test with its path instead of
                // going unnoticed.
                ADD_FAILURE() << path << ": expected " << expected;
            }
            // Refers to the fixture's map without copying it, which is enough as the context lives
            // only for this one call.
            const std::map<std::string, Object*, std::less<>>& parts;
        } context(parts);
        ReadFields(object, *Json::Read(fields).Map(), context);
    }

    // Created after the base class has set up the engine and before the constructor's body uses
    // it.
    SceneObject& root = SceneObject::Create("canvas");
    // The transparent comparison lets Find look up a string_view without making a string.
    std::map<std::string, Object*, std::less<>> parts;
};

}  // namespace Tolvar::SDK
