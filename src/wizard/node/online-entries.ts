import * as v from 'valibot';
import { isWebAddress } from '../../base/common/web-address.ts';
import type { ExampleEntry } from '../common/examples.ts';
import type { TemplateDetails } from '../common/new-projects-service.ts';

/* What servers say of examples and templates. Views and creations rely on it. */

const webAddress = v.pipe(v.string(), v.check(isWebAddress));
const needed = v.pipe(v.string(), v.nonEmpty());
const text = v.nullish(v.string());
const size = v.nullish(v.union([v.number(), v.string()]));

const described = { keywords: text, description: text, displayWidth: size, displayHeight: size, targetPlatform: text, targetPlatformLink: text };

const example = v.object({
    ...described,
    repository: webAddress,
    qelProjectPath: needed,
    folder: needed,
    projectType: needed,
    projectName: needed,
    image: text,
    resourceFiles: v.optional(v.array(v.string())),
    author: text,
    authorLink: text,
    minBrivonVersion: text
});

/** An entry of an online catalog always has a repository; the others come with the application. */
export const isExample = (value: unknown): value is ExampleEntry => v.is(example, value);

const template = v.object({ name: v.string(), html_url: webAddress, clone_url: webAddress });

export const isTemplateRepository = (value: unknown): value is v.InferOutput<typeof template> => v.is(template, value);

const details = v.object({ ...described, projectType: text });

export function readTemplateDetails(general: unknown): TemplateDetails {
    return v.parse(details, general ?? {}) as TemplateDetails;
}
