#include "engine/services/answers.h"

#include <utility>
#include <vector>

namespace {

std::vector<std::function<void()>>& waitingAnswers() {
    static std::vector<std::function<void()>> answers;
    return answers;
}

}  // namespace

void answerLater(std::function<void()> answer) {
    waitingAnswers().push_back(std::move(answer));
}

void pollServices() {
    // An answer may ask for more; that is answered a frame later.
    for (const auto& answer : std::exchange(waitingAnswers(), {}))
        answer();
}
