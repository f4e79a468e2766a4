// The information frame beside the drawing: the figures of what is selected, some of which can be changed there.
#pragma once

void CreaCuadroInformacion(); // once the main window stands
