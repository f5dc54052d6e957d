/*
 * Renders the form for choosing an interface and its settings, and reports the resulting
 * parameters to its owner. A ConnectionForm holds the field texts; the rows read from it and write
 * back with set, and an autorun passes its computed parameters on. Parameters from the owner enter
 * through load, which ignores those that the form already stands for, so reporting and loading
 * don't chase each other. Lists of serial ports, USB devices and VISA resources come from shared
 * stores, which the rows use for their options and error messages.
 */
import { autorun } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { VALIDATION_MESSAGE_INVALID_VALUE, VALIDATION_MESSAGE_REQUIRED } from '../../../base/common/validators.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { Alert } from '../../../ui/browser/alert/alert.tsx';
import { SelectProperty } from '../../../ui/browser/property/choice-properties.tsx';
import { type InputPropertyProps, NumberInputProperty, TextInputProperty } from '../../../ui/browser/property/input-property.tsx';
import { LabelledRow, PropertyList } from '../../../ui/browser/property/property-list.tsx';
import type { ConnectionParameters, ConnectionType } from '../../common/connection-parameters.ts';
import { usbDevicesChanged } from '../../common/connection-service.ts';
import { ConnectionForm, DELAYS, INTERFACE_NAMES, isInRange, isUsbDevice, PORTS, TIMEOUTS, toNumber, toUsbtmcParameters } from './connection-form.ts';
import { describeSerialPort, describeUsbDevice, serialPorts, usbDevices } from './devices.ts';
import { visaResources } from './visa-resources.ts';

export interface ConnectionPropertiesProps {
    connectionParameters: ConnectionParameters;
    /** Gets what the form shows, at once and after every edit. */
    onConnectionParametersChanged: (parameters: ConnectionParameters) => void;
    /**
     * Read only when the form is made; a later change doesn't alter the types on offer.
     */
    availableConnections: readonly ConnectionType[];
    /**
     * A stored rate that isn't among these is still shown, as Choice adds it.
     */
    serialBaudRates: readonly number[];
}

/** The form in which the user says how an instrument is reached. It never connects by itself. */
export const ConnectionProperties = observer(function ConnectionProperties(props: ConnectionPropertiesProps) {
    const { connectionParameters, availableConnections, serialBaudRates } = props;
    // The initializer runs once, so the edits survive each new render of the owner.
    const [form] = useState(() => new ConnectionForm(connectionParameters, availableConnections, { serialPorts, usbDevices, visaResources }));
    // Lets the autorun below call the newest callback without being restarted when the owner
    // passes another function.
    const latest = useRef(props);
    latest.current = props;
    // New parameters are loaded before the browser paints, so the old values don't flash up. On
    // the first run nothing changes, as the form was made from the same parameters.
    useLayoutEffect(() => form.load(connectionParameters), [connectionParameters]);
    // Runs at once and again whenever something observable that it read has changed, including
    // what the callback itself reads before it returns. The disposer that autorun returns serves
    // as the effect's cleanup, so reporting ends when the form goes away.
    useLayoutEffect(() => autorun(() => latest.current.onConnectionParametersChanged(form.parameters)), [form]);
    // Asked for whichever type is selected, unlike the USB and VISA lists, which their own rows
    // request when they appear.
    useEffect(() => void serialPorts.listOnce(), []);

    // Only the rows of the selected type are mounted, so their effects run only while that type is
    // selected. A simulator has no rows of its own.
    const { type } = form.fields;
    return (
        <PropertyList>
            <SelectProperty name="Interface" value={type} onChange={type => form.set({ type: type as ConnectionType })}>
                {form.types.map(type => (
                    <option key={type} value={type}>
                        {INTERFACE_NAMES[type]}
                    </option>
                ))}
            </SelectProperty>
            {type === 'ethernet' && <EthernetRows form={form} />}
            {type === 'serial' && <SerialRows form={form} baudRates={serialBaudRates} />}
            {type === 'usbtmc' && <UsbRow form={form} />}
            {type === 'visa' && <VisaRow form={form} />}
            <NumberRow name="Timeout (ms)" range={TIMEOUTS} value={form.fields.timeout} onChange={timeout => form.set({ timeout })} />
            <NumberRow
                name="Delay (ms)"
                range={DELAYS}
                value={form.fields.delay}
                onChange={delay => form.set({ delay })}
                formText="Minimum delay between commands."
            />
        </PropertyList>
    );
});

