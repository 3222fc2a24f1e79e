#pragma once
// Reads the motions of fights from their text; docs/fights.md describes it.
#include <filesystem>
#include <vector>

#include "client/base/data/CMotionDataManager.h"

// `effects` are tables of lights, by which motions can call effects by name. Throws a Mistake.
CMotionDataManager::Motions ReadMotions(const std::vector<std::filesystem::path>& files,
                                        const std::vector<std::filesystem::path>& effects);
