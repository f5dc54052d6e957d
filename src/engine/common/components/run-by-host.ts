/*
 * Registers the MQTT components and those for the keyboard, the keypad and the message box, so
 * that the host carries them out. The table pairs a type number with the short name from which the
 * host's name is made.
 */
import {
    COMPONENT_TYPE_MQTT_CONNECT,
    COMPONENT_TYPE_MQTT_DISCONNECT,
    COMPONENT_TYPE_MQTT_EVENT,
    COMPONENT_TYPE_MQTT_INIT,
    COMPONENT_TYPE_MQTT_PUBLISH,
    COMPONENT_TYPE_MQTT_SUBSCRIBE,
    COMPONENT_TYPE_MQTT_UNSUBSCRIBE,
    COMPONENT_TYPE_SHOW_KEYBOARD_ACTION,
    COMPONENT_TYPE_SHOW_KEYPAD_ACTION,
    COMPONENT_TYPE_SHOW_MESSAGE_BOX_ACTION
} from '../../../flow/common/component-type-ids.ts';
import { registerComponent } from './registry.ts';

/* Devices do these themselves, so they have numbers; here the host has the network and the user. */
const NAMES: [type: number, name: string][] = [
    [COMPONENT_TYPE_MQTT_INIT, 'MQTTInit'],
    [COMPONENT_TYPE_MQTT_CONNECT, 'MQTTConnect'],
    [COMPONENT_TYPE_MQTT_DISCONNECT, 'MQTTDisconnect'],
    [COMPONENT_TYPE_MQTT_EVENT, 'MQTTEvent'],
    [COMPONENT_TYPE_MQTT_SUBSCRIBE, 'MQTTSubscribe'],
    [COMPONENT_TYPE_MQTT_UNSUBSCRIBE, 'MQTTUnsubscribe'],
    [COMPONENT_TYPE_MQTT_PUBLISH, 'MQTTPublish'],
    [COMPONENT_TYPE_SHOW_KEYBOARD_ACTION, 'ShowKeyboard'],
    [COMPONENT_TYPE_SHOW_KEYPAD_ACTION, 'ShowKeypad'],
    [COMPONENT_TYPE_SHOW_MESSAGE_BOX_ACTION, 'ShowMessageBox']
];

// "ShowKeypad" reaches the host as "ShowKeypadActionComponent". Nothing is sent on from here: the
// host gets state and component and has to see to the sequence itself.
for (const [type, name] of NAMES) registerComponent(type, (engine, component) => state => engine.host.executeComponent(state, component, `${name}ActionComponent`));
