#include "server/backend/logins.h"

#include <cstdlib>
#include <numeric>

#include "platform/base/guid.h"
#include "platform/base/secrets.h"
#include "platform/base/unicode.h"
#include "server/backend/backend_content.h"
#include "server/backend/schema.h"

namespace ludo::backend {
namespace {

constexpr int MaxUnbound = 5000;
constexpr size_t MaxLoginName = 24, MinPhrase = 6, MaxPhrase = 128;
// After so many wrong phrases there is only one try a minute, until no wrong phrase has come for an hour.
constexpr int FreeMisses = 5, SecondsPerTry = 60, SecondsRemembered = 3600;

std::string WithoutMargins(const std::string& text) {
  const size_t first = text.find_first_not_of(' ');
  return first == text.npos ? "" : text.substr(first, text.find_last_not_of(' ') + 1 - first);
}

}  // namespace

std::string Logins::CheckedProvider(const MaybeText& provider) {
  if (provider != "facebook" && provider != "google" && provider != "apple") throw Refusal(Status::BadRequest, "There is no such provider");
  return *provider;
}

void PhraseCheck::CarryOut() {
  if (known.empty())
    hash = Secrets::HashPhrase(phrase);
  else
    isRight = Secrets::MatchesPhrase(known, phrase);
}

Logins::Entry Logins::EntryOf(const Call& call) {
  Entry entry{CheckedProvider(call.Field("provider")), Call::CheckedText(WithoutMargins(call.Field("name")), MaxLoginName, "name"),
              Call::CheckedText(call.Field("phrase"), MaxPhrase, "phrase")};
  if (entry.name.empty() || Utf16Length(entry.phrase) < MinPhrase) throw Refusal(Status::BadRequest, "The name or the phrase is too short");
  return entry;
}

std::optional<Database::Row> Logins::Find(const Entry& entry) {
  return FirstRow(database,
                  "SELECT socialId, name, phraseHash, player IS NOT NULL AND "
                  "NOT EXISTS (SELECT 1 FROM newcomers WHERE player = logins.player) FROM logins "
                  "WHERE provider = ? AND upperName = ?",
                  {entry.provider, ToUpper(entry.name)});
}

PhraseCheck Logins::PhraseToCheck(const Call& call) {
  const Entry entry = EntryOf(call);
  const auto known = Find(entry);
  if (known) CheckTries(call, TextOf((*known)[0]));
  if (!known) return {.phrase = entry.phrase};
  return {.phrase = entry.phrase, .known = TextOf((*known)[2]), .isOfRegular = (*known)[3].AsFlag()};
}

PhraseCheck Logins::Checked(const Call& call, const std::string& phrase, const std::string& known) {
  if (call.phraseCheck && call.phraseCheck->phrase == phrase && call.phraseCheck->known == known) return *call.phraseCheck;
  PhraseCheck check{.phrase = phrase, .known = known};
  check.CarryOut();
  return check;
}

HttpResponse Logins::SignIn(const Call& call) {
  const Entry entry = EntryOf(call);
  const auto known = Find(entry);
  if (!known) {
    ForgetUnbound();
    const std::string socialId = NewGuid();
    database.Execute("INSERT INTO logins (socialId, provider, name, upperName, phraseHash, lastSignIn) VALUES (?, ?, ?, ?, ?, ?)",
                     {socialId, entry.provider, entry.name, ToUpper(entry.name), Checked(call, entry.phrase, "").hash, call.now});
    return GiveToken(call, socialId, entry.name, true);
  }

  const Database::Row& login = *known;
  const std::string socialId = TextOf(login[0]);
  CheckTries(call, socialId);
  const bool isRight = Checked(call, entry.phrase, TextOf(login[2])).isRight;
  Misses& missed = misses[{socialId, std::string(call.address)}];
  missed = isRight ? Misses{} : Misses{missed.count + 1, call.now};
  // This walk over all entries costs nothing, compared with the hash that each entry has cost.
  std::erase_if(misses, [&](const auto& one) { return one.second.last < call.now - SecondsRemembered; });
  if (!isRight) throw Refusal(Status::NotSignedIn, "The phrase is wrong");
  database.Execute("UPDATE logins SET lastSignIn = ? WHERE socialId = ?", {call.now, socialId});
  return GiveToken(call, socialId, TextOf(login[1]), false);
}

// Deletes the oldest log-ins without a player when there are too many. The game binds a new log-in to its player at once, so most of them
// were made by strangers who don't play.
void Logins::ForgetUnbound() {
  for (const Database::Row& row :
       database.QueryRows("SELECT socialId FROM logins WHERE player IS NULL ORDER BY lastSignIn DESC LIMIT 10 OFFSET ?", {MaxUnbound}))
    for (const char* table : {"tokens", "logins"}) database.Execute(std::string("DELETE FROM ") + table + " WHERE socialId = ?", {row[0]});
}

void Logins::CheckTries(const Call& call, const std::string& socialId) const {
  const auto missed = misses.find({socialId, std::string(call.address)});
  if (missed == misses.end() || missed->second.count < FreeMisses) return;
  // The server's clock may have been set back since the last wrong phrase. `std::abs` keeps that from locking the player out.
  if (std::abs(call.now - missed->second.last) < SecondsPerTry)
    throw Refusal(Status::TooManyTries, "Too many wrong phrases; try again in a minute");
}

HttpResponse Logins::GiveToken(const Call& call, const std::string& socialId, const std::string& name, bool isNew) {
  const std::string token = Secrets::New();
  database.Execute("INSERT OR REPLACE INTO tokens (token, socialId, device) VALUES (?, ?, ?)",
                   {Secrets::Hash(token), socialId, call.Device()});
  database.Execute(
      "DELETE FROM tokens WHERE socialId = ?1 AND rowid NOT IN (SELECT rowid FROM tokens WHERE socialId = ?1 ORDER BY rowid DESC LIMIT ?2)",
      {socialId, MaxDevices});
  nlohmann::json answer = Profile(socialId, name, call.Device());
  answer["token"] = token;
  answer["isNew"] = isNew;
  return JsonAnswer(answer);
}

HttpResponse Logins::SignOut(const Call& call) {
  database.Execute("DELETE FROM tokens WHERE token = ? AND device = ?", {Secrets::Hash(call.Header("ludo-token")), call.Device()});
  return JsonAnswer();
}

HttpResponse Logins::Owner(const Call& call) {
  const Login login = Proven(call);
  return JsonAnswer(Profile(login.socialId, login.name, call.Device()));
}

// All log-ins at the provider are friends, and a stranger could push the real ones out of the list with made-up names. So the list begins
// with the friends whom the player has chosen, by sending them a gift, following their invitation or claiming their gift. The senders of
// waiting gifts come next, the earliest first. They get half of the list at most, because strangers can send gifts, too.
HttpResponse Logins::Friends(const Call& call) {
  const Login login = Proven(call);
  nlohmann::json friends = nlohmann::json::array();
  for (const Database::Row& row : database.QueryRows(
           "WITH known (player, rank, gift) AS ("
           "  SELECT receiver, 0, 0 FROM gifts WHERE sender = ?1 UNION ALL SELECT inviter, 0, 0 FROM invitations WHERE invited = ?1"
           "  UNION ALL SELECT sender, 1, 0 FROM gifts WHERE receiver = ?1 AND claimedAt IS NOT NULL"
           "  UNION ALL SELECT * FROM ("
           "    SELECT sender, 2, rowid FROM gifts WHERE receiver = ?1 AND claimedAt IS NULL ORDER BY rowid LIMIT ?4 / 2)), "
           "friends AS (SELECT socialId, name, min(rank) AS rank, gift, lastSignIn FROM known JOIN logins USING (player)"
           "  WHERE provider = ?2 AND socialId != ?3 GROUP BY socialId) "
           "SELECT socialId, name, min(rank), gift, lastSignIn FROM (SELECT * FROM friends UNION ALL SELECT * FROM ("
           "  SELECT socialId, name, 3, 0, lastSignIn FROM logins WHERE provider = ?2 AND socialId != ?3 ORDER BY lastSignIn DESC LIMIT "
           "?4)) "
           "GROUP BY socialId ORDER BY 3, gift, lastSignIn DESC LIMIT ?4",
           {login.player, login.provider, login.socialId, MaxFriends}))
    friends.push_back(Profile(TextOf(row[0]), TextOf(row[1])));
  return JsonAnswer({{"data", std::move(friends)}});
}

Logins::Login Logins::Proven(const Call& call) {
  const auto row =
      FirstRow(database, "SELECT socialId, provider, name, player FROM tokens JOIN logins USING (socialId) WHERE token = ? AND device = ?",
               {Secrets::Hash(call.Header("ludo-token")), call.Device()});
  if (!row) throw Refusal(Status::NotSignedIn, "The request doesn't prove a log-in");
  return {TextOf((*row)[0]), TextOf((*row)[1]), TextOf((*row)[2]), TextOf((*row)[3])};
}

// The picture is the face that the player has chosen, or else one of the game's, always the same for a name.
nlohmann::json Logins::Profile(const std::string& socialId, const std::string& name, const std::string& device) const {
  nlohmann::json profile{{"id", socialId}, {"name", name}};
  const auto player = FirstRow(database,
                               "SELECT avatar FROM players WHERE id = coalesce((SELECT player FROM logins WHERE socialId = ?),"
                               " (SELECT player FROM devices WHERE device = ?)) AND avatar != ''",
                               {socialId, device});
  const size_t sum = std::accumulate(name.begin(), name.end(), size_t{0}, [](size_t sum, unsigned char c) { return sum * 31 + c; });
  profile["picture"]["data"]["url"] = player ? TextOf((*player)[0]) : content.Avatars()[sum % content.Avatars().size()];
  return profile;
}

}  // namespace ludo::backend
