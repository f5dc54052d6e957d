/*
 * Makes random widget JSON from a seed. `makeWidget` joins a place, a look, sometimes a keyframe
 * and what its kind needs, and calls itself for children down to a fixed depth. `makeNamed`
 * supplies the style and the user widget page that those widgets refer to by name, so a project
 * needs both. All choices come from one sequence of numbers, so the order of calls is part of the
 * result.
 */
import { makeRandom } from '../../../base/common/testing/random.ts';
import { widget } from './show-page.ts';

/** Widgets of many kinds, inside each other, in all places and with various looks: the same ones for the same seed. */
export class RandomWidgets {
    /**
     * Each call moves the sequence on: adding, removing or reordering one changes everything made
     * after it for the same seed.
     */
    readonly below: (limit: number) => number;

    constructor(seed: number) {
        this.below = makeRandom(seed);
    }

    pick<T>(...items: readonly T[]): T {
        return items[this.below(items.length)]!;
    }

    makePlace(): object {
        // Five times out of six the length is in pixels, for a width from 10 to 109, otherwise a
        // percentage from 0 to 99.
        const length = (name: string, least: number, more: number) =>
            this.below(6) ? { [name]: least + this.below(more), [`${name}Unit`]: 'px' } : { [name]: this.below(100), [`${name}Unit`]: '%' };
        return { ...length('left', 0, 150), ...length('top', 0, 70), ...length('width', 10, 100), ...length('height', 10, 50) };
    }

    makeLook(): object {
        const values = {
            ...{ bg_color: this.pick('#ff0000', '#00a000', '#3030ff'), text_color: '#808080', border_width: this.below(5), radius: this.below(12), opa: 100 + this.below(155) },
            ...{ align: this.pick('CENTER', 'BOTTOM_RIGHT'), x: this.below(40), width: 20 + this.below(60), translate_x: this.below(9), transform_rotation: this.below(900) },
            ...{ layout: this.pick('NONE', 'FLEX'), text_font: this.pick('MONTSERRAT_14', 'MONTSERRAT_20') }
        };
        // All twelve values are drawn first and each is then kept with a chance of one in eight,
        // so a look has one or two on average and often none.
        return { definition: { MAIN: { DEFAULT: Object.fromEntries(Object.entries(values).filter(() => this.below(8) === 0)) } } };
    }

    private makeKeyframe(): object {
        // Without a value the setting stays off and, as `&&` stops early, draws no number; with
        // one it is on half the time.
        const setting = (value?: number) => ({ enabled: value !== undefined && this.below(2) === 0, value, easingFunction: 'linear' });
        const still = { height: setting(), scale: setting(), scaleX: setting(), scaleY: setting() };
        return { start: 0, end: 1, left: setting(120), top: setting(60), width: setting(60), rotate: setting(450), opacity: setting(0.5), ...still, controlPoints: '' };
    }

    /** What the widgets name: a style, and the page of a user widget. */
    makeNamed(): object {
        // Starts at depth 1, where `makeWidget` offers no user widget; at depth 0 the page could
        // contain itself without end.
        const inner = { name: 'Inner', left: 0, top: 0, width: 60, height: 40, isUsedAsUserWidget: true, components: [this.makeWidget(1)] };
        const styles = [{ name: 'Named', forWidgetType: 'LVGLPanelWidget', definition: this.makeLook() }];
        return { userWidgets: [inner], lvglStyles: { styles, defaultStyles: {} } };
    }

    makeWidget(depth = 0): object {
        // Widgets at depth 0 and 1 get up to `limit` - 1 children, those at depth 2 none, which
        // ends the recursion.
        const inside = (limit: number) => Array.from({ length: depth < 2 ? this.below(limit) : 0 }, () => this.makeWidget(depth + 1));
        const value = this.below(100);
        const unit = this.pick('px', 'px', 'content');
        // Functions, so that children are made only for the kind that is picked and not for every
        // kind in the table.
        const kinds: { [type: string]: () => object } = {
            Panel: () => ({ children: inside(4), widgetFlags: this.pick('SCROLLABLE', ''), useStyle: this.pick('Named', undefined) }),
            ...(depth === 0 && { UserWidget: () => ({ userWidgetPageName: 'Inner' }) }),
            Container: () => ({ children: inside(4), widthUnit: unit, heightUnit: unit }),
            Tabview: () => ({ children: ['One', 'Two'].map(tabName => widget('Tab', { tabName, children: inside(3) })) }),
            Dropdown: () => ({ children: this.pick([], [widget('Container')]) }),
            Scale: () => ({ children: this.pick([], [widget('Line', { value, needleLength: 20 })]) }),
            Label: () => ({ text: this.pick('Hi', 'A longer text that breaks', '') }),
            Line: () => ({ points: '0,0 20,20 40,5' }),
            ...Object.fromEntries(['Slider', 'Bar', 'Arc'].map(type => [type, () => ({ value })])),
            ...Object.fromEntries(['Button', 'Checkbox', 'Switch', 'Led', 'Roller', 'Textarea', 'Calendar', 'ButtonMatrix'].map(type => [type, () => ({})]))
        };
        const type = this.pick(...Object.keys(kinds));
        // What the kind gives comes last and wins: a container's unit, such as "content", replaces
        // the one from `makePlace`. One widget in eight has a keyframe.
        return widget(type, { ...this.makePlace(), localStyles: this.makeLook(), timeline: this.below(8) ? [] : [this.makeKeyframe()], ...kinds[type]!() });
    }
}
