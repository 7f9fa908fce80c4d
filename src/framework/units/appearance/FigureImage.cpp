/*
 * Makes a figure built from SpriteViews drawable inside a canvas. Adapt disables each enabled view
 * and gives it a child image, which copies the view's sprite, tint, mirroring and size in Follow.
 * Outside a canvas, Adapt reverses this.
 */
#include "units/appearance/FigureImage.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Rect.h"
#include "engine/drawing/SpriteView.h"

namespace Tolvar::SDK {

void FigureImage::Describe(TypeBuilder<FigureImage>& type) {
    type.Name("Tolvar.SDK.FigureImage").Base<Image>().Field("source", &FigureImage::source);
}

void FigureImage::Adapt(SceneObject& figure) {
    if (!Canvas::Around(figure)) {
        for (const Ref<FigureImage>& image : figure.FindAllBelow<FigureImage>(Search::All)) {
            if (image->source) image->source->SetEnabled(true);
            image->GetObject().DestroyNow();
        }
        return;
    }
    for (const Ref<SpriteView>& view : figure.FindAllBelow<SpriteView>(Search::All)) {
        // Skips hidden parts, and also views that already have an image, so adapting a figure
        // twice adds no duplicates.
        if (!view->IsEnabled()) continue;
        view->SetEnabled(false);
        // The image needs an object of its own, because a rectangle controls its object's position.
        SceneObject& object = SceneObject::Create("image", &view->GetObject());
        object.SetSiblingIndex(0);
        object.SetLayer(view->GetObject().Layer());
        object.Add<Rect>();
        auto& image = object.Add<FigureImage>();
        image.source = view;
        image.SetTakesTouches(false);
    }
}

void FigureImage::OnEnable() {
    Image::OnEnable();
    Follow();
}

void FigureImage::Follow() {
    // Adapt sets the source only after adding the component, so OnEnable may come here without
    // one.
    if (!source) return;
    const Ref<Sprite> shown = source->GetSprite();
    SetSprite(shown);
    // An image without a sprite would be a plain rectangle.
    if (const Color tint = shown ? source->GetColor() : Transparent; tint != GetColor()) SetColor(tint);
    if (!shown) return;

    // Scale and size cancel out: with 100 canvas units per sprite unit, a sprite 2 wide gets a
    // rectangle 200 wide, scaled by 0.01.
    constexpr float Unit = 1 / Canvas::UnitsPerSpriteUnit;
    const Vec3 scale{source->IsMirroredX() ? -Unit : Unit, source->IsMirroredY() ? -Unit : Unit, Unit};
    if (scale != GetObject().LocalScale()) GetObject().SetLocalScale(scale);
    Rect& rect = *Find<Rect>();
    if (rect.Pivot() != shown->Pivot()) rect.SetPivot(shown->Pivot());
    if (const Vec2 size = source->Size() / Unit; size != rect.Size()) rect.SetSize(size);
}

}  // namespace Tolvar::SDK
