#pragma once
#include "step.h"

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
    for (Connection **place = &connections; Connection *const connection = *place;) {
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
    changeCount++;
}

inline bool run_MQTT_INIT(const Step &step) {
    static int32_t lastId;
    static const char *const MISTAKES[] = {"invalid Protocol property", "invalid Host property", "invalid Port property"};
    dropConnections(false);
    const Value record = makeRecord(CONNECTION_FIELD_NAMES, CONNECTION_FIELDS);
    if (!isGood(record)) return false;
    // The password is no field, but the next property.
    Value password;
    for (unsigned i = 0; i <= CONNECTION_USER_NAME + 1; i++) {
        Value &field = i > CONNECTION_USER_NAME ? password : fieldOf(record, i);
        if (!step.read(i + 1, field)) return false;
        if (i < CONNECTION_USER_NAME && !(i == CONNECTION_PORT ? isNumber(field) : isText(field))) return fail(MISTAKES[i]);
        if (i >= CONNECTION_USER_NAME && !isGood(field = toShownText(field))) return false;
    }
    fieldOf(record, CONNECTION_IS_CONNECTED) = makeBoolean(false);
    fieldOf(record, CONNECTION_ID) = makeInteger(++lastId);
    const Value value = makeJson(record);
    Connection *const connection = isError(value) ? nullptr : (Connection *)allocate(sizeof(Connection));
    if (!connection) return failForMemory();
    const auto text = [&](unsigned field) { return fieldOf(record, field).getString(); };
    connection->client = qel_mqtt_init(text(CONNECTION_PROTOCOL), text(CONNECTION_HOST), fieldOf(record, CONNECTION_PORT).getInt(), text(CONNECTION_USER_NAME), password.getString());
    if (!connection->client) {
        deallocate(connection);
        return fail("There is no MQTT client for this connection");
    }
    push(&connection->value, Value(value));
    connection->next = connections;
    connections = connection;
    return assign(Target(step.state, step.words(0)), step.record, value) && step.goOn();
}

/** Answers 0 when the property is no connection. */
Connection *readConnection(const Step &step) {
    Value value;
    if (!step.read(0, value)) return nullptr;
    for (Connection *connection = connections; connection; connection = connection->next)
        if (areSame(connection->value, value)) return connection;
    fail("invalid Connection property");
    return nullptr;
}

/** Nothing waits for the broker: events tell what comes of it. */
bool ask(const Step &step, unsigned textCount, void (*request)(Connection &connection, const char *topic, const char *payload)) {
    static const char *const MISTAKES[] = {"invalid Topic property", "invalid Payload property"};
    Connection *const connection = readConnection(step);
    if (!connection) return false;
    Value texts[2];
    for (unsigned i = 0; i < textCount; i++) {
        if (!step.read(i + 1, texts[i])) return false;
        if (!isText(texts[i])) return fail(MISTAKES[i]);
    }
    request(*connection, texts[0].getString(), texts[1].getString());
    return step.goOn();
}

inline bool run_MQTT_CONNECT(const Step &step) {
    return ask(step, 0, [](Connection &connection, const char *, const char *) { qel_mqtt_connect(connection.client); });
}
inline bool run_MQTT_DISCONNECT(const Step &step) {
    return ask(step, 0, [](Connection &connection, const char *, const char *) {
        noteConnected(connection, false);
        qel_mqtt_disconnect(connection.client);
    });
}
inline bool run_MQTT_SUBSCRIBE(const Step &step) {
    return ask(step, 1, [](Connection &connection, const char *topic, const char *) { qel_mqtt_subscribe(connection.client, topic); });
}
inline bool run_MQTT_UNSUBSCRIBE(const Step &step) {
    return ask(step, 1, [](Connection &connection, const char *topic, const char *) { qel_mqtt_unsubscribe(connection.client, topic); });
}
inline bool run_MQTT_PUBLISH(const Step &step) {
    return ask(step, 2, [](Connection &connection, const char *topic, const char *payload) { qel_mqtt_publish(connection.client, topic, payload); });
}

/** Goes on until the run ends: a connection that was lost may come back. So a call in which it stands has no end. */
inline bool run_MQTT_EVENT(const Step &step) {
    const Connection *const connection = readConnection(step);
    if (!connection) return false;
    for (const KeptState *kept = step.state.kept; kept; kept = kept->next)
        if (kept->component == step.number && areSame(kept->value, connection->value)) return step.goOn();
    if (!step.keepAnother(connection->value)) return false;
    step.state.activity++;
    return step.goOn();
}
