/*
 * Registers the seven MQTT component types so that the host carries them out. Nothing is read from
 * the component beforehand; state and component are handed over as they are.
 */
import {
    COMPONENT_TYPE_MQTT_CONNECT,
    COMPONENT_TYPE_MQTT_DISCONNECT,
    COMPONENT_TYPE_MQTT_EVENT,
    COMPONENT_TYPE_MQTT_INIT,
    COMPONENT_TYPE_MQTT_PUBLISH,
    COMPONENT_TYPE_MQTT_SUBSCRIBE,
    COMPONENT_TYPE_MQTT_UNSUBSCRIBE
} from '../../../flow/common/component-type-ids.ts';
import { registerComponent } from './registry.ts';

/* Devices do these themselves, so they have numbers; here the host has the network. */
const NAMES: [type: number, name: string][] = [
    [COMPONENT_TYPE_MQTT_INIT, 'MQTTInit'],
    [COMPONENT_TYPE_MQTT_CONNECT, 'MQTTConnect'],
    [COMPONENT_TYPE_MQTT_DISCONNECT, 'MQTTDisconnect'],
    [COMPONENT_TYPE_MQTT_EVENT, 'MQTTEvent'],
    [COMPONENT_TYPE_MQTT_SUBSCRIBE, 'MQTTSubscribe'],
    [COMPONENT_TYPE_MQTT_UNSUBSCRIBE, 'MQTTUnsubscribe'],
    [COMPONENT_TYPE_MQTT_PUBLISH, 'MQTTPublish']
];

// The host is given a full name such as "MQTTConnectActionComponent". No sequence is sent from
// here, so going on is left to executeComponent.
for (const [type, name] of NAMES) registerComponent(type, (engine, component) => state => engine.host.executeComponent(state, component, `${name}ActionComponent`));
