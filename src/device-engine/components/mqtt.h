#pragma once
#include "../run/flows.h"

/*
 * Connections to MQTT brokers. The program brings the client: the functions qel_mqtt_… of the header. What calls them is inline here, so
 * that programs without MQTT needn't have them: without optimization compilers keep every other function.
 */

struct Connection {
    Connection *next;
    void *client;
    /** What flows hold: a record of the fields below. */
    Value value;
};

enum ConnectionField { CONNECTION_PROTOCOL, CONNECTION_HOST, CONNECTION_PORT, CONNECTION_USER_NAME, CONNECTION_IS_CONNECTED, CONNECTION_ID, CONNECTION_FIELDS };
static const char *const CONNECTION_FIELD_NAMES[] = {"protocol", "host", "port", "userName", "isConnected", "id"};

/** Ends the connections that no flow knows any more, or all. */
inline void dropConnections(bool all) {
    for (Connection **place = &engine.connections; Connection *const connection = *place;) {
        if (!all && blockOf<ArrayBlock>(connection->value)->references > 1) {
            place = &connection->next;
            continue;
        }
        *place = connection->next;
        qel_mqtt_deinit(connection->client);
        connection->value.~Value();
        deallocate(connection);
    }
}

void noteConnected(Connection &connection, bool isConnected) {
    fieldOf(contentOf(connection.value), CONNECTION_IS_CONNECTED) = makeBoolean(isConnected);
    engine.changeCount++;
}

bool failAtProperty(const char *name) { return fail(makeError("invalid % property", toTextView(name))); }

const char PORT[] = "Port";

/** A property must be a text, or a number if it is the port. One without a name can be anything. */
bool readProperty(Step &step, unsigned property, const char *name, Value &value) {
    if (!step.readProperty(property)) return false;
    value = step.value;
    if (!name) return isGood(value = toShownText(value));
    return (name == PORT ? isNumber(value) : isText(value)) || failAtProperty(name);
}

inline bool run_MQTT_INIT(Step &step) {
    static const char *const PROPERTIES[] = {"Protocol", "Host", PORT, nullptr, nullptr};
    dropConnections(false);
    const Value record = makeRecord(CONNECTION_FIELD_NAMES, CONNECTION_FIELDS);
    if (!isGood(record)) return false;
    // The last one is the password, which no flow sees: another field takes its place below.
    const unsigned passwordField = CONNECTION_USER_NAME + 1;
    for (unsigned i = 0; i <= passwordField; i++)
        if (!readProperty(step, i + 1, PROPERTIES[i], fieldOf(record, i))) return false;
    const Value value = makeJson(record);
    Connection *const connection = isError(value) ? nullptr : (Connection *)allocate(sizeof(Connection));
    if (!connection) return failForMemory();
    const auto text = [&](unsigned field) { return fieldOf(record, field).getString(); };
    connection->client = qel_mqtt_init(text(CONNECTION_PROTOCOL), text(CONNECTION_HOST), fieldOf(record, CONNECTION_PORT).getInt(), text(CONNECTION_USER_NAME), text(passwordField));
    if (!connection->client) {
        deallocate(connection);
        return fail("There is no MQTT client for this connection");
    }
    fieldOf(record, CONNECTION_IS_CONNECTED) = makeBoolean(false);
    fieldOf(record, CONNECTION_ID) = makeInteger(++engine.lastConnectionId);
    push(&connection->value, value);
    connection->next = engine.connections;
    engine.connections = connection;
    return assign(step.state, step.words(0), step.record, value);
}

/** Answers 0 when the property is no connection. */
Connection *readConnection(Step &step) {
    if (!step.readProperty(0)) return nullptr;
    for (Connection *connection = engine.connections; connection; connection = connection->next)
        if (areSame(connection->value, step.value)) return connection;
    failAtProperty("Connection");
    return nullptr;
}

/** What the program's client is asked to do, with so many texts. Nothing waits for the broker: events tell what comes of it. */
bool ask(Step &step, unsigned textCount, void (*request)(void *client, const char *topic, const char *payload)) {
    static const char *const PROPERTIES[] = {"Topic", "Payload"};
    Connection *const connection = readConnection(step);
    if (!connection) return false;
    Value texts[2];
    for (unsigned i = 0; i < textCount; i++)
        if (!readProperty(step, i + 1, PROPERTIES[i], texts[i])) return false;
    request(connection->client, texts[0].getString(), texts[1].getString());
    return true;
}

inline bool run_MQTT_CONNECT(Step &step) {
    return ask(step, 0, [](void *client, const char *, const char *) { qel_mqtt_connect(client); });
}
inline bool run_MQTT_DISCONNECT(Step &step) {
    Connection *const connection = readConnection(step);
    if (!connection) return false;
    noteConnected(*connection, false);
    qel_mqtt_disconnect(connection->client);
    return true;
}
inline bool run_MQTT_SUBSCRIBE(Step &step) {
    return ask(step, 1, [](void *client, const char *topic, const char *) { qel_mqtt_subscribe(client, topic); });
}
inline bool run_MQTT_UNSUBSCRIBE(Step &step) {
    return ask(step, 1, [](void *client, const char *topic, const char *) { qel_mqtt_unsubscribe(client, topic); });
}
inline bool run_MQTT_PUBLISH(Step &step) { return ask(step, 2, qel_mqtt_publish); }

/** Goes on until the run ends: a connection that was lost may come back. So a call in which it stands has no end. */
inline bool run_MQTT_EVENT(Step &step) {
    const Connection *const connection = readConnection(step);
    if (!connection) return false;
    for (const Step *kept = engine.steps[KEPT].first; kept; kept = kept->next)
        if (&kept->state == &step.state && kept->number == step.number && blockOf<ArrayBlock>(kept->value) == blockOf<ArrayBlock>(connection->value)) return true;
    if (!step.keepAnother(connection->value)) return false;
    step.state.activity++;
    return true;
}
