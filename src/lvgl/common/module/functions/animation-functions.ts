import type { StyleName } from '../../constants/style-properties.ts';
import type { Engine } from '../../engine/engine.ts';
import { easingFunctions } from '../../../../base/common/easing.ts';
import type { LvObject } from '../../objects/object.ts';
import { Image } from '../../widgets/image.ts';
import { define, integer, object, yes } from '../calls.ts';

/* What actions of flows move. */

interface Animated {
    read(target: LvObject): number;
    write(target: LvObject, value: number): void;
}
const style = (name: StyleName): Animated => ({
    read: target => target.style(name) as number,
    write: (target, value) => target.setStyle(name, value)
});
const ofImage = (read: (image: Image) => number, write: (image: Image, value: number) => void): Animated => ({
    read: target => (target instanceof Image ? read(target) : 0),
    write: (target, value) => target instanceof Image && write(target, value)
});

/** In the order of the numbers that are passed. */
const animated: Animated[] = [
    ...(['x', 'y', 'width', 'height', 'opa'] as const).map(style),
    ofImage(({ scale }) => scale.x, (image, value) => image.set({ scale: { x: value, y: value } })),
    ofImage(({ rotation }) => rotation, (image, rotation) => image.set({ rotation }))
];

const paths: ((engine: Engine) => ((progress: number) => number) | undefined)[] = [
    () => undefined,
    () => easingFunctions.get('easeInQuad'),
    ({ paths: { easeOut } }) => easeOut,
    ({ paths: { easeInOut } }) => easeInOut,
    () => easingFunctions.get('easeOutBack'),
    () => easingFunctions.get('easeOutBounce')
];

define(
    'lvglAnimate',
    [object, integer, integer, integer, integer, integer, yes, yes, integer],
    (target, property, start, end, delay, duration, isRelative, isInstant, pathIndex, { engine }) => {
        const { read, write } = animated[property]!;
        const base = isRelative ? read(target) : 0;
        const path = paths[pathIndex]?.(engine);
        if (isInstant) write(target, base + start);
        const apply = (value: number) => write(target, value);
        engine.clock.animate(target, `action ${property}`, { from: base + start, to: base + end, duration, delay, apply, ...(path && { path }) });
    }
);

define('lv_screen_load_anim', [object, integer, integer, integer, yes], (screen, kind, duration, delay, deletesLast, { engine }) =>
    engine.loadScreenAnimated(screen, kind, duration, delay, deletesLast));
define('lvglScreenLoadAnim', [object, integer, integer, integer], (screen, kind, duration, delay, { engine }) => engine.loadScreenAnimated(screen, kind, duration, delay));
