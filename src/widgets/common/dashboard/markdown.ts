/*
 * Describes a widget that holds a multi-line text and adds no drawing or running code of its own
 * here. The text is a plain property, not an expression, while the inherited data property is kept
 * out of the property grid.
 */
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { forDashboards } from './dashboard-widget.ts';

/** Notes, instructions and headings. */
export class MarkdownWidget extends Widget {
    /**
     * Declared without being emitted, so that no field initialiser of this class can overwrite a
     * value that was already set on the object.
     */
    declare text?: string;

    static override classInfo: ClassInfo<MarkdownWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...forDashboards,
        properties: [
            makeDataPropertyInfo('data', { hideInPropertyGrid: true }),
            { name: 'text', type: PropertyType.MultilineText, propertyGridGroup: 'specific' }
        ],
        defaultValue: { left: 0, top: 0, width: 240, height: 240 },
        icon: 'material:notes'
    });
}
registerClass('MarkdownWidget', MarkdownWidget);
