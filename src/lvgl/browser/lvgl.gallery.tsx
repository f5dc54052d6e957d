/*
 * Shows sample LVGL screens in the gallery, each drawn by an engine of its own onto a canvas. When
 * the engine reports that it is ready, the effect in Screen sets it up, lets a build function fill
 * the screen with widgets and starts a loop that copies a frame to the canvas each time the
 * browser draws. Pointer and wheel events go the other way, through a ref that stays empty until
 * the engine is set up.
 */
import { type PointerEvent, useEffect, useRef } from 'react';
import { addToGallery } from '../../ui/browser/gallery/gallery.ts';
import { statesOf } from '../common/constants/object-codes.ts';
import type { LvglVersion } from '../../project/common/project/settings/lvgl-version.ts';
import type { LvglModule } from '../common/module/lvgl-module.ts';
import { getLvglWasmFlowRuntimeConstructor } from './engine-modules.ts';

const WIDTH = 480;
const HEIGHT = 320;

/**
 * Pass a function that keeps its identity, as panel and typing do: it is a dependency of the
 * effect, so one made inline would start a new engine at every render.
 */
type Build = (lvgl: LvglModule, screen: number) => void;

/** A screen that answers to mouse, wheel and keys. */
function Screen({ version, isDark = false, build }: { version: LvglVersion; isDark?: boolean; build: Build }) {
    const canvas = useRef<HTMLCanvasElement>(null);
    const module = useRef<LvglModule>(undefined);
    useEffect(() => {
        // Holds the latest request only, since show replaces it at every frame; the cleanup thus
        // cancels the one still pending.
        let request = 0;
        // The callback runs from a promise, never during this call, so lvgl and show are both
        // assigned by the time it uses them.
        const lvgl = getLvglWasmFlowRuntimeConstructor(version)(() => {
            lvgl._init!(0, 0, 0, 0, WIDTH, HEIGHT, Number(isDark), 0, 0);
            const screen = lvgl._lvglCreateScreen!(0, 0, 0, 0, WIDTH, HEIGHT);
            const group = lvgl._lvglCreateGroup!();
            // Keys and encoder share one group, so both act on the same focused widget.
            lvgl._lvglSetKeyboardGroup!(group);
            lvgl._lvglSetEncoderGroup!(group);
            build(lvgl, screen);
            // Runs after build, as it can only find widgets that exist; it ends at the first index
            // for which the engine gives 0. Only direct children are added, so the label inside
            // the button of panel is not.
            for (let i = 0, child; (child = lvgl._lv_obj_get_child!(screen, i)); i++) lvgl._lvglGroupAddObject!(screen, group, child);
            lvgl._lvglScreenLoad!(-1, screen);
            module.current = lvgl;
            show();
        });
        const show = () => {
            lvgl._mainLoop!();
            const frame = lvgl._getSyncedBuffer!();
            // Copies the pixels out of the engine's memory, four bytes each: 480 * 320 * 4 =
            // 614400, the length that ImageData demands for this size.
            const pixels = new Uint8ClampedArray(lvgl.HEAPU8.subarray(frame, frame + WIDTH * HEIGHT * 4));
            // Address 0 means that there is no frame to paint; the canvas then keeps its picture.
            if (frame) canvas.current?.getContext('2d')!.putImageData(new ImageData(pixels, WIDTH, HEIGHT), 0, 0);
            request = requestAnimationFrame(show);
        };
        return () => cancelAnimationFrame(request);
    }, [version, isDark, build]);

    // The lowest bit of buttons is the primary button, so moving without it, or letting it go,
    // passes 0. Events before the engine is ready are dropped.
    const point = ({ nativeEvent: { offsetX, offsetY, buttons } }: PointerEvent) => void module.current?._onPointerEvent!(offsetX, offsetY, buttons & 1);
    return (
        <canvas
            ref={canvas}
            width={WIDTH}
            height={HEIGHT}
            tabIndex={0}
            aria-label={`LVGL ${version}`}
            onPointerDown={event => {
                // Keeps the moves and the release coming to the canvas when the pointer leaves it
                // during a drag.
                event.currentTarget.setPointerCapture(event.pointerId);
                point(event);
            }}
            onPointerMove={point}
            onPointerUp={point}
            onWheel={({ deltaY }) => void module.current?._onMouseWheelEvent!(Math.sign(deltaY), 0)}
        />
    );
}

