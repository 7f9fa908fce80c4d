#include "engine/animation/Types.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/animation/SequencePlayer.h"
#include "engine/animation/StateAnimator.h"
#include "engine/animation/Tweens.h"

namespace Engine {

void RegisterAnimationTypes() {
    Type::Register<AnimationClip>();
    Type::Register<StateMachine>();
    Type::Register<StateAnimator>();
    Type::Register<ClipPlayer>();
    Type::Register<Sequence>();
    Type::Register<ClipTrack>();
    Type::Register<SequencePlayer>();
    Type::Register<ScaleTween>();
    Type::Register<PositionTween>();
    Type::Register<ColorTween>();
    Type::Register<AlphaTween>();
    Type::Register<AnchorTween>();
}

}  // namespace Engine
