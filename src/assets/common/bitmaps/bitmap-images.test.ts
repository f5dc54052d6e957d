import { PNG } from 'pngjs';
import { expect, test, vi } from 'vitest';
import { checkProject, openProject } from '../../../flow/common/testing/open-project.ts';
import { type ProjectFiles, provideProjectFiles } from '../../../project/common/store/project-files.ts';
import '../register-assets.ts';
import { convertPixels, unpackPixels } from './bitmap-pixels.ts';
import { decodeImage } from './decode-image.ts';
import { readOrientation, turnUpright } from './jpeg-orientation.ts';
import { readImageFile } from './new-bitmap.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';

/**
 * The data holds four bytes for each pixel: red, green, blue and opacity.
 */
const png = (width: number, height: number, data: number[]) => PNG.sync.write(Object.assign(new PNG({ width, height }), { data: Buffer.from(data) }));
const bytesOf = (base64: string) => new Uint8Array(Buffer.from(base64, 'base64'));

test.each([
    ['PNG', png(2, 1, [10, 20, 30, 255, 40, 50, 60, 128]), [10, 20, 30, 255, 40, 50, 60, 128]],
    ['GIF', bytesOf('R0lGODlhAQABAIAAAP8AAP///ywAAAAAAQABAAACAkQBADs='), [255, 0, 0, 255]],
    ['WebP', bytesOf('UklGRhoAAABXRUJQVlA4TA0AAAAvAAAAEAcQERGIiP4HAA=='), [0, 0, 0, 0]],
    [
        'JPEG',
        bytesOf(
            '/9j/2wBDAAEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQEBAQH/wAALCAABAAEBAREA/8QAFAABAAAAAAAAAAAAAAAAAAAAAP/EABQQAQAAAAAAAAAAAAAAAAAAAAD/2gAIAQEAAD8AP//Z'
        ),
        [128, 128, 128, 255]
    ],
    ['BMP', bytesOf('Qk06AAAAAAAAADYAAAAoAAAAAQAAAAEAAAABABgAAAAAAAQAAAAAAAAAAAAAAAAAAAAAAAAAHhQKAA=='), [10, 20, 30, 255]]
])('a %s file gives its pixels', async (_kind, file, pixels) => {
    expect([...(await decodeImage(file)).data]).toEqual(pixels);
});

// Only 32 bits keep the opacity of 200; the other forms come back opaque.
test.each([[16, [8, 64, 248, 255]], [24, [10, 65, 254, 255]], [32, [10, 65, 254, 200]]])('a bitmap of %i bits shows all of its colours', (bpp, shown) => {
    const image = { width: 1, height: 1, data: Uint8Array.of(10, 65, 254, 200) };
    const { data } = unpackPixels(convertPixels(image, { bpp, isBGR: false, isLVGL: false }));
    // With 16 bits, red and blue keep five bits and lose up to 7, as 254 becomes 248. A difference
    // below 8 allows for that, while swapped red and blue would be off by 244.
    expect([...data].map((value, index) => Math.abs(value - shown[index]!) < 8)).toEqual([true, true, true, true]);
});

test('checks tell of images that can\'t be unpacked, and why a photo for printers can\'t be built', async () => {
    const file = png(2, 1, [10, 20, 30, 255, 40, 50, 60, 128]);
    const flipped = Buffer.from(file);
    flipped[50]! ^= 1;
    // The first image is intact, the second lacks its last 20 bytes, and the third has one changed
    // bit at its full length. Two messages therefore mean that the intact one raised none.
    const bitmaps = [file, file.subarray(0, -20), flipped].map((bytes, i) => ({ name: `image${i}`, bpp: 32, image: `data:image/png;base64,${bytes.toString('base64')}` }));
    const messages = await checkProject(openProject({ projectType: 'firmware', bitmaps }));
    expect(messages.filter(text => text.includes('damaged'))).toHaveLength(2);
    const printed = Uint8Array.from(Buffer.from('ffd8ffc000140800010001040111000211000311000411000000000000000000', 'hex'));
    await expect(decodeImage(printed)).rejects.toThrow('(CMYK)');
});

test('photos stand upright', () => {
    const jpeg = (tiff: string) => Uint8Array.from(Buffer.from(`ffd8ffe10022457869660000${tiff}00000000ffda0000`, 'hex'));
    const noted = ['4d4d002a0000000800010112000300000001000600000000', '49492a000800000001001201030001000000080000000000', '4d4d002affffffff00010112000300000001000600000000'];
    expect(noted.map(tiff => readOrientation(jpeg(tiff)))).toEqual([6, 8, 1]);
    // Each pixel is one 32-bit number, so its four bytes have to move together. The rows are 123
    // and 456; orientation 6 makes them 41, 52 and 63, two wide and three high.
    const pixels = new Uint8Array(Uint32Array.of(1, 2, 3, 4, 5, 6).buffer);
    const turned = [2, 3, 6, 8].map(orientation => [...new Uint32Array(turnUpright({ width: 3, height: 2, data: pixels }, orientation).data.buffer)].join(''));
    expect(turned).toEqual(['321654', '654321', '415263', '362514']);
});

test('a bitmap tells when its image has come, and reads a file anew when it is asked to', async () => {
    let file: Uint8Array = png(1, 1, [1, 2, 3, 255]);
    provideProjectFiles({ read: async () => file, fetch: vi.fn(), write: vi.fn(), exists: async () => true });
    const project = openProject({ bitmaps: [{ name: 'A', image: 'a.png' }, { name: 'B' }] });
    const store = getProjectStore(project);
    const [a, b] = project.bitmaps!;
    // Nothing is there at first, because reading is asynchronous.
    expect(a!.imagePixels).toBeUndefined();
    await vi.waitFor(() => expect([...a!.imagePixels!.data]).toEqual([1, 2, 3, 255]));

    // The path stays the same and only the content changes, so the new pixels show that loadImage
    // doesn't answer from memory. What is drawn afterwards has to follow as well.
    file = png(1, 1, [4, 5, 6, 255]);
    expect([...(await a!.loadImage()).data]).toEqual([4, 5, 6, 255]);
    await vi.waitFor(() => expect(a!.imagePixels!.data[0]).toBe(4));

    // A changed image property must drop the pixels of the old one, even though those were read
    // without trouble.
    store.updateObject(a!, { image: `data:image/png;base64,${Buffer.from('nothing').toString('base64')}` });
    await expect(a!.loadImage()).rejects.toThrow('This is no PNG, JPEG, GIF, BMP or WebP image');
    await expect(b!.loadImage()).rejects.toThrow('There is no image');
});

test('only an image is taken for one that is chosen', async () => {
    const files: Record<string, Uint8Array> = { '/logo.png': png(1, 1, [4, 5, 6, 255]), '/p/other.qel-project': new TextEncoder().encode('{"settings": {}}') };
    // Only read is replaced, as choosing a file needs nothing else here.
    provideProjectFiles({ read: async (path: string) => files[path]! } as Partial<ProjectFiles> as ProjectFiles);
    expect(await readImageFile('/logo.png')).toEqual(files['/logo.png']);
    // The message begins with the file's name but not its folder.
    await expect(readImageFile('/p/other.qel-project')).rejects.toThrow('other.qel-project: This is no PNG, JPEG, GIF, BMP or WebP image');
});
