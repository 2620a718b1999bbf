/*
 * Takes a request from its address to its answer. Handle calls Route, which finds the endpoint by
 * path and method and lets CarryOut run it in a transaction; refusals and faults travel as
 * exceptions back to Handle, which makes answers of them. The endpoints and the objects that serve
 * them live in Parts, which is built anew when the content changes, while the database stays open.
 * If nothing can be written, an endpoint may have a second function that answers without a
 * transaction.
 */
#include "server/backend/backend_core.h"

#include <map>

#include "data/models/api_paths.h"
#include "platform/base/gzip.h"
#include "platform/base/log.h"
#include "platform/base/secrets.h"
#include "platform/storage/database.h"
#include "platform/storage/resources.h"
#include "server/backend/accounts.h"
#include "server/backend/backend_content.h"
#include "server/backend/call.h"
#include "server/backend/data_limit.h"
#include "server/backend/gifts.h"
#include "server/backend/invitations.h"
#include "server/backend/logins.h"
#include "server/backend/players.h"
#include "server/backend/repeats.h"
#include "server/backend/schema.h"

namespace ludo {

// Later members hold references to earlier ones, so the order of declaration is the order in which
// they must be built. The endpoints hold pointers to these members too, so a Parts must stay where
// it was made; a unique_ptr owns it for that reason.
struct BackendCore::Parts {
  struct Endpoint {
    std::string_view method;
    std::function<HttpResponse(const backend::Call&)> answer;
    // Answers while nothing can be written to the disk. Most endpoints have no such function.
    std::function<HttpResponse(const backend::Call&)> answerWithoutWriting;
  };

  Parts(const Options& options, Database& database);

  // Binds the method to its part, which leaves a function of the call alone. The whole entry is
  // replaced, so answerWithoutWriting has to be set after this.
  template <class Part, class Method>
  void Add(std::string_view method, api::Path path, Part& part, Method answer) {
    endpoints[path] = {method, std::bind_front(answer, &part), {}};
  }

  // For requests that are granted only once. If the same request comes again, it gets the same answer again.
  template <class Part, class Method>
  void AddOnce(api::Path path, Part& part, Method answer) {
    // The bound method goes to `repeats`, which decides whether to run it or to give the earlier
    // answer.
    endpoints[path] = {
        "POST", [this, carryOut = std::bind_front(answer, &part)](const auto& call) { return repeats.Answer(call, carryOut); }, {}};
  }

