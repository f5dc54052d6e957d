/*
 * Puts MQTT into flows as a family of action components: the classes describe them to the editor
 * and the build, and the registrations after them say what they do when a flow runs. The init
 * action makes an MQTTConnection and assigns it through its connection property; the other actions
 * evaluate theirs to get that object back and call it. The event action listens on it and hands
 * each report to an event's action or to the output named after the event. A listener hears only
 * what is told after it was added, so the event action has to run before connecting if nothing is
 * to be missed.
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
import { evalConstantExpression } from '../../../flow/common/expression/expression.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import type { ComponentOutput } from '../../../pages/common/components/connectors.ts';
import { makeAssignableExpressionProperty, makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { type ComponentExecution, registerExecution } from '../../../pages/common/running/component-execution.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { QelObjectClass } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { isDashboardProject } from '../../../project/common/project/project-types.ts';
import { callEventAction, ConnectionEventHandler, describeHandler, getEventOutputs, writeEventActions } from '../connections/connection-event-handler.ts';
import { isNotForLiteProjects } from '../lite-projects.ts';
import { readNumber, readText } from '../outside/read-values.ts';
import { runLater } from '../outside/run-later.ts';
import { StepActionComponent } from '../step-action-component.ts';
import { MQTT_EVENTS, MQTTConnection } from './mqtt-connection.ts';

/**
 * The init action spreads this itself and the others get it through ConnectionActionComponent, so
 * the whole group changes together.
 */
const look = {
    icon: 'material:rss_feed',
    componentPaletteGroupName: 'MQTT',
    componentHeaderColor: '#B1A6CE',
    enabledInComponentPalette: isNotForLiteProjects
} as const;

/**
 * The type parameter keeps the literal name, such as 'topic', in the type of the result instead of
 * widening it to string.
 */
const specific = <Name extends string>(name: Name) => ({ name, propertyGridGroup: 'specific' });
const text = <Name extends string>(name: Name) => makeExpressionProperty(specific(name), 'string');
const optionalText = <Name extends string>(name: Name) => makeExpressionProperty({ ...specific(name), isOptional: () => true }, 'string');

/** Says how to reach a broker. */
export class MQTTInitActionComponent extends StepActionComponent {
    /**
     * With declare no field is emitted. A plain field could be set to undefined once the base
     * constructor has returned, and so wipe out a value that was put there before.
     */
    declare connection: string;
    declare protocol: string;
    declare host: string;
    declare port: string;
    declare userName: string;
    declare password: string;

    /** As far as it's known before anything runs. Devices speak one protocol. */
    private get url(): string | undefined {
        const { host, port } = this;
        // Outside dashboard projects the protocol property isn't looked at. In a dashboard, a
        // protocol that can't be evaluated leaves the whole URL undefined, and with it the body.
        const protocol = isDashboardProject(this) ? this.evalConstant(this.protocol) : 'mqtt';
        return protocol && host && port ? `${String(protocol)}://${String(this.evalConstant(host))}:${String(this.evalConstant(port))}` : undefined;
    }

    /**
     * Properties hold expressions, so a literal host is stored with its quotes and has to be
     * evaluated to be shown without them. A failing evaluation gives undefined here instead of
     * throwing out of getBody.
     */
    private evalConstant(expression: string): unknown {
        try {
            return evalConstantExpression(getProject(this), expression).value;
        } catch {
            return undefined;
        }
    }

    override getBody(): string | undefined {
        // While the connection or the URL is missing, that missing value itself is the result, not
        // a text with a gap in it.
        const { connection, url } = this;
        return connection && url && `${connection}: ${url}`;
    }

    /**
     * The connection is assignable because this action writes to it, while the other components
     * only read theirs. The defaults are expressions as well: the inner quotes make the protocol a
     * string, and 1883 without them is an integer.
     */
    static override classInfo: ClassInfo<MQTTInitActionComponent> = makeDerivedClassInfo(StepActionComponent.classInfo, {
        ...look,
        flowComponentId: COMPONENT_TYPE_MQTT_INIT,
        properties: [
            makeAssignableExpressionProperty(specific('connection'), 'object:MQTTConnection'),
            { ...text('protocol'), formText: '"mqtt" or "mqtts"' },
            text('host'),
            makeExpressionProperty(specific('port'), 'integer'),
            optionalText('userName'),
            optionalText('password')
        ],
        defaultValue: { protocol: '"mqtt"', port: '1883', userName: '""', password: '""' }
    });
}
registerClass('MQTTInitActionComponent', MQTTInitActionComponent);

/** What works with a connection that is there. */
abstract class ConnectionActionComponent extends StepActionComponent {
    declare connection: string;

    override getBody(): string | undefined {
        return this.connection;
    }

    /**
     * The concrete actions derive their class info from this one, so they need to add only their
     * component id and their own properties.
     */
    static override classInfo: ClassInfo<ConnectionActionComponent> = makeDerivedClassInfo(StepActionComponent.classInfo, {
        ...look,
        properties: [makeExpressionProperty(specific('connection'), 'object:MQTTConnection')]
    });
}

