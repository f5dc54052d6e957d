import type { JsonObject } from '../../model/class-info.ts';
import type { PropertyType } from '../../model/property-type.ts';

/** A part that projects can have beside their settings and colours. */
export interface ProjectFeature {
    /** Names the feature's card. */
    name: string;
    description: string;
    displayName: string;
    /** The part can't be removed. */
    mandatory: boolean;
    /** The key in the project file and the field of the project. */
    key: string;
    type: PropertyType.Array | PropertyType.Object;
    /** The registered class of the part or of its elements. Until it is registered the part stays as it was read. */
    typeClass: string;
    icon: string;
    /** The JSON of a part that is added. */
    create(): JsonObject | unknown[];
    /** Whether the part is a child in the project tree; absent: it is. */
    enumerable?: boolean;
}
