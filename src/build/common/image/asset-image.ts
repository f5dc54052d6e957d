import { getProjectScope } from '../../../flow/common/expression/project-scope.ts';
import { atOnce } from '../../../project/common/work-in-slices.ts';
import type { Assets } from '../assets/asset-collector.ts';
import { compressBlockInSteps } from '../lz4/compress-block.ts';
import { writeBitmaps } from './bitmap-records.ts';
import { has16BitColors, writeColors } from './color-records.ts';
import { DataBuffer, type RecordWriter } from './data-buffer.ts';
import { DEVICE_RECORDS_VERSION, hasDeviceRecords, writeDeviceTypes } from './device-records.ts';
import { writeFlowData } from './flow-records.ts';
import { writeFonts } from './font-records.ts';
import { FORMAT_VERSION, HEADER_SIZE } from './format.ts';
import { writeStyles } from './style-records.ts';

/*
 * The image is a header of 12 bytes and a body, which begins with the root record:
 *   "~QEL" (the body follows as it is) or "~qel" (compressed), 3, colour depth, project type, what the image has for the engine in C++
 *   (0: nothing), size of the body before compression
 */

/** The image of everything that the assets hold, without compression. */
export const buildImage = (assets: Assets): Uint8Array<ArrayBuffer> => atOnce(buildImageInSteps(assets));

export function* buildImageInSteps(assets: Assets): Generator<void, Uint8Array<ArrayBuffer>> {
    const body = new DataBuffer(assets.utf8Support, value => {
        assets.reportError(assets.project, `The value ${value} does not fit into a byte of the image`);
    });
    writeRoot(assets, body);
    yield* body.finalizeInSteps();
    return joinHeader(assets, body.buffer, '~QEL', 0);
}

/** The same image as it travels to a device. */
export const compressImage = (assets: Assets, image: Uint8Array): Uint8Array<ArrayBuffer> => atOnce(compressImageInSteps(assets, image));

export function* compressImageInSteps(assets: Assets, image: Uint8Array): Generator<void, Uint8Array<ArrayBuffer>> {
    const body = image.subarray(HEADER_SIZE);
    // A dashboard is read on a computer: there the time counts.
    return joinHeader(assets, yield* compressBlockInSteps(body, assets.project.projectTypeTraits.isDashboard ? 1 : 12), '~qel', body.length);
}

function joinHeader(assets: Assets, body: Uint8Array, tag: string, bodySize: number): Uint8Array<ArrayBuffer> {
    const { project } = assets;
    const image = new Uint8Array(HEADER_SIZE + body.length);
    image.set(Array.from(tag, character => character.charCodeAt(0)));
    image.set([FORMAT_VERSION, has16BitColors(project) ? 0 : 1, project.projectTypeTraits.id, hasDeviceRecords(assets) ? DEVICE_RECORDS_VERSION : 0], 4);
    new DataView(image.buffer).setUint32(8, bodySize, true);
    image.set(body, HEADER_SIZE);
    return image;
}

/** Writes everything that the image holds. The collector calls it first with a writer that writes nothing. */
export function writeRoot(assets: Assets, writer: RecordWriter): void {
    const { project, lists } = assets;
    const { displayWidth = 0, displayHeight = 0 } = project.settings.general;
    writer.writeObjectOffset(() => {
        writer.writeUint16(displayWidth);
        writer.writeUint16(displayHeight);
    });
    if (!project.projectTypeTraits.isLVGL) {
        writer.writeArray(lists.pages, page => page && assets.writeWidget(writer, page));
        writeStyles(assets, writer);
        writeFonts(assets, writer);
        writeBitmaps(assets, writer);
    }
    writeColors(assets, writer);
    writeNames(assets, writer, lists.actions.map(({ name }) => name));
    writeNames(assets, writer, lists.globalVariables.map(({ fullName }) => fullName));
    writeFlowData(assets, writer);
    writeLanguages(assets, writer);
    writeDeviceTypes(assets, writer);
    // Pages and flows have named further styles, whose fonts, bitmaps and colours must have their numbers too.
    if (writer.isDryRun) writer.writeFutureArray(() => writeStyles(assets, writer));
}

/** Projects of a master project are known to it by names. */
function writeNames({ project }: Assets, writer: RecordWriter, names: string[]): void {
    writer.writeArray(project.masterProject ? names : [], name => writer.writeString(name));
}

function writeLanguages({ project }: Assets, writer: RecordWriter): void {
    const { languages, textResources } = getProjectScope(project);
    writer.writeArray(
        languages,
        language => {
            writer.writeObjectOffset(() => writer.writeString(language));
            writer.writeArray(textResources, ({ translations }) =>
                writer.writeString(translations?.find(({ languageID }) => languageID === language)?.text ?? '')
            );
        },
        8
    );
}
