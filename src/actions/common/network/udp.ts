import { registerSystemStructure } from '../../../flow/common/types/system-structures.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { type ComponentInput, type ComponentOutput, dataOutput, sequenceInput, sequenceOutput } from '../../../pages/common/components/connectors.ts';
import { makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { type ComponentExecution, registerExecution } from '../../../pages/common/running/component-execution.ts';
import type { ByteStream } from '../../../platform/common/messages/stream.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { mainProcess } from '../outside/main-process.ts';
import { readOptional, readPort, readText } from '../outside/read-values.ts';
import { runLater } from '../outside/run-later.ts';
import { StepActionComponent } from '../step-action-component.ts';
import { decodeDatagram, type UdpOptions, udpService } from './udp-service.ts';

registerSystemStructure({
    name: '$UDPMessage',
    fields: [
        { name: 'payload', type: 'blob' },
        { name: 'address', type: 'string' },
        { name: 'port', type: 'integer' }
    ]
});

const look = { icon: 'material:podcasts', componentPaletteGroupName: 'Network', componentHeaderColor: '#cca3ba' } as const;
const IP_VERSIONS = [
    { id: 'udp4', label: 'IPv4' },
    { id: 'udp6', label: 'IPv6' }
];
const isOptional = () => true;

function choice<Name extends string>(name: Name, enumItems: { id: string; label: string }[], displayName?: string) {
    return { name, displayName, type: PropertyType.Enum, enumItems, enumDisallowUndefined: true, propertyGridGroup: 'specific' };
}

const labelOf = (id: string) => IP_VERSIONS.find(version => version.id === id)?.label ?? '';

/** Gives out the messages that come to a port. */
export class UDPInActionComponent extends StepActionComponent {
    declare multicast: 'udp' | 'multicast';
    declare group: string;
    declare iface: string;
    declare port: string;
    declare ipv: string;

    override getInputs(): ComponentInput[] {
        return [sequenceInput];
    }

    override getOutputs(): ComponentOutput[] {
        return [sequenceOutput, dataOutput('message', 'struct:$UDPMessage')];
    }

    override getBody(): string {
        const { multicast, group = '', iface, port = '', ipv } = this;
        const source = multicast === 'multicast' ? [`Listen for Multicast messages`, `In group: ${group}`, ...(iface ? [`On local interface: ${iface}`] : [])] : ['Listen for UDP messages'];
        return [...source, `On port: ${port}`, `Using: ${labelOf(ipv)}`].join('\n');
    }

    override buildFlowComponentSpecific(_assets: BuildAssets, writer: ImageWriter): void {
        writer.writeUint8(this.multicast === 'multicast' ? 1 : 0);
        writer.writeUint8(this.ipv === 'udp6' ? 1 : 0);
    }

    static override classInfo: ClassInfo<UDPInActionComponent> = makeDerivedClassInfo(StepActionComponent.classInfo, {
        ...look,
        properties: [
            choice('multicast', [{ id: 'udp', label: 'UDP messages' }, { id: 'multicast', label: 'Multicast messages' }], 'Listen for'),
            makeExpressionProperty({ name: 'group', propertyGridGroup: 'specific', disabled: ({ multicast }) => multicast !== 'multicast' }, 'string'),
            makeExpressionProperty(
                { name: 'iface', displayName: 'Local interface', propertyGridGroup: 'specific', isOptional, disabled: ({ multicast }) => multicast !== 'multicast' },
                'string'
            ),
            makeExpressionProperty({ name: 'port', displayName: 'On port', propertyGridGroup: 'specific' }, 'integer'),
            choice('ipv', IP_VERSIONS, 'Using')
        ],
        defaultValue: { multicast: 'udp', group: '', iface: '', port: '', ipv: 'udp4' },
        label: () => 'UDP In',
        componentPaletteLabel: 'UDP In'
    });
}
registerClass('UDPInActionComponent', UDPInActionComponent);

function readGroup(context: ComponentExecution): Pick<UdpOptions, 'group' | 'iface'> {
    const group = readText(context, 'group', 'invalid Group property');
    const iface = readOptional<string>(context, 'iface', readText, 'invalid Local interface property');
    return { group, ...(iface && { iface }) };
}

registerExecution(UDPInActionComponent, context => {
    const group = context.getUint8Param(0) === 1 ? readGroup(context) : {};
    const port = readPort(context, 'port', 'invalid Port property');
    const isIPv6 = context.getUint8Param(1) === 1;
    runLater(context, async later => {
        const stream = mainProcess().openStream();
        const release = later.own(() => stream.end());
        try {
            await mainProcess().client(udpService).open({ isIPv6, port, ...group }, stream.id);
            later.propagateValueThroughSeqout();
            for await (const datagram of stream) await later.passOn('message', decodeDatagram(datagram));
        } finally {
            release();
        }
    });
});

const MODES = ['udp', 'multicast', 'broadcast'] as const;
const MODE_MULTICAST = 1;
const MODE_BROADCAST = 2;
const OUTPORT_TYPE_RANDOM = 1;
const MESSAGE_KINDS = [
    { id: 'udp', label: 'UDP message' },
    { id: 'broadcast', label: 'Broadcast message' },
    { id: 'multicast', label: 'Multicast message' }
];
const PORT_KINDS = [
    { id: 'random', label: 'Random local port' },
    { id: 'fixed', label: 'Fixed local port' }
];

/** Sends a text as one message. */
export class UDPOutActionComponent extends StepActionComponent {
    declare multicast: (typeof MODES)[number];
    declare port: string;
    declare address: string;
    declare group: string;
    declare iface: string;
    declare ipv: string;
    declare outportType: 'random' | 'fixed';
    declare outport: string;
    declare payload: string;

    override getBody(): string {
        const { multicast, port = '', address = '', group = '', iface, ipv, outportType, outport = '', payload = '' } = this;
        const receiver = multicast === 'multicast' ? [`To group: ${group}`, ...(iface ? [`On local interface: ${iface}`] : [])] : [`To address: ${address}`];
        return [
            `Send a ${MESSAGE_KINDS.find(({ id }) => id === multicast)?.label ?? ''}: ${payload}`,
            ...receiver,
            `On port: ${port}`,
            `Using: ${labelOf(ipv)}`,
            `Bind to ${outportType === 'fixed' ? `fixed local port: ${outport}` : 'random local port'}`
        ].join('\n');
    }

    override buildFlowComponentSpecific(_assets: BuildAssets, writer: ImageWriter): void {
        writer.writeUint8(Math.max(MODES.indexOf(this.multicast), 0));
        writer.writeUint8(this.ipv === 'udp6' ? 1 : 0);
        writer.writeUint8(this.outportType === 'fixed' ? 0 : OUTPORT_TYPE_RANDOM);
    }

    static override classInfo: ClassInfo<UDPOutActionComponent> = makeDerivedClassInfo(StepActionComponent.classInfo, {
        ...look,
        properties: [
            choice('multicast', MESSAGE_KINDS, 'Send a'),
            makeExpressionProperty({ name: 'port', displayName: 'To port', propertyGridGroup: 'specific' }, 'integer'),
            makeExpressionProperty({ name: 'address', propertyGridGroup: 'specific', isOptional: ({ multicast }) => multicast === 'multicast' }, 'string'),
            makeExpressionProperty({ name: 'group', propertyGridGroup: 'specific', disabled: ({ multicast }) => multicast !== 'multicast' }, 'string'),
            makeExpressionProperty(
                { name: 'iface', displayName: 'Local interface', propertyGridGroup: 'specific', isOptional, disabled: ({ multicast }) => multicast !== 'multicast' },
                'string'
            ),
            choice('ipv', IP_VERSIONS),
            choice('outportType', PORT_KINDS, 'Bind to'),
            makeExpressionProperty({ name: 'outport', propertyGridGroup: 'specific', disabled: ({ outportType }) => outportType !== 'fixed' }, 'integer'),
            makeExpressionProperty({ name: 'payload', propertyGridGroup: 'specific' }, 'string')
        ],
        icon: 'material:send',
        defaultValue: { multicast: 'udp', port: '', address: '', group: '', iface: '', ipv: 'udp4', outportType: 'random', outport: '' },
        label: () => 'UDP Out',
        componentPaletteLabel: 'UDP Out'
    });
}
registerClass('UDPOutActionComponent', UDPOutActionComponent);

/** The sockets from which each run sends. Messages to the same port come from the same socket, so that they can be answered. */
const senders = new WeakMap<ProjectStore, Map<string, Promise<ByteStream>>>();

function openSender(context: ComponentExecution, options: UdpOptions): Promise<ByteStream> {
    let ofRun = senders.get(context.projectStore);
    if (!ofRun) senders.set(context.projectStore, (ofRun = new Map()));
    const key = JSON.stringify(options);
    const known = ofRun.get(key);
    if (known) return known;
    const stream = mainProcess().openStream();
    const forget = () => ofRun.delete(key);
    context.own(() => {
        forget();
        stream.end();
    });
    const sender = mainProcess()
        .client(udpService)
        .open(options, stream.id)
        .then(() => {
            void dropAll(stream).then(forget);
            return stream;
        });
    sender.catch(forget);
    ofRun.set(key, sender);
    return sender;
}

/** Who only sends has no use for what comes. */
async function dropAll(stream: ByteStream): Promise<void> {
    try {
        for await (const _ of stream);
    } catch {
        // The next message tells of it.
    }
}

registerExecution(UDPOutActionComponent, context => {
    const mode = context.getUint8Param(0);
    const group = mode === MODE_MULTICAST ? readGroup(context) : {};
    const address = group.group ?? readText(context, 'address', 'invalid Address property');
    const port = readPort(context, 'port', 'invalid Port property');
    const isIPv6 = context.getUint8Param(1) === 1;
    const isRandom = context.getUint8Param(2) === OUTPORT_TYPE_RANDOM;
    const localPort = isRandom ? 0 : readPort(context, 'outport', 'invalid Outport property');
    const payload = new TextEncoder().encode(readText(context, 'payload', 'invalid Payload property'));
    const options = { isIPv6, ...(localPort ? { port: localPort } : { sharedPort: port }), ...group, ...(mode === MODE_BROADCAST && { isBroadcast: true }) };
    runLater(context, async later => {
        const { id } = await openSender(later, options);
        await mainProcess().client(udpService).send(id, payload, port, address);
        later.propagateValueThroughSeqout();
    });
});
