/*
 * Simulates one object frame by frame: OnUpdate moves and turns it, then applies gravity and drag
 * to the speed, and then lets Bounce reflect it at the floor. What follows depends on Life: a
 * positive one fades the sprites and ends the object, otherwise only the component ends.
 */
#include "presentation/behaviours/ObjectParticle.h"

#include "engine/drawing/SpriteView.h"
#include "engine/time/Time.h"

namespace Tolvar::SDK {

void ObjectParticle::Describe(TypeBuilder<ObjectParticle>& type) {
    type.Name("Tolvar.SDK.ObjectParticle")
        .Base<Component>()
        .Field("Life", &ObjectParticle::Life)
        .Field("AngleSpeed", &ObjectParticle::AngleSpeed)
        .Field("Speed", &ObjectParticle::Speed)
        .Field("Gravity", &ObjectParticle::Gravity)
        .Field("Drag", &ObjectParticle::Drag)
        .Field("UseBounce", &ObjectParticle::UseBounce)
        .Field("BounseKoef", &ObjectParticle::BounseKoef)
        .Field("FloorLevel", &ObjectParticle::FloorLevel);
}

void ObjectParticle::OnCreate() { sprites = GetObject().FindAllBelow<SpriteView>(Search::All); }

// An object starting below the floor would otherwise jump up to it on its first fall.
void ObjectParticle::OnStart() { FloorLevel = std::min(FloorLevel, GetObject().Position().y); }

void ObjectParticle::OnUpdate() {
    const auto seconds = static_cast<float>(Time::Delta());
    SceneObject& object = GetObject();
    object.SetLocalPosition(object.LocalPosition() + Speed * seconds);
    object.Turn(AngleSpeed * seconds);
    Speed = (Speed + Gravity * seconds) * Drag;
    const bool hasBounced = UseBounce && Bounce();

    if (Life <= 0) {
        // Tested only at a bounce, since a slow object may just be at the top of its arc. This
        // removes the component and leaves the object in place.
        if (hasBounced && Speed.SquaredLength() < 0.01f) Destroy();
        return;
    }
    for (const Ref<SpriteView>& sprite : sprites) {
        // With Life 2, alpha stays 1 until 1.5 seconds, is 0.5 at 1.75 and reaches 0 at 2.
        if (sprite) sprite->SetColor(sprite->GetColor().WithAlpha(Clamp01(4 - 4 * time / Life)));
    }
    if (time > Life) object.Destroy();
    time += seconds;
}

bool ObjectParticle::Bounce() {
    const Vec3 place = GetObject().Position();
    // A rising object has already bounced and must not be reflected again.
    if (place.y > FloorLevel || Speed.y >= 0) return false;
    // Slightly below the floor, a nearly resting object stays in contact and bounces again as soon
    // as gravity pulls it down, so OnUpdate can notice the rest.
    GetObject().SetPosition({place.x, FloorLevel - 0.005f, place.z});
    Speed = Speed * BounseKoef;
    return true;
}

}  // namespace Tolvar::SDK
