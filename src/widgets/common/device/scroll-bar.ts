/*
 * Defines a scroll bar for device pages, along with the system structure that describes its state.
 * On import the structure is registered first and the widget class last. For the editor the state
 * is read from the data context, or taken from a sample, and goes to the painter with the button
 * texts and three styles. The build writes two style indices and then the two texts. The
 * structure's name and field order tie together the registration, the type of `data` and the
 * unpacking in `getState`.
 */
import { WIDGET_TYPE_SCROLL_BAR } from '../../../flow/common/component-type-ids.ts';
import { registerSystemStructure } from '../../../flow/common/types/system-structures.ts';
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
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { DeviceWidget, notForLite } from './device-widget.ts';
import { paintScrollBar, type ScrollState } from './painters/scroll-bar.ts';
import { checkCharacters } from './check-characters.ts';

/**
 * Serves both the registration and the property type, which becomes `struct:$ScrollbarState`, so
 * the two can't drift apart.
 */
const STATE_STRUCT_NAME = '$ScrollbarState';
/**
 * The order counts: `getState` unpacks an array by position, so a field that is moved or added
 * here needs the same change there.
 */
const STATE_FIELDS = ['numItems', 'position', 'itemsPerPage'] as const;
registerSystemStructure({ name: STATE_STRUCT_NAME, fields: STATE_FIELDS.map(name => ({ name, type: 'integer' })) });

/** What is shown while the state isn't known. */
const SAMPLE: ScrollState = { numItems: 100, position: 25, itemsPerPage: 20 };

/**
 * One `data` expression carries the whole state, so the number of items, the position and the page
 * size change together.
 */
export class ScrollBarWidget extends DeviceWidget {
    declare thumbStyle: Style;
    declare buttonsStyle: Style;
    /** Of the upper button, where the bar stands upright. */
    declare leftButtonText?: string;
    declare rightButtonText?: string;

    /**
     * Brings the value into the one shape the painter takes. Without a `data` expression the `&&`
     * stops early and the context isn't asked; that case and a falsy value both end in the sample.
     * An object is passed on as it is, since the cast checks nothing at run time.
     */
    private getState({ dataContext }: FlowContext): ScrollState {
        const value: unknown = this.data && dataContext.get(this.data);
        if (!value) return SAMPLE;
        if (!Array.isArray(value)) return value as ScrollState;
        // Turns [40, 10, 5] into { numItems: 40, position: 10, itemsPerPage: 5 }.
        const [numItems, position, itemsPerPage] = value as number[];
        return { numItems, position, itemsPerPage } as ScrollState;
    }

    override draw(surface: Surface, flowContext: FlowContext): void {
        const { leftButtonText, rightButtonText } = this;
        paintScrollBar(surface, {
            state: this.getState(flowContext),
            leftButtonText,
            rightButtonText,
            style: getDrawnStyle(this.style),
            thumbStyle: getDrawnStyle(this.thumbStyle),
            buttonsStyle: getDrawnStyle(this.buttonsStyle)
        });
    }

    /**
     * Thumb style, buttons style, left text, right text: the image holds no names, so whatever
     * reads it depends on this order.
     */
    override buildFlowWidgetSpecific(assets: BuildAssets, writer: ImageWriter): void {
        writer.writeInt16(assets.getStyleIndex(this, 'thumbStyle'));
        writer.writeInt16(assets.getStyleIndex(this, 'buttonsStyle'));
        buildWidgetText(writer, this.leftButtonText, '<');
        buildWidgetText(writer, this.rightButtonText, '>');
    }

    static override classInfo: ClassInfo<ScrollBarWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...notForLite,
        flowComponentId: WIDGET_TYPE_SCROLL_BAR,
        properties: [
            makeDataPropertyInfo('data', {}, `struct:${STATE_STRUCT_NAME}`),
            makeStylePropertyInfo('style', 'Default style'),
            makeStylePropertyInfo('thumbStyle', 'Thumb style'),
            makeStylePropertyInfo('buttonsStyle', 'Buttons style'),
            makeTextPropertyInfo('leftButtonText'),
            makeTextPropertyInfo('rightButtonText')
        ],
        defaultValue: { left: 0, top: 0, width: 128, height: 32, leftButtonText: '<', rightButtonText: '>' },
        icon: 'material:swap_horiz',
        // Runs on the raw JSON, before a widget exists, and covers the two styles that this class
        // adds.
        beforeLoadHook: (_bar, json) => {
            for (const name of ['thumbStyle', 'buttonsStyle']) migrateStyleProperty(json, name);
        },
        // The first loop reports what is unset, and an empty string counts as unset because the
        // test is for a falsy value. The second goes over the button texts with `buttonsStyle`, as
        // it is the style of the buttons and not the default one that matters for their
        // characters. It runs even if the first found something.
        check: (bar, messages) => {
            for (const name of ['data', 'leftButtonText', 'rightButtonText'] as const) if (!bar[name]) messages.push(propertyNotSetMessage(bar, name));
            for (const name of ['leftButtonText', 'rightButtonText']) checkCharacters(bar, messages, name, bar.buttonsStyle);
        }
    });
}
registerClass('ScrollBarWidget', ScrollBarWidget);
