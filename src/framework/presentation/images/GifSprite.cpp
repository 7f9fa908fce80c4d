/*
 * Steps through the textures in one routine that the playing flag keeps going: Play sets the flag
 * and starts the routine if none runs, and Stop clears it, which the routine notices after its
 * current wait.
 */
#include "presentation/images/GifSprite.h"

namespace Tolvar::SDK {

void GifSprite::Describe(TypeBuilder<GifSprite>& type) {
    type.Name("Tolvar.SDK.Graphics.GifSprite")
        .Base<Component>()
        .Field("Textures", &GifSprite::Textures)
        .Field("image", &GifSprite::image)
        .Field("Playing", &GifSprite::playing)
        .Field("loop", &GifSprite::loop)
        .Operation("Play", &GifSprite::Play)
        .Operation("Stop", &GifSprite::Stop);
}

void GifSprite::Frame::Describe(TypeBuilder<Frame>& type) {
    type.Field("texture", &Frame::texture).Field("seconds", &Frame::seconds);
}

void GifSprite::OnEnable() {
    if (playing) Play();
}

void GifSprite::Play() {
    playing = true;
    // If it was stopped just now, the routine is still waiting and simply continues.
    if (!run.IsRunning()) run = Start(Animate());
}

Routine<> GifSprite::Animate() {
    while (playing && !Textures.empty()) {
        // The loop condition rules out a remainder by zero. With 3 textures, index 2 goes to (2 +
        // 1) % 3 = 0.
        currentTextureIndex = (currentTextureIndex + 1) % Textures.size();
        const Frame& frame = Textures[currentTextureIndex];
        image->SetTexture(frame.texture);
        if (!loop) break;
        // Cuts the time to whole milliseconds: 0.0167 becomes 16 / 1000 = 0.016.
        co_await RealSeconds(std::trunc(frame.seconds * 1000) / 1000);
    }
    playing = false;
}

}  // namespace Tolvar::SDK
