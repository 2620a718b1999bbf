/*
 * Makes random secrets and hashes through libsodium. Secrets and their fast hashes share one form,
 * 64 lowercase hexadecimal digits, while phrases get libsodium's own text form. Whatever needs the
 * library goes through one start-up check first, which throws if the library can't start.
 */
#include "platform/base/secrets.h"

#include <sodium.h>

#include <array>
#include <stdexcept>

namespace ludo {
namespace {

using SecretBytes = std::array<unsigned char, 32>;

void StartSodium() {
  // Runs once, even with several threads. A result of 1 means already started, so only negative
  // ones are failures.
  static const bool isReady = sodium_init() >= 0;
  if (!isReady) throw std::runtime_error("There is no source of random numbers");
}

std::string HexDigits(const SecretBytes& bytes) {
  char digits[sizeof(bytes) * 2 + 1];
  return sodium_bin2hex(digits, sizeof(digits), bytes.data(), bytes.size());
}

}  // namespace

std::string Secrets::New() {
  StartSodium();
  SecretBytes bytes;
  randombytes_buf(bytes.data(), bytes.size());
  return HexDigits(bytes);
}

bool Secrets::IsWellFormed(std::string_view secret) {
  return secret.size() == sizeof(SecretBytes) * 2 && secret.find_first_not_of("0123456789abcdef") == secret.npos;
}

std::string Secrets::Hash(std::string_view secret) {
  StartSodium();
  SecretBytes hash;
  crypto_generichash(hash.data(), hash.size(), reinterpret_cast<const unsigned char*>(secret.data()), secret.size(), nullptr, 0);
  return HexDigits(hash);
}

std::string Secrets::HashPhrase(std::string_view phrase) {
  StartSodium();
  constexpr size_t Passes = 2, Memory = 19 << 20;
  char hash[crypto_pwhash_STRBYTES];
  if (crypto_pwhash_str(hash, phrase.data(), phrase.size(), Passes, Memory) != 0) throw std::runtime_error("No memory to hash a phrase");
  return hash;
}

bool Secrets::MatchesPhrase(const std::string& hash, std::string_view phrase) {
  StartSodium();
  // The hash text carries its own salt and cost, so hashes made with other Passes or Memory still
  // match.
  return crypto_pwhash_str_verify(hash.c_str(), phrase.data(), phrase.size()) == 0;
}

}  // namespace ludo
