#include "player/window.h"

bool PlayInWindow(Platform&, std::optional<double>) { return false; }
bool SaveShot(Platform&, const std::string&) { return false; }
FrameCost MeasureFrame(Platform&) { return {}; }
