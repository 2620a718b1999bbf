// content-check: reads the packaged content as the game does, and prints a line for each broken rule. The game would silently leave out
// content that breaks one of them.

#include <cstdio>
#include <map>
#include <nlohmann/json.hpp>
#include <set>

#include "data/content/built_in_content.h"
#include "data/content/embedded_records.h"
#include "data/data_manager.h"
#include "data/enums/chat.h"
#include "data/enums/items.h"
#include "data/enums/match.h"
#include "data/enums/modes.h"
#include "data/enums/rewards.h"
#include "data/enums/tiles.h"
#include "data/game_data.h"
#include "data/models/config_document.h"
#include "data/models/config_models.h"
#include "data/models/content_files.h"
#include "data/models/content_models.h"
#include "data/models/leaderboard_models.h"
#include "data/models/mode_models.h"
#include "data/models/service_models.h"
#include "data/models/tutorial_models.h"
#include "data/models/user_models.h"
#include "data/records/config_data.h"
#include "data/records/look_records.h"
#include "engine/rules/token_path_determination_rule.h"
#include "match/controller/ludo_game_controller.h"
#include "platform/base/log.h"
#include "platform/draw/sprite_library.h"
#include "platform/loop/engine.h"
#include "platform/record/record_json.h"
#include "platform/storage/resources.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {
namespace {

using Ids = std::set<std::string>;

// Makes a missing text and an empty one the same, so the checks below need only one test.
std::string Text(const MaybeText& text) { return text.value_or(""); }

// Collects the mistakes of all these files before it returns, so one run shows them together.
std::vector<std::string> MistakesInFiles() {
  ContentFiles files(Resources::Packaged());
  files.CheckConfiguration();
  files.Check("config/builtin.json", BuiltInContent::Class());
  files.Check("config/builtin.json", PlayerColorAssets::Class(), "playerColorAssets");
  files.Check("config/builtin.json", SimpleColorPalette::Class(), "simpleColors");
  for (const std::string& tutorial : Resources::Packaged().List("tutorials")) files.Check(tutorial + ".json", TutorialDataModel::Class());
  return files.Mistakes();
}

// Looks for mistakes between the records of the content, whose files must have none themselves.
class ContentCheck {
 public:
  ContentCheck() : config(*ReadConfigDocument()), builtIn(*ReadBuiltInContent()) {}

  // The order matters: CheckIds fills the sets of ids and itemTypes that later checks look things
  // up in, and CheckModes fills matchesOf for CheckCities and prizeChests for CheckChestsAndLevels
  // and CheckThatAllCanBeHad. A check that ran too early would find them empty and report rules
  // that hold, or skip rules that don't. The result is the exit code.
  int Run() {
    CheckIds();
    CheckModes();
    CheckCities();
    CheckChestsAndLevels();
    CheckCollection();
    CheckThatAllCanBeHad();
    CheckPlayersAndBots();
    CheckBuiltIn();
    for (const char* name : {DataManager::TutorialWithZumvekBlocker, DataManager::TutorialWithoutZumvekBlocker, DataManager::SkipTutorial,
                             DataManager::SkipTutorialSimpleShortLudo})
      CheckTutorial(name);
    CheckThatTheGameTakesIt();
    std::printf("%d broken rules\n", problems);
    return problems == 0 ? 0 : 1;
  }

 private:
  // Reports and goes on, so one run can show many broken rules, but a caller must itself stop
  // before it reads through a missing record. The text is built even when the rule holds, so it
  // mustn't depend on what the rule tests.
  void Expect(bool holds, const std::string& rule) {
    if (holds) return;
    problems++;
    std::printf("%s\n", rule.c_str());
  }
  // A missing id is looked up as an empty text and normally fails. Where a field may stay empty,
  // the caller tests that first, as CheckCollection does with UnlockesAtRoomId.
  void ExpectKnown(const Ids& known, const MaybeText& id, const std::string& who) {
    Expect(known.contains(Text(id)), who + " names \"" + Text(id) + "\", which doesn't exist");
  }

  // Collects the ids of one section and reports empty and repeated ones on the way. DataModel::Id
  // names the field of the base class, even if a record type declares an Id of its own.
  template <class T>
  Ids IdsOf(const RecordList<T>& section, const std::string& name) {
    Ids ids;
    for (const auto& record : section) {
      const std::string id = Text(record->DataModel::Id);
      Expect(!id.empty(), "a record of " + name + " has no id");
      Expect(ids.insert(id).second, name + " has two records with the id \"" + id + "\"");
    }
    return ids;
  }