/** Creates a widget at a place; size 0 leaves its own. */
function put(lvgl: LvglModule, kind: string, parent: number, [x, y, width = 0, height = 0]: number[]): number {
    const widget = lvgl[`_lv_${kind}_create`]!(parent);
    lvgl._lv_obj_set_pos!(widget, x!, y!);
    if (width) lvgl._lv_obj_set_width!(widget, width);
    if (height) lvgl._lv_obj_set_height!(widget, height);
    return widget;
}

/** Colours are passed by their address. */
function color(lvgl: LvglModule, value: number): number {
    const address = lvgl._malloc!(4);
    // HEAPU32 counts in words of four bytes: address 4096 is index 1024.
    lvgl.HEAPU32[address / 4] = value;
    return address;
}

const panel: Build = (lvgl, screen) => {
    const text = (value: string) => lvgl.stringToNewUTF8(value);
    lvgl._lv_arc_set_value!(put(lvgl, 'arc', screen, [20, 20, 130, 130]), 65);
    lvgl._lv_slider_set_value!(put(lvgl, 'slider', screen, [180, 36, 120]), 40, 0);
    lvgl._lv_bar_set_value!(put(lvgl, 'bar', screen, [180, 72, 120]), 70, 0);
    // State numbers depend on the version; this one fits because both screens that use panel run
    // 9.5.0.
    lvgl._lv_obj_add_state!(put(lvgl, 'switch', screen, [180, 106]), statesOf('9.5.0').CHECKED);
    lvgl._lv_checkbox_set_text!(put(lvgl, 'checkbox', screen, [250, 110]), text('Night'));
    lvgl._lv_roller_set_options!(put(lvgl, 'roller', screen, [340, 20, 120]), text('Monday\nTuesday\nWednesday\nThursday\nFriday'), 0);
    lvgl._lv_dropdown_set_options!(put(lvgl, 'dropdown', screen, [340, 190, 120]), text('Heat\nCool\nFan'));
    const button = put(lvgl, 'button', screen, [340, 250, 120]);
    const caption = lvgl._lv_label_create!(button);
    lvgl._lv_label_set_text!(caption, text('Save'));
    // 9 is the centre of the parent, as in Align.
    lvgl._lv_obj_set_align!(caption, 9);
    const chart = put(lvgl, 'chart', screen, [20, 170, 290, 130]);
    const series = lvgl._lv_chart_add_series!(chart, color(lvgl, 0xff2196f3), 0);
    for (const value of [22, 30, 48, 44, 61, 70, 58, 66, 80, 74]) lvgl._lv_chart_set_next_value!(chart, series, value);
};

const typing: Build = (lvgl, screen) => {
    const area = put(lvgl, 'textarea', screen, [10, 10, WIDTH - 20, 130]);
    lvgl._lv_textarea_set_placeholder_text!(area, lvgl.stringToNewUTF8('Name of the room'));
    lvgl._lv_keyboard_set_textarea!(lvgl._lv_keyboard_create!(screen), area);
};

addToGallery({
    title: 'LVGL preview',
    states: {
        Widgets: () => (
            <div className="gallery-row">
                <Screen version="9.5.0" build={panel} />
                <Screen version="9.5.0" build={panel} isDark />
            </div>
        ),
        'Typing, and an earlier version': () => (
            <div className="gallery-row">
                <Screen version="9.5.0" build={typing} />
                <Screen version="8.4.0" build={typing} />
            </div>
        )
    }
});
