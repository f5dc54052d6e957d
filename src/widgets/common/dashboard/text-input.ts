/*
 * Describes a one-line text field whose content, read-only state and hint are data expressions. It
 * reports typing and finished changes as two separate events that carry the same structure.
 */
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { TEXT_INPUT_CHANGE_EVENT_STRUCT_NAME } from '../../../flow/common/types/system-structures.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { forDashboards, INPUT_GROUP } from './dashboard-widget.ts';

/**
 * Computed once so that both events are sure to name the same parameter type.
 */
const paramExpressionType = `struct:${TEXT_INPUT_CHANGE_EVENT_STRUCT_NAME}`;

export class TextInputWidget extends Widget {
    declare readOnly?: string;
    /** The name is written so in all files. */
    declare placehoder?: string;
    /**
     * A plain boolean fixed in the editor, unlike the properties around it, which can follow data.
     */
    declare password?: boolean;

    /**
     * In the events below, the code is the number and oldName the former name of each event. Both
     * identify events outside this class, so changing one would cut the link to existing data.
     */
    static override classInfo: ClassInfo<TextInputWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...forDashboards,
        componentPaletteGroupName: INPUT_GROUP,
        properties: [
            makeDataPropertyInfo('data', { displayName: 'Value' }),
            makeDataPropertyInfo('readOnly'),
            makeDataPropertyInfo('placehoder', { displayName: 'Placeholder' }),
            { name: 'password', type: PropertyType.Boolean, propertyGridGroup: 'specific' }
        ],
        defaultValue: { left: 0, top: 0, width: 160, height: 32, password: false },
        icon: 'material:text_fields',
        widgetEvents: {
            ON_INPUT: { code: 1, paramExpressionType, oldName: 'action' },
            ON_CHANGE: { code: 2, paramExpressionType, oldName: 'onChange' }
        }
    });
}
registerClass('TextInputWidget', TextInputWidget);
