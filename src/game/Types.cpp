#include "game/Types.h"

#include "engine/types/Type.h"
#include "game/meadow/AnimalDatabase.h"
#include "game/meadow/Ground.h"
#include "game/meadow/LanguageButton.h"
#include "game/meadow/PuffButton.h"
#include "game/meadow/Wanderer.h"

namespace Game {

void RegisterGameTypes() {
    Engine::Type::Register<AnimalDatabase>();
    Engine::Type::Register<Ground>();
    Engine::Type::Register<LanguageButton>();
    Engine::Type::Register<PuffButton>();
    Engine::Type::Register<Wanderer>();
}

}  // namespace Game
