/*
 * Sends a greeting with an item from the bag and shows the greetings that arrive. UseItem notes
 * the item and opens the form, Send checks the fields and sends them, and RevCommand sorts the
 * server's messages by their result. Two members link these steps: m_request holds back another
 * send while one is pending, and m_sent lets ShowGreeting see whether the fields still hold what
 * was sent.
 */
#include "client/social/wedding/CUI_BlessBallon.h"

#include "client/activities/sky/CFireWorksManager.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/TextRules.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Refusals.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/social/chat/CUI_ChatMsgForm.h"
#include "client/social/chat/ChatBuffer.h"
#include "engine/text/Label.h"
#include "engine/widgets/TextInput.h"

using gString::STR;
using namespace GTransWordsFunc;

namespace {

constexpr int kLongestName = 10;         // Big5 bytes
constexpr size_t kLongestGreeting = 20;  // UTF-16 units
constexpr int kTextIsMissing = 1700203, kNameIsMissing = 1700202, kIsOnItsWay = 1400231,
              kCantBeReached = 40116, kTextIsTooLong = 1700200, kHasIllegalWord = 1700204;
constexpr int kBalloon = 72301, kIsGone = 1300367, kNotNow = 1300368, kIsSent = 1700205, kWishes = 1300365,
              kColon = 1300366, kHasGreeted = 1700201;

// The order matters: RevCommand ends the pending request for every result up to Delivered, so a
// value put before Rises or after it falls on one side of that test.
enum Result : uint8_t { Done, Refused, NoBalloon, NotNow, Delivered, Rises };

}  // namespace

void CUI_BlessBallon::UseItem(int bagSlot) {
    UseGIdx = ChosenThing(bagSlot);
    // Otherwise a late notice about an earlier greeting could close the newly opened form if its
    // fields still held the same words.
    m_sent.reset();
    Appear();
}

void CUI_BlessBallon::OnCreateDo() {
    m_InputID = Child<TextInput>("Input_Name");
    m_InputField = Child<TextInput>("Input_Text");
    OnSpend("Btn_Send", &CUI_BlessBallon::Send);
    OnClick("Btn_Clear", &CUI_BlessBallon::Clear);
    OnClick("Btn_Close", &CUI_BlessBallon::ClearAndClose);
}

void CUI_BlessBallon::Clear() {
    for (const auto& input : {m_InputID, m_InputField})
        if (input) input->SetValue("");
}

void CUI_BlessBallon::ClearAndClose() {
    Clear();
    UseGIdx = {};
    Disappear();
}

void CUI_BlessBallon::Send() {
    const auto me = QZ::InGamePlayer();
    if (!me || !m_InputID || !m_InputField) return;
    // The typed text serves for the length limit and m_sent, the stripped one for the other checks
    // and for sending. Marks therefore count towards the limit: 20 units make 40 bytes and pass,
    // 21 make 42 and are refused.
    const std::string &typed = m_InputField->Value(), &name = m_InputID->Value(), text = StripMarks(typed);
    // The player's own name is resolved here, without the chat form's lookup, so he can send a
    // greeting to himself.
    const int target = name == me->Name.Typed() ? me->ID() : CUI_ChatMsgForm::GetPrivateChatID(name);
    if (Refuse({{text.empty(), kTextIsMissing},
                {name.empty(), kNameIsMissing},
                {m_request.Waiting(), kIsOnItsWay},
                {GetLength(name) > kLongestName, Texts::kNameIsTooLong},
                {target == 0, kCantBeReached},
                {Unicode_StrToChar(typed).bytes.size() > 2 * kLongestGreeting, kTextIsTooLong},
                {!gGameRuleFunc::IsTalkValidStr(text), kHasIllegalWord}}))
        return;
    if (!UseGIdx) return Tell(STR(kBalloon) + STR(kIsGone));
    m_sent = {name, typed};
    m_request.Send(23, 129,
                   PacketWriter()
                       .Write<uint8_t>(UseGIdx.Slot())
                       .Write<int32_t>(target)
                       .WriteText(Unicode_StrToChar(gGameRuleFunc::SubChinaTalkStr(text))));
}

void CUI_BlessBallon::RevCommand(PacketReader& in) {
    const auto result = in.Read<uint8_t>();
    if (result <= Delivered) m_request.End();
    if (result == Refused) Tell(Texts::kForbiddenWord);
    if (result == NoBalloon) Tell(STR(kBalloon) + STR(kIsGone));
    if (result == NotNow) Tell(kNotNow);
    if (result == Delivered) ShowGreeting(in);
    if (result == Rises) Manager<CFireWorksManager>()->SetBlessBallon(ReadPlayer(in));
}

void CUI_BlessBallon::ShowGreeting(PacketReader& in) {
    const auto me = QZ::InGamePlayer();
    const int sender = in.Read<int32_t>(), receiver = in.Read<int32_t>();
    if (me->IsMe(sender)) {
        Tell(kIsSent);
        // He may be writing the next one by now.
        if (m_InputID && m_InputField && m_sent == std::pair{m_InputID->Value(), m_InputField->Value()})
            ClearAndClose();
    }
    // A greeting to oneself leaves out the wishes and the receiver. ReadRest takes all that
    // remains, so both IDs have to be read before it.
    const std::string line = NameOfPlayer(sender).Shown() +
                             (sender == receiver ? "" : STR(kWishes) + NameOfPlayer(receiver).Shown()) +
                             STR(kColon) + Unicode_CharToStr(in.ReadRest());
    Manager<ChatBuffer>()->Add({E_ChatChannel::Talk, 0, gGameRuleFunc::SubChinaTalkStr(StripMarks(line))});
    // Someone who greets another player has only kIsSent to read; one who greets himself gets both
    // messages.
    if (sender == receiver || !me->IsMe(sender)) Tell(kHasGreeted, NameOfPlayer(sender).Shown());
}
