#pragma once

#include <functional>

namespace ludo {

// The two forms of the consent service's stand-in. Each lies over whatever scene is loaded, on a canvas of its own, and removes itself
// when it is answered.
class ConsentForm {
 public:
  using Choice = std::function<void(bool hasConsented)>;

  // Asks at the first launch. The player can't close the form without an answer.
  static void AskForConsent(Choice onChoice);
  // The answer as a switch. Closing the form keeps the answer as it was.
  static void OfferOptions(bool hasConsented, Choice onChoice);
};

}  // namespace ludo
