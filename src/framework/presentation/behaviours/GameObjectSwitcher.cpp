/*
 * Shows one direct child by index and keeps that index in step with a serialized number. Code
 * calls SetObjectIndex, while a clip writes the number, which OnLateUpdate decodes and compares
 * with the current index. ConvertToSerialization and IndexOf are inverses: index 1 gives 2 * 2 *
 * 150 = 600, and sqrt(600 / 150) - 1 is 1 again.
 */
#include "presentation/behaviours/GameObjectSwitcher.h"

#include "engine/math/Rounding.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

namespace {

// The result is a whole number only if `serialized` is exactly the number of a child.
float IndexOf(float serialized) { return std::sqrt(serialized / 150) - 1; }

}  // namespace

void GameObjectSwitcher::Describe(TypeBuilder<GameObjectSwitcher>& type) {
    type.Name("Tolvar.SDK.GameObjectSwitcher")
        .Base<Component>()
        .Field("objectIndexSerialized", &GameObjectSwitcher::objectIndexSerialized)
        .Operation("SetObjectIndex", &GameObjectSwitcher::SetObjectIndex)
        .Property("ObjectIndex", &GameObjectSwitcher::ObjectIndex);
}

float GameObjectSwitcher::ConvertToSerialization(int index) {
    const auto place = static_cast<float>(index + 1);
    return place * place * 150;
}

// The number must change along with the index, or the next OnLateUpdate would decode the old one
// and switch back.
void GameObjectSwitcher::SetObjectIndex(int index) {
    objectIndexSerialized = ConvertToSerialization(index);  // OnEnable reads it
    if (index != objectIndex) ShowOnly(index);
}

void GameObjectSwitcher::OnEnable() { ShowOnly(ToInt(IndexOf(objectIndexSerialized))); }

void GameObjectSwitcher::OnLateUpdate() {
    const float index = IndexOf(objectIndexSerialized);
    const int whole = ToInt(index), count = static_cast<int>(GetObject().Children().size());
    // An interpolated 300 decodes to about 0.414 and is ignored, as is a number past the last
    // child.
    if (whole != objectIndex && index - static_cast<float>(whole) < 0.0001f && whole < count) ShowOnly(whole);
}

// An index that matches no child, such as -1, hides them all.
void GameObjectSwitcher::ShowOnly(int index) {
    objectIndex = index;
    const SceneObject& object = GetObject();
    for (size_t i = 0; i < object.Children().size(); ++i) {
        object.Children()[i]->SetActive(static_cast<int>(i) == index);
    }
}

}  // namespace Tolvar::SDK
