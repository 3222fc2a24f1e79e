// Requests to which this world has nothing to say. A feature that has takes one over with a row of its own.
#include "sample/server/Answers.h"

namespace {

const Answers kUnheeded{
    {23, 77, Ignore},  // what is new
    {24, 5, Ignore},   // a contestant has changed maps
};

}  // namespace
