// From the first word to the door of the game: accounts, and the choice and the making of characters.
#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <numeric>
#include <tuple>

#include "client/base/types/GBig5Fun.h"
#include "client/base/types/gConst.h"
#include "client/base/types/gGameSysConst.h"
#include "sample/server/GameServer.h"

namespace {

constexpr int kMostWrongPasswords = 5;
constexpr int32_t kRightCharacter = 4'500'000;  // what its id has on top of the account's
constexpr int kFreePoints = 10;                 // to be spread over the attributes of a new character

// Answers to a login, of type 1.
enum Refusal : uint8_t { kWrongPassword = 6, kTooManyTries = 7, kNoSuchAccount = 13 };

// Requests for an account begin with the client's version and the size of its item table, masked. A real
// server compares that size with its own; this one doesn't mind.
bool IsCurrent(PacketReader& in) {
    const auto version = in.Read<uint16_t>();
    const auto digits = in.Read<uint8_t>();
    in.Skip(1 + digits);
    return version == gConst::C_Version;
}

void Welcome(Visitor& visitor, Account& account) {
    for (Visitor& other : visitor.server.visitors)
        if (&other != &visitor && other.account == &account) other.SendAway(Notice::LoggedInElsewhere);
    visitor.LogOut();
    visitor.account = &account;
    visitor.stage = VisitStage::LoggedIn;
    visitor.Send(1, 4,
                 PacketWriter()
                     .Write<int32_t>(account.id)
                     .WriteText({account.name})
                     .Write<uint16_t>(visitor.server.number));

    PacketWriter list;
    for (size_t i = 0; i < account.characters.size(); ++i) {
        if (!account.characters[i]) continue;
        const Character& one = *account.characters[i];
        list.Write<uint8_t>(i + 1).WriteText(one.name).Write<uint8_t>(one.level, one.element);
        list.Write<int32_t>(one.maxHp, one.hp, one.maxSp, one.sp, one.experience, one.gold);
        list.Write<uint8_t>(one.figure, one.face, one.hair, one.body);
        list.Write<int32_t>(one.colours1, one.colours2).Write<uint8_t>(one.degree, one.job);
        for (const uint16_t item : one.equipment) list.Write<uint16_t>(item);
    }
    visitor.Send(63, 1, list);
}

// A client that hears nothing for minutes takes the line for dead. It has no row for this message, but knows
// that we live.
void KeepAlive(Visitor& visitor, PacketReader&) {
    visitor.line.SendPacket(PacketWriter().Write<uint8_t>(255, 0));
}

void LogIn(Visitor& visitor, PacketReader& in) {
    if (!IsCurrent(in)) return visitor.SendAway(Notice::OldClient);
    const std::string name = in.ReadText().bytes, password = in.ReadText().bytes;
    Account* account = visitor.server.accounts.Find(name);
    if (!account) return visitor.Send(1, kNoSuchAccount);
    if (account->Accepts(password)) return Welcome(visitor, *account);
    const bool enough = ++visitor.wrongPasswords >= kMostWrongPasswords;
    visitor.Send(1, enough ? kTooManyTries : kWrongPassword);
    if (enough) visitor.line.Disconnect();
}

void CreateAccount(Visitor& visitor, PacketReader& in) {
    if (!IsCurrent(in)) return visitor.SendAway(Notice::OldClient);
    if (Account* account = visitor.server.accounts.Create(in.ReadText().bytes))
        return Welcome(visitor, *account);
    visitor.Send(1, 12, PacketWriter().Write<uint8_t>(2).Write<uint8_t>(1));  // another name, please
}

void OfferAccount(Visitor& visitor, PacketReader& in) {
    if (!IsCurrent(in)) return visitor.SendAway(Notice::OldClient);
    Account* account = nullptr;
    for (int i = 1; !account; ++i) account = visitor.server.accounts.Create(fmt::format("guest{:03}", i));
    Welcome(visitor, *account);
}

void LeaveCharacters(Visitor& visitor, PacketReader&) { visitor.LogOut(); }

void ChoosePlace(Visitor& visitor, PacketReader& in) {
    const auto place = in.Read<uint8_t>();
    auto& character = visitor.account->characters.at(place - 1);
    if (character) return visitor.Play(*character);
    visitor.newPlace = place;
    visitor.Send(1, 3, CBaseConnect::BoolToChar(visitor.account->HasPassword()));
}

void LeaveCreation(Visitor& visitor, PacketReader&) { visitor.newPlace = 0; }

bool IsPassword(const std::string& text) {
    return text.size() >= gGameSysConst::C_MinPasswdLen && text.size() <= gGameSysConst::C_MaxPasswdLen;
}

void CheckName(Visitor& visitor, PacketReader& in) {
    visitor.newName = in.ReadRest();
    visitor.Send(9, 3, CBaseConnect::ByteToChar(visitor.server.accounts.Judge(visitor.newName)));
}

void CreateCharacter(Visitor& visitor, PacketReader& in) {
    Account& account = *visitor.account;
    const auto figure = in.Read<uint8_t>(), birthplace = in.Read<uint8_t>(), hair = in.Read<uint8_t>();
    in.Read<uint8_t>();  // the body has one style only
    auto made = Character::Begin(figure, hair);
    const auto colours1 = in.Read<int32_t>(), colours2 = in.Read<int32_t>();
    const auto element = in.Read<uint8_t>();
    std::array<uint8_t, 5> points;
    for (const int i : {0, 4, 3, 2, 1}) points[i] = in.Read<uint8_t>();
    const std::string password = in.ReadText().bytes;  // of an account that has none yet

    // Since it was checked somebody else may have taken the name.
    if (const auto judged = visitor.server.accounts.Judge(visitor.newName); judged != Accounts::kFree)
        return visitor.Send(9, 3, CBaseConnect::ByteToChar(judged));
    const bool good = visitor.newPlace && made && birthplace >= 1 &&
                      birthplace <= std::size(Character::kBirthplaces) && Character::IsColour(colours1) &&
                      Character::IsColour(colours2) && element >= 1 && element <= 5 &&
                      std::accumulate(points.begin(), points.end(), 0) <= kFreePoints &&
                      (account.HasPassword() || IsPassword(password));
    if (!good) return visitor.SendAway(Notice::Unexpected);  // no client of ours asks for that

    if (!account.HasPassword()) account.SetPassword(password);
    made->id = account.id + (visitor.newPlace == 2 ? kRightCharacter : 0);
    made->name = visitor.newName;
    made->colours1 = colours1;
    made->colours2 = colours2;
    made->element = element;
    for (size_t i = 0; i < points.size(); ++i) made->attributes[i] += points[i];
    made->Recover();
    std::tie(made->scene, made->x, made->y) = Character::kBirthplaces[birthplace - 1];
    Character& born = account.characters[visitor.newPlace - 1].emplace(std::move(*made));
    visitor.server.Prepare(account, born, Hooks::NewCharacter);
    visitor.Play(born);
}

const Answers kLogin{
    {0, kNoKind, KeepAlive, VisitStage::Connected}, {63, 1, LogIn, VisitStage::Connected},
    {63, 4, CreateAccount, VisitStage::Connected},  {35, 5, OfferAccount, VisitStage::Connected},
    {63, 0, LeaveCharacters, VisitStage::LoggedIn}, {63, 2, ChoosePlace, VisitStage::LoggedIn},
    {63, 3, LeaveCreation, VisitStage::LoggedIn},   {9, 2, CheckName, VisitStage::LoggedIn},
    {9, 1, CreateCharacter, VisitStage::LoggedIn},
};

}  // namespace