  void CheckIds() {
    items = IdsOf(config.CollectionItems, "the collection");
    cities = IdsOf(config.RoomCities, "the cities");
    stakes = IdsOf(config.FeeMultipliers, "the stakes");
    chests = IdsOf(config.Chests, "the chests");
    gameModes = IdsOf(config.GameModes, "the game modes");
    playerModes = IdsOf(config.PlayerModes, "the player modes");
    groups = IdsOf(config.RoomGroups, "the city groups");
    modeRewards = IdsOf(config.PlayerModeGameModeRewards, "the rewards of player modes");
    boardRewards = IdsOf(config.GameBoardRewards, "the rewards of boards");
    features = IdsOf(config.Features, "the features");
    // The set isn't kept; the call is only for the checks on empty and repeated ids.
    IdsOf(config.LeaderBoardConfigModels, "the races");
    // operator[] on this map adds an entry with the value 0 for an unknown id, so a lookup that
    // must tell unknown ids apart has to call contains first, as CheckCities does.
    for (const auto& item : config.CollectionItems) itemTypes[Text(item->DataModel::Id)] = static_cast<CollectionItemType>(item->ItemType);
  }

  void CheckModes() {
    int defaults = 0;
    // Each name must be both the FeatureName and the DisplayName of the same mode.
    for (const char* name : {"Quick", "Classic", "Zumvek"})
      Expect(std::any_of(config.GameModes.begin(), config.GameModes.end(),
                         [&](const auto& mode) { return Text(mode->FeatureName) == name && Text(mode->DisplayName) == name; }),
             std::string("there is no game mode \"") + name + "\"");
    for (const auto& mode : config.GameModes) {
      defaults += mode->IsDefault;
      Expect(mode->GameLogicSetup != nullptr, "the game mode \"" + Text(mode->DisplayName) + "\" has no rules");
    }
    Expect(defaults == 1, "exactly one game mode must be the default");

    defaults = 0;
    for (const auto& mode : config.PlayerModes) {
      // A default in another group doesn't count: one there and one in the first group give 1,
      // which passes.
      defaults += mode->IsDefault && mode->PlayerModeGroup == static_cast<int>(PlayerModeGroup::Default);
    }
    Expect(defaults == 1, "exactly one player mode of the first group must be the default");

    for (const auto& set : config.GameBoardRewards) {
      const std::string who = "the board rewards \"" + Text(set->DataModel::Id) + "\"";
      ExpectKnown(gameModes, set->GameModeId, who);
      for (const auto& stake : set->FeeMultiplierChestDataModels) {
        ExpectKnown(stakes, stake->FeeMultiplierId, who);
        ExpectKnown(chests, stake->ChestId, who);
        Expect(!stake->PrizedPlaceRewards.empty(), who + " have no prize for " + Text(stake->FeeMultiplierId));
        for (const auto& place : stake->PrizedPlaceRewards) {
          ExpectKnown(chests, place->ChestId, who);
          // Remembers each chest that a match can pay out, for a place or, further down, for the
          // stake itself. CheckChestsAndLevels asks more of these chests, and CheckThatAllCanBeHad
          // treats their contents as unlimited.
          prizeChests.insert(Text(place->ChestId));
        }
        prizeChests.insert(Text(stake->ChestId));
      }
    }
    for (const auto& entry : config.PlayerModeGameModeRewards) {
      const std::string who = "the player mode's rewards \"" + Text(entry->DataModel::Id) + "\"";
      ExpectKnown(playerModes, entry->PlayerModeDataId, who);
      // One game mode may have only one set of board rewards here. If two ids lead to sets with
      // the same GameModeId, the second insert returns false and the rule is reported.
      Ids modesWithin;
      for (const std::string& id : entry->GameBoardRewardIds) {
        ExpectKnown(boardRewards, id, who);
        for (const auto& set : config.GameBoardRewards)
          if (Text(set->DataModel::Id) == id)
            Expect(modesWithin.insert(Text(set->GameModeId)).second, who + " have two sets for " + Text(set->GameModeId));
      }
      // For CheckCities, which gets from a city's reward ids to the pairs of player mode and game
      // mode that the city pays for.
      matchesOf[Text(entry->DataModel::Id)] = {Text(entry->PlayerModeDataId), modesWithin};
    }
  }
  void CheckCities() {
    Ids names, citiesOnScreen;
    // Starts at 0, so the first city must cost something, and each later one more than the one
    // before it: fees of 100, 500 and 500 break the rule at the third.
    int fee = 0;
    for (const auto& city : config.RoomCities) {
      const std::string who = "the city \"" + Text(city->DataModel::Id) + "\"";
      Expect(names.insert(Text(city->RoomName)).second, who + " has the name of another city");
      Expect(city->MinEntryFee > fee, who + " costs no more than the city before it");
      fee = city->MinEntryFee;
      ExpectKnown(groups, city->RoomGroupId, who);
      Expect(city->Board != nullptr, who + " has no board");
      Ids keys;
      for (const auto& key : city->UnlockKeys) {
        Expect(itemTypes.contains(Text(key->KeyId)) && itemTypes[Text(key->KeyId)] == CollectionItemType::Key,
               who + " costs \"" + Text(key->KeyId) + "\", which is no key");
        Expect(keys.insert(Text(key->KeyId)).second, who + " names a key twice");
        Expect(key->Count > 0, who + " asks for no keys");
      }
      std::map<std::string, Ids> matches;  // game modes by player mode
      for (const std::string& id : city->PlayerModeGameModeIds) {
        ExpectKnown(modeRewards, id, who);
        // Merges a copy, because merge moves elements out of its source. Without the copy, a
        // second city that names the same rewards would find the set in matchesOf empty. An
        // unknown id, already reported above, adds no game modes.
        matches[matchesOf[id].first].merge(Ids(matchesOf[id].second));
      }
      // Every game mode must pay with every player mode of the default group; the first half of
      // the condition lets other groups pass. With two such player modes and three game modes, a
      // city needs six pairs.
      for (const auto& players : config.PlayerModes)
        for (const auto& mode : config.GameModes)
          Expect(players->PlayerModeGroup != static_cast<int>(PlayerModeGroup::Default) ||
                     matches[Text(players->DataModel::Id)].contains(Text(mode->DataModel::Id)),
                 who + " pays nothing for \"" + Text(mode->DisplayName) + "\" with \"" + Text(players->DisplayName) + "\"");
      // The list of milestones is compared with display names, not with ids, so it needs a set of
      // its own.
      citiesOnScreen.insert(Text(city->RoomDisplayName));
      Expect(city->UnlockRewardChest != nullptr, who + " welcomes nobody with a chest");
    }
    if (const auto& milestones = config.ConfigModel->MMPEvents)
      for (const std::string& name : milestones->CityUnlockedListMMP)
        ExpectKnown(citiesOnScreen, name, "the list of cities that are reported as milestones");
  }

