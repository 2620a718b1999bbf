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

// The players' records and who may use them. A player is open on one device: the one that created them, until another proves their log-in
// and asks for them. The device before is then told that they are signed in elsewhere; all others are strangers.
class Players {
 public:
  Players(Database& database, const BackendContent& content, DataLimit& dataLimit)
      : database(database), content(content), dataLimit(dataLimit) {}

  HttpResponse GetUser(const Call& call);
  // The same without writing anything, for when the disk is full: a player who exists, on the device where they are open.
  HttpResponse ShowUser(const Call& call);
  HttpResponse SaveUserData(const Call& call);
  HttpResponse SaveUserLevel(const Call& call);
  HttpResponse ClaimDailyGift(const Call& call);
  HttpResponse SetLastUncompleteRoomId(const Call& call);

  // By either id: a device that took over an account knows only one, and uses it for both. No text is an id of two players.
  std::optional<Player> Find(std::string_view id);
  // The player of this id. Refuses the call unless they are open on the calling device, which can have more than one.
  Player Caller(const Call& call, std::string_view id);

  // The call is a claim that is being granted: the backend keeps what it pays the player, if anything, until a save has it.
  void KeepGrant(const Call& call, const Player& player);

  // Lets the calling device, which has proved the player's log-in, open them once.
  void Admit(const Call& call, const Player& player);
  // Takes that back from all devices.
  void AdmitNobody(const std::string& playerId);

 private:
  std::optional<Player> FindEither(const std::string& id, const std::string& publicId);
  std::optional<Player> OpenedLast(const std::string& device);
  Player Create(const Call& call, std::string id, std::string publicId);
  void CheckAccess(const Call& call, const Player& player);
  bool MayTakeOver(const Player& player, const std::string& device);
  void TakeOverIfAdmitted(Player& player, const std::string& device);
  // Whether the save is newer than the account's last one. No device but the account's can make such a save, unless the backend was set
  // back to before the player came there.
  bool IsAheadOfAccount(const Player& player, const UserDataModel& save);
  // The number of the last save from this device before the player went on elsewhere, 0 where they never were. None where they may not be.
  std::optional<int64_t> LeftWith(const Player& player, const std::string& device);
  // Keeps what a copy of the player has won that is not their newest, for the next start on their device.
  void KeepLate(const Player& player, const Gains& gains);
  void Open(const Player& player, const std::string& session, int64_t now);
  // None before the first.
  std::shared_ptr<UserDataModel> LastSave(const Player& player);
  std::shared_ptr<UserDataModel> Model(const Player& player, int64_t now);

  Database& database;
  const BackendContent& content;
  DataLimit& dataLimit;
};

}  // namespace ludo::backend
