#include "server/backend/players.h"

#include <algorithm>
#include <cstdlib>
#include <map>

#include "data/models/api_paths.h"
#include "data/models/social_models.h"
#include "data/models/user_models.h"
#include "platform/base/guid.h"
#include "platform/base/secrets.h"
#include "server/backend/backend_content.h"
#include "server/backend/backend_core.h"
#include "server/backend/schema.h"

namespace ludo::backend {
namespace {

constexpr int64_t SecondsPerDay = 86'400;
constexpr int MaxLevel = 100'000, MaxOtherDevices = 32;
constexpr int64_t MaxSaveNumber = 1'000'000'000'000'000;
constexpr size_t MaxNameLength = 64, MaxAddressLength = 1024, MaxRoomLength = 128, MaxGainName = 128, MaxLateBytes = 64 << 10;

// The answer is the same for another player's id and for an id that doesn't exist.
Refusal Stranger() { return {Status::Forbidden, std::string(api::Stranger)}; }

Refusal SignedInElsewhere() { return {Status::SignedInElsewhere, "The player is signed in on another device"}; }

// A session id ends in the second at which its run began.
int64_t StartOfSession(const std::string& session) { return std::strtoll(session.c_str() + (session.rfind('-') + 1), nullptr, 10); }

std::string RandomPlayerName() { return "Passenger_" + std::to_string(100 + std::stoul(Secrets::New().substr(0, 6), nullptr, 16) % 900); }

// Whether an answer with this save would be too long. It can be longer than the save itself, because records that the save leaves out or
// shortens are written in full there.
bool MakesTooLongAnAnswer(const UserDataModel& save, const std::string& json) {
  constexpr size_t LongestRecord = 512;
  const auto records = static_cast<size_t>(std::ranges::count(json, '{'));
  return json.size() + records * LongestRecord > BackendCore::MaxBodyBytes && WriteJson(save).size() > BackendCore::MaxBodyBytes;
}

std::string IdIfAny(const MaybeText& id, std::string_view name) { return id.value_or("").empty() ? "" : Call::CheckedId(id, name); }

}  // namespace

// If the wait is longer than a day, the server's clock was ahead when the gift was claimed. The player then needn't wait at all.
int Player::SecondsToGift(int64_t now) const {
  const int64_t seconds = nextDailyGift - now;
  return seconds > SecondsPerDay ? 0 : static_cast<int>(std::max<int64_t>(0, seconds));
}

std::shared_ptr<UserSocialModel> Player::SocialModel() const {
  auto model = std::make_shared<UserSocialModel>();
  model->UserId = id;
  model->Name = name;
  model->AvatarUrl = avatar;
  model->Level = level;
  model->Coins = coins;
  model->Gems = gems;
  model->LastLoginTime = lastLogin * 1000;  // the game reads milliseconds
  return model;
}

HttpResponse Players::GetUser(const Call& call) {
  const std::string device = call.Device(), session = call.OptionalId("sessionId");
  const std::string id = call.OptionalId("userId"), publicId = call.OptionalId("userPublicId");
  std::optional<Player> player = FindEither(id, publicId);
  if (id.empty() && publicId.empty() && !session.empty()) {
    // The first request of an installation comes again when its answer was lost. It then gets the player that was made the first time.
    player = OpenedLast(device);
    if (player && player->session != session) player.reset();
  }
  if (!player) player = Create(call, id, publicId);
  TakeOverIfAdmitted(*player, device);
  CheckAccess(call, *player);
  Open(*player, session, call.now);
  return JsonText(WriteJson(*Model(*player, call.now)));
}

HttpResponse Players::ShowUser(const Call& call) {
  const std::optional<Player> player = FindEither(call.OptionalId("userId"), call.OptionalId("userPublicId"));
  if (!player || player->device != call.Device()) throw Refusal(Status::Full, "The server can't store anything just now");
  CheckAccess(call, *player);
  return JsonText(WriteJson(*Model(*player, call.now)));
}

HttpResponse Players::SaveUserData(const Call& call) {
  const std::string device = call.Device();
  const std::shared_ptr<UserDataModel> save = call.Body<UserDataModel>();
  const std::string id = IdIfAny(save->Id, "_id"), publicId = IdIfAny(save->UserPublicId, "userPublicId");
  if (id.empty() && publicId.empty()) throw Refusal(Status::BadRequest, "The save names no player");

  std::optional<Player> player = FindEither(id, publicId);
  if (!player) player = Create(call, id, publicId);
  if (device != player->device && IsAheadOfAccount(*player, *save)) {
    // This save is newer than the account's. The backend takes it once the device has proved the player's log-in, and refuses it until
    // then.
    if (!MayTakeOver(*player, device)) throw Stranger();
  } else if (const auto last = LeftWith(*player, device)) {
    // Takes all gains after the last save of this device that the backend knows. If the backend's data was restored from an earlier time,
    // later saves of the device are lost, and their gains are new again.
    KeepLate(*player, save->GetJournal().After(std::min(*last, save->SaveNumber)));
    return SignedInElsewhere().Answer();  // not thrown, because that would undo `KeepLate`
  } else {
    CheckAccess(call, *player);
  }
  if (MakesTooLongAnAnswer(*save, call.BodyText())) throw Refusal(Status::TooLarge, "The player has too much");
  // A player who was added with only one id has it as public id, too. This save brings the real public id, by which rooms know the player.
  if (player->publicId == player->id && !publicId.empty() && !Find(publicId))
    database.Execute("UPDATE players SET publicId = ? WHERE id = ?", {publicId, player->id});

  const int64_t number = std::clamp<int64_t>(save->SaveNumber, 0, MaxSaveNumber);
  // Saves can overtake each other, and a save that got no answer comes again much later. An older save only brings its gains.
  if (FirstRow(database, "SELECT 1 FROM saves WHERE player = ? AND number > ?", {player->id, number})) {
    KeepLate(*player, save->GetJournal().After(save->SaveNumber));
    return JsonAnswer();
  }
  dataLimit.CheckRoomForRecord(call, player->id, call.BodyText().size());
  database.Execute("INSERT INTO saves (player, json, number) VALUES (?1, ?2, ?3) ON CONFLICT (player) DO UPDATE SET json = ?2, number = ?3",
                   {player->id, call.BodyText(), number});
  const auto late = ReadJson<Gains>(player->late);
  if (const Gains rest = save->GetJournal().MissingFrom(late); rest.size() < late.size()) SetLate(*player, rest);
  database.Execute(
      "UPDATE players SET name = ?, avatar = ?, level = ?, coins = ?, gems = ?, unfinishedRoom = ? WHERE id = ?",
      {Call::CheckedText(save->PlayerName, MaxNameLength, "name"),
       Call::CheckedText(save->UserAvatarUrl, MaxAddressLength, "userAvatarUrl"), std::max(player->level, std::min(save->Level, MaxLevel)),
       save->Coins, save->Gems, Call::CheckedText(save->LastUncompleteRoomId, MaxRoomLength, "lastUncompleteRoomId"), player->id});
  return JsonAnswer();
}

HttpResponse Players::SaveUserLevel(const Call& call) {
  const Player player = Caller(call, call.Id("userId"));
  // Requests can overtake each other, so a lower level is an old one.
  database.Execute("UPDATE players SET level = max(level, ?) WHERE id = ?", {call.Number("level", 1, MaxLevel), player.id});
  return JsonAnswer();
}

// The game gives the gift itself, and the backend only keeps the time of the next one. So asking twice does no harm. A late claim of
// yesterday's gift doesn't use up today's.
HttpResponse Players::ClaimDailyGift(const Call& call) {
  Player player = Caller(call, call.Id("userId"));
  const int64_t today = call.now / SecondsPerDay;
  if (call.Header("ludo-request") != "gift-" + std::to_string(today - 1)) {
    player.nextDailyGift = (today + 1) * SecondsPerDay;
    database.Execute("UPDATE players SET nextDailyGift = ? WHERE id = ?", {player.nextDailyGift, player.id});
  }
  KeepGrant(call, player);
  return JsonAnswer({{"value", player.SecondsToGift(call.now)}});
}

HttpResponse Players::SetLastUncompleteRoomId(const Call& call) {
  const Player player = Caller(call, call.Id("userId"));
  const std::string room = Call::CheckedText(call.Field("lastUncompleteRoomId"), MaxRoomLength, "lastUncompleteRoomId");
  database.Execute("UPDATE players SET unfinishedRoom = ? WHERE id = ?", {room, player.id});
  return JsonAnswer();
}

std::optional<Player> Players::Find(std::string_view id) {
  const auto found =
      FirstRow(database,
               "SELECT id, publicId, referralCode, device, session, formerSession, lastLogin, name, avatar, level, coins, gems, "
               "unfinishedRoom, nextDailyGift, giftDay, giftsSent, giftsClaimed, late FROM players WHERE id = ?1 OR publicId = ?1",
               {id});
  if (!found) return std::nullopt;
  auto column = found->begin();
  return Player{.id = TextOf(*column++),
                .publicId = TextOf(*column++),
                .referralCode = TextOf(*column++),
                .device = TextOf(*column++),
                .session = TextOf(*column++),
                .formerSession = TextOf(*column++),
                .lastLogin = column++->AsInteger(),
                .name = TextOf(*column++),
                .avatar = TextOf(*column++),
                .level = IntOf(*column++),
                .coins = IntOf(*column++),
                .gems = IntOf(*column++),
                .unfinishedRoom = TextOf(*column++),
                .nextDailyGift = column++->AsInteger(),
                .giftDay = column++->AsInteger(),
                .giftsSent = IntOf(*column++),
                .giftsClaimed = IntOf(*column++),
                .late = TextOf(*column++)};
}

std::optional<Player> Players::FindEither(const std::string& id, const std::string& publicId) {
  std::optional<Player> player = Find(id);
  return player ? player : Find(publicId);
}

std::optional<Player> Players::OpenedLast(const std::string& device) {
  const auto row = FirstRow(database, "SELECT player FROM devices WHERE device = ?", {device});
  return row ? Find(TextOf(row->front())) : std::nullopt;
}

Player Players::Caller(const Call& call, std::string_view id) {
  const std::optional<Player> player = Find(id);
  if (!player) throw Stranger();
  CheckAccess(call, *player);
  return *player;
}

// The player's own device may send a session that the backend has never heard of, because it started without a network. Status 440 makes
// the game delete the player from the device, so only a session that a later one has replaced gets it.
void Players::CheckAccess(const Call& call, const Player& player) {
  const std::string device = call.Device(), session = call.Header("ludo-session");
  if (device == player.device) {
    if (!session.empty() && session == player.formerSession) throw SignedInElsewhere();
    return;
  }
  if (LeftWith(player, device)) throw SignedInElsewhere();
  throw Stranger();
}

Player Players::Create(const Call& call, std::string id, std::string publicId) {
  if (id.empty()) id = NewGuid();
  dataLimit.AddPlayer(call, id);
  if (publicId.empty()) publicId = NewGuid();
  const std::shared_ptr<UserDataModel> start = content.NewPlayer();
  const std::string name = start->PlayerName.value_or("");
  database.Execute(
      "INSERT INTO players (id, publicId, referralCode, device, lastLogin, name, avatar, level, coins, gems) VALUES (?,?,?,?,?,?,?,?,?,?)",
      {id, publicId, Secrets::New().substr(0, 16), call.Device(), call.now, name.empty() ? RandomPlayerName() : name,
       start->UserAvatarUrl.value_or(""), start->Level, start->Coins, start->Gems});
  const Player player = *Find(id);
  Open(player, "", call.now);
  return player;
}

void Players::Admit(const Call& call, const Player& player) {
  const std::string device = call.Device();
  if (device == player.device) return;
  // If there are too many devices, deletes one, preferably one that has not opened the player.
  database.Execute(
      "DELETE FROM knownDevices WHERE player = ?1 AND device IN "
      "(SELECT device FROM knownDevices WHERE player = ?1 AND device != ?2 ORDER BY mayTakeOver LIMIT -1 OFFSET ?3)",
      {player.id, device, MaxOtherDevices - 1});
  database.Execute(
      "INSERT INTO knownDevices (player, device, mayTakeOver) VALUES (?, ?, 1) ON CONFLICT (player, device) DO UPDATE SET mayTakeOver = 1",
      {player.id, device});
}

void Players::AdmitNobody(const std::string& playerId) {
  database.Execute("UPDATE knownDevices SET mayTakeOver = 0 WHERE player = ?", {playerId});
}

void Players::TakeOverIfAdmitted(Player& player, const std::string& device) {
  if (device == player.device) return;
  if (!database.Execute("DELETE FROM knownDevices WHERE player = ? AND device = ? AND mayTakeOver", {player.id, device})) return;
  database.Execute(
      "INSERT OR REPLACE INTO knownDevices (player, device, mayTakeOver, number) "
      "SELECT ?1, ?2, 0, ifnull((SELECT number FROM saves WHERE player = ?1), 0)",
      {player.id, player.device});
  database.Execute("UPDATE players SET device = ? WHERE id = ?", {device, player.id});
  // Raises the number of the account's save so far that no save of the former device can count as newer, however long it is played without
  // a network.
  constexpr int64_t moreThanAnybodySaves = 1'000'000;
  database.Execute("UPDATE saves SET number = min(number + ?, ?) WHERE player = ?", {moreThanAnybodySaves, MaxSaveNumber, player.id});
  player.device = device;
}

bool Players::MayTakeOver(const Player& player, const std::string& device) {
  return FirstRow(database, "SELECT 1 FROM knownDevices WHERE player = ? AND device = ? AND mayTakeOver", {player.id, device}).has_value();
}

bool Players::IsAheadOfAccount(const Player& player, const UserDataModel& save) {
  return FirstRow(database, "SELECT 1 FROM saves WHERE player = ? AND number < ?", {player.id, save.SaveNumber}).has_value();
}

std::optional<int64_t> Players::LeftWith(const Player& player, const std::string& device) {
  const auto row = FirstRow(database, "SELECT number FROM knownDevices WHERE player = ? AND device = ?", {player.id, device});
  return row ? std::optional(row->front().AsInteger()) : std::nullopt;
}

void Players::KeepLate(const Player& player, const Gains& gains) {
  const auto save = LastSave(player);
  const Journal known = save ? save->GetJournal() : Journal();
  Journal late{ReadJson<Gains>(player.late)};
  std::map<std::string, int> sums;
  for (const auto& gain : late.unheard)
    for (const auto& [what, amount] : gain->What) sums[what] += std::max(0, amount);
  // The most of each kind that late gains can add up to. The player's device celebrates every level that they bring: 150 at most from a
  // million of experience, which takes some 4,000 matches.
  const auto mostOf = [](const std::string& what) { return what == "Coin" ? 1'000'000'000 : what == "Exp" ? 1'000'000 : 100'000; };
  bool isAnyNew = false;
  for (const auto& gain : known.MissingFrom(gains)) {
    if (gain->Name.size() > MaxGainName || late.Has(gain->Name)) continue;
    Amounts taken;
    for (const auto& [what, amount] : gain->What) {
      if (what.size() > MaxGainName || !(content.HasReward(what) || what.starts_with(GainModel::Race))) continue;
      int& sum = sums[what];
      taken[what] = std::min(amount, mostOf(what) - sum);
      sum += std::max(0, taken[what]);
    }
    // Not by `Journal::Add`, which adds up the oldest gains under one name. Without their own names they wouldn't be recognised, and would
    // be given again.
    late.unheard.Edit().emplace_back(std::make_shared<GainModel>(*gain))->What = std::move(taken);
    isAnyNew = true;
  }
  if (!isAnyNew) return;
  // Keeps only the newest gains, up to the length of all that a former device can bring.
  std::vector<std::shared_ptr<GainModel>>& all = late.unheard.Edit();
  size_t bytes = 0, first = all.size();
  while (first > 0 && (bytes += WriteJson(*all[first - 1]).size() + 1) < MaxLateBytes) first--;
  all.erase(all.begin(), all.begin() + static_cast<std::ptrdiff_t>(first));
  SetLate(player, late.unheard);
}

void Players::SetLate(const Player& player, const Gains& gains) {
  const std::string late = WriteJson(gains);
  database.Execute("UPDATE players SET late = ? WHERE id = ?", {late, player.id});
  dataLimit.CountLate(player.id, std::ssize(late) - std::ssize(player.late));
}

void Players::KeepGrant(const Call& call, const Player& player) {
  if (!call.Header("ludo-gain").empty() && dataLimit.HasSpareRoom()) KeepLate(player, {call.Gain()});
}

void Players::Open(const Player& player, const std::string& session, int64_t now) {
  database.Execute("INSERT INTO devices (device, player) VALUES (?1, ?2) ON CONFLICT (device) DO UPDATE SET player = ?2 WHERE player != ?2",
                   {player.device, player.id});
  if (session.empty() || session == player.session) return;
  // A request of an earlier run that arrives late must not end the run that is on.
  const bool isLater = StartOfSession(session) >= StartOfSession(player.session);
  database.Execute("UPDATE players SET session = ?, formerSession = ?, lastLogin = ? WHERE id = ?",
                   {session, isLater ? player.session : "", now, player.id});
}

std::shared_ptr<UserDataModel> Players::LastSave(const Player& player) {
  const auto save = FirstRow(database, "SELECT json, number FROM saves WHERE player = ?", {player.id});
  if (!save) return nullptr;
  auto model = ReadRecord<UserDataModel>(TextOf(save->front()));
  model->SaveNumber = save->back().AsInteger();
  return model;
}

// The last save, with the newer values that the backend has itself.
std::shared_ptr<UserDataModel> Players::Model(const Player& player, int64_t now) {
  const std::shared_ptr<UserDataModel> save = LastSave(player), model = save ? save : content.NewPlayer();
  model->Id = player.id;
  model->UserPublicId = player.publicId;
  model->PlayerName = player.name;
  model->Level = player.level;
  model->LastUncompleteRoomId = player.unfinishedRoom;
  model->DailyGiftRemainingTime = player.SecondsToGift(now);
  model->IsStartingData = false;
  model->Logins = model->Logins.Empty();
  for (const Database::Row& login : database.QueryRows("SELECT provider FROM logins WHERE player = ?", {player.id}))
    model->Logins.push_back(TextOf(login[0]));
  model->Late = ReadJson<Gains>(player.late);
  // The device stores this mark together with the record: the backend has a save of this player.
  model->IsUserDataSynced = save != nullptr;

  model->UserReferralCode = std::make_shared<UserReferralDataModel>();
  model->UserReferralCode->ReferralCode = player.referralCode;

  const BackendContent::GiftRules& rules = content.Gifts();
  const int64_t day = rules.DayOf(now);
  model->FriendGift = std::make_shared<FriendGiftDataModel>();
  model->FriendGift->RemainSendGifts = std::max(0, rules.sendsPerDay - player.GiftsSentOn(day));
  model->FriendGift->RemainCollectGifts = std::max(0, rules.claimsPerDay - player.GiftsClaimedOn(day));
  model->FriendGift->EndTime = rules.EndOf(day);
  return model;
}

}  // namespace ludo::backend
