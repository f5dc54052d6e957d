/*
 * Adds an optional part to project documents that points to a readme file. Only the path is kept
 * here, not the text of the file, and the class is registered as the module loads.
 */
import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { ALL_FILES } from '../../../ui/common/file-dialog.ts';

declare module '../../../project/common/project/project-parts.ts' {
    interface ProjectParts {
        readme?: Readme;
    }
}

/** A file in Markdown that tells what the project is. */
export class Readme extends QelObject {
    /** Seen from the project. */
    declare readmeFile?: string;

    /**
     * The default sets no path, so readmeFile can be absent. Markdown comes first among the file
     * filters, but ALL_FILES lets users take any other file.
     */
    static override classInfo: ClassInfo<Readme> = makeClassInfo({
        defaultValue: {},
        icon: 'svg:readme',
        properties: [
            {
                name: 'readmeFile',
                type: PropertyType.RelativeFile,
                fileFilters: [
                    { name: 'Markdown', extensions: ['md', 'markdown'] },
                    ALL_FILES
                ]
            }
        ]
    });
}
registerClass('Readme', Readme);
