/*
 * Plays a pop by turning pairs of width and height factors into scale stages for TweenScaleMulti.
 * The short overload supplies a default set that overshoots before it settles, and the long one
 * picks what to scale: a billboard found below the target if there is one, otherwise the target
 * itself.
 */
#include "presentation/tweeners/PopOnEnable.h"

#include "presentation/behaviours/Billboard.h"

namespace Tolvar::SDK {

void PopOnEnable::Describe(TypeBuilder<PopOnEnable>& type) {
    type.Name("Tolvar.SDK.PopOnEnable").Base<Component>().Field("TransformTarget", &PopOnEnable::transformTarget);
}

Ref<TweenScaleMulti> PopOnEnable::DoScaling(const Ref<SceneObject>& target) {
    static constexpr Vec2 Sizes[] = {{0.2f, 0.2f}, {1.1f, 0.8f}, {0.95f, 1.1f}, {1, 1}};
    return DoScaling(target, 0.3f, Sizes);
}

Ref<TweenScaleMulti> PopOnEnable::DoScaling(const Ref<SceneObject>& target, float seconds,
                                            std::span<const Vec2> sizes) {
    if (!target) return nullptr;
    std::vector<Vec3> stages;
    const Ref<Billboard> billboard = target->FindBelow<Billboard>(Search::All);
    if (!billboard) {
        // Depth follows width, so {1.1, 0.8} becomes {1.1, 0.8, 1.1}.
        for (const Vec2 size : sizes) stages.push_back({size.x, size.y, size.x});
        return TweenScaleMulti::Begin(*target, seconds, {1, 1, 1}, std::move(stages));
    }
    SceneObject& picture = billboard->GetObject();
    // An object that is still popping isn't at its normal scale.
    const Ref<TweenScaleMulti> last = picture.Find<TweenScaleMulti>();
    // LocalScale() below becomes the new base. Taken midway, it would make each interrupted pop
    // change the size for good.
    if (last && last->IsEnabled()) last->SkipToEnd();
    for (const Vec2 size : sizes) stages.push_back({size.x, size.y, 1});
    return TweenScaleMulti::Begin(picture, seconds, picture.LocalScale(), std::move(stages));
}

}  // namespace Tolvar::SDK
