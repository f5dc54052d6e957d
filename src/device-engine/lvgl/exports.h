#pragma once
#include "program.h"

/* The functions of the header. */

bool qel_flow_init(const qel_flow_project_t *project) { return initialize(project); }
bool qel_flow_tick(void) { return runTurn(); }
void qel_flow_end(void) { end(); }
int qel_flow_get_screen(void) { return shownScreen; }

void qel_flow_show_screen(int screen) {
    if (!project || screen < 0 || screen >= project->screen_count) return;
    shownScreen = screen;
    showPage(project->screen_flows[screen]);
}

void qel_flow_on_log(void (*take)(const char *text)) { takeLog = take; }
void qel_flow_on_error(void (*take)(const char *message, int flow, int component)) { takeError = take; }
