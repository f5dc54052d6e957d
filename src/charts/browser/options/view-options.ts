import { makeAutoObservable } from 'mobx';
import { newAxesLines } from '../../common/new-axes-lines.ts';
import type { ZoomMode } from '../axes/axis-model.ts';

export type AxesLinesType = 'dynamic' | 'fixed';

export interface AxesLines {
    /** "dynamic": lines at round values that follow the zoom; "fixed": a fixed number of divisions. */
    type: AxesLinesType;
    /** Distances between the lines, ascending: of the x axis, and of each chart by its place. Without any, the unit has its own. */
    steps?: { x: number[]; y: number[][] } | undefined;
    majorSubdivision: { horizontal: number; vertical: number };
    /** Within each major division. */
    minorSubdivision: { horizontal: number; vertical: number };
    /** Rulers snap to the lines. */
    snapToGrid?: boolean | undefined;
    /** In which the time axis of a new chart begins. */
    defaultZoomMode?: ZoomMode | undefined;
}

export interface IViewOptions {
    readonly axesLines: AxesLines;
    readonly showAxisLabels: boolean;
    readonly showZoomButtons: boolean;
    setAxesLinesType(type: AxesLinesType): void;
    setAxesLinesMajorSubdivisionHorizontal(divisions: number): void;
    setAxesLinesMajorSubdivisionVertical(divisions: number): void;
    setAxesLinesMinorSubdivisionHorizontal(divisions: number): void;
    setAxesLinesMinorSubdivisionVertical(divisions: number): void;
    setAxesLinesStepsX(steps: number[]): void;
    setAxesLinesStepsY(chartIndex: number, steps: number[]): void;
    setAxesLinesSnapToGrid(flag: boolean): void;
    setShowAxisLabels(flag: boolean): void;
    setShowZoomButtons(flag: boolean): void;
}

export type StoredViewOptions = Partial<Pick<IViewOptions, 'axesLines' | 'showAxisLabels' | 'showZoomButtons'>>;

/** How one stack of charts is drawn. Its owner stores it. */
export class ViewOptions implements IViewOptions {
    axesLines: AxesLines = newAxesLines();
    showAxisLabels = true;
    showZoomButtons = true;

    /** What is stored replaces each member as a whole. */
    constructor(stored: StoredViewOptions = {}) {
        const { axesLines = this.axesLines, showAxisLabels = true, showZoomButtons = true } = stored;
        Object.assign(this, { axesLines, showAxisLabels, showZoomButtons });
        makeAutoObservable(this);
    }

    setAxesLinesType(type: AxesLinesType): void {
        this.axesLines.type = type;
    }

    setAxesLinesMajorSubdivisionHorizontal(divisions: number): void {
        this.axesLines.majorSubdivision.horizontal = divisions;
    }

    setAxesLinesMajorSubdivisionVertical(divisions: number): void {
        this.axesLines.majorSubdivision.vertical = divisions;
    }

    setAxesLinesMinorSubdivisionHorizontal(divisions: number): void {
        this.axesLines.minorSubdivision.horizontal = divisions;
    }

    setAxesLinesMinorSubdivisionVertical(divisions: number): void {
        this.axesLines.minorSubdivision.vertical = divisions;
    }

    setAxesLinesStepsX(steps: number[]): void {
        this.axesLines.steps ??= { x: [], y: [] };
        this.axesLines.steps.x = steps;
    }

    setAxesLinesStepsY(chartIndex: number, steps: number[]): void {
        this.axesLines.steps ??= { x: [], y: [] };
        const { y } = this.axesLines.steps;
        while (y.length < chartIndex) y.push([]);
        y[chartIndex] = steps;
    }

    setAxesLinesSnapToGrid(flag: boolean): void {
        this.axesLines.snapToGrid = flag;
    }

    setShowAxisLabels(flag: boolean): void {
        this.showAxisLabels = flag;
    }

    setShowZoomButtons(flag: boolean): void {
        this.showZoomButtons = flag;
    }
}
