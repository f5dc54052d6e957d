import * as v from 'valibot';
import { service } from '../../platform/common/database/service.ts';

/**
 * Makes a project of the package of an instrument extension. What the package holds goes into a folder beside the project, which has
 * its name; files of the same names are replaced there.
 */
export const importDefinitionAsProject = service<void>()('wizard/import-definition', v.object({ zipPath: v.string(), projectPath: v.string() }));
