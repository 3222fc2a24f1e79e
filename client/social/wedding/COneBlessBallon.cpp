/*
 * Puts a balloon at a player's position and lifts it frame by frame until it destroys itself.
 * SetBlessBallon tries Release at once; if the template is missing, it asks for the download and
 * registers a second Release for when that is done.
 */
#include "client/social/wedding/COneBlessBallon.h"

#include "client/actions/CRoleAction.h"
#include "client/base/app/QZ.h"
#include "client/base/resources/DownloadKinds.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CBasePlayer.h"

namespace {

constexpr const char* kTemplate = "BlessBallon";
constexpr float kStep = 2;  // a frame

// False while the template is missing.
bool Release(Ref<CBasePlayer> player) {
    // Counts as done: without a figure there is nothing a download could help with.
    if (!player || !player->Role()) return true;
    SceneObject& figure = player->Role()->Object();
    const auto balloon = QZ::InstanceGameObject(kTemplate, figure.Parent());
    if (!balloon) return false;
    balloon->SetPosition(figure.Position());
    balloon->Add<COneBlessBallon>();
    return true;
}

}  // namespace

void COneBlessBallon::SetBlessBallon(Ref<CBasePlayer> player) {
    if (Release(player) || !QZ::CallDownload(kTemplate, "Particle/", E_TemplateUseType::UI)) return;
    UIHandle::ClearRegisterDownloadFunc(kTemplate);
    UIHandle::RegisterDownloadDo(kTemplate, Callback::Do(player.Get(), [player] { Release(player); }));
}

void COneBlessBallon::OnFrame() {
    Vec3 place = Object().Position();
    place.y += kStep;
    Object().SetPosition(place);
    // Heights below the edge are negative: from -3 the balloon goes to -1, then to 1, and ends
    // there.
    if (place.y >= 0) Destroy(&Object());
}
