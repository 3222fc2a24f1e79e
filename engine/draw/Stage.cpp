/*
 * Scales its object, at creation and in OnFrame, so that Screen::Height() units become 2.
 */
#include "engine/draw/Stage.h"

#include "engine/draw/Screen.h"

static const TypeName<Stage> kName;

void Stage::Describe(Description<Stage>& type) { type.Field("order", &Stage::m_order); }

void Stage::OnCreate() { OnFrame(); }

void Stage::OnFrame() { Object().SetScale(2.0f / static_cast<float>(Screen::Height())); }
