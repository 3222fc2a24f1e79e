#pragma once
// What the ways of topping up have in common. Their addresses and keys are settings (docs/client.md).
#include <cstdint>
#include <string>

#include "engine/core/Routine.h"
#include "engine/web/WebRequest.h"

namespace TopUp {

inline constexpr int kNotAvailable = 2460001, kFailed = 2460002;  // texts

// Who buys what.
struct Order {
    int player = 0, database = 0, server = 0;
    std::string account;
    int cents = 0;
    std::string title;
};

std::string Address(std::string_view setting, std::string_view path);  // empty when it isn't set
std::string RandomText(int length);                                    // of letters and digits
std::string NewOrderNumber(const Order& order);
int64_t UnixTime();

WebRequest::Options ServiceOptions();
// Waits with the loading mark shown. A request that is overdue is cancelled.
Routine Await(WebRequestPtr request);
bool Succeeded(const WebRequest& request);

}  // namespace TopUp