  void CheckChestsAndLevels() {
    for (const auto& chest : config.Chests) {
      const std::string who = "the chest \"" + Text(chest->DataModel::Id) + "\"";
      std::set<RewardType> given;
      bool givesKey = false;
      for (const auto& reward : chest->FixedRewards) {
        auto type = static_cast<RewardType>(reward->RewardType);
        given.insert(type);
        // Only a Collection reward has its item looked up, so the others stop here, once their
        // type is noted.
        if (type != RewardType::Collection) continue;
        ExpectKnown(items, reward->CollectionItemId, who);
        givesKey = givesKey || itemTypes[Text(reward->CollectionItemId)] == CollectionItemType::Key;
      }
      for (const auto& item : chest->PossibleItems) ExpectKnown(items, item->Id, who);
      if (prizeChests.contains(Text(chest->DataModel::Id)))
        Expect(given.contains(RewardType::Coin) && given.contains(RewardType::Exp) && givesKey,
               who + " is a prize, but doesn't hold coins, experience and a key");
    }
    // Begins with the level of the first record, whatever it is, and expects steps of 1. For the
    // levels 1, 2 and 4, the third record is reported as missing level 3; counting then goes on
    // from 4, so one gap gives one line.
    int level = config.LevelUpDataModels.empty() ? 0 : config.LevelUpDataModels[0]->Level;
    for (const auto& step : config.LevelUpDataModels) {
      Expect(step->Level == level, "level " + std::to_string(level) + " is missing or out of order");
      level = step->Level + 1;
    }
    // The test for an empty list stands first, because back() needs an element.
    Expect(!config.LevelUpDataModels.empty() && config.LevelUpDataModels->back()->Exp > 0, "the last level must ask for experience");
    // The loop below compares each gift with the first city's fee, which is the lowest one as long
    // as the rising order that CheckCities asks for holds.
    Expect(!config.DailyGiftDataModels.empty(), "there is no daily gift");
    // Gems buy no coins, and a player can't reach the next level without a match.
    for (const auto& gift : config.DailyGiftDataModels)
      Expect(gift->Type == RewardType::Coin && gift->RewardAmount >= config.RoomCities->front()->MinEntryFee,
             "the daily gift of level " + std::to_string(gift->UserLevel) + " doesn't pay for a match");
  }

