#pragma once
// Base of the managers that hold one data table each. They live on the object "DataManagerObj"; DataMgrs
// fetches their files and hands them over.
#include "engine/core/Component.h"
#include "engine/resource/Resources.h"

class CDataBehaviour : public Component {
public:
    // The table's name on the server, in its bundle and in the program's own folder "Data/".
    virtual std::string DataFileName() const = 0;
    virtual size_t Count() const = 0;                 // of the records
    size_t BytesSize() const { return m_bytesSize; }  // of its file, by which the server knows the table
    bool IsLoadOk() const { return m_isLoadOk; }

    // Takes the table's file and answers whether it could be used. What went wrong is logged, and what was
    // good up to there stays. Records that are there already stay as they are.
    bool Load(Bytes file);
    bool LoadLocalData();  // the file in the program's own folder

protected:
    virtual bool LoadDataFromBytes(Bytes file) = 0;
    virtual bool MayBeEmpty() const { return false; }  // else a file without a byte counts as missing

private:
    size_t m_bytesSize = 0;
    bool m_isLoadOk = false;
};
