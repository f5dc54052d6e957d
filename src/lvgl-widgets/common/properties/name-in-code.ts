/*
 * Pairs a name that users type with the identifier that generated code has for it.
 * `getCodeIdentifier` derives the second from the first, and the property list shows it,
 * read-only, beside the name.
 */
import type { PropertyInfo } from '../../../project/common/model/class-info.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { toIdentifier } from '../names/lvgl-identifiers.ts';

interface Named {
    identifier?: string;
    readonly codeIdentifier: string;
}

/**
 * A missing name is converted as an empty text.
 */
export const getCodeIdentifier = ({ identifier }: { identifier?: string }): string => toIdentifier(identifier ?? '');

/** The name of something that has a variable in C, and how it is written there if that is another way. */
export const nameInCodeProperties = [
    { name: 'identifier', displayName: 'Name', type: PropertyType.String },
    {
        name: 'codeIdentifier',
        type: PropertyType.String,
        computed: true,
        skipSearch: true,
        readOnlyInPropertyGrid: true,
        // Hidden while both are equal, so it only shows up when the conversion has changed the
        // name.
        hideInPropertyGrid: ({ identifier, codeIdentifier }: Named) => codeIdentifier === (identifier ?? ''),
        formText:
            'This identifier will be used in the generated source code. It is different from the "Name" above because in the source code we are following "lowercase with underscore" naming convention.'
    }
] as const satisfies readonly PropertyInfo<any>[];