  void CheckCollection() {
    Ids colors;
    for (const auto& color : builtIn.playerColorAssets) colors.insert(color.Get("id"));
    Ids simple;
    for (const auto& color : builtIn.simpleColors) simple.insert(color.Get("id"));
    // Sets drop repeated ids, so the size of 4 also fails when two of four entries share an id.
    Expect(colors == simple && colors.size() == 4, "both looks of the board need the same four colours");
    bool hasPenguin = false;
    for (const auto& item : config.CollectionItems) {
      const std::string who = "the collectible \"" + Text(item->DataModel::Id) + "\"";
      const CollectionItemType type = itemTypes[Text(item->DataModel::Id)];
      // The token is found by its ItemName, not by its id, so renaming it in the content breaks
      // this rule.
      hasPenguin = hasPenguin || (type == CollectionItemType::Token && Text(item->ItemName) == DataManager::EarlyMatchBonusTokenName);
      if (!Text(item->UnlockesAtRoomId).empty()) ExpectKnown(cities, item->UnlockesAtRoomId, who);
      Expect(!item->UnlocksInSpecialEvent, who + " opens in a special event, and there are none");
      if (type == CollectionItemType::Dice) Expect(!item->SkinLayers.empty(), who + " has no look on the board");
      if (type != CollectionItemType::Token) continue;
      Ids layers;
      for (const auto& layer : item->SkinLayers) layers.insert(Text(layer->ColorId));
      // Comparing sets catches both a missing colour and one that the board doesn't have.
      Expect(layers == colors, who + " doesn't have one layer for each colour");
    }
    Expect(hasPenguin, "there is no token for the bonus of the first matches");
    std::set<int> rarities;
    for (const auto& color : config.RarityColors) Expect(rarities.insert(color->Rarity).second, "a rarity has two colours");
    Expect(rarities.size() == 5, "every rarity needs a colour");
  }

  // Checks that every collectible can be won. What the chests of matches contain can be won again and again. Everything else comes only
  // once, and must be enough.
  void CheckThatAllCanBeHad() {
    // always holds what prize chests can give, whether fixed or only possible; once holds the sums
    // of the fixed rewards of cities and levels. Possible items of the latter don't count, because
    // such a chest comes only once and needn't contain them.
    Ids always;
    std::map<std::string, int> once;
    const auto count = [&](const auto& rewards) {
      for (const auto& reward : rewards) once[Text(reward->CollectionItemId)] += reward->RewardValue;
    };
    for (const auto& chest : config.Chests) {
      if (!prizeChests.contains(Text(chest->DataModel::Id))) continue;
      for (const auto& reward : chest->FixedRewards) always.insert(Text(reward->CollectionItemId));
      for (const auto& item : chest->PossibleItems) always.insert(Text(item->Id));
    }
    for (const auto& city : config.RoomCities)
      if (city->UnlockRewardChest) count(city->UnlockRewardChest->FixedRewards);
    for (const auto& step : config.LevelUpDataModels)
      for (const auto& chest : step->Chests) count(chest->FixedRewards);
    for (const auto& item : config.CollectionItems) {
      const std::string id = Text(item->DataModel::Id);
      // A key is had with one piece, anything else with its number of shards. If an item needs 10,
      // and cities give 4 and levels 5, the sum of 9 is reported, unless a prize chest holds the
      // item.
      const int needed = itemTypes[id] == CollectionItemType::Key ? 1 : item->ShardsAmountToAcquire;  // emojis open with their cities
      Expect(always.contains(id) || once[id] >= needed, "the collectible \"" + id + "\" can't be had: it takes " + std::to_string(needed) +
                                                            ", and cities and levels together give " + std::to_string(once[id]));
    }
  }

