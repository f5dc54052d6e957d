import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { BuildAssets, ImageWriter } from '../build/image-writer.ts';
import { Component } from '../components/component.ts';
import type { Style } from '../styles/style.ts';
import type { TimelineKeyframe } from '../timeline/timeline-keyframe.ts';
import { EventHandler } from './event-handler.ts';

/** How a widget follows when its parent is resized: bits of its edges, and of its sides. */
export interface Resizing {
    pinToEdge?: number;
    fixSize?: number;
}

/** An element of a screen. */
export abstract class Widget extends Component {
    declare resizing?: Resizing;
    /** An expression; the name of a global variable in projects without flows. */
    declare data?: string;
    declare visible?: string;
    declare style: Style;
    declare allowOutside?: boolean;
    declare locked?: boolean;
    declare hiddenInEditor?: boolean;
    declare timeline: TimelineKeyframe[];
    declare tabTitle?: string;
    declare eventHandlers: EventHandler[];
    declare outputWidgetHandle?: boolean;

    /** Writes what follows the common part of the widget's record in the image. */
    buildFlowWidgetSpecific(_assets: BuildAssets, _writer: ImageWriter): void {}

    static override classInfo: ClassInfo<Widget> = makeDerivedClassInfo(Component.classInfo, {
        properties: [
            { name: 'resizing', type: PropertyType.Any, propertyGridGroup: 'geometry' },
            { name: 'data', type: PropertyType.MultilineText, flowProperty: 'input', expressionType: 'any' },
            { name: 'visible', type: PropertyType.MultilineText, flowProperty: 'input', expressionType: 'boolean' },
            { name: 'style', type: PropertyType.Object, typeClass: 'Style', displayName: 'Default style' },
            { name: 'allowOutside', type: PropertyType.Boolean, propertyGridGroup: 'geometry' },
            { name: 'locked', type: PropertyType.Boolean, hideInPropertyGrid: true },
            { name: 'hiddenInEditor', type: PropertyType.Boolean, hideInPropertyGrid: true },
            { name: 'timeline', type: PropertyType.Array, typeClass: 'TimelineKeyframe', hideInPropertyGrid: true },
            { name: 'tabTitle', type: PropertyType.MultilineText, flowProperty: 'input', expressionType: 'string' },
            { name: 'eventHandlers', type: PropertyType.Array, typeClass: EventHandler, propertyGridGroup: 'events' },
            { name: 'outputWidgetHandle', type: PropertyType.Boolean, checkboxStyleSwitch: true, propertyGridGroup: 'flow' }
        ]
    });
}
registerClass('Widget', Widget);
