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
  int64_t giftDay = 0;  // the day for which the two counts below hold
  int giftsSent = 0, giftsClaimed = 0;
  std::string late;  // the late rewards, which no save of the player contains yet: a list of gains as JSON

  int SecondsToGift(int64_t now) const;  // the daily one
  int GiftsSentOn(int64_t day) const { return day == giftDay ? giftsSent : 0; }
  int GiftsClaimedOn(int64_t day) const { return day == giftDay ? giftsClaimed : 0; }
  // The most bytes that this player can take up in a list of friends.
  size_t SocialBytes() const { return 512 + name.size() + avatar.size(); }
  // What friends see of this player.
  std::shared_ptr<UserSocialModel> SocialModel() const;
};

// The players' records, and which device may use them. A player is open on one device: first on the one that created them. When another
// device proves the player's log-in and asks for them, they are open there, and the former device is told that the player is signed in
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

  // Call this when a claim is granted. Keeps the rewards that it brings until a save of the player contains them.
  void KeepGrant(const Call& call, const Player& player);

  // Allows the calling device, which has proved the player's log-in, to open the player once.
  void Admit(const Call& call, const Player& player);
  // Takes back all permissions to open this player that `Admit` has given.
  void AdmitNobody(const std::string& playerId);

 private:
  std::optional<Player> FindEither(const std::string& id, const std::string& publicId);
  std::optional<Player> OpenedLast(const std::string& device);
  Player Create(const Call& call, std::string id, std::string publicId);
  void CheckAccess(const Call& call, const Player& player);
  bool MayTakeOver(const Player& player, const std::string& device);
  void TakeOverIfAdmitted(Player& player, const std::string& device);
  // Whether the save is newer than the player's last one. Only the player's own device can make such a save. The backend may not know that
  // device, if its data was restored from a time before the player came there.
  bool IsAheadOfAccount(const Player& player, const UserDataModel& save);
  // The number of the player's last save when the player went on from this device to another. 0 for a device that may open the player and
  // never has, and none for a stranger's device.
  std::optional<int64_t> LeftWith(const Player& player, const std::string& device);
  // Keeps gains that another device has made with an older copy of the player, until a save of the player contains them.
  void KeepLate(const Player& player, const Gains& gains);
  void SetLate(const Player& player, const Gains& gains);
  void Open(const Player& player, const std::string& session, int64_t now);
  // Null before the first save.
  std::shared_ptr<UserDataModel> LastSave(const Player& player);
  std::shared_ptr<UserDataModel> Model(const Player& player, int64_t now);

  Database& database;
  const BackendContent& content;
  DataLimit& dataLimit;
};

}  // namespace ludo::backend