/**
 * Shows a number field with its error. For ports, '0' gives "at least 1", '70000' gives "at most
 * 65535", and an empty text becomes NaN and gets the message for an invalid value.
 */
function NumberRow({ range, ...row }: Omit<InputPropertyProps, 'type' | 'errors'> & { range: typeof PORTS }) {
    const { min, max } = range;
    const value = toNumber(row.value ?? '');
    // Worked out even for a good value, but shown only when isInRange fails. NaN would end up at
    // "at most", which is why it is tested for separately.
    const limit = value < min ? `at least ${min}` : `at most ${max}`;
    const problem = Number.isNaN(value) ? VALIDATION_MESSAGE_INVALID_VALUE : `Please enter ${limit}.`;
    return <NumberInputProperty {...row} min={min} max={max} errors={isInRange(value, range) ? undefined : [problem]} />;
}

const EthernetRows = observer(function EthernetRows({ form }: { form: ConnectionForm }) {
    // Read here rather than passed down, so that this observer renders again when either field
    // changes.
    const { address, port } = form.fields;
    return (
        <>
            <TextInputProperty
                name="Server address"
                value={address}
                onChange={address => form.set({ address })}
                errors={address.trim() ? undefined : [VALIDATION_MESSAGE_REQUIRED]}
            />
            <NumberRow name="Port" range={PORTS} value={port} onChange={port => form.set({ port })} />
        </>
    );
});

/**
 * Its value is the same 'none' that the form fills in when no parity or flow control was stored.
 */
const NONE: [value: string, label: string] = ['none', 'None'];

const NO_PORTS = 'No serial port is known. Plug the device in and refresh the list.';

const SerialRows = observer(function SerialRows({ form, baudRates }: { form: ConnectionForm; baudRates: readonly number[] }) {
    // This serialPort is the form's getter, which is empty while the device is absent;
    // fields.serialPort still remembers the path.
    const { fields, serialPort } = form;
    // Until the list is known, the stored port is the only option, so that the select can show it.
    // An empty path is left out because the blank option is already there.
    const ports = (serialPorts.devices ?? [{ path: serialPort }]).filter(({ path }) => path !== '');
    // An error of the list comes first. After that a chosen port is no problem; without one, the
    // message depends on whether there is anything to choose from.
    const problem = serialPorts.error ?? (serialPort ? undefined : ports.length > 0 ? VALIDATION_MESSAGE_REQUIRED : NO_PORTS);
    return (
        <>
            <SelectProperty
                name="Port"
                value={serialPort}
                onChange={serialPort => form.set({ serialPort })}
                errors={problem ? [problem] : undefined}
                inputGroupButton={
                    <IconAction icon="material:refresh" iconSize={18} title="Refresh list of available serial ports" onClick={() => void serialPorts.refresh()} />
                }
            >
                <option value="" />
                {ports.map(port => (
                    <option key={port.path} value={port.path}>
                        {describeSerialPort(port)}
                    </option>
                ))}
            </SelectProperty>
            <Choice name="Baud rate" value={fields.baudRate} onChange={baudRate => form.set({ baudRate })} items={baudRates.map(asItem)} />
            <Choice name="Data bits" value={fields.dataBits} onChange={dataBits => form.set({ dataBits })} items={[8, 7, 6, 5].map(asItem)} />
            <Choice name="Stop bits" value={fields.stopBits} onChange={stopBits => form.set({ stopBits })} items={[1, 2].map(asItem)} />
            <Choice
                name="Parity"
                value={fields.parity}
                onChange={parity => form.set({ parity })}
                items={[NONE, ['even', 'Even'], ['odd', 'Odd'], ['mark', 'Mark'], ['space', 'Space']]}
            />
            <Choice
                name="Flow control"
                value={fields.flowControl}
                onChange={flowControl => form.set({ flowControl })}
                items={[NONE, ['xon/xoff', 'XON/XOFF'], ['rts/cts', 'RTS/CTS']]}
            />
        </>
    );
});

const NO_DEVICES = 'No instrument was found. Plug it in, and switch it on.';

