import { writeFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { buildAssets } from '../../build/common/build-assets.ts';
import { objectToJS } from '../../project/common/file/object-writer.ts';
import { eachMessage } from '../../project/common/messages/message.ts';
import { Section } from '../../project/common/messages/output-sections.ts';
import { openPaletteProject } from './testing/palette-project.ts';

test.each(['dashboard', 'firmware', 'applet', 'resource', 'lvgl'])('%s', projectType => {
    const project = openPaletteProject({ projectType, flowSupport: true });
    buildAssets(project);
    const { messages } = project._store!.outputSectionsStore.getSection(Section.OUTPUT).messages;
    console.log(projectType, [...eachMessage(messages)].map(({ text, object }) => `${(object as any)?.type ?? object?.constructor.name}: ${text}`).join('\n'));
    if (process.env.OUT) writeFileSync(`${process.env.OUT}/${projectType}.qel-project`, JSON.stringify(objectToJS(project), null, 1));
    expect(project.userPages[0]).toBeDefined();
});
