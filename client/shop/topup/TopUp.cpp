#include "client/shop/topup/TopUp.h"

#include <fmt/chrono.h>

#include <chrono>
#include <random>

#include "client/base/app/Managers.h"
#include "client/base/ui/CLoadingAnimManager.h"
#include "engine/core/World.h"
#include "engine/resource/Config.h"

namespace {

int Patience() { return Config::Number("topUp.patience", 15, 1); }

}  // namespace

std::string TopUp::Address(std::string_view setting, std::string_view path) {
    std::string host = Config::Text(setting);
    if (host.ends_with('/')) host.pop_back();
    return host.empty() ? host : host.append(path);
}

std::string TopUp::RandomText(int length) {
    constexpr std::string_view kAlphabet = "0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";
    std::random_device device;  // the game's own chance can be seeded
    std::uniform_int_distribution<size_t> any(0, kAlphabet.size() - 1);
    std::string text(length, ' ');
    for (char& letter : text) letter = kAlphabet[any(device)];
    return text;
}

int64_t TopUp::UnixTime() {
    using namespace std::chrono;
    return round<seconds>(system_clock::now().time_since_epoch()).count();
}

std::string TopUp::NewOrderNumber(const Order& order) {
    constexpr int kZoneOfTheServices = 8 * 3600;
    return fmt::format("{}{:%Y%m%d%H%M%S}{}{}", order.database,
                       fmt::gmtime(static_cast<std::time_t>(UnixTime() + kZoneOfTheServices)), order.player,
                       RandomText(4));
}

WebRequest::Options TopUp::ServiceOptions() {
    return {.seconds = static_cast<double>(Patience()), .limit = 64 << 10};
}

Routine TopUp::Await(WebRequestPtr request) {
    const Requester reason = fmt::format("top-up request {}", request->Id());
    Manager<CLoadingAnimManager>()->NeedShowLoadAdd(reason);
    const double deadline = World::RealTime() + Patience();
    co_await Until([&] { return request->Done() || World::RealTime() > deadline; });
    if (!request->Done()) request->Cancel();
    Manager<CLoadingAnimManager>()->NeedShowLoadRemove(reason);
}

bool TopUp::Succeeded(const WebRequest& request) { return request.Done() && request.Error().empty(); }