  void CheckPlayersAndBots() {
    Expect(!config.AiPlayers.empty(), "there are no bot names");
    // AvatarId is an index into avatarUrls: with 20 pictures, 0 to 19 are valid.
    for (const auto& bot : config.AiPlayers)
      Expect(bot->AvatarId >= 0 && bot->AvatarId < static_cast<int>(builtIn.avatarUrls.size()),
             "the bot \"" + Text(bot->Name) + "\" has no avatar");
    std::set<int> personalities;
    for (const auto& one : config.BotPersonalities) {
      // The set counts kinds, not records, so two personalities of the same kind can't make up for
      // a missing one.
      personalities.insert(one->PersonalityType);
      Expect(one->BotReactions->size() == 9, "a bot's personality doesn't know all kinds of events");
    }
    Expect(personalities.size() == 5, "every kind of bot needs a personality");
    Expect(config.BotReactionCategories.size() == 9, "every kind of event needs reactions");
    for (const auto& category : config.BotReactionCategories)
      for (const auto& group : category->BotReactionGroups)
        for (const auto& reaction : group->BotReactions)
          if (reaction->Type == static_cast<int>(EBotReactionContentType::Emoji)) ExpectKnown(items, reaction->ReactionId, "a bot");

    const auto& player = config.UserStartingDataModel;
    Expect(player != nullptr, "there is no new player");
    // Expect doesn't stop, and everything below reads through player.
    if (!player) return;
    for (const auto& [kind, owned] : {std::pair("die", player->UserDiceDataModels), std::pair("token", player->UserTokenDataModels)}) {
      int equipped = 0;
      for (const auto& item : owned) {
        ExpectKnown(items, item->CollectionItemDataId, "the new player");
        // An equipped item counts only if its state is also Acquired, so one that is equipped but
        // not yet acquired doesn't satisfy the rule.
        equipped += item->Equipped && item->State == static_cast<int>(CollectionItemState::Acquired);
      }
      Expect(equipped == 1, std::string("the new player needs exactly one equipped ") + kind);
    }
    for (const auto& list : {player->UserKeyDataModels, player->UserEmojiDataModels})
      for (const auto& item : list) ExpectKnown(items, item->CollectionItemDataId, "the new player");
    for (const std::string& city : player->UnlockedRooms) ExpectKnown(cities, city, "the new player");
  }

  void CheckBuiltIn() {
    for (const std::string& id : builtIn.navigationBarFeatures) ExpectKnown(features, id, "the navigation bar");
    for (const std::string& id : builtIn.playerProfileViewFeatures) ExpectKnown(features, id, "the profile");
    for (const std::string& id : {builtIn.shopFeatureData, builtIn.navigationBarFeature, builtIn.playerProfileFeature})
      ExpectKnown(features, id, "the built-in content");
    auto contains = [](const std::vector<std::string>& list, const std::string& id) {
      return std::find(list.begin(), list.end(), id) != list.end();
    };
    Expect(contains(builtIn.navigationBarFeatures, builtIn.navigationBarFeature), "the bar's own feature must be one of its entries");
    Expect(contains(builtIn.playerProfileViewFeatures, builtIn.playerProfileFeature), "the profile's own feature must be one of its tabs");
    // The keys of these maps are ids of the configuration; the looks and pictures they lead to
    // aren't looked up here.
    for (const auto& [stake, skin] : builtIn.chestSkeletalSkinMap) ExpectKnown(stakes, stake, "the chests' looks");
    for (const auto& [city, picture] : builtIn.citiesLockedImagesMap) ExpectKnown(cities, city, "the pictures of locked cities");
    for (const auto& [city, island] : builtIn.citiesSkeletalAnimationsMap) ExpectKnown(cities, city, "the islands");
    Ids variants;
    for (const auto& race : config.LeaderBoardConfigModels) variants.insert(Text(race->VariantName));
    ExpectKnown(variants, "Default", "the race");
  }

  void CheckTutorial(const std::string& name) {
    const auto text = Resources::Packaged().ReadText("tutorials/" + name);
    const auto script = text ? ReadRecord<TutorialDataModel>(*text) : nullptr;
    Expect(script && !script->Steps.empty(), "the tutorial \"" + name + "\" is missing");
    // Stops here, because the rest reads the steps, and back() needs at least one.
    if (!script || script->Steps.empty()) return;
    const Ids targets = CheckTutorialBoard(*script, "the tutorial \"" + name + "\"");
    int order = 0;
    for (const auto& step : script->Steps) {
      const std::string who = "the step \"" + Text(step->StepName) + "\" of the tutorial \"" + name + "\"";
      // Order must be the step's position in the list, counted from 0.
      Expect(!Text(step->StepName).empty() && step->Order == order++, who + " has no name or stands out of order");
      CheckTutorialStep(*step, targets, who);
    }
    Expect(script->Steps->back()->IsCheckpoint, "the tutorial \"" + name + "\" never counts as passed: its last step is no checkpoint");
  }

