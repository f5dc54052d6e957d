/*
 * Describes a dashboard widget that shows the terminal of an instrument, which an expression
 * selects, and registers its class when the module loads. Four more expressions decide which parts
 * around the terminal are shown. There is only description here: properties, defaults and an icon,
 * but no drawing and no execution function.
 */
import { makeDataPropertyInfo, makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { makeStylePropertyInfo } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { forDashboards } from '../dashboard/dashboard-widget.ts';

/**
 * Name is inferred as the literal, so flag('showHelp') passes on the type 'showHelp' and not just
 * string.
 */
const flag = <Name extends string>(name: Name) => makeExpressionProperty({ name, propertyGridGroup: 'specific' }, 'boolean');

/** The terminal of a stored instrument, as in the instrument's own tab. */
export class InstrumentTerminalWidget extends Widget {
    /**
     * These fields hold the text of expressions, not their results. A plain truth test on showHelp
     * would also pass for the text 'false', so evaluate them first.
     */
    declare instrument?: string;
    declare showConnectionStatusBar?: string;
    declare showShortcuts?: string;
    declare showHelp?: string;
    declare showSideBar?: string;

    /**
     * The four flags start as the expression 'true', so a new terminal shows all its parts. The
     * instrument has no default and stays unset until somebody chooses one.
     */
    static override classInfo: ClassInfo<InstrumentTerminalWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...forDashboards,
        componentPaletteGroupName: '!1Instrument',
        properties: [
            makeDataPropertyInfo('data', { hideInPropertyGrid: true, hideInDocumentation: 'all' }),
            makeStylePropertyInfo('style', 'Default style', { hideInDocumentation: 'all' }),
            makeExpressionProperty({ name: 'instrument', propertyGridGroup: 'specific' }, 'object:Instrument'),
            flag('showConnectionStatusBar'),
            flag('showShortcuts'),
            flag('showHelp'),
            flag('showSideBar')
        ],
        defaultValue: {
            left: 0,
            top: 0,
            width: 430,
            height: 560,
            showConnectionStatusBar: 'true',
            showShortcuts: 'true',
            showHelp: 'true',
            showSideBar: 'true'
        },
        icon: 'material:keyboard_command_key'
    });
}
registerClass('InstrumentTerminalWidget', InstrumentTerminalWidget);
