/*
 * Defines and registers a number input with a button on either side for device pages. The editor
 * shows the current value of `data` as text between the buttons, and the build writes the button
 * texts, their style and the data items of the range. The range's properties and its defaults on
 * load come from shared helpers. The width of a new widget depends on the project's default font,
 * so it is computed when the widget is made.
 */
import { WIDGET_TYPE_UP_DOWN } from '../../../flow/common/component-type-ids.ts';
import type { Font } from '../../../assets/common/fonts/font.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { buildWidgetText } from '../../../pages/common/build/widget-text.ts';
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import { getDrawnStyle } from '../../../pages/common/device-drawing/from-project.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import type { Style } from '../../../pages/common/styles/style.ts';
import { makeStylePropertyInfo, makeTextPropertyInfo, migrateStyleProperty } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { findStyle } from '../../../project/common/project/assets.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { INPUT_GROUP } from '../dashboard/dashboard-widget.ts';
import { DeviceWidget, notForLite } from './device-widget.ts';
import { paintUpDown } from './painters/up-down.ts';
import { rangeProperties, setDefaultRange } from './range.ts';
import { checkCharacters } from './check-characters.ts';

/**
 * Both the plain default and the lower bound in `getUsualWidth`. A default font 14 high gives
 * max(64, 56) = 64, and one 20 high gives 80. A missing style or font counts as height 0 and
 * leaves 64.
 */
const WIDTH = 64;

/** The buttons are as wide as their font is high: with a large one a number would have no place between them. */
const getUsualWidth = (project: Project): number => Math.max(WIDTH, 4 * ((findStyle(project, 'default')?.fontObject as Font | undefined)?.height ?? 0));

/** A number between two buttons that change it. */
export class UpDownWidget extends DeviceWidget {
    declare downButtonText?: string;
    declare upButtonText?: string;
    /**
     * An expression kept as text, like `max`; the image gets the index of its data item.
     */
    declare min?: string;
    declare max?: string;
    declare buttonsStyle: Style;

    /**
     * Without `data` the text is empty and the context isn't asked. Null and undefined become
     * empty through `??`, while 0 is drawn as "0"; with `||` it would vanish.
     */
    override draw(surface: Surface, { dataContext }: FlowContext): void {
        const { data, downButtonText, upButtonText } = this;
        paintUpDown(surface, {
            text: data ? String(dataContext.get(data) ?? '') : '',
            downButtonText,
            upButtonText,
            style: getDrawnStyle(this.style),
            buttonsStyle: getDrawnStyle(this.buttonsStyle)
        });
    }

    /**
     * Five fields whose place is their only mark: down text, up text, buttons style, min, max.
     */
    override buildFlowWidgetSpecific(assets: BuildAssets, writer: ImageWriter): void {
        buildWidgetText(writer, this.downButtonText, '<');
        buildWidgetText(writer, this.upButtonText, '>');
        writer.writeInt16(assets.getStyleIndex(this, 'buttonsStyle'));
        writer.writeInt16(assets.getWidgetDataItemIndex(this, 'min'));
        writer.writeInt16(assets.getWidgetDataItemIndex(this, 'max'));
    }

    static override classInfo: ClassInfo<UpDownWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...notForLite,
        componentPaletteGroupName: INPUT_GROUP,
        flowComponentId: WIDGET_TYPE_UP_DOWN,
        properties: [
            makeDataPropertyInfo('data', {}, 'integer'),
            makeTextPropertyInfo('downButtonText'),
            makeTextPropertyInfo('upButtonText'),
            ...rangeProperties,
            makeStylePropertyInfo('style', 'Default style'),
            makeStylePropertyInfo('buttonsStyle', 'Buttons style')
        ],
        defaultValue: { left: 0, top: 0, width: WIDTH, height: 32, downButtonText: '<', upButtonText: '>' },
        // Gives a width alone; the other defaults stay in `defaultValue`. The `!` relies on the
        // store having its project by the time a widget is added.
        componentDefaultValue: ({ project }) => ({ width: getUsualWidth(project!) }),
        icon: 'material:unfold_more',
        // The project may be undefined here and is passed on as it is. Both steps work on the raw
        // JSON, so they come before any widget exists.
        beforeLoadHook: (_widget, json, project?: Project) => {
            migrateStyleProperty(json, 'buttonsStyle');
            setDefaultRange(json, project);
        },
        // Reports unset or empty properties first. `min` and `max` aren't in the list, so a
        // missing range gives no message here.
        check: (widget, messages) => {
            for (const name of ['data', 'downButtonText', 'upButtonText'] as const)
                if (!widget[name]) messages.push(propertyNotSetMessage(widget, name));
            // Goes by `buttonsStyle`, since these texts belong to the buttons and not to the
            // number.
            for (const name of ['downButtonText', 'upButtonText']) checkCharacters(widget, messages, name, widget.buttonsStyle);
        }
    });
}
registerClass('UpDownWidget', UpDownWidget);
