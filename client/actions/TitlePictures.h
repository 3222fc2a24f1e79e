#pragma once
// Some titles over the players' heads are pictures, whose atlas is downloaded when it is first needed.

namespace TitlePictures {

void RefreshAllTitle();  // such an atlas has come: those who have waited show their title

}  // namespace TitlePictures
