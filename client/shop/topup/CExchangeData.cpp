#include "client/shop/topup/CExchangeData.h"

#include <fmt/format.h>

namespace CExchangeData {
namespace {

constexpr Package kGameCard[] = {
    {3000, 55},     {5000, 100},    {9000, 185},    {15000, 310},    {30000, 640},    {35000, 760},
    {40000, 880},   {45000, 1000},  {50000, 1120},  {75000, 1700},   {100000, 2280},  {115000, 2650},
    {149000, 3500}, {200000, 4800}, {300000, 7500}, {500000, 13000}, {1000000, 28000}};
constexpr Package kPointCard[] = {{15000, 180}, {40000, 510}, {120000, 1600}, {300000, 4200}};
constexpr Package kPhone[] = {{4000, 460},     {10000, 1240},    {20000, 2540},   {40000, 5200},
                              {60000, 8640},   {100000, 15000},  {160000, 24800}, {200000, 32000},
                              {400000, 68000}, {1000000, 180000}};
constexpr Package kWorldStore[] = {{199, 120},   {499, 250},   {599, 370},   {1199, 600}, {1299, 820},
                                   {2499, 1630}, {3799, 2550}, {6499, 4650}, {9999, 7250}};
constexpr Package kHomeStore[] = {{600, 66},     {3000, 345},   {7800, 936},  {15800, 1750},
                                  {24300, 3110}, {38800, 5050}, {64800, 9400}};

struct Row {
    std::span<const Package> packages;
    const char* currency;
};
constexpr Row kChannels[] = {{{}, "TWD"},     {kGameCard, "TWD"},   {kPointCard, "HKD"}, {kPhone, "CNY"},
                             {kPhone, "CNY"}, {kWorldStore, "USD"}, {kHomeStore, "USD"}};

const Row& RowOf(int channel) {
    return kChannels[channel > 0 && channel < std::ssize(kChannels) ? channel : None];
}

}  // namespace

std::string Package::Price() const { return fmt::format("{}", cents / 100.0); }

std::span<const Package> PackagesOf(int channel) { return RowOf(channel).packages; }

std::string CurrencyOf(int channel) { return RowOf(channel).currency; }

}  // namespace CExchangeData