export class MQTTEventHandler extends ConnectionEventHandler {
    static override classInfo: ClassInfo<MQTTEventHandler> = describeHandler(MQTT_EVENTS, () => MQTTEventHandler);
}
registerClass('MQTTEventHandler', MQTTEventHandler);

/** Gives out what happens to a connection. */
export class MQTTEventActionComponent extends ConnectionActionComponent {
    declare eventHandlers: MQTTEventHandler[];

    override getOutputs(): ComponentOutput[] {
        // The outputs of the events go right behind the first output of the base class, which is
        // taken to exist; the remaining ones follow in their old order.
        const [sequence, ...others] = super.getOutputs();
        return [sequence!, ...getEventOutputs(this.eventHandlers, MQTT_EVENTS), ...others];
    }

    /** For each event the number of its output, then the actions. */
    override buildFlowComponentSpecific(assets: BuildAssets, writer: ImageWriter): void {
        const names = new Set(this.buildOutputs.map(({ name }) => name));
        // An event without a built output still gets an entry, -1, so that those after it keep
        // their places. Eight events at two bytes each make 16 bytes, which is what ACTIONS counts
        // on when the flow runs: message, at index 7, takes bytes 14 and 15, and the actions begin
        // at 16.
        for (const { id } of MQTT_EVENTS) writer.writeInt16(names.has(id) ? assets.getComponentOutputIndex(this, id) : -1);
        writeEventActions(this, MQTT_EVENTS, assets, writer);
    }

    static override classInfo: ClassInfo<MQTTEventActionComponent> = makeDerivedClassInfo(ConnectionActionComponent.classInfo, {
        flowComponentId: COMPONENT_TYPE_MQTT_EVENT,
        properties: [
            { name: 'eventHandlers', type: PropertyType.Array, typeClass: MQTTEventHandler, propertyGridGroup: 'specific', partOfNavigation: false, enumerable: false, defaultValue: [] }
        ]
    });
}
registerClass('MQTTEventActionComponent', MQTTEventActionComponent);

export class MQTTConnectActionComponent extends ConnectionActionComponent {
    static override classInfo: ClassInfo<MQTTConnectActionComponent> = makeDerivedClassInfo(ConnectionActionComponent.classInfo, {
        flowComponentId: COMPONENT_TYPE_MQTT_CONNECT
    });
}
registerClass('MQTTConnectActionComponent', MQTTConnectActionComponent);

export class MQTTDisconnectActionComponent extends ConnectionActionComponent {
    static override classInfo: ClassInfo<MQTTDisconnectActionComponent> = makeDerivedClassInfo(ConnectionActionComponent.classInfo, {
        flowComponentId: COMPONENT_TYPE_MQTT_DISCONNECT
    });
}
registerClass('MQTTDisconnectActionComponent', MQTTDisconnectActionComponent);

abstract class TopicActionComponent extends ConnectionActionComponent {
    declare topic: string;

    override getBody(): string | undefined {
        const { connection, topic } = this;
        return connection && topic && `${connection}: ${topic}`;
    }

    static override classInfo: ClassInfo<TopicActionComponent> = makeDerivedClassInfo(ConnectionActionComponent.classInfo, { properties: [text('topic')] });
}

export class MQTTSubscribeActionComponent extends TopicActionComponent {
    static override classInfo: ClassInfo<MQTTSubscribeActionComponent> = makeDerivedClassInfo(TopicActionComponent.classInfo, {
        flowComponentId: COMPONENT_TYPE_MQTT_SUBSCRIBE
    });
}
registerClass('MQTTSubscribeActionComponent', MQTTSubscribeActionComponent);

export class MQTTUnsubscribeActionComponent extends TopicActionComponent {
    static override classInfo: ClassInfo<MQTTUnsubscribeActionComponent> = makeDerivedClassInfo(TopicActionComponent.classInfo, {
        flowComponentId: COMPONENT_TYPE_MQTT_UNSUBSCRIBE
    });
}
registerClass('MQTTUnsubscribeActionComponent', MQTTUnsubscribeActionComponent);

export class MQTTPublishActionComponent extends TopicActionComponent {
    declare payload: string;

    /**
     * Gives the full text only when all three are filled in. They appear as the expressions that
     * were typed, not as their values.
     */
    override getBody(): string | undefined {
        const { connection, topic, payload } = this;
        return connection && topic && payload && `${connection}: ${topic}, ${payload}`;
    }

    static override classInfo: ClassInfo<MQTTPublishActionComponent> = makeDerivedClassInfo(TopicActionComponent.classInfo, {
        flowComponentId: COMPONENT_TYPE_MQTT_PUBLISH,
        properties: [text('payload')]
    });
}
registerClass('MQTTPublishActionComponent', MQTTPublishActionComponent);

