#pragma once
#include "../run/run.h"

/** Events are numbered as in the image; this one comes with a function of its own. */
const int MQTT_MESSAGE = QEL_MQTT_ERROR + 1;
/** Behind the outputs of all events stand the flows of the actions that handle them. */
const unsigned MQTT_EVENT_ACTIONS = (MQTT_MESSAGE + 1) * 2;

/** Gives what happens to a connection to the flows that listen to it. */
void passMqttEvent(void *client, int event, const Value &data) {
    Connection *connection = engine.connections;
    while (connection && connection->client != client) connection = connection->next;
    if (!connection || event < 0 || event > MQTT_MESSAGE) return;
    if (event == QEL_MQTT_CONNECT || event == QEL_MQTT_CLOSE || event == QEL_MQTT_END) noteConnected(*connection, event == QEL_MQTT_CONNECT);
    for (const Step *kept = engine.steps[KEPT].first; kept; kept = kept->next) {
        if (kept->record.uint16(0) != COMPONENT_MQTT_EVENT || blockOf<ArrayBlock>(kept->value) != blockOf<ArrayBlock>(connection->value)) continue;
        const int16_t output = kept->specific().int16((unsigned)event * 2);
        const int32_t action = kept->specific().int32(MQTT_EVENT_ACTIONS + (unsigned)event * 4);
        if (output < 0 && action < 0) continue;
        if (!handOut(kept->state, kept->number, output, action, data)) return;
    }
}

Value makeMqttMessage(Text topic, Text payload) {
    static const char *const NAMES[] = {"topic", "payload"};
    Value message = makeRecord(NAMES, 2);
    if (isError(message)) return message;
    new (FlowMemory{&fieldOf(message, 0)}) Value(copyText(topic));
    new (FlowMemory{&fieldOf(message, 1)}) Value(copyText(payload));
    if (isError(fieldOf(message, 0)) || isError(fieldOf(message, 1))) message = outOfMemory();
    return message;
}
