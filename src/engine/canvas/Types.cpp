/*
 * Makes the canvas types known to the type registry in a single call. Line and MeshEffect are
 * absent because they serve only as bases and give no name in their Describe methods. A new type
 * that is to be registered needs its own entry here.
 */
#include "engine/canvas/Types.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Column.h"
#include "engine/canvas/Grid.h"
#include "engine/canvas/HitArea.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Opacity.h"
#include "engine/canvas/Outline.h"
#include "engine/canvas/Row.h"
#include "engine/canvas/Shadow.h"
#include "engine/canvas/TextureImage.h"
#include "engine/canvas/WorldLabel.h"

namespace Engine {

void RegisterCanvasTypes() {
    Type::Register<Font>();
    Type::Register<Rect>();
    Type::Register<Canvas>();
    Type::Register<Image>();
    Type::Register<TextureImage>();
    Type::Register<Label>();
    Type::Register<WorldLabel>();
    Type::Register<HitArea>();
    Type::Register<Outline>();
    Type::Register<Shadow>();
    Type::Register<Opacity>();
    Type::Register<LayoutItem>();
    Type::Register<Row>();
    Type::Register<Column>();
    Type::Register<Grid>();
}

}  // namespace Engine
