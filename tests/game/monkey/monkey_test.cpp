/*
 * Runs a troop of simulated players for short stretches and checks the bookkeeping that judges
 * what a player owns. TraceOfTroop plays one seeded troop and returns all it wrote to its trace,
 * so that two runs can be compared as text. The last test drives Books by hand: it promises gains,
 * then offers changed copies of a player's data and sees which of the changes count as explained.
 */
#include "data/models/user_models.h"
#include "support/monkey/books.h"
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
  // The troop has been destroyed by now, so nothing writes to the stream any more. Closing it
  // flushes the buffer and brings text up to date; before that the pointer can't be relied on.
  std::fclose(trace);
  // open_memstream allocates with malloc, so free must release the buffer. The returned string is
  // copied out before the temporary owner dies.
  return std::unique_ptr<char, decltype(&std::free)>(text, std::free).get();
}

TEST(MonkeyTest, FourPlayersDoEverythingForSomeMinutes) {
  EXPECT_NE(TraceOfTroop(0, 2, "club,slow,aside,unplugged,shape").find("sees MainScreen"), std::string::npos);
}

TEST(MonkeyTest, ASeedReplaysExactly) { EXPECT_EQ(TraceOfTroop(4, 0.5, "club,killed"), TraceOfTroop(4, 0.5, "club,killed")); }

TEST(MonkeyTest, TheBooksExplainEachThingOnceAndNothingElse) {
  const auto coins = [](int amount) { return Holdings(Holdings::Coins, amount); };
  const auto gain = [](const std::string& name, int amount, const char* what = "Coin") {
    const auto one = std::make_shared<GainModel>();
    one->Name = name;
    one->What = {{what, amount}};
    return one;
  };
  Books books;
  UserDataModel player;
  player.UserPublicId = "anna";
  player.Coins = 1000;
  books.Open(player);
  // Whether the books accept this gain under this name.
  const auto takes = [&](const std::string& name, int amount, int listed = 0) {
    // The change is tried on a copy. A refused attempt leaves player alone, so the next case
    // starts from the last accepted state.
    UserDataModel next = player;
    next.Coins += amount;
    if (!name.empty()) next.Unheard.push_back(gain(name, listed ? listed : amount));
    const bool isExplained = books.Book(next).has_value();
    if (isExplained) player = next;
    return isExplained;
  };
  // Either of the two amounts keeps the promise, but nothing between them: 230 is refused.
  books.Promise("gift-1", {coins(220), coins(440)});
  EXPECT_TRUE(takes("", 0));
  EXPECT_FALSE(takes("", 220)) << "listed nowhere";
  EXPECT_FALSE(takes("gift-2", 220)) << "promised by nobody";
  EXPECT_FALSE(takes("gift-1", 230));
  const UserDataModel before = player;
  EXPECT_TRUE(takes("gift-1", 440));
  EXPECT_FALSE(takes("", 440)) << "paid twice";

  books.Promise("prize-a/fee", {coins(-200)});
  EXPECT_TRUE(takes("prize-a/fee", -200));
  EXPECT_TRUE(takes("prize-a/back", 200)) << "its table was lost";
  EXPECT_FALSE(takes("prize-a/again", 200)) << "given back twice";

  books.Promise("prize-d/", {Holdings(Holdings::Gems, -3)});
  books.Promise("prize-d", {coins(300)});
  player.Gems -= 3;
  player.Unheard.push_back(gain("prize-d/roll", -3, "Gem"));
  EXPECT_TRUE(books.Book(player));
  player.Gems += 3;
  player.Unheard.push_back(gain("prize-d/back", 3, "Gem"));
  EXPECT_TRUE(takes("prize-d", 300)) << "the table had lost the reroll, and the match was over when the player came back";

  UserDataModel account = player;
  // Coins rise by 300 - 100 = 200, although the gain itself lists 300. The fee of prize-c counts
  // as 0 here.
  account.Late = {gain("prize-b", 300), gain("prize-b/fee", -100), gain("prize-c/fee", -100)};
  books.Hear(account);
  player.Unheard.push_back(gain("prize-c/fee", 0));
  player.Unheard.push_back(gain("prize-b/fee", -100));
  EXPECT_TRUE(takes("prize-b", 200, 300)) << "what another device has won, and what that has cost";

  books.BeginLife();
  EXPECT_TRUE(books.Book(before)) << "the disk was full";
  EXPECT_TRUE(books.Book(player));
  // Until this note, a new life may start from the older state.
  books.NoteOnDisk();
  books.BeginLife();
  EXPECT_FALSE(books.Book(before)) << "lost in a restart";
  books.Accept(before);
  EXPECT_TRUE(books.Book(before)) << "told once";
  EXPECT_TRUE(books.Book(player)) << "what was lost has come back";
}

}  // namespace
}  // namespace ludo
