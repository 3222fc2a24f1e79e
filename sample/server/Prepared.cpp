// The accounts that are there from the start. Their passwords are their names. Features add their own things
// with the hooks.
#include "client/base/rules/LevelRules.h"
#include "client/base/types/gRoleConst.h"
#include "sample/server/GameServer.h"

namespace {

Account& Open(GameServer& server, const std::string& name) {
    Account& account = *server.accounts.Create(name);
    account.SetPassword(name, 1);  // everybody knows it, so guessing needn't be slow
    return account;
}

void Settle(GameServer& server, Account& account, Character character, const Hook<void(Visitor&)>& hook) {
    character.id = account.id;
    Character& settled = account.characters[0].emplace(std::move(character));
    server.Prepare(account, settled, Hooks::NewCharacter);
    server.Prepare(account, settled, hook);
}

Character Beginner() {
    Character one = Character::Named("小滿", 101, 1010, 1020);
    one.level = 12;
    one.job = 3;
    one.vip = 12;
    one.experience = 4660;
    one.gold = 12800;
    one.attributes[0] = 15;  // strength, where a beginner's points go
    one.Recover();
    one.hp -= 30;
    one.sp -= 20;
    return one;
}

Character Veteran() {
    Character one = Character::Named("金穗", 101, 930, 1050, gRoleConst::Role_Woman, 1);
    one.level = 90;
    one.element = 3;
    one.vip = 35;
    one.experience = static_cast<int32_t>(gGameRuleFunc::GetNeedTExp(one.level, 0) +
                                          gGameRuleFunc::GetUpExp(one.level + 1, 0) / 3);
    one.attributes = {80, 55, 45, 40, 60};
    one.gold = 5'000'000;
    one.Recover();
    return one;
}

void OpenAccounts(GameServer& server) {
    Settle(server, Open(server, "demo"), Beginner(), Hooks::PrepareDemo);
    Open(server, "demo2");  // has no character yet
    Settle(server, Open(server, "rich"), Veteran(), Hooks::PrepareRich);
}
const On kStart{Hooks::Start, OpenAccounts, -100};

}  // namespace
