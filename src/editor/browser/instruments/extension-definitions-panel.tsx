/*
 * Puts a list of the project's extension definitions on the left of the two layouts it names, even
 * while that list is still empty.
 */
import { registerList } from '../lists/register-list.tsx';

registerList('extension-definitions', {
    id: 'zidi',
    name: 'ZIDI',
    icon: 'material:extension',
    empty: 'Each is built into an extension that makes an instrument known.',
    place: 'left',
    layouts: ['rootEditor', 'rootEditorForZIDI'],
    isWanted: project => project.extensionDefinitions,
    list: project => project.extensionDefinitions,
    selectedObject: 'selectedExtensionDefinitionObject'
});
