#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "data/models/journal.h"
#include "server/backend/call.h"
#include "server/backend/data_limit.h"

namespace ludo {
class BackendContent;
class Database;
struct UserDataModel;
struct UserSocialModel;
}  // namespace ludo

namespace ludo::backend {

// What the backend knows of a player, beside their last save.
struct Player {
  std::string id, publicId, referralCode;
  std::string device, session, formerSession;
  int64_t lastLogin = 0;
  std::string name, avatar;
  int level = 0, coins = 0, gems = 0;
  std::string unfinishedRoom;
  int64_t nextDailyGift = 0;
  int64_t giftDay = 0;  // the one that the two counts belong to
  int giftsSent = 0, giftsClaimed = 0;
  std::string late;  // what their next save has yet to bring: a journal as JSON

  int SecondsToGift(int64_t now) const;  // the daily one
  int GiftsSentOn(int64_t day) const { return day == giftDay ? giftsSent : 0; }
  int GiftsClaimedOn(int64_t day) const { return day == giftDay ? giftsClaimed : 0; }
  // What a list of friends may take up with them.
  size_t SocialBytes() const { return 512 + name.size() + avatar.size(); }
  // What friends are shown.
  std::shared_ptr<UserSocialModel> SocialModel() const;
};

// The players' records, and which device may use them. A player is open on one device: first on the one that created them. When another
// device proves the player's log-in and asks for them, they are open there, and the device before is told that they are signed in
// elsewhere.
class Players {
 public:
  Players(Database& database, const BackendContent& content, DataLimit& dataLimit)
      : database(database), content(content), dataLimit(dataLimit) {}

  HttpResponse GetUser(const Call& call);
  // Answers without writing anything, for when the disk is full: only for a player who exists, on the device where they are open.
  HttpResponse ShowUser(const Call& call);
  HttpResponse SaveUserData(const Call& call);
  HttpResponse SaveUserLevel(const Call& call);
  HttpResponse ClaimDailyGift(const Call& call);
  HttpResponse SetLastUncompleteRoomId(const Call& call);

  // Finds a player by either id: a device that took over an account knows only one, and uses it for both. No two players share an id.
  std::optional<Player> Find(std::string_view id);
  // The player with this id. Refuses the call unless they are open on the calling device. A device can have several players.
  Player Caller(const Call& call, std::string_view id);

  // Keeps what this call, a claim that is being granted, pays the player, until a save of theirs contains it.
  void KeepGrant(const Call& call, const Player& player);

  // The calling device has proved the player's log-in, and may open them once.
  void Admit(const Call& call, const Player& player);
  // No device may do so any more.
  void AdmitNobody(const std::string& playerId);

 private:
  std::optional<Player> FindEither(const std::string& id, const std::string& publicId);
  std::optional<Player> OpenedLast(const std::string& device);
  Player Create(const Call& call, std::string id, std::string publicId);
  void CheckAccess(const Call& call, const Player& player);
  bool MayTakeOver(const Player& player, const std::string& device);
  void TakeOverIfAdmitted(Player& player, const std::string& device);
  // Whether the save is newer than the player's last one. Only the player's own device can make such a save. The backend may not know that
  // device, if it was set back to a state from before the player came there.
  bool IsAheadOfAccount(const Player& player, const UserDataModel& save);
  // The number of the last save that this device had made when the player went on elsewhere. 0 for a device that may open the player and
  // never has, and none for a stranger's.
  std::optional<int64_t> LeftWith(const Player& player, const std::string& device);
  // A device has won something with an older copy of the player. Keeps that until the next start on the player's own device.
  void KeepLate(const Player& player, const Gains& gains);
  void SetLate(const Player& player, const Gains& gains);
  void Open(const Player& player, const std::string& session, int64_t now);
  // None before the first.
  std::shared_ptr<UserDataModel> LastSave(const Player& player);
  std::shared_ptr<UserDataModel> Model(const Player& player, int64_t now);

  Database& database;
  const BackendContent& content;
  DataLimit& dataLimit;
};

}  // namespace ludo::backend
