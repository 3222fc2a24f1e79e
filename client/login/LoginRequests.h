#pragma once
// What the login screen says to the game server.
#include <array>
#include <cstdint>
#include <string>

#include "client/base/types/PacketText.h"

class CBasePlayer;
enum class E_SelectLR;

namespace LoginRequests {

bool CanBeSent(const std::string& text);  // as an account or a password; tells the player if not

void LogIn(const std::string& account, const std::string& password);
void CreateAccount(const std::string& account);
void AskForAccount();  // the server thinks of a name

void ChooseCharacter(E_SelectLR side);  // an empty place begins the making of a new one
void LeaveCharacters();

void CheckName(const PacketText& name);
void CancelCreation();
struct NewPasswords {
    std::string first, second;
};
void CreateRole(const CBasePlayer& role, uint8_t birthplace, const std::array<uint8_t, 5>& points,
                const NewPasswords* passwords);  // none for an account that has them

}  // namespace LoginRequests
