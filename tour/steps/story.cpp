// The step `read TEXT`: waits until the dialogue box says that, and taps it away.
#include "engine/app/Driver.h"

namespace {

void Read(Driver& driver, const Driver::Words& words) {
    driver.Do(Driver::Join({"until", "says", "se_TalkMsgFormPlus", words[0], "20"}));
    driver.Do("tap se_TalkMsgFormPlus");
}

const Driver::Steps kSteps{{"read", 1, 1, Read}};

}  // namespace
