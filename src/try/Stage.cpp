/*
 * Turns the words of a script into points on the screen and checks whether a press there would
 * arrive. Names are looked up by FindNamed and quoted texts by FindTexts; both pair each match
 * with its PlaceOf, and Obstacle then tells what keeps the player from it. Find throws that reason
 * as a Failure, while the other queries only report what is on the screen. Nothing is kept between
 * calls: each one searches the scenes anew, so a Target goes stale as soon as its object or the
 * camera moves.
 */
#include "try/Stage.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Rect.h"
#include "engine/canvas/widgets/ScrollView.h"
#include "engine/canvas/WorldLabel.h"
#include "engine/drawing/Camera.h"
#include "engine/input/Screen.h"
#include "engine/scene/Scene.h"
#include "engine/text/NumberText.h"
#include "try/Screenplay.h"

namespace Try {

namespace {

// An object outside any canvas, such as a building on the map, only has to be active. Inside a
// canvas, the canvas must be on as well.
bool IsShown(const SceneObject& object) {
    if (!object.IsActiveInScene()) return false;
    const Ref<Canvas> canvas = Canvas::Around(object);
    return !canvas || canvas->IsOn();
}

bool IsOnScreen(Vec2 point) { return Rectangle{{}, Screen::Size()}.Contains(point); }

// Visits a parent before its children. FindNamed collects its matches in this order, so it also
// decides which object "Name#2" means.
template<class F>
void VisitAll(const SceneObject& object, const F& visit) {
    visit(object);
    for (const SceneObject* child : object.Children()) VisitAll(*child, visit);
}

template<class F>
void VisitRoots(const F& visit) {
    for (const Scene* scene : Scenes::All()) {
        for (const SceneObject* root : scene->Roots()) visit(*root);
    }
    // The lasting objects come after those of the other scenes, and so get the highest numbers
    // among equal names.
    for (const SceneObject* root : Scenes::Lasting().Roots()) visit(*root);
}

// A name, or the end of the path to an object: "Shop/Close".
bool Answers(const SceneObject& object, std::string_view name) {
    const size_t slash = name.rfind('/');
    if (object.Name() != name.substr(slash + 1)) return false;
    if (slash == std::string_view::npos) return true;
    // Any ancestor may answer to the rest of the path, not just the parent: "Shop/Close" also
    // finds Shop/Panel/Close. The rest may itself contain slashes, which the recursion takes off
    // one at a time from the end.
    for (const SceneObject* above = object.Parent(); above != nullptr; above = above->Parent()) {
        if (Answers(*above, name.substr(0, slash))) return true;
    }
    // The first part of a path may also be the name of a scene, but only right before one of its
    // root objects. For a deeper object, the path has to name the root too.
    return object.Parent() == nullptr && object.GetScene() && object.GetScene()->Name() == name.substr(0, slash);
}

// Numbers contain no-break spaces, so that they stay on one line. Scripts search for them with plain spaces.
std::string WithPlainSpaces(std::string text) {
    constexpr std::string_view Unbroken = "\u00a0";
    // A no-break space takes more than one byte in UTF-8, so the text shrinks with each
    // replacement. `at` may stay where it is, because the plain space now found there can't match
    // again.
    for (size_t at = 0; (at = text.find(Unbroken, at)) != std::string::npos;) text.replace(at, Unbroken.size(), " ");
    return text;
}

// Returns whether the middle of the letters lies on a panel, or all of them if `whole`. Panels are nine-sliced
// pictures.
bool LiesOn(const SceneObject& object, const Label& label, bool whole) {
    constexpr Vec2 Margin{3, 3};  // for outlines and shadows
    const Ref<Image> picture = object.IsActive() ? object.Find<Image>() : nullptr;
    if (!picture || !picture->IsEnabled() || !picture->GetSprite()) return false;
    // A sprite without a border isn't nine-sliced, so it is taken for an icon or a mere picture,
    // from which letters may stick out.
    if (picture->GetSprite()->Border() == SpriteBorder{}) return false;
    const Rectangle letters = label.Mesh().Extent(), area = Rect::Of(&object)->Area();
    // The panel grows by the margin on each side: one at 0, 0 with a size of 100 by 40 becomes one
    // at -3, -3 with 106 by 46.
    const Rectangle panel{area.position - Margin, area.size + Margin * 2};
    const auto isInside = [&](Vec2 point) {
        // The letters are measured in the label's own space, so each point goes through the world
        // into the space of the panel. Otherwise a different position or scale of the two would
        // spoil the comparison.
        const Vec3 place = object.ToLocal().Point(label.GetObject().ToWorld().Point({point.x, point.y, 0}));
        return panel.Contains({place.x, place.y});
    };
    // Two opposite corners stand for the whole text. This is enough as long as the label isn't
    // turned against the panel.
    return whole ? isInside(letters.position) && isInside(letters.position + letters.size) : isInside(letters.Center());
}

// Returns false if the label lies on a panel beside or around it, but none of these holds it whole.
bool FitsItsPanel(const Label& label) {
    // Climbs from the label's parent and looks at each ancestor together with its children, since
    // a panel is often a sibling of the text that lies on it.
    for (const SceneObject* above = label.GetObject().Parent(); above != nullptr; above = above->Parent()) {
        if (const Rect* rect = Rect::Of(above); rect != nullptr && rect->Clips()) return true;  // It may be cut off.
        std::vector<const SceneObject*> around{above};
        around.insert(around.end(), above->Children().begin(), above->Children().end());
        const auto holds = [&](bool whole) {
            return std::ranges::any_of(around, [&](const SceneObject* each) { return LiesOn(*each, label, whole); });
        };
        // The first level with a panel under the middle of the letters decides. Larger panels
        // further up aren't asked, because a text that leaves its own panel may still lie within
        // the window behind it.
        if (holds(false)) return holds(true);
    }
    return true;
}

// Returns whether the edge of the screen cuts the letters. What stands on the map may be cut.
bool IsCutByScreen(const Label& label) {
    const Ref<Camera> camera = Canvas::Around(label.GetObject())->GetCamera();
    // A canvas drawn by the main camera moves with the map, and a scroll view cuts its content on
    // purpose.
    if (camera == Camera::Main() || label.GetObject().FindAbove<ScrollView>()) return false;
    const auto isOnScreen = [&](Vec2 point) {
        const Vec3 place = camera->WorldToScreen(label.GetObject().ToWorld().Point({point.x, point.y, 0}));
        return IsOnScreen({place.x, place.y});
    };
    const Rectangle letters = label.Mesh().Extent();
    // Only a text with one corner on the screen and the opposite one outside counts as cut. With
    // both outside, it may just be waiting to slide in.
    return isOnScreen(letters.position) != isOnScreen(letters.position + letters.size);
}

}  // namespace

Vec2 Stage::PlaceOf(const SceneObject& object) {
    const Ref<Canvas> canvas = Canvas::Around(object);
    const Ref<Camera> camera = canvas ? canvas->GetCamera() : Camera::Main();
    // This point lies outside the screen's rectangle, which starts at 0, 0, so Obstacle reports
    // the object as off the screen.
    if (!camera) return {-1, -1};
    Vec3 place = object.Position();
    // The position of an object with a Rect need not be its middle, so the centre of the area is
    // used instead.
    if (const Rect* rect = Rect::Of(&object))
        place = object.ToWorld().Point({rect->Area().Center().x, rect->Area().Center().y, 0});
    const Vec3 onScreen = camera->WorldToScreen(place);
    return {onScreen.x, onScreen.y};
}

std::vector<Stage::Target> Stage::FindTexts(std::string_view text) {
    std::vector<Target> found;
    for (const Ref<Writing>& writing : Scenes::FindAll<Writing>()) {
        // Any part of a text matches, and an empty `text` matches everything. Only the text on the
        // screen gets plain spaces, so a no-break space in `text` would find nothing.
        if (WithPlainSpaces(writing->Text()).find(text) == std::string::npos) continue;
        const auto* component = dynamic_cast<const Component*>(writing.Get());
        const auto* graphic = dynamic_cast<const Graphic*>(component);
        SceneObject& object = component->GetObject();
        // Hidden texts are left out here, unlike hidden objects in FindNamed. Find therefore says
        // that there is no such text, not that it is hidden.
        const bool isSeen = graphic != nullptr ? Canvas::Shows(*graphic) : component->IsActiveAndEnabled();
        if (isSeen) found.push_back({&object, PlaceOf(object)});
    }
    return found;
}

std::vector<Stage::Target> Stage::FindNamed(std::string_view name) {
    std::vector<Target> found;
    const auto add = [&](const SceneObject& object) {
        // Inactive objects are kept, so that Obstacle can call them hidden and FindAnything can
        // return them.
        if (Answers(object, name)) found.push_back({const_cast<SceneObject*>(&object), PlaceOf(object)});
    };
    VisitRoots([&](const SceneObject& root) { VisitAll(root, add); });
    return found;
}

std::string Stage::Obstacle(const Target& target) {
    if (target.object && !IsShown(*target.object)) return "is hidden";
    if (!IsOnScreen(target.point))
        return fmt::format("is off the screen, at {:.0f} {:.0f}", target.point.x, target.point.y);
    // A mere point has no object that something could cover, so being on the screen is enough.
    // Find itself checks that the interface doesn't cover a point on the ground.
    if (!target.object) return "";
    const std::vector<Canvas::Hit> hits = Canvas::HitsAt(target.point);
    if (hits.empty()) return "";
    // A press on a child reaches its parent, and the target may itself be a part of the button that is hit.
    const SceneObject& front = *hits.front().object;
    const bool isOwn = &front == target.object.Get() || front.IsBelow(*target.object) || target.object->IsBelow(front);
    return isOwn ? "" : "is covered by " + front.Name();
}

Stage::Target Stage::Find(const std::vector<std::string>& words, size_t& next) {
    if (next >= words.size()) throw Failure("A target is missing: a point, a name, a text in quotes or @X,Z");
    const std::string& word = words[next++];
    // Two numbers in a row are a point and use up both words. A number without a second one is
    // looked up as a name below.
    if (const auto x = ParseDouble(word); x && next < words.size()) {
        if (const auto y = ParseDouble(words[next])) {
            ++next;
            const Target point{nullptr, {static_cast<float>(*x), static_cast<float>(*y)}};
            if (const std::string obstacle = Obstacle(point); !obstacle.empty()) throw Failure("The point " + obstacle);
            return point;
        }
    }
    if (word.starts_with('@')) {
        const size_t comma = word.find(',');
        // In "@3,-7" the comma is at 2, so one character is read for x. Without a comma, the rest
        // of the word is read for x, but z stays empty and the Failure below follows.
        const auto x = ParseDouble(std::string_view(word).substr(1, comma - 1));
        const auto z =
            comma != std::string::npos ? ParseDouble(std::string_view(word).substr(comma + 1)) : std::nullopt;
        const Ref<Camera> camera = Camera::Main();
        if (!x || !z || !camera) throw Failure(word + " is no point on the ground");
        const Vec3 point = camera->WorldToScreen({static_cast<float>(*x), 0, static_cast<float>(*z)});
        const Target ground{nullptr, {point.x, point.y}};
        if (const std::string obstacle = Obstacle(ground); !obstacle.empty()) throw Failure(word + " " + obstacle);
        // The interface would receive the press instead of the map.
        if (!Canvas::HitsAt(ground.point).empty()) throw Failure(word + " is covered by the interface");
        return ground;
    }

    std::string name = word;
    size_t wanted = 0;
    // `Crate#2` asks for the second Crate, and `"Buy"#2` for the second text with Buy. A word that
    // ends in a quote keeps its mark, so `"Level #2"` is searched for as it stands. The same goes
    // for a mark that isn't followed by a positive number.
    if (const size_t mark = word.rfind('#'); mark != std::string::npos && word.back() != '"') {
        if (const auto number = ParseInteger<size_t>(std::string_view(word).substr(mark + 1)); number && *number > 0) {
            name = word.substr(0, mark);
            wanted = *number;
        }
    }
    const std::vector<Target> all = name.starts_with('"') ? FindTexts(Unquote(name)) : FindNamed(name);
    if (all.empty()) throw Failure("There is no " + name);
    // A numbered target is never swapped for another one, even if it can't be reached. Hidden
    // objects count too, so opening or closing a window doesn't change the numbers of the objects
    // that exist.
    if (wanted > 0) {
        if (wanted > all.size()) throw Failure(fmt::format("There are only {} of {}", all.size(), name));
        if (const std::string obstacle = Obstacle(all[wanted - 1]); !obstacle.empty())
            throw Failure(word + " " + obstacle);
        return all[wanted - 1];
    }
    // Return the first target that can be reached. If there is none, report why the first one can't be.
    for (const Target& target : all) {
        if (Obstacle(target).empty()) return target;
    }
    throw Failure(name + " " + Obstacle(all.front()));
}

bool Stage::Shows(std::string_view text) {
    for (const Target& target : FindTexts(text)) {
        // Only the place is checked, so a text that lies behind a window still counts.
        if (IsOnScreen(target.point)) return true;
    }
    return false;
}

std::string Stage::FindUnreadableText() {
    for (const Ref<Label>& label : Scenes::FindAll<Label>()) {
        if (label->Text().empty() || !Canvas::Shows(*label)) continue;
        if (label->Text().find("#!#") != std::string::npos) return label->Text() + " is a text key";
        if (!FitsItsPanel(*label)) return "\"" + label->Text() + "\" sticks out of its panel";
    }
    return "";
}

std::vector<std::string> Stage::FindCutTexts() {
    std::vector<std::string> found;
    for (const Ref<Label>& label : Scenes::FindAll<Label>()) {
        if (label->Text().empty() || !Canvas::Shows(*label) || !IsCutByScreen(*label)) continue;
        const Vec2 place = PlaceOf(label->GetObject());
        found.push_back(fmt::format("\"{}\" at {}, {} is cut by the screen", label->Text(), place.x, place.y));
    }
    return found;
}

std::string Stage::Tree(std::string_view name) {
    std::string lines;
    // A lambda can't call itself by its own name, so it receives itself as `self`.
    const auto print = [&lines](auto& self, const SceneObject& object, size_t depth) -> void {
        // An inactive object ends its branch, as nothing below it can be active in the scene.
        if (!object.IsActiveInScene()) return;
        const Vec2 place = PlaceOf(object);
        lines += fmt::format("{}{} ({:.0f} {:.0f})", std::string(depth * 2, ' '), object.Name(), place.x, place.y);
        for (const Ref<Writing>& writing : object.FindAll<Writing>()) lines += " \"" + writing->Text() + "\"";
        lines += '\n';
        for (const SceneObject* child : object.Children()) self(self, *child, depth + 1);
    };
    if (!name.empty()) {
        // If one match lies below another, it is printed twice: within the other's branch and on
        // its own.
        for (const Target& target : FindNamed(name)) print(print, *target.object, 0);
        return lines;
    }
    VisitRoots([&](const SceneObject& root) { print(print, root, 0); });
    return lines;
}

Ref<Object> Stage::FindAnything(std::string_view name) {
    // Objects take precedence, so a class is found by its name only while no object bears it.
    if (const std::vector<Target> named = FindNamed(name); !named.empty()) return named.front().object;
    for (const Type* type : Type::WithComponents()) {
        if (type->ShortName() == name && !type->Living().empty()) return type->Living().front();
    }
    throw Failure("There is no " + std::string(name));
}

}  // namespace Try
