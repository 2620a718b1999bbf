/*
 * Turns the configuration and the language files into texts that can be sent with little work for
 * each request. The constructor does all the reading, writing and packing once, and it throws if a
 * part that the backend can't do without is absent. After that the methods just read the members:
 * Configuration and Texts join stored pieces through a TextWriter, which gives the form that the
 * client takes.
 */
#include "server/backend/backend_content.h"

#include <nlohmann/json.hpp>

#include "data/models/api_paths.h"
#include "data/models/config_document.h"
#include "data/models/user_models.h"
#include "platform/base/errors.h"
#include "platform/record/record_json.h"

namespace ludo {

std::shared_ptr<const BackendContent> BackendContent::Read(const Resources& assets) {
  return std::make_shared<BackendContent>(*ReadConfigDocument(assets), assets);
}

BackendContent::BackendContent(const ConfigDataModel& config, const Resources& assets) {
  if (!config.ConfigModel || !config.UserStartingDataModel) throw DataError("There is no configuration in " + assets.Root().string());
  newPlayer = ReadRecord<UserDataModel>(WriteJson(*config.UserStartingDataModel));

  const std::string document = WriteJson(config);
  constexpr std::string_view TimeKey = "\"serverTime\":";
  // Cuts the document around the time. From {"a":1,"serverTime":0,"b":2} it keeps
  // {"a":1,"serverTime": and ,"b":2} so the old value is dropped. The second cut looks for a
  // comma, so another member has to follow the time.
  const size_t time = document.find(TimeKey) + TimeKey.size();
  beforeTime = backend::PackedText(document.substr(0, time));
  afterTime = backend::PackedText(document.substr(document.find(',', time)));

  sections = {{api::GetFeeMultipliers, WriteJson(config.FeeMultipliers.Get())},
              {api::GetChests, WriteJson(config.Chests.Get())},
              {api::GetPlayerModes, WriteJson(config.PlayerModes.Get())},
              {api::GetPlayerModeGameModeRewards, WriteJson(config.PlayerModeGameModeRewards.Get())},
              {api::GetGameboardRewards, WriteJson(config.GameBoardRewards.Get())},
              {api::GetRoomCities, WriteJson(config.RoomCities.Get())},
              {api::GetRoomGroups, WriteJson(config.RoomGroups.Get())},
              {api::GetCollectionItems, WriteJson(config.CollectionItems.Get())}};

  constexpr std::string_view TextFile = "texts/Localize_";
  for (const std::string& file : assets.List("texts"))
    if (file.starts_with(TextFile))
      texts[file.substr(TextFile.size())] = backend::PackedText(JsonValue::Parse(assets.ReadText(file).value_or("")).Text());

  const ConfigModel& settings = *config.ConfigModel;
  if (settings.ReferralConfig) referralLevel = settings.ReferralConfig->Level;
  // Without these rules `gifts` keeps its defaults, which allow no gifts at all.
  if (const auto rules = settings.SocialConfig ? settings.SocialConfig->FriendGiftConfig : nullptr) {
    gifts = {.sendsPerDay = rules->GiftPerDay, .claimsPerDay = rules->GiftCollectPerDay, .dayOffset = rules->MileStone};
    // DayOf divides by daySeconds, so a zero must not get in; the default of 86,400 stays instead.
    // With a duration of 3,600 and no offset, second 7,300 is in day 2, which ends at 10,800.
    if (rules->Duration > 0) gifts.daySeconds = rules->Duration;
  }

  for (const auto& item : config.CollectionItems)
    if (item) rewards.insert(item->Id.value_or(""));
  // Two passes put the regions without an http address first and keep the configured order within
  // both groups.
  for (const bool isElsewhere : {false, true})
    for (const auto& region : config.MultiplayerRegions)
      if (region && region->HostedIn.value_or("").starts_with("http") == isElsewhere) regions.push_back(region->Token.value_or(""));
  avatars = ReadJson<MaybeList<std::string>>(JsonValue::Parse(assets.ReadText("config/builtin").value_or(""))["avatarUrls"]).Get();
  if (avatars.empty()) throw DataError("There are no avatars in " + assets.Root().string());
}

std::string BackendContent::Configuration(int64_t now, TextForm form) const {
  backend::TextWriter writer(form);
  writer.Add(beforeTime);
  writer.Add(std::to_string(now));
  writer.Add(afterTime);
  return writer.Finish();
}

std::string BackendContent::Texts(std::string_view languages, TextForm form) const {
  // The commas at both ends let whole names be compared: "en" is found in ",en,de," but "e" is
  // not.
  const std::string asked = "," + std::string(languages) + ",";
  backend::TextWriter writer(form);
  std::string separator = "{\"";
  for (const auto& [language, json] : texts) {
    if (asked.find("," + language + ",") == asked.npos) continue;
    // The first language gets the opening brace and later ones a comma. They come in the order of
    // the map, not in the order asked for.
    writer.Add(std::exchange(separator, ",\"") + language + "\":");
    writer.Add(json);
  }
  // The separator still begins with a brace if no language matched, and then nothing has been
  // written yet.
  writer.Add(separator.starts_with('{') ? "{}" : "}");
  return writer.Finish();
}

std::shared_ptr<UserDataModel> BackendContent::NewPlayer() const { return std::make_shared<UserDataModel>(*newPlayer); }

}  // namespace ludo