  // Returns the keys of everything that the tutorial's steps can point at.
  Ids CheckTutorialBoard(const TutorialDataModel& script, const std::string& who) {
    constexpr int seats = 4, slots = 4;
    TokenPathDeterminationRule board;
    // Builds a board with the game's own rule and its short legs, so positions are checked against
    // the real layout instead of a copy of it.
    board.Init({}, seats, slots, LudoGameController::ShortBoardLegTileCount, SafeSpotsRule());
    using namespace tutorial_targets;
    Ids targets{RollDice, Reroll, Play, Ok, City}, places;
    // An unknown type name gives an empty holder, and && then keeps *holder from being read.
    // Tokens and functional tiles share the set places, so a token and a tile with the same type
    // and position are reported too.
    auto checkPlace = [&](int position, const MaybeText& type, const std::string& what) {
      const auto holder = EnumFromName<ETokenHolderType>(Text(type));
      Expect(holder && board.GetTileDataByPosition(position, *holder), who + " puts " + what + " where the board has no such place");
      Expect(places.insert(Text(type) + std::to_string(position)).second, who + " puts two things on one place");
    };
    std::map<int, int> tokensOfSeat;
    for (const auto& token : script.Tokens) {
      checkPlace(token->PositionId, token->TileType, "a token");
      tokensOfSeat[token->PlayerSlotIndex]++;
    }
    const int perSeat = tokensOfSeat.empty() ? 0 : tokensOfSeat.begin()->second;
    Expect(tokensOfSeat.size() == 2 && tokensOfSeat.contains(0) && tokensOfSeat.contains(1), who + " needs tokens for the seats 0 and 1");
    for (const auto& [seat, count] : tokensOfSeat) Expect(count == perSeat, who + " gives the seats different numbers of tokens");
    // The ids run on from seat to seat, so they are right only if all seats have perSeat tokens,
    // as the rule above asks. With 2 per seat, TokenId 1 of seat 1 becomes 1 + 1 * 2 = 3.
    for (const auto& token : script.Tokens)
      targets.insert(TutorialManager::TokenIdFormat + std::to_string(token->TokenId + token->PlayerSlotIndex * perSeat));
    for (const auto& tile : script.FunctionalTiles) {
      checkPlace(tile->PositionId, tile->TileType, "a functional tile");
      Expect(EnumFromName<BoardTileActionType>(Text(tile->FunctionalType)).has_value(), who + " has a functional tile of no known type");
      // A step points at a reward tile by its RewardType, not by its position.
      if (tile->FunctionalType == EnumName(BoardTileActionType::BoardReward)) targets.insert(Text(tile->RewardType));
    }
    // All four seats get their places as targets, although only the seats 0 and 1 may have tokens.
    for (int seat = 0; seat < seats; seat++) {
      targets.insert("Home_" + std::to_string(seat));
      for (const auto& tile : board.GetPlayerFinishTiles(seat)) targets.insert("Finish_" + std::to_string(tile->PositionId));
      for (const auto& tile : board.GetPlayerSafeTiles(seat)) targets.insert("Safe_" + std::to_string(tile->PositionId));
      const std::string start = std::to_string(board.GetPlayerStartTile(seat)->PositionId);
      targets.insert("Start_" + start);
      // A seat's start tile loses its key as a safe tile: if it is tile 8, Start_8 stays and
      // Safe_8 goes.
      targets.erase("Safe_" + start);
    }
    return targets;
  }

