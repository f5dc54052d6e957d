#pragma once
#include "../run/native-variables.h"

static uint32_t selectedTheme;

/** The colour's number (0xRRGGBB) in the selected theme. */
inline uint32_t getThemeColor(uint32_t index) {
    const Record colors = engine.image.root.reference(ROOT_COLORS);
    if (selectedTheme >= colors.count(0)) return 0;
    const Record theme = colors.item(0, selectedTheme);
    return index < theme.count(4) ? theme.reference(8).uint32(index * 4) & 0xffffff : 0;
}

/** The first theme stands in for one that doesn't exist. */
void selectTheme(const char *name) {
    const Record colors = engine.image.root.reference(ROOT_COLORS);
    selectedTheme = colors.count(0);
    while (selectedTheme && strcmp(colors.item(0, --selectedTheme).text(0), name) != 0) {}
    engine.changeCount++;
    if (engine.project->change_color_theme) engine.project->change_color_theme(selectedTheme);
}