const UsbRow = observer(function UsbRow({ form }: { form: ConnectionForm }) {
    // Lists the devices when the row appears and again on each change that the main process
    // announces. What `on` returns is given to React as the cleanup for when the row goes away.
    useEffect(() => {
        void usbDevices.list();
        return mainProcess.on(usbDevicesChanged, () => void usbDevices.list());
    }, []);
    const chosen = form.usbDevice;
    const devices = usbDevices.devices ?? [];
    // Options are identified by their position in the list, and -1 means that the chosen device
    // isn't in it.
    const index = chosen ? devices.findIndex(device => isUsbDevice(device, chosen)) : -1;
    const hasInstruments = devices.some(({ isInstrument }) => isInstrument);
    // As long as the list is undefined nothing is known to be missing, so no error is shown yet.
    const isMissing = index < 0 && usbDevices.devices !== undefined;
    // With only other devices plugged in, the message says that no instrument was found, though
    // those devices can still be chosen.
    const problem = usbDevices.error ?? (isMissing ? (hasInstruments ? VALIDATION_MESSAGE_REQUIRED : NO_DEVICES) : undefined);
    // Devices of the other group become null instead of being filtered out first, so each value
    // stays a position in the whole list. With a mouse at 0 and an instrument at 1, offer(true)
    // gives one option with the value 1; filtering first would give it 0, which selects the mouse.
    const offer = (areInstruments: boolean) =>
        devices.map((device, index) =>
            device.isInstrument === areInstruments ? (
                <option key={index} value={index}>
                    {describeUsbDevice(device, devices)}
                </option>
            ) : null
        );
    // The blank option exists only while nothing matches. Choosing it changes nothing, since there
    // is no device at -1.
    return (
        <SelectProperty
            name="Device"
            value={String(index)}
            onChange={index => devices[Number(index)] && form.set({ usbDevice: toUsbtmcParameters(devices[Number(index)]!) })}
            errors={problem ? [problem] : undefined}
            inputGroupButton={
                <IconAction icon="material:refresh" iconSize={18} title="Refresh list of available USB devices" onClick={() => void usbDevices.refresh()} />
            }
        >
            {index < 0 && <option value="-1" />}
            {offer(true)}
            {devices.some(({ isInstrument }) => !isInstrument) && <optgroup label="Other devices">{offer(false)}</optgroup>}
        </SelectProperty>
    );
});

/** Tells how the library is installed on each system. */
const VISA_INSTALLATION = 'https://www.rohde-schwarz.com/applications/r-s-visa-application-note_56280-148812.html';

const VisaRow = observer(function VisaRow({ form }: { form: ConnectionForm }) {
    const { names, isSearching } = visaResources;
    const { resource } = form.fields;
    // Has to stand before the early return below, because React needs the same hooks in the same
    // order on every render.
    useEffect(() => void visaResources.listOnce(), []);
    // Null means that there is no library, and the form then reports an empty resource, which
    // isn't valid. Undefined still shows the field.
    if (names === null)
        return (
            <LabelledRow>
                <Alert>
                    R&S® VISA was not found on your system. For more information on how to install R&S® VISA please visit{' '}
                    <a href={VISA_INSTALLATION} target="_blank" rel="noopener noreferrer">
                        this page
                    </a>
                    .
                </Alert>
            </LabelledRow>
        );
    // The names found are only suggestions; a resource that isn't among them can be typed in.
    return (
        <TextInputProperty
            name="Resource"
            value={resource}
            onChange={resource => form.set({ resource })}
            suggestions={names}
            errors={resource.trim() ? undefined : [VALIDATION_MESSAGE_REQUIRED]}
            formText={isSearching ? 'Searching …' : undefined}
            inputGroupButton={
                <IconAction
                    icon="material:refresh"
                    iconSize={18}
                    title="Refresh list of available VISA resources"
                    enabled={!isSearching}
                    onClick={() => void visaResources.search(true)}
                />
            }
        />
    );
});

/**
 * The fields of the form hold text, so the option values must be text as well for the current one
 * to be found.
 */
const asItem = (number: number): [value: string, label: string] => [String(number), String(number)];

interface ChoiceProps {
    name: string;
    value: string;
    onChange: (value: string) => void;
    items: [value: string, label: string][];
}

/** What was stored can be kept even when it isn't offered. */
function Choice({ items, ...row }: ChoiceProps) {
    // A stored baud rate of '12345' that isn't offered is put first, labelled with its own value.
    // Without it the select would have no option for its current value and would show something
    // that the form doesn't hold.
    const offered = items.some(([value]) => value === row.value) ? items : [[row.value, row.value] as const, ...items];
    return (
        <SelectProperty {...row}>
            {offered.map(([value, label]) => (
                <option key={value} value={value}>
                    {label}
                </option>
            ))}
        </SelectProperty>
    );
}
