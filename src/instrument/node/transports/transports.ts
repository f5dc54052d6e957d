/*
 * Maps each kind of connection to a function that makes a new transport for the host it is given,
 * so every call gets an object with a state of its own.
 */
import type { TransportFactories } from '../connection/transport.ts';
import { EthernetInterface } from './ethernet-interface.ts';
import { SerialInterface } from './serial-interface.ts';
import { UsbTmcInterface } from './usbtmc/usb-tmc-interface.ts';
import { VisaInterface } from './visa/visa-interface.ts';

/** Every way to an instrument that needs nothing but this computer. */
export const TRANSPORTS: TransportFactories = {
    ethernet: host => new EthernetInterface(host),
    serial: host => new SerialInterface(host),
    usbtmc: host => new UsbTmcInterface(host),
    visa: host => new VisaInterface(host)
};
