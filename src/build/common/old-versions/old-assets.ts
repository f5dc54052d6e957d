import { ColorFormat } from '../../../assets/common/colors/color-format.ts';
import { strToColor16 } from '../../../base/common/device-colors.ts';
import type { Style } from '../../../pages/common/styles/style.ts';
import type { Widget } from '../../../pages/common/widgets/widget.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { Project } from '../../../project/common/project/project.ts';
import type { BuildOption } from '../assets/asset-lists.ts';
import { BuildMessages } from '../assets/build-messages.ts';
import { ColorIndexes, isTransparent } from '../assets/color-indexes.ts';
import type { Format, Struct } from './struct.ts';

/** What the records of an old version are made with: above all the numbers by which they name other things, 0 for none. */
export abstract class OldAssets extends BuildMessages {
    abstract readonly format: Format;
    readonly colors: ColorIndexes;

    constructor(
        project: Project,
        readonly option: BuildOption
    ) {
        super(project);
        this.colors = new ColorIndexes(project);
    }

    abstract getGlobalVariableIndex(object: QelObject, propertyName: string): number;
    abstract getActionIndex(object: QelObject, propertyName: string): number;
    abstract getPageIndex(object: QelObject, propertyName: string): number;
    abstract getFontIndex(object: QelObject, propertyName: string): number;
    abstract getBitmapIndex(object: QelObject, propertyName: string): number;
    abstract getStyleIndex(object: QelObject, propertyName: string): number;

    /** The record of a widget, with those of all that it holds. */
    abstract buildWidget(widget: Widget): Struct;

    getFontIndexOfStyle({ fontOwner }: Style): number {
        return fontOwner ? this.getFontIndex(fontOwner, 'font') : 0;
    }

    /** The colour as devices hold it, which know neither transparent ones nor other themes than are in the data. */
    toColor16(text: string | undefined, owner: QelObject): number {
        const isKnown = !isTransparent(text) && ColorFormat.isValid(text, this.project);
        if (!isKnown) this.reportError(owner, `Devices of version ${this.format.version} can't show the color "${text ?? ''}": it is black there`);
        return isKnown ? strToColor16(this.colors.toFixedColor(text!)) : 0;
    }
}
