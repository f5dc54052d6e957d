/*
 * Creates and changes the widgets that show pictures or drawn shapes: images, QR codes, canvases,
 * colour wheels, lines, image buttons and animated images. Image settings go through `set` and QR
 * settings through `encode`, each taking just the fields that change. Sources and lists of points
 * are read from the device's memory when the function is called, so a body hands its widget ready
 * values instead of addresses.
 */
import { ImageSource } from '../../draw/image.ts';
import { ColorWheel } from '../../widgets/color-wheel.ts';
import { QrCode } from '../../widgets/qr-code.ts';
import { AnimatedImage } from '../../widgets/animated-image.ts';
import { ImageButton } from '../../widgets/image-button.ts';
import { Image } from '../../widgets/image.ts';
import { Line } from '../../widgets/line.ts';
import { a, color, define, image, integer, parent, points, yes } from '../calls.ts';
import type { Host } from '../host.ts';

const picture = a(Image);
define('lv_image_create', [parent], (above, host) => new Image(host.engine, above));
define('lv_image_set_src', [picture, image], (target, source) => void (target.src = source));
// The offset is replaced as a whole, so the other coordinate is copied over: from x 1, y 2,
// setting x to 5 gives x 5, y 2. The single-axis scale functions below work alike.
define('lv_image_set_offset_x', [picture, integer], (target, x) => target.set({ offset: { ...target.offset, x } }));
define('lv_image_set_offset_y', [picture, integer], (target, y) => target.set({ offset: { ...target.offset, y } }));
define('lv_image_set_rotation', [picture, integer], (target, rotation) => target.set({ rotation }));
define('lv_image_set_scale', [picture, integer], (target, scale) => target.set({ scale: { x: scale, y: scale } }));
define('lv_image_set_scale_x', [picture, integer], (target, x) => target.set({ scale: { ...target.scale, x } }));
define('lv_image_set_scale_y', [picture, integer], (target, y) => target.set({ scale: { ...target.scale, y } }));
define('lv_image_set_pivot', [picture, integer, integer], (target, x, y) => target.set({ pivot: { x, y } }));
define('lv_image_set_antialias', [picture, yes], (target, isSmooth) => target.set({ isSmooth }));
define('lv_image_set_inner_align', [picture, integer], (target, innerAlign) => target.set({ innerAlign }));
// Only mode 1 turns the real size on. Any other number turns it off.
define('lv_img_set_size_mode', [picture, integer], (target, mode) => target.set({ hasRealSize: mode === 1 }));
define('lv_image_get_rotation', [picture], target => target.rotation);
// Reports the horizontal scale. After the two axes were scaled differently, the vertical one
// cannot be read from this.
define('lv_image_get_scale', [picture], target => target.scale.x);

const code = a(QrCode);
define('lv_qrcode_create', [parent, integer, color, color], (above, size, dark, light, host) => {
    const created = new QrCode(host.engine, above);
    // Version 8 passes size and colours on creation. In other versions these arguments are ignored
    // here and arrive through the setters below.
    if (host.engine.traits.isVersion8) created.encode({ size, dark, light });
    return created;
});
define('lv_qrcode_set_size', [code, integer], (target, size) => target.encode({ size }));
define('lv_qrcode_set_dark_color', [code, color], (target, dark) => target.encode({ dark }));
define('lv_qrcode_set_light_color', [code, color], (target, light) => target.encode({ light }));
// `length` counts bytes, not characters, so "é" takes 2 in UTF-8. Bytes that are not valid UTF-8
// become replacement characters instead of throwing.
define('lv_qrcode_update', [code, integer, integer], (target, data, length, host) =>
    target.encode({ data: new TextDecoder().decode(host.memory.bytes.slice(data, data + length)) }));

// What these show comes from the program on the device.
for (const kind of ['canvas', 'lottie']) define(`lv_${kind}_create`, [parent], (above, host) => new Image(host.engine, above, kind));

const wheel = a(ColorWheel);
define('lv_colorwheel_create', [parent, yes], (above, hasRecoloredKnob, host) => new ColorWheel(host.engine, above, hasRecoloredKnob));
define('lv_colorwheel_set_mode', [wheel, integer], (target, mode) => {
    target.mode = mode;
    // Assigning the mode does not ask for a redraw by itself here, so the call follows it.
    target.invalidate();
});
define('lv_colorwheel_set_mode_fixed', [wheel, yes], (target, isFixed) => void (target.isModeFixed = isFixed));

const line = a(Line);
define('lv_line_create', [parent], (above, host) => new Line(host.engine, above));
// The point list is an address without a length, and `count` tells how many points to read.
define('lv_line_set_points', [line, points, integer], (target, all, count) => target.setPoints(all(count)));
define('lv_line_set_y_invert', [line, yes], (target, isInverted) => target.setInverted(isInverted));

const imageButton = a(ImageButton);
const source = (value: number, host: Host) => {
    // `imageAt` may give something other than an image source. An image button takes nothing else,
    // so that part is left undefined, just as when no image is found.
    const found = host.imageAt(value);
    return found instanceof ImageSource ? found : undefined;
};
define('lv_imagebutton_create', [parent], (above, host) => new ImageButton(host.engine, above));
define('lv_imagebutton_set_src', [imageButton, integer, source, source, source], (target, look, left, middle, right) =>
    target.setSource(look, { left, middle, right }));

const animation = a(AnimatedImage);
define('lv_animimg_create', [parent], (above, host) => new AnimatedImage(host.engine, above));
// `list` is a byte address of 4-byte image addresses, and shifting by 2 turns it into an index
// into `words`. For address 4096, the third image is at word 1024 + 2 = 1026. The address has to
// be a multiple of 4, since the shift drops the rest.
define('lv_animimg_set_src', [animation, integer, integer], (target, list, count, host) =>
    target.setSources(Array.from({ length: count }, (_, index) => host.imageAt(host.memory.words[(list >> 2) + index]!))));
define('lv_animimg_set_duration', [animation, integer], (target, duration) => void (target.duration = duration));
// All ones in the low 16 bits mean endless, so both 65535 and -1 become Infinity. A count such as
// 3 is kept.
define('lv_animimg_set_repeat_count', [animation, integer], (target, count) =>
    void (target.repeatCount = (count & 0xffff) === 0xffff ? Infinity : count));
define('lv_animimg_start', [animation], target => target.start());
