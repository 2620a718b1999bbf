/*
 * Gives several data types bare definitions: field descriptions that return an empty value, and a
 * Clone that returns null whatever the object holds. GameStartData hands out a reference to one
 * shared pointer, so an assignment through it reaches later callers.
 */
#include "data/game_data.h"
#include "data/records/look_records.h"
#include "platform/base/app_static.h"
#include "platform/record/describe.h"
namespace ludo {
LUDO_FIELDS(PlayerColorAssets, Data) { return {}; }
LUDO_FIELDS(SimpleColorPalette, Data) { return {}; }
LUDO_FIELDS(SkinLayerData, Record) { return {}; }
LUDO_FIELDS(SkinData, Data) { return {}; }
LUDO_FIELDS(GameBoardData, Data) { return {}; }
LUDO_FIELDS(GameLogicSetupData, Data) { return {}; }
LUDO_FIELDS(GameStartData, Data) { return {}; }
LUDO_FIELDS(LudoGameLogicSetup, GameLogicSetupData) { return {}; }
std::shared_ptr<Data> LudoGameLogicSetup::Clone() const { return nullptr; }
static AppStatic<std::shared_ptr<GameStartData>> start;
std::shared_ptr<ludo::GameStartData>& GameData::GameStartData() { return *start; }
}  // namespace ludo
