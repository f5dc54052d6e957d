import type { LookupAddress } from 'node:dns';
import { BlockList } from 'node:net';
import { networkInterfaces } from 'node:os';

const ownNetwork = new BlockList();
for (const [start, bits] of [['0.0.0.0', 8], ['10.0.0.0', 8], ['100.64.0.0', 10], ['127.0.0.0', 8], ['169.254.0.0', 16], ['172.16.0.0', 12], ['192.168.0.0', 16]] as const)
    ownNetwork.addSubnet(start, bits, 'ipv4');
for (const [start, bits] of [['::', 127], ['fc00::', 7], ['fe80::', 10]] as const) ownNetwork.addSubnet(start, bits, 'ipv6');

type Family = 'ipv4' | 'ipv6';

/** Bits that all addresses of one network have in common in IPv6, whatever a computer says of its own. */
const NETWORK_BITS = 64;

/** In the networks of the computer's own interfaces, devices have addresses of the whole world too. */
function isNear(address: string, family: Family): boolean {
    const near = new BlockList();
    // Of both kinds: an address in IPv6 can stand for one in IPv4.
    for (const { cidr, family: own } of Object.values(networkInterfaces()).flatMap(found => found ?? [])) {
        const [start, bits] = (cidr ?? '').split('/');
        if (start) near.addSubnet(start, own === 'IPv6' ? Math.min(Number(bits), NETWORK_BITS) : Number(bits), own.toLowerCase() as Family);
    }
    return near.check(address, family);
}

/** Instruments and other devices there do what an address says, whoever has named it. */
export function isInOwnNetwork({ address, family }: LookupAddress): boolean {
    const name = family === 6 ? 'ipv6' : 'ipv4';
    return ownNetwork.check(address, name) || isNear(address, name);
}
