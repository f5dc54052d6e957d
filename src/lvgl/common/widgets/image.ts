/*
 * Shows a picture or a symbol given as text, and lets the picture be turned, scaled, moved,
 * repeated or fitted to the widget. The sizes the widget reports come from the source, or from its
 * transformed outline when hasRealSize is set. Drawing first decides between tiles and a single
 * picture, and the latter is either fitted or aligned. Other widgets use imageLookOf for the style
 * part of this alone.
 */
import { CONTENT, Flag, ImageAlign, Part } from '../constants/codes.ts';
import { type Area, areaAt, grow, heightOf, widthOf } from '../draw/area.ts';
import { drawImage, type ImageLook, ImageSource, plainImage, transformedArea } from '../draw/image.ts';
import type { Surface } from '../draw/surface.ts';
import type { Engine } from '../engine/engine.ts';
import { colorOf, opacityOf } from '../objects/box.ts';
import { LvObject } from '../objects/object.ts';
import { sizeOfText, write } from '../objects/write.ts';

/** How a part shows pictures. */
export function imageLookOf(object: LvObject, part: number = Part.main): ImageLook {
    return {
        ...plainImage,
        losesEnds: !object.engine.traits.isVersion8,
        opa: (object.style('image_opa', part) * opacityOf(object, part)) / 255,
        recolor: colorOf(object, 'image_recolor', part),
        recolorOpa: object.style('image_recolor_opa', part)
    };
}

export class Image extends LvObject {
    private source: ImageSource | string | undefined;
    offset = { x: 0, y: 0 };
    rotation = 0;
    /**
     * 256 stands for the natural size, so 512 doubles it.
     */
    scale = { x: 256, y: 256 };
    /** Without one, the middle stays where it is. */
    pivot: { x: number; y: number } | undefined;
    isSmooth = true;
    innerAlign: number;
    /** In 8.4.0 the widget can take the size of the rotated and scaled picture. */
    hasRealSize = false;

    constructor(engine: Engine, parent: LvObject | undefined, kind = 'image') {
        super(engine, parent, kind);
        this.flags = (this.flags & ~Flag.clickable) | Flag.advHitTest;
        this.innerAlign = engine.traits.isVersion8 ? ImageAlign.default : ImageAlign.center;
    }

    override get defaultWidth() {
        return CONTENT;
    }
    override get defaultHeight() {
        return CONTENT;
    }

    get src() {
        return this.source;
    }

    set src(source: ImageSource | string | undefined) {
        this.source = source;
        this.changed();
    }

    /** Changes how the picture is shown. */
    set(changes: Partial<Pick<Image, 'rotation' | 'scale' | 'pivot' | 'isSmooth' | 'innerAlign' | 'hasRealSize' | 'offset'>>): void {
        // The old picture may reach beyond the widget, so its place has to be marked for redrawing
        // before the values that describe it are replaced.
        this.invalidate();
        Object.assign(this, changes);
        this.changed();
    }

    private get sourceSize(): { width: number; height: number } {
        const { source } = this;
        // Without a source the size is 0 by 0, so the widget takes no room for a picture.
        return typeof source === 'string' ? sizeOfText(this, Part.main, source) : (source ?? { width: 0, height: 0 });
    }

    override get selfWidth(): number {
        return this.hasRealSize ? widthOf(this.transformed(areaAt(0, 0, this.sourceSize.width, this.sourceSize.height))) : this.sourceSize.width;
    }
    override get selfHeight(): number {
        return this.hasRealSize ? heightOf(this.transformed(areaAt(0, 0, this.sourceSize.width, this.sourceSize.height))) : this.sourceSize.height;
    }

    private get look(): ImageLook {
        const { width, height } = this.sourceSize;
        return {
            ...imageLookOf(this),
            rotation: this.rotation,
            scaleX: this.scale.x,
            scaleY: this.scale.y,
            pivot: this.pivot ?? { x: Math.trunc(width / 2), y: Math.trunc(height / 2) },
            isSmooth: this.isSmooth
        };
    }

    private transformed = (area: Area) => transformedArea(area, this.look);

