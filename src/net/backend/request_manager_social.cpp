/*
 * Carries out the requests that connect players: invitations, gifts between friends, and the link
 * between a player and a social account. Requests with a model go through PostModel as JSON, and
 * those that change an account link are forms with the provider's token in a header. After each
 * answer, the status codes that a caller has to tell apart become a result or an error of their
 * own, and the remaining ones go to the shared checks of NetUtilFunctions. Claims also send a
 * request id and the rewards, so that a repeated claim can be recognised.
 */
#include <stdexcept>

#include "data/models/api_paths.h"
#include "data/models/social_models.h"
#include "net/backend/request_manager.h"
#include "net/web/net_util_functions.h"
#include "platform/base/guid.h"
#include "platform/base/log.h"
#include "services/error_reporting/error_reporting_service.h"
#include "services/startup/profile_manager.h"

namespace ludo {
namespace {

// The default id is made anew for each call, so two calls count as two requests, while the silent
// retries of one call share its id. A claim passes the reward's name instead, which therefore
// serves as both id and name. This is no coroutine: the model is written to JSON before the
// function returns, so the caller's model needn't outlive the call.
Task<WebResponse> PostModel(api::Path path, const DataModel& model, const std::string& requestId = NewGuid(),
                            const RequestManager::Rewards& rewards = {}) {
  WebFields headers = NetUtilFunctions::GetStandartRequestHeaders();
  RequestManager::AddClaimHeaders(headers, requestId, requestId, rewards);
  return RequestManager::PostRequest(RequestManager::GetUrl(path), WriteJson(model), headers);
}

WebFields FormHeadersWithToken(const std::string& token) {
  WebFields headers = NetUtilFunctions::GetFormRequestHeaders();
  headers.Add(RequestManager::TokenHeader, token);
  return headers;
}

// Doesn't throw, so each caller decides what follows: GetReferralUsersAsync passes the error on,
// and GetSocialUserAsync returns null. Callers give the name without "Async", which is added for
// the log only.
void ReportUnreadableAnswer(const std::string& request, const std::exception& error) {
  ErrorReportingService::Notify(std::runtime_error(request + " : " + error.what()), UserMainProperties::OfPlayer());
  Log::Error(request + "Async : " + error.what());
}

}  // namespace

Task<bool> RequestManager::SubmitInvitationAsync(std::string userId, std::string referralCode) {
  SubmitInvitationRequestDataModel request;
  request.UserId = std::move(userId);
  request.ReferralCode = std::move(referralCode);
  const WebResponse response = co_await PostModel(api::SubmitInvitation, request);
  // Status 400 counts as a "no", too. So a code that the backend finds malformed looks to the
  // caller like a code that nobody has.
  if (response.ResponseCode == FailedCode || response.ResponseCode == MalformedCode) co_return false;
  NetUtilFunctions::RequireConfirmation(response);
  co_return true;
}

Task<std::shared_ptr<InvitationUserModel>> RequestManager::GetReferralUsersAsync(std::string userId) {
  const WebFields parameters{{"userId", userId}};
  const WebResponse response = co_await GetRequest(GetUrl(api::GetReferralUsers), parameters, NetUtilFunctions::GetFormRequestHeaders());
  // This stands outside the try block, so a failed status isn't reported as an unreadable answer.
  NetUtilFunctions::HandleRsponse(response);
  try {
    co_return NetUtilFunctions::GetResponseObjectFromJson<InvitationUserModel>(response);
  } catch (const std::exception& error) {
    ReportUnreadableAnswer("GetReferralUsers", error);
    throw;
  }
}

// The task ends with true or fails; it never yields false. A reward that was claimed before gives
// a WebError with code 471, by which the caller can recognise this case.
Task<bool> RequestManager::ClaimInvitationAsync(std::vector<std::string> users, std::string requestId, Rewards rewards) {
  ClaimInvitationRequestDataModel request;
  request.Users = std::move(users);
  const WebResponse response = co_await PostModel(api::ClaimInvitations, request, requestId, rewards);
  // Not an error for the log: the list on the screen can be out of date, and still offer a reward that was claimed before.
  if (response.ResponseCode == InvalidCode) throw WebError("The reward has been claimed before", response.ResponseCode);
  NetUtilFunctions::RequireConfirmation(response);
  co_return true;
}

Task<WebResponse> RequestManager::SendFriendGiftAsync(std::string senderId, std::string receiverId) {
  SendGiftRequestDataModel request;
  request.SenderId = std::move(senderId);
  request.ReceiverId = std::move(receiverId);
  WebResponse response = co_await PostModel(api::SendFriendGift, request);
  // Status 470 is a normal outcome here, and the caller reads it from the response. Other failures
  // end the task.
  if (response.ResponseCode != FailedCode) NetUtilFunctions::HandleRsponse(response);
  co_return response;
}

Task<int64_t> RequestManager::ClaimedFriendGiftAsync(std::string giftId, std::string requestId, Rewards rewards) {
  ClaimedGiftRequestDataModel request;
  request.GiftId = std::move(giftId);
  const WebResponse response = co_await PostModel(api::ClaimedFriendGift, request, requestId, rewards);
  // 470 and 471 skip the check, because the caller gets them as the result. Any other status has
  // to pass it before it is returned.
  if (response.ResponseCode != FailedCode && response.ResponseCode != InvalidCode) NetUtilFunctions::RequireConfirmation(response);
  co_return response.ResponseCode;
}

// The rewards are those for the first link with this provider. They are announced with the
// request, before the device knows from the answer whether this is the first time.
Task<RequestManager::SyncResult> RequestManager::SyncSocialAccount(std::string userId, std::string provider, std::string socialId,
                                                                   std::string token, std::string nameOfFirst, Rewards rewardsOfFirst) {
  const WebFields form{{"userId", userId}, {"provider", provider}, {"socialId", socialId}};
  WebFields headers = FormHeadersWithToken(token);
  AddClaimHeaders(headers, NewGuid(), nameOfFirst, rewardsOfFirst);  // a new id, or the backend repeats an earlier answer
  // Without a profile manager, the request goes out without this header.
  if (const ProfileManager* profile = ProfileManager::Instance()) AddSessionHeader(headers, profile->SessionId());
  const WebResponse response = co_await PostRequest(GetUrl(api::SyncAccount), form, headers);

  // From here the code decides what gets filled in. 200 sets isFirstTime, 270 sets data, and 470,
  // 401 and 440 leave both at their defaults. Another code, such as 500, goes to the shared check.
  SyncResult result{.succeed = response.Succeed, .code = response.ResponseCode};
  if (result.code == SuccessfulCode)
    result.isFirstTime = NetUtilFunctions::GetResponseObjectFromJson<SyncStatusModel>(response)->IsThisFirstTime();
  else if (result.code == DuplicateCode)
    result.data = NetUtilFunctions::GetResponseObjectFromJson<SyncDataModel>(response);
  // These three codes are answers that the caller expects. LoginTimeOut can come when a log-in is tried again after a restart, because the
  // request still names the former session.
  else if (result.code != FailedCode && result.code != SignedOutCode && result.code != LoginTimeOut)
    NetUtilFunctions::HandleRsponse(response);
  co_return result;
}

// Here `oldUserId` is the player who loses the social account; the backend knows this field as
// "selectedUserId".
Task<RequestManager::OverrideResult> RequestManager::OverrideSocialAccount(std::string userId, std::string oldUserId, std::string socialId,
                                                                           std::string provider, std::string token) {
  const WebFields form{{"userId", userId}, {"selectedUserId", oldUserId}, {"socialId", socialId}, {"provider", provider}};
  const WebResponse response = co_await PostRequest(GetUrl(api::OverrideAccount), form, FormHeadersWithToken(token));
  // Unlike SyncSocialAccount, this adds no session header and doesn't treat 440 as an expected
  // answer. Only 470 and 401 reach the caller without a confirmation.
  if (response.ResponseCode != FailedCode && response.ResponseCode != SignedOutCode) NetUtilFunctions::RequireConfirmation(response);
  co_return OverrideResult{response.Succeed, response.ResponseCode};
}

// Null means that an answer came but couldn't be read. A failed status makes the task fail
// instead, because it is checked before the try block.
Task<std::shared_ptr<SocialUserModel>> RequestManager::GetSocialUserAsync(std::string provider, std::string userId,
                                                                          std::vector<std::string> friends) {
  SocialUserRequestDataModel request;
  request.Provider = std::move(provider);
  request.SocialIds = std::move(friends);
  request.UserId = std::move(userId);
  const WebResponse response = co_await PostModel(api::GetSocialUser, request);
  NetUtilFunctions::HandleRsponse(response);
  try {
    co_return NetUtilFunctions::GetResponseObjectFromJson<SocialUserModel>(response);
  } catch (const std::exception& error) {
    ReportUnreadableAnswer("GetSocialUser", error);
    co_return nullptr;
  }
}

}  // namespace ludo
