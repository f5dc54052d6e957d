import { observable } from 'mobx';
import type { Unit } from '../../../base/common/unit.ts';
import type { ChartsController } from '../stack/charts-controller.ts';

/** "all" shows the whole range, "default" the one that the owner proposes, "custom" the one that the user has chosen. */
export type ZoomMode = 'all' | 'default' | 'custom';

export interface DynamicZoom {
    zoomMode: ZoomMode;
    from: number;
    to: number;
}

/** Spelled as it is stored. */
export interface FixedZoom {
    zoomMode: ZoomMode;
    subdivisionOffset: number;
    subdivisonScale: number;
}

/** What the owner of a chart tells of an axis. The zoom lives here, so an owner that keeps its models keeps the zoom too. */
export interface IAxisModel {
    readonly unit: Unit;
    readonly minValue: number;
    readonly maxValue: number;
    readonly defaultFrom: number;
    readonly defaultTo: number;
    readonly logarithmic?: boolean | undefined;
    /** The first value after 0, where a logarithmic axis needn't begin before it. */
    readonly smallestValue?: number;
    /** The lines are digital channels: the axis always shows 0 to 1. */
    readonly isDigital?: boolean | undefined;
    /** The value v of a linear axis stands for 10^(v + a) + b. */
    readonly semiLogarithmic?: { a: number; b: number } | undefined;
    /** Pixels per value at which zooming in ends. */
    readonly maxScale?: number | undefined;
    /** Both observable. */
    readonly dynamic: DynamicZoom;
    readonly fixed: FixedZoom;
    readonly defaultSubdivisionOffset?: number | undefined;
    readonly defaultSubdivisionScale?: number | undefined;
    /** The title; several lines have a colour each. */
    readonly label: string;
    readonly labelLines?: readonly { text: string; color: string | undefined; colorInverse: string | undefined }[] | undefined;
    /** For a dark ground, and for a light one. */
    readonly color: string;
    readonly colorInverse: string;
    /** Set by the owner for models that read the size of the chart. */
    chartsController?: ChartsController | undefined;
}

export const newDynamicZoom = (): DynamicZoom => observable({ zoomMode: 'all', from: 0, to: 0 });
export const newFixedZoom = (): FixedZoom => observable({ zoomMode: 'all', subdivisionOffset: 0, subdivisonScale: 0 });
