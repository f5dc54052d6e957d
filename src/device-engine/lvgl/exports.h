#pragma once

/* The functions of the header. */

bool qel_flow_init(const qel_flow_project_t *project) { return initialize(project); }
bool qel_flow_tick(void) { return runTurn(); }
void qel_flow_end(void) { end(); }
int qel_flow_get_screen(void) { return engine.shownScreen; }
void qel_flow_show_screen(int screen) {
    if (engine.project && (unsigned)screen < engine.project->screen_count) takeScreen(screen, engine.shownScreen < 0);
}
void qel_flow_on_log(void (*take)(const char *text)) { takeLog = take; }
void qel_flow_on_error(void (*take)(const char *message, int flow, int component)) { takeError = take; }
uint32_t qel_flow_get_selected_theme_index(void) { return selectedTheme; }

/* Without a project, or without memory for it, there are no variables. */

inline bool isVariable(int variable) { return (unsigned)variable < engine.image.globalCount && engine.globals; }
const Value &findVariable(int variable) { return isVariable(variable) ? engine.globals[variable] : nothing(); }

Value qel_flow_get_variable(int variable) { return findVariable(variable); }
void qel_flow_set_variable(int variable, const Value &value) {
    if (!isVariable(variable) || isError(value)) return;
    engine.globals[variable] = value;
    engine.changeCount++;
}

int32_t qel_flow_get_integer(int variable) { return findVariable(variable).getInt(); }
double qel_flow_get_double(int variable) { return findVariable(variable).getDouble(); }
bool qel_flow_get_boolean(int variable) { return findVariable(variable).getBoolean(); }
const char *qel_flow_get_string(int variable) { return lendText(findVariable(variable)); }
void qel_flow_set_integer(int variable, int32_t value) { qel_flow_set_variable(variable, IntegerValue(value)); }
void qel_flow_set_double(int variable, double value) { qel_flow_set_variable(variable, DoubleValue(value)); }
void qel_flow_set_boolean(int variable, bool value) { qel_flow_set_variable(variable, BooleanValue(value)); }
void qel_flow_set_string(int variable, const char *value) { qel_flow_set_variable(variable, StringValue(value)); }

int32_t qel_flow_get_action_integer(lv_event_t *, int property) { return readActionProperty(property).getInt(); }
double qel_flow_get_action_double(lv_event_t *, int property) { return readActionProperty(property).getDouble(); }
bool qel_flow_get_action_boolean(lv_event_t *, int property) { return readActionProperty(property).getBoolean(); }
const char *qel_flow_get_action_string(lv_event_t *, int property) { return lendText(readActionProperty(property)); }

void qel_flow_mqtt_event(void *client, int event, const char *error) {
    passMqttEvent(client, event, StringValue(event == QEL_MQTT_ERROR ? error : nullptr));
}
void qel_flow_mqtt_message(void *client, const char *topic, size_t topic_length, const char *payload, size_t payload_length) {
    passMqttEvent(client, MQTT_MESSAGE, makeMqttMessage({topic, (uint32_t)topic_length}, {payload, (uint32_t)payload_length}));
}

/* What generated screens call. */

int32_t g_qelFlowLvlgMeterTickIndex;

void *getFlowState(void *parent, int index) {
    return parent ? findWidgetInstance(*(FlowState *)parent, (unsigned)index) : findInstance(index);
}

void deletePageFlowState(int flow) { leavePage(flow); }

const char *evalTextProperty(void *flow, int component, int property, const char *message) {
    return lendText(answer(flow, component, property, message, AS_TEXT));
}
int32_t evalIntegerProperty(void *flow, int component, int property, const char *message) {
    return answer(flow, component, property, message).getInt();
}
uint32_t evalUnsignedIntegerProperty(void *flow, int component, int property, const char *message) {
    return (uint32_t)evalIntegerProperty(flow, component, property, message);
}
bool evalBooleanProperty(void *flow, int component, int property, const char *message) {
    const Value &value = answer(flow, component, property, message);
    return !isError(value) && isTrue(value);
}
const char *evalStringArrayPropertyAndJoin(void *flow, int component, int property, const char *message, const char *separator) {
    return lendText(answer(flow, component, property, message, separator));
}

void assignIntegerProperty(void *flow, int component, int property, int32_t value, const char *) { assignProperty(flow, component, property, IntegerValue(value)); }
void assignBooleanProperty(void *flow, int component, int property, bool value, const char *) { assignProperty(flow, component, property, BooleanValue(value)); }
void assignStringProperty(void *flow, int component, int property, const char *value, const char *) { assignProperty(flow, component, property, StringValue(value)); }

void flowPropagateValueLVGLEvent(void *flow, int component, int output, lv_event_t *event) { passEvent(flow, component, output, event); }
/**
 * Screens compare it with doubles, which most decimals as a float are a little below or above: 0.7f is less than 0.7. So it is the next float
 * up, and who has arrived at a keyframe's end is never before it.
 */
float getTimelinePosition(void *flow) { return flow && engine.project ? ((FlowState *)flow)->timelinePosition * 1.0000001f : 0; }
