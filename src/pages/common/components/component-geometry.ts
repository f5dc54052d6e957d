import type { ObjectRect } from '../../../project/common/model/class-info.ts';

/** Where a drawn component is, in page coordinates. */
export interface ComponentGeometry extends ObjectRect {
    /** Of a tab: where it is in its docking container. */
    readonly tabRect?: ObjectRect | undefined;
    readonly inputs: Readonly<Record<string, ConnectorGeometry>>;
    readonly outputs: Readonly<Record<string, ConnectorGeometry>>;
}

export interface ConnectorGeometry {
    /** Relative to the component, as is `position`. */
    readonly rect: ObjectRect;
    /** Where lines end. */
    readonly position: { readonly x: number; readonly y: number };
}
