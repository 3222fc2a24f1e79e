#pragma once
// Who gets a file of the download server, by what it was fetched for. The table in the .cpp tells; a row is
// added with its receiver.
class COneDownloadRec;

namespace DownloadRoutes {

void ProcessCompleteDownload(COneDownloadRec& record);
void ProcessFailDownload(COneDownloadRec& record);

}  // namespace DownloadRoutes
