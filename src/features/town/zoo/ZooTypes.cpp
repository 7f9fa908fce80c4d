/*
 * Registers the zoo's entities, windows and avatar interactions with the type system, and hands
 * its start-up functions to the hooks.
 */
#include "town/zoo/ZooTypes.h"

#include "engine/frame/Hooks.h"
#include "town/zoo/AviaryBubbleCreator.h"
#include "town/zoo/EntityAviary.h"
#include "town/zoo/EntityDeskZoo.h"
#include "town/zoo/EntityZooCompanion.h"
#include "town/zoo/UIAviary.h"
#include "town/zoo/UICustomCompanion.h"
#include "town/zoo/ZooPetInteraction.h"
#include "town/zoo/ZooPlaceholders.h"

namespace Tolvar::SDK {

void RegisterZooTypes() {
    Type::Register<EntityAviary>();
    Type::Register<EntityDeskZoo>();
    Type::Register<EntityZebra>();
    Type::Register<EntityZoo>();
    Type::Register<EntityZooAnimal>();
    Type::Register<EntityZooCompanion>();
    Type::Register<InteractionAnimatorCompanion>();
    Type::Register<InteractionHandleZooCompanion>();
    Type::Register<UIAviary>();
    Type::Register<UICustomCompanion>();
    Type::Register<UIZooInfo>();
    Type::Register<ZooIndicator>();

    // The functions are passed on, not called here. The animal's events are subscribed before the
    // first scene, and the bubble creator starts after it.
    Hooks::BeforeFirstScene(EntityZooAnimal::SubscribeEvents);
    Hooks::AfterFirstScene(AviaryBubbleCreator::Init);
}

}  // namespace Tolvar::SDK
