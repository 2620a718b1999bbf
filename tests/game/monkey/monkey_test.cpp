#include "support/monkey/ledger.h"
#include "support/monkey/troop.h"

// A short run for the sanitizers; `bench monkey` makes the long ones.

namespace ludo {
namespace {

std::string TraceOfTroop(uint64_t seed, double minutes, std::string only) {
  char* text = nullptr;
  size_t size = 0;
  std::FILE* trace = open_memstream(&text, &size);
  {
    Troop troop({.seed = seed, .minutes = minutes, .only = std::move(only), .trace = trace});
    troop.Run();
    if (troop.failure) ADD_FAILURE() << "seed " << troop.failure->seed << ": " << troop.failure->what;
  }
  std::fclose(trace);
  return std::unique_ptr<char, decltype(&std::free)>(text, std::free).get();
}

TEST(MonkeyTest, FourPlayersDoEverythingForSomeMinutes) {
  EXPECT_NE(TraceOfTroop(0, 2, "club,slow,aside,unplugged,shape").find("sees MainScreen"), std::string::npos);
}

TEST(MonkeyTest, ASeedReplaysExactly) { EXPECT_EQ(TraceOfTroop(4, 0.5, "club,killed"), TraceOfTroop(4, 0.5, "club,killed")); }

TEST(MonkeyTest, TheLedgerExplainsEachClaimOnceAndNothingElse) {
  const auto coins = [](int amount) { return Holdings(Holdings::Coins, amount); };
  Ledger ledger(coins(1000));
  ledger.Owe("stake", coins(-100));
  ledger.Offer("gift", {coins(220), coins(440)});
  EXPECT_FALSE(ledger.Explain(coins(901)));
  const auto claims = ledger.Explain(coins(1340));
  ASSERT_TRUE(claims);
  EXPECT_EQ(claims->size(), 2U);
  ledger.Book(*claims);
  ledger.Offer("gift", {coins(220)});
  EXPECT_FALSE(ledger.Explain(coins(1560))) << "paid twice";
  EXPECT_FALSE(ledger.Explain(coins(1000))) << "lost in a restart";

  ledger.Owe("fee of match 1", coins(-200));
  ledger.Owe("fee of match 12", coins(-300));
  const auto change = [&](int amount) {
    const auto explained = ledger.Explain(ledger.Booked() + coins(amount));
    if (explained) ledger.Book(*explained);
    return explained.has_value();
  };
  EXPECT_TRUE(change(-500));
  ledger.OfferBack("match 1");
  EXPECT_FALSE(change(300)) << "of another match";
  EXPECT_TRUE(change(200));
  ledger.OfferBack("match 1");
  EXPECT_FALSE(change(200)) << "given back twice";

  constexpr int purchases = 30;
  for (int i = 0; i < purchases; i++) ledger.Offer("purchase " + std::to_string(i), {coins(100 + i)});
  EXPECT_TRUE(change(purchases * 100 + purchases * (purchases - 1) / 2)) << "bought without a network";
}

}  // namespace
}  // namespace ludo
