/** A client that is its own broker: what is published comes back at once if its topic was subscribed to. */
#include <set>

struct TestClient {
    std::string host;
    std::set<std::string> topics;
    bool isConnected;
};
static long clientCount;

extern "C" {
void *qel_mqtt_init(const char *protocol, const char *host, int port, const char *user_name, const char *password) {
    notes.push_back(std::string("mqtt ") + protocol + " " + host + " " + std::to_string(port) + " " + user_name + " " + password);
    if (strcmp(protocol, "mqtt") != 0) return nullptr;
    clientCount++;
    return new TestClient{host, {}, false};
}
void qel_mqtt_deinit(void *client) {
    notes.push_back("mqtt end");
    clientCount--;
    delete (TestClient *)client;
}
void qel_mqtt_connect(void *client) {
    const bool isThere = ((TestClient *)client)->isConnected = ((TestClient *)client)->host != "nobody";
    qel_flow_mqtt_event(client, isThere ? QEL_MQTT_CONNECT : QEL_MQTT_ERROR, "There is no broker");
}
void qel_mqtt_disconnect(void *client) {
    qel_flow_mqtt_event(client, QEL_MQTT_CLOSE, nullptr);
    qel_flow_mqtt_event(client, QEL_MQTT_END, nullptr);
}
void qel_mqtt_subscribe(void *client, const char *topic) { ((TestClient *)client)->topics.insert(topic); }
void qel_mqtt_unsubscribe(void *client, const char *topic) { ((TestClient *)client)->topics.erase(topic); }
void qel_mqtt_publish(void *client, const char *topic, const char *payload) {
    if (((TestClient *)client)->topics.count(topic)) qel_flow_mqtt_message(client, topic, strlen(topic), payload, strlen(payload));
}
}
