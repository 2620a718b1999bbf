/*
 * Turns the text of notes into a flat list in order of time. Read splits a text into words: a
 * stroke adds its notes and moves `beat` on, and a call reads its phrase in place with the same
 * Reader. So the beat and the last written length carry over from word to word, into a phrase and
 * out of it again. Text that cannot be understood ends the reading with std::invalid_argument.
 */
#include "notation.h"

#include <sstream>

namespace ludo {
namespace {

constexpr double Accent = 4, Ghost = -7;  // decibels

[[noreturn]] void Fail(const std::string& why) { throw std::invalid_argument(why); }

// `text` must be the tail of `token`, as the message quotes what stands before it: "C4:" for
// "C4:fast". Comparing `end` refuses "2x", of which stod would take the 2.
double ReadNumber(const std::string& text, const std::string& token) {
  try {
    size_t end = 0;
    double value = std::stod(text, &end);
    if (end == text.size() && value > 0 && value < 1000) return value;
  } catch (const std::exception&) {
  }
  Fail("\"" + token + "\" has no proper number after \"" + token.substr(0, token.size() - text.size()) + "\"");
}

struct Reader {
  const std::map<std::string, std::string>& phrases;
  double beat;
  double length = 1;
  int depth = 0;
  std::vector<Note> notes{};

  void Read(const std::string& text) {
    std::istringstream words(text);
    for (std::string word; words >> word;) {
      if (word[0] == '@')
        Call(word);
      else
        Stroke(word);
    }
  }

  void Call(const std::string& word) {
    size_t star = word.find('*');
    std::string name = word.substr(1, star == std::string::npos ? star : star - 1);
    double times = star == std::string::npos ? 1 : ReadNumber(word.substr(star + 1), word);
    auto phrase = phrases.find(name);
    if (phrase == phrases.end()) Fail("there is no phrase \"" + name + "\"");
    // Four nested calls are allowed and the fifth is refused, which stops a phrase that leads back
    // to itself.
    if (++depth > 4) Fail("the phrase \"" + name + "\" calls itself");
    for (int i = 0; i < static_cast<int>(times); ++i) Read(phrase->second);
    --depth;
  }

  void Stroke(const std::string& word) {
    double gain = 0;
    // Marks add up: ">>" gives 8.
    for (char c : word) gain += c == '>' ? Accent : c == '<' ? Ghost : 0;
    std::string rest = word;
    std::erase_if(rest, [](char c) { return c == '<' || c == '>'; });
    if (size_t colon = rest.find(':'); colon != std::string::npos) {
      length = ReadNumber(rest.substr(colon + 1), rest);
      rest.resize(colon);
    }
    std::istringstream names(rest);
    for (std::string name; std::getline(names, name, '+');) {
      if (name == "-") continue;
      std::optional<double> pitch;
      if (name != "x") pitch = ReadPitch(name);
      notes.push_back({beat, length, pitch, gain});
    }
    beat += length;
  }
};

}  // namespace

double ReadPitch(const std::string& name) {
  static const std::map<char, int> steps{{'C', 0}, {'D', 2}, {'E', 4}, {'F', 5}, {'G', 7}, {'A', 9}, {'B', 11}};
  auto step = steps.find(name.empty() ? ' ' : name[0]);
  size_t next = 1;
  int sharp = 0;
  if (name.size() == 3) {
    sharp = name[1] == '#' ? 1 : name[1] == 'b' ? -1 : 100;
    next = 2;
  }
  // The size is tested before name[next] is read, so short names never index past their end.
  if (step == steps.end() || sharp == 100 || name.size() != next + 1 || name[next] < '0' || name[next] > '9') {
    Fail("\"" + name + "\" is no note (write C4, F#5 or Bb3; x for a stroke without pitch, - for a rest)");
  }
  // C4 is 12 * 5 + 0 = 60, and Bb3 is 12 * 4 + 11 - 1 = 58.
  return 12 * (name[next] - '0' + 1) + step->second + sharp;
}

std::vector<Note> ReadNotes(const std::string& text, const std::map<std::string, std::string>& phrases, double beat) {
  Reader reader{phrases, beat};
  reader.Read(text);
  return std::move(reader.notes);
}

}  // namespace ludo
