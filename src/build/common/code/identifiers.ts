import { hasMeaningInC } from '../../../base/common/c-names.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { BuildMessages } from '../assets/build-messages.ts';
import { getName, type NamingConvention } from './code-text.ts';

export const avoidMeaning = (name: string): string => (hasMeaningInC(name) ? `_${name}` : name);

/** The name as it stands, as far as C allows it. It may still be a keyword. */
export const keepName = (name: string): string => name.replace(/\W/g, '_').replace(/^(?=\d|$)/, '_');

/** The member of "groups" by which programs find a group of widgets. */
export const toGroupMember = (name: string): string => avoidMeaning(keepName(name));

/** Takes the name, or one like it that is still free. */
export function takeFree(taken: Set<string>, wanted: string): string {
    let name = wanted;
    for (let number = 2; taken.has(name); number++) name = `${wanted}_${number}`;
    taken.add(name);
    return name;
}

/**
 * The identifiers of one piece of generated code. Different names, such as "Größe 1" and "Gr-sse 1", can lead to the same identifier:
 * then the later one gets a number, so that the code compiles, and the user is told.
 */
export class Identifiers {
    private readonly taken = new Set<string>();
    private readonly known = new Map<QelObject, string>();
    private readonly reserved: ReadonlySet<string>;

    constructor(
        private readonly messages: BuildMessages,
        reserved: readonly string[] = []
    ) {
        this.reserved = new Set(reserved);
    }

    /** An object keeps its first one. */
    make(prefix: string, object: QelObject, convention: NamingConvention, name: QelObject | string = object): string {
        return this.known.get(object) ?? this.take(getName(prefix, name, convention), object);
    }

    makeUnchanged(name: string, object: QelObject): string {
        return this.known.get(object) ?? this.take(keepName(name), object);
    }

    /** For what has no name of the user's. To be called when those have theirs, so that they stay as they are. */
    makeFree(name: string): string {
        return takeFree(this.taken, name);
    }

    private take(name: string, object: QelObject): string {
        let wanted = name;
        // Whatever follows "LV_" can be a name of LVGL's.
        while (this.reserved.has(wanted) || hasMeaningInC(wanted)) wanted = hasMeaningInC(`${wanted}_`) ? `_${wanted}` : `${wanted}_`;
        const identifier = this.makeFree(wanted);
        if (identifier !== wanted) this.messages.reportWarning(object, `"${wanted}" is taken in the generated code: this is called "${identifier}" there`);
        this.known.set(object, identifier);
        return identifier;
    }
}
