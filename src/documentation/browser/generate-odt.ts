/*
 * Makes a document per component from its properties that aren't marked empty, grouped as in the
 * editor, and from the sizes of the help pictures. The pictures are measured once, and the same
 * map serves each document. Progress and failures are reported by `makeFiles`.
 */
import { HELP_PICTURES } from '../common/documentation-service.ts';
import { helpFileOf } from '../common/documented-components.ts';
import { makeOdtDocument } from '../common/odt/odt-document.ts';
import type { PictureSize } from '../common/odt/odt-text.ts';
import { makeFiles } from './make-files.ts';
import { documentation, type Model } from './model.ts';
import { getPropertyGroups } from './property-groups.ts';

/** Writes a text document for each component. */
export async function generateODTFilesForAllComponents({ allComponentsNoSearchFilter }: Model): Promise<void> {
    // Assigned by `prepare`, which `makeFiles` awaits before the first component.
    let sizes: Map<string, PictureSize>;
    await makeFiles(
        allComponentsNoSearchFilter,
        async component => {
            const properties = component.allProperties.filter(({ name }) => !component.isEmptyProperty(name));
            const groups = getPropertyGroups(component, properties).map(({ group, properties }) => ({ title: group?.title ?? 'Other', properties }));
            await documentation.writeOdtDocument(helpFileOf(component), makeOdtDocument(component, groups, sizes));
        },
        { prepare: async () => void (sizes = await measurePictures()) }
    );
}

async function measurePictures(): Promise<Map<string, PictureSize>> {
    const names = await documentation.listPictures();
    const measure = async (name: string): Promise<[string, PictureSize]> => {
        const image = new Image();
        image.src = HELP_PICTURES + encodeURIComponent(name);
        // The replaced error names the picture. As measuring comes first, it ends the run before a
        // document is written.
        await image.decode().catch(() => {
            throw new Error(`The picture "${name}" can't be read`);
        });
        return [name, { width: image.naturalWidth, height: image.naturalHeight }];
    };
    return new Map(await Promise.all(names.map(measure)));
}