  void CheckTutorialStep(const TutorialStepDataModel& step, const Ids& targets, const std::string& who) {
    using Manager = TutorialManager;
    static const Ids events{Manager::DoNextMoveEventName,         Manager::ShakeCameraEventName,   Manager::ShowBoardPathEventName,
                            Manager::ShowBoardChestEventName,     Manager::HideBoardPathEventName, Manager::ShowLocationUnlockEventName,
                            Manager::ShowLocationActiveEventName, Manager::StartNextGameEventName};
    static const Ids actions{Manager::EndStepOnClickEventName, Manager::RerollCompletedEventName};
    // These conditions are refused even if ETutorialStepCondition knows them, because a step that
    // waits for one would never go on.
    static const Ids neverHappen{"wait", "animationComplete", "reRoll", "playClick", "locationUnlockedClick"};
    auto checkCondition = [&](const std::string& condition) {
      Expect(FindEnumDescription(EnumMembers<ETutorialStepCondition>(), condition) && !neverHappen.contains(condition),
             who + " waits for \"" + condition + "\", which never happens");
    };
    for (const auto* list : {&step.StartConditions, &step.TutorialHideConditions})
      for (const std::string& condition : list->Get()) checkCondition(condition);
    // An end or skip condition is either a plain name or an object that holds the name in "type":
    // both "x" and {"type": "x"} are checked as x. Start and hide conditions above are plain
    // names.
    for (const auto* list : {&step.EndConditions, &step.SkipConditions})
      for (const JsonValue& condition : list->Get()) {
        const JsonTree& json = condition.Json();
        checkCondition(json.is_string() ? json.get<std::string>() : json.value("type", ""));
      }
    // A Duration of 0 or less means that the step has no time limit.
    Expect(step.Duration <= 0 || step.EndConditions->empty(), who + " can't end by its time and by conditions");
    for (const auto* list : {&step.OnStart, &step.OnHide, &step.OnComplete})
      for (const std::string& event : list->Get()) ExpectKnown(events, event, who);
    for (const std::string& key : step.HighlightObjects.Get()) ExpectKnown(targets, key, who);
    if (step.Hand) ExpectKnown(targets, step.Hand->Target, who);
    // Everything isn't the key of one object, so it isn't in targets and has to be let through
    // separately.
    if (step.ActionableObject && step.ActionableObject->Target != tutorial_targets::Everything)
      ExpectKnown(targets, step.ActionableObject->Target, who);
    // From here on, all checks read the bubble. A check on another part of the step belongs above
    // this line.
    if (!step.Bubble) return;
    const TutorialBubbleDataModel& bubble = *step.Bubble;
    Expect(!Text(bubble.BubbleText).empty(), who + " has a bubble without text");
    if (!Text(bubble.Target).empty()) ExpectKnown(targets, bubble.Target, who);
    const std::string type = Text(bubble.BubbleType), icon = Text(bubble.IconUrl);
    Expect(type.empty() || type == "Default" || type == "FullScreen", who + " has a bubble of no known type");
    Expect(icon.empty() || SpriteLibrary::Packaged().Find(icon), who + " shows the picture \"" + icon + "\", which doesn't exist");
    if (bubble.Button) ExpectKnown(actions, bubble.Button->Action, who);
  }

  // Builds the game's records as at a start of the app. Each error that is logged meanwhile counts as a broken rule.
  void CheckThatTheGameTakesIt() {
    Engine engine(std::make_shared<VirtualClock>());
    // The listener must be in place before DataManager::Instance runs, since errors count only
    // while it listens. It captures this object, so it has to be removed before the object goes
    // away.
    const int listener = Log::Listen([&](LogLevel level, const std::string& line) {
      if (level == LogLevel::Error) Expect(false, line);
    });
    DataManager* data = DataManager::Instance();
    Expect(data && data->configData && !data->configData->roomsData.empty(), "the game can't build its records from this content");
    Log::StopListening(listener);
  }

  ConfigDataModel config;
  BuiltInContent builtIn;
  // Filled by CheckIds, except for prizeChests, which CheckModes fills.
  Ids items, cities, stakes, chests, gameModes, playerModes, groups, modeRewards, boardRewards, features, prizeChests;
  std::map<std::string, CollectionItemType> itemTypes;
  std::map<std::string, std::pair<std::string, Ids>> matchesOf;  // by the id of a player mode's rewards: that mode, and its game modes
  int problems = 0;
};

}  // namespace
}  // namespace ludo

int main() {
  try {
    const std::vector<std::string> mistakes = ludo::MistakesInFiles();
    for (const std::string& mistake : mistakes) std::printf("%s\n", mistake.c_str());
    // The second stage runs only if the files have no mistakes, because it reads their records as
    // they are. An exception from either stage is printed and also ends with 1.
    return mistakes.empty() ? ludo::ContentCheck().Run() : 1;
  } catch (const std::exception& error) {
    std::printf("%s\n", error.what());
    return 1;
  }
}
