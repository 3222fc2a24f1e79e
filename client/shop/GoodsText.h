#pragma once
// What an item does, in the few words that fit beside its price.
#include <string>

struct COneItemData;

std::string GetItemDesc(const COneItemData& item);                       // in the mall
std::string GetSaleThingDesc(const COneItemData& item, bool withLevel);  // at a merchant's
std::string GetGoodsDesc(const COneItemData& item);  // as the first, but of what a wrapping holds
std::string GoodsBadge(int logKind);                 // the picture that says "new", "hot" …; empty for none