  // Keeps the content alive for the plain references below, also while BackendCore::Use is already
  // putting other content into the options.
  const std::shared_ptr<const BackendContent> shared;
  const BackendContent& content = *shared;
  Database& database;
  backend::DataLimit dataLimit;
  backend::Players players{database, content, dataLimit};
  backend::Logins logins{database, content};
  backend::Gifts gifts{database, content, players};
  backend::Invitations invitations{database, content, players, gifts};
  backend::Repeats repeats{database};
  backend::Accounts accounts{database, players, logins, gifts, repeats};
  std::map<api::Path, Endpoint> endpoints;
  // In seconds, as Call::now. Zero lets the first warning through at once.
  int64_t nextWarning = 0;  // when a full disk may be logged again
};

BackendCore::Parts::Parts(const Options& options, Database& database)
    : shared(options.content), database(database), dataLimit(database, options.maxDataBytes) {
  using namespace backend;

  Add("GET", api::GetUser, players, &Players::GetUser);
  // When the disk is full, a player can still be shown, though not changed.
  endpoints[api::GetUser].answerWithoutWriting = std::bind_front(&Players::ShowUser, &players);
  Add("POST", api::SaveUserData, players, &Players::SaveUserData);
  Add("POST", api::SaveUserLevel, players, &Players::SaveUserLevel);
  Add("POST", api::ClaimDailyGift, players, &Players::ClaimDailyGift);
  Add("POST", api::SetLastUncompleteRoomIdPath, players, &Players::SetLastUncompleteRoomId);

  Add("POST", api::SubmitInvitation, invitations, &Invitations::Submit);
  Add("GET", api::GetReferralUsers, invitations, &Invitations::List);
  AddOnce(api::ClaimInvitations, invitations, &Invitations::Claim);
  AddOnce(api::SendFriendGift, gifts, &Gifts::Send);
  AddOnce(api::ClaimedFriendGift, gifts, &Gifts::Claim);

  Add("POST", api::SyncAccount, accounts, &Accounts::Sync);
  Add("POST", api::OverrideAccount, accounts, &Accounts::Overwrite);
  Add("POST", api::GetSocialUser, accounts, &Accounts::UsersBySocial);

  Add("POST", api::SignIn, logins, &Logins::SignIn);
  Add("POST", api::SignOut, logins, &Logins::SignOut);
  Add("GET", api::GetLoginOwner, logins, &Logins::Owner);
  Add("GET", api::GetLoginFriends, logins, &Logins::Friends);

  // The text comes out in the form that the client takes. If that is gzip, JsonText labels it, and
  // Packed then leaves it alone.
  endpoints[api::GetConfigData] = {
      "GET", [this](const Call& call) { return JsonText(content.Configuration(call.now, call.TextForm()), call.TextForm()); }, {}};
  endpoints[api::GetLocalizeData] = {
      "GET", [this](const Call& call) { return JsonText(content.Texts(call.Field("langs"), call.TextForm()), call.TextForm()); }, {}};
  // Players upload nothing.
  endpoints[api::GenerateUploadUrl] = {"GET", [](const Call&) { return JsonAnswer({{"url", nullptr}}); }, {}};
  // `section` refers to a string inside the content, which `shared` keeps alive as long as the
  // endpoints exist.
  for (const auto& [path, section] : content.Sections())
    endpoints[path] = {"GET", [&section](const Call&) { return JsonText(section); }, {}};
}

// `given` has been moved from by the time the database is opened, so the folder is read from the
// member `options`, which is declared before `database`.
BackendCore::BackendCore(Options given)
    : options(std::move(given)), database(std::make_unique<Database>(options.dataFolder.empty() ? "" : options.dataFolder / DatabaseName)) {
  backend::CreateTables(*database);
  parts = std::make_unique<Parts>(options, *database);
}

// Defined here because the header only declares Parts and Database, and unique_ptr needs the whole
// types to delete them.
BackendCore::~BackendCore() = default;

// Whatever the old parts kept in memory alone starts afresh, such as the time of the next warning.
// The new parts are complete before the old ones are destroyed. No request may be under way
// meanwhile, as it would be using the old ones.
void BackendCore::Use(std::shared_ptr<const BackendContent> content) {
  options.content = std::move(content);
  parts = std::make_unique<Parts>(options, *database);
}

void BackendCore::LetBackupsIn() { database->ShareAgain(); }

static constexpr std::string_view Api = "/api/";

// The result points into the request and is valid no longer than that. Without a question mark,
// find gives npos and the whole address is taken.
static std::string_view PathOf(const HttpRequest& request) { return std::string_view(request.url).substr(0, request.url.find('?')); }

// Compresses long answers, because phones on slow lines wait for each kilobyte.
static HttpResponse Packed(HttpResponse response) {
  constexpr size_t WorthPacking = 1024;
  if (response.body.size() < WorthPacking || response.Header("Content-Type") != "application/json") return response;
  // An answer that is compressed already would otherwise be packed twice under a single label.
  if (!response.Header("Content-Encoding").empty()) return response;
  const std::vector<uint8_t> gzip = CompressGzip(response.body);
  response.body.assign(gzip.begin(), gzip.end());
  response.headers.emplace_back("Content-Encoding", "gzip");
  return response;
}

HttpResponse BackendCore::Handle(const HttpRequest& request, std::string_view address, const backend::PhraseCheck* check) {
  try {
    HttpResponse response = Route(request, address, check);
    return backend::Call::TakesGzip(request) ? Packed(std::move(response)) : response;
  } catch (const backend::Refusal& refusal) {
    return refusal.Answer();
  } catch (const std::exception& error) {
    // The log gets the path without the query and its fields.
    Log::Error("[Backend] " + request.url.substr(0, request.url.find('?')) + ": " + error.what());
    return backend::Refusal(backend::Status::Fault, "The backend failed").Answer();
  }
}

static constexpr int64_t SecondsBetweenWarnings = 60;

HttpResponse BackendCore::Route(const HttpRequest& request, std::string_view address, const backend::PhraseCheck* check) {
  using namespace backend;
  if (request.url.size() > MaxUrlBytes) throw Refusal(Status::BadRequest, "The address is too long");
  if (request.body.size() > MaxBodyBytes) throw Refusal(Status::TooLarge, "The body is too long");

  constexpr std::string_view Pictures = "/pictures/";
  const std::string_view path = PathOf(request);
  if (request.method == "GET" && path == "/generate_204") return Answer(Status::NoContent);
  if (request.method == "GET" && path.starts_with(Pictures)) return Picture(Http::Unescape(path.substr(Pictures.size())));

  // The endpoints are kept without the prefix, so it is cut off before the search. A path outside
  // /api/ counts as not found.
  const auto endpoint = path.starts_with(Api) ? parts->endpoints.find(path.substr(Api.size())) : parts->endpoints.end();
  if (endpoint == parts->endpoints.end()) throw Refusal(Status::NotFound, "There is no such endpoint");
  if (request.method != endpoint->second.method) throw Refusal(Status::WrongMethod, "The endpoint takes another method");

  // The clock gives microseconds and a Call has seconds: 1,700,000,000,500,000 becomes
  // 1,700,000,000.
  Call call(request, address, options.clock() / 1'000'000);
  call.phraseCheck = check;
  try {
    return CarryOut(call, endpoint->second.answer);
  } catch (const Refusal& refusal) {
    // Just a refusal for lack of room goes on to the function that doesn't write, and only if the
    // endpoint has one. Other refusals are the answer already.
    if (refusal.status != Status::Full || !endpoint->second.answerWithoutWriting) throw;
  } catch (const StorageError& error) {
    // After a warning at second 100, failures up to second 159 are not logged, so a full disk
    // doesn't flood the log.
    if (call.now >= parts->nextWarning) {
      parts->nextWarning = call.now + SecondsBetweenWarnings;
      Log::Warning(std::string("[Backend] Nothing can be written: ") + error.what());
    }
    if (!endpoint->second.answerWithoutWriting) throw Refusal(Status::Full, "The server can't store anything just now");
  }
  // The failed transaction has ended by now. This call runs outside CarryOut, so nothing is
  // committed or settled for it, and what it throws goes to Handle.
  return endpoint->second.answerWithoutWriting(call);
}

// Carries a request out as one transaction.
HttpResponse BackendCore::CarryOut(const backend::Call& call, const std::function<HttpResponse(const backend::Call&)>& answer) {
  HttpResponse response;
  try {
    Database::Transaction transaction(*database);
    response = answer(call);
    // Comes after the answer, so that what the request wrote is counted, and before the commit, so
    // that a throw keeps it all out of the database.
    parts->dataLimit.CheckNotExceeded();
    transaction.Commit();
  } catch (...) {
    // The transaction is a local of the try block, so it is gone before this line runs. Each
    // request settles the limit once, with whether its changes were kept.
    parts->dataLimit.Settle(false);
    throw;
  }
  parts->dataLimit.Settle(true);
  return response;
}

// Reads through the parts, so it needs the same turn as Handle; just the returned check may go to
// another thread.
std::shared_ptr<backend::PhraseCheck> BackendCore::PhraseToCheck(const HttpRequest& request, std::string_view address) {
  using namespace backend;
  if (request.method != "POST" || PathOf(request) != std::string(Api).append(api::SignIn)) return nullptr;
  try {
    return std::make_shared<PhraseCheck>(parts->logins.PhraseToCheck(Call(request, address, options.clock() / 1'000'000)));
  } catch (const std::exception&) {
    return nullptr;  // `Handle` will answer with the error
  }
}

HttpResponse BackendCore::Picture(std::string_view name) const {
  using namespace backend;
  // The ending decides the type, and capitals don't match: "a.PNG" is refused. An unknown ending,
  // a backend without a folder and an absent file all get the same answer.
  const char* type = name.ends_with(".png") ? "image/png" : name.ends_with(".jpg") || name.ends_with(".jpeg") ? "image/jpeg" : nullptr;
  const bool mayExist = type && !options.dataFolder.empty();
  std::optional<std::string> picture = mayExist ? Resources(options.dataFolder / "pictures").ReadText(name) : std::nullopt;
  if (!picture) throw Refusal(Status::NotFound, "There is no such picture");
  return Answer(Status::Ok, type, std::move(*picture));
}

bool BackendCore::MaySpeakAs(std::string_view deviceSecret, std::string_view publicId) {
  const std::optional<backend::Player> player = parts->players.Find(publicId);
  // Find is also called with a player's `id` elsewhere, so the comparison makes sure that the
  // caller gave the public one. Devices are kept as hashes, and so the secret is hashed before it
  // is compared.
  return player && player->publicId == publicId && player->device == Secrets::Hash(deviceSecret);
}

bool BackendCore::IsRegular(std::string_view publicId) {
  const std::optional<backend::Player> player = parts->players.Find(publicId);
  // An unknown player is no regular.
  return player && parts->dataLimit.IsRegular(player->id);
}

backend::Standing BackendCore::StandingOf(std::string_view deviceSecret) {
  return parts->dataLimit.StandingOn(Secrets::Hash(deviceSecret));
}

std::vector<std::string> BackendCore::DevicesOfRegulars() { return parts->dataLimit.DevicesOfRegulars(); }

}  // namespace ludo
