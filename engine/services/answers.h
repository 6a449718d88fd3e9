// The answers of the services. They come on the main thread, and never from inside the call they answer.
#pragma once

#include <functional>

// For services: answer with the next `pollServices`.
void answerLater(std::function<void()> answer);

// Once a frame: hand over the answers that wait.
void pollServices();