registerExecution(MQTTInitActionComponent, context => {
    // A property that evaluates to null or undefined becomes an empty text, so the connection gets
    // strings for both optional properties.
    const optional = (name: string) => String(context.evalProperty(name) ?? '');
    const address = {
        protocol: readText(context, 'protocol', 'invalid Protocol property'),
        host: readText(context, 'host', 'invalid Host property'),
        port: readNumber(context, 'port', 'invalid Port property'),
        userName: optional('userName')
    };
    // This only makes the object. Nothing goes to the broker until connect() is called on it.
    const connection = new MQTTConnection(address, optional('password'));
    // Registered before the connection is handed out, so its end is arranged for even if the
    // assignment below throws. For a connection that was never started, disconnect() sends
    // nothing.
    context.own(() => connection.disconnect());
    context.assignProperty('connection', connection);
    context.propagateValueThroughSeqout();
});

function readConnection(context: ComponentExecution): MQTTConnection {
    // The expression may evaluate to something else, null included. Checking the class here lets
    // the callers use the result without looking at it again.
    const connection: unknown = context.evalProperty('connection');
    if (!(connection instanceof MQTTConnection)) throw new Error('invalid Connection property');
    return connection;
}

/** Where the component's data has the actions of the events: behind the outputs. */
const ACTIONS = MQTT_EVENTS.length * 2;

/** In milliseconds: whoever looks at what the flow shows sees how things were so long ago. */
const BEHIND = 2000;
/**
 * The gap between this and BEHIND keeps a delay that hovers around 2000 from being logged over and
 * over.
 */
const CAUGHT_UP = 500;

/** Says that a flow gets more messages than it can take, and again only when it had caught up. */
function watchDelay(context: ComponentExecution): (time: number) => void {
    // Messages with delays of 2500, 1500, 2100, 400 and 2300 log twice. The first logs "3 seconds
    // old" and sets the flag; 1500 and 2100 are above 500 and keep it set, so 2100 stays silent;
    // 400 clears it, and 2300 logs again.
    let isBehind = false;
    return time => {
        const delay = Date.now() - time;
        if (delay > BEHIND && !isBehind) context.logInfo(`More messages come than the flow can take: this one is ${Math.round(delay / 1000)} seconds old`);
        isBehind = delay > (isBehind ? CAUGHT_UP : BEHIND);
    };
}

/** Goes on until the run ends: a connection that was lost may come back. */
registerExecution(MQTTEventActionComponent, context => {
    // Read before runLater, so that a wrong connection fails the action itself and nothing starts
    // to listen.
    const connection = readConnection(context);
    runLater(context, later =>
        new Promise(resolve => {
            const noteDelay = watchDelay(later);
            // The key names this component in this flow state. When the action runs there a second
            // time, its new listener replaces the first, so an event isn't handed out twice.
            const stop = connection.listen(`${later.flowStateIndex}/${later.getComponentIndex()}`, async (event, data, time) => {
                // The age is taken when the message gets its turn, so it includes the time spent
                // waiting for the reports before it. Reports without a time don't count.
                if (time !== undefined) noteDelay(time);
                // The output is used only if callEventAction hasn't dealt with the event. Both
                // calls are awaited because the connection holds the next report back until this
                // listener is done.
                if (await callEventAction(later, ACTIONS, MQTT_EVENTS, event, data ?? null)) return;
                if (later.isOutputUsed(event)) await later.passOn(event, data ?? null);
            });
            // Nothing else resolves the promise, so the listening lasts until the callbacks owned
            // by later are called. If a newer listener has taken over the key, stop() leaves that
            // one in place.
            later.own(() => {
                stop();
                resolve();
            });
        })
    );
    // The sequence goes on without waiting for the promise above, so an action that connects can
    // follow this one.
    context.propagateValueThroughSeqout();
});

/** Nothing waits for the broker: what comes of it is told by events. */
function registerStep(componentClass: QelObjectClass<ConnectionActionComponent>, run: (connection: MQTTConnection, context: ComponentExecution) => void): void {
    registerExecution(componentClass as never, context => {
        // A wrong connection or topic throws here, and the sequence doesn't go on. A request that
        // fails later comes back as an error event instead.
        run(readConnection(context), context);
        context.propagateValueThroughSeqout();
    });
}

const topicOf = (context: ComponentExecution) => readText(context, 'topic', 'invalid Topic property');

registerStep(MQTTConnectActionComponent, connection => connection.connect());
registerStep(MQTTDisconnectActionComponent, connection => connection.disconnect());
// The topic is evaluated when the step runs, not when the request goes out. If the connection is
// still opening, a later change to a variable in the expression makes no difference.
registerStep(MQTTSubscribeActionComponent, (connection, context) => connection.subscribe(topicOf(context)));
registerStep(MQTTUnsubscribeActionComponent, (connection, context) => connection.unsubscribe(topicOf(context)));
// Topic and payload are both read before publish() is called, so if either is invalid nothing is
// queued.
registerStep(MQTTPublishActionComponent, (connection, context) =>
    connection.publish(topicOf(context), readText(context, 'payload', 'invalid Payload property'))
);