    override get extraSize(): number {
        const own = super.extraSize;
        // An untransformed picture needs no room outside, which spares working out its outline.
        if (!this.source || (this.rotation === 0 && this.scale.x === 256 && this.scale.y === 256)) return own;
        const { area } = this;
        const drawn = this.transformed(areaAt(area.x1, area.y1, this.sourceSize.width, this.sourceSize.height));
        // The furthest reach over any of the four sides counts. A picture of 100 by 100 in a
        // widget of the same size, scaled to 512 about its middle, reaches about 50 beyond each.
        return Math.max(own, area.x1 - drawn.x1, area.y1 - drawn.y1, drawn.x2 - area.x2, drawn.y2 - area.y2);
    }

    override draw(surface: Surface): void {
        super.draw(surface);
        const { source } = this;
        if (typeof source === 'string') return write(surface, this, Part.main, this.contentArea, source);
        if (source) this.drawSource(surface, source);
    }

    private drawSource(surface: Surface, source: ImageSource): void {
        const { look, offset, innerAlign } = this;
        const area = this.contentArea;
        const isTransformed = look.rotation !== 0 || look.scaleX !== 256 || look.scaleY !== 256;
        const tiles =
            innerAlign === ImageAlign.tile || (innerAlign === ImageAlign.default && (this.engine.traits.tilesImages || offset.x !== 0 || offset.y !== 0));
        // A turned or scaled picture is drawn once, even where tiles were asked for.
        if (!tiles || isTransformed) return this.drawAligned(surface, source, area, look);
        surface.within(area, () => {
            // The remainder keeps the sign of the offset, so a positive one has to step back by a
            // picture to cover the left edge. With a width of 100, an offset of 30 starts at -70
            // and one of -30 at -30.
            const startX = area.x1 + (offset.x % source.width) - (offset.x > 0 ? source.width : 0);
            const startY = area.y1 + (offset.y % source.height) - (offset.y > 0 ? source.height : 0);
            for (let y = startY; y <= area.y2; y += source.height)
                for (let x = startX; x <= area.x2; x += source.width) drawImage(surface, x, y, source.surface, look);
        });
    }

    private drawAligned(surface: Surface, source: ImageSource, area: Area, look: ImageLook): void {
        const { innerAlign } = this;
        const width = widthOf(area);
        const height = heightOf(area);
        if (innerAlign >= ImageAlign.stretch) {
            const scaleX = (width * 256) / source.width;
            const scaleY = (height * 256) / source.height;
            // A picture of 100 by 50 in 200 by 200 has the scales 512 and 1024. Contain takes 512
            // and leaves 50 free above; cover takes 1024 and starts 100 to the left, cut by the
            // clip. Stretch leaves this undefined and uses both scales.
            const both = innerAlign === ImageAlign.contain ? Math.min(scaleX, scaleY) : innerAlign === ImageAlign.cover ? Math.max(scaleX, scaleY) : undefined;
            const x = area.x1 + (both ? Math.trunc((width - (source.width * both) / 256) / 2) : 0);
            const y = area.y1 + (both ? Math.trunc((height - (source.height * both) / 256) / 2) : 0);
            surface.within(area, () =>
                drawImage(surface, x, y, source.surface, { ...look, rotation: 0, scaleX: both ?? scaleX, scaleY: both ?? scaleY, pivot: { x: 0, y: 0 } })
            );
            return;
        }
        const { center, topMid, bottomMid, leftMid, rightMid, topRight, bottomRight, bottomLeft } = ImageAlign;
        const place = (rest: number, middle: number[], end: number[]) =>
            middle.includes(innerAlign) ? Math.trunc(rest / 2) : end.includes(innerAlign) ? rest : 0;
        // A widget of the real size has the picture in its middle, whatever becomes of it there.
        const grown = this.hasRealSize ? { x: this.selfWidth - source.width, y: this.selfHeight - source.height } : { x: 0, y: 0 };
        // Of 60 free pixels, a middle alignment puts 30 before the picture, an end alignment 60
        // and the others 0.
        const x = area.x1 + place(width - source.width, [center, topMid, bottomMid], [topRight, rightMid, bottomRight]) + Math.trunc(grown.x / 2) + this.offset.x;
        const y = area.y1 + place(height - source.height, [center, leftMid, rightMid], [bottomLeft, bottomMid, bottomRight]) + Math.trunc(grown.y / 2) + this.offset.y;
        const isTransformed = look.rotation !== 0 || look.scaleX !== 256 || look.scaleY !== 256;
        // A transformed picture may reach out of the widget, but no further than extraSize has
        // announced; others stay within the content.
        surface.within(isTransformed ? grow(this.area, this.extraSize) : area, () => drawImage(surface, x, y, source.surface, look));
    }
}
