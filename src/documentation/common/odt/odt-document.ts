/*
 * Builds the XML of an OpenDocument text from a component and its help texts, together with the
 * manifest and the list of pictures to pack. `makeOdtDocument` creates one `Context` for the whole
 * document and passes it to everything that turns Markdown into XML or needs a list id. The
 * helpers return strings of finished XML, which are joined and wrapped at the end. Plain text
 * therefore has to be escaped where it enters a string, not later.
 */
import type { ComponentInfo } from '../component-info.ts';
import type { Documented, DocumentedProperty } from '../documented-class.ts';
import type { HelpEntry } from '../help-file.ts';
import { getInputDescription, getOutputDescription, getPropertyDescription, getPropertyName } from '../kinds.ts';
import { Context, escapeXml, makeFrame, markdownToODT, type PictureSize } from './odt-text.ts';

/** What the package of a document holds beside its template. */
export interface OdtDocument {
    readonly content: string;
    readonly manifest: string;
    /** The file names of the pictures. */
    readonly pictures: string[];
}

interface PropertyGroup {
    readonly title: string;
    readonly properties: readonly DocumentedProperty[];
}

/** The help of a component as a text document, in the order of the browser's page. */
export function makeOdtDocument(component: ComponentInfo, groups: readonly PropertyGroup[], imageSizes: ReadonlyMap<string, PictureSize>): OdtDocument {
    // Shared by all sections, because it hands out the list ids and gathers the pictures in use.
    const context = new Context(component, imageSizes);
    const text = (entry: HelpEntry | undefined) => markdownToODT(context, entry);
    // Connectors marked as empty are filtered out here, and a whole section marked as empty is
    // passed as an empty list, which makes `connectorsToODT` leave out its heading too.
    const body = [
        makeHeading(1, escapeXml(component.nameWithoutProjectType) + drawProjectTypes(component)),
        makeHeading(2, 'Description'),
        text(component.getDescriptionMarkdown()),
        ...(component.isEmptyProperties ? [] : [makeHeading(2, 'Properties'), ...propertiesToODT(context, groups)]),
        ...connectorsToODT(context, 'Inputs', component.isEmptyInputs ? [] : component.inputs.filter(({ name }) => !component.isEmptyInput(name)), getInputDescription, name => component.getInputDescriptionMarkdown(name)),
        ...connectorsToODT(context, 'Outputs', component.isEmptyOutputs ? [] : component.outputs.filter(({ name }) => !component.isEmptyOutput(name)), getOutputDescription, name => component.getOutputDescriptionMarkdown(name)),
        ...(component.isEmptyExamples ? [] : [makeHeading(2, 'Examples'), text(component.getExamplesMarkdown())])
    ];
    // Read only after the body is made, since converting the texts is what fills `usedImages`.
    const pictures = [...context.usedImages];
    return { content: makeContent(body.join('')), manifest: makeManifest(pictures), pictures };
}

/**
 * `content` goes in as XML, so callers escape plain text first. "_20_" is how OpenDocument writes
 * a space in a style name: level 2 refers to the style "Heading 2".
 */
const makeHeading = (level: number, content: string) => `<text:h text:style-name="Heading_20_${level}" text:outline-level="${level}">${content}</text:h>`;

/** The template has their pictures. */
function drawProjectTypes({ isDashboardComponent, isQelGuiComponent, isLVGLComponent }: ComponentInfo): string {
    // A component for dashboard and LVGL gives "dashboard" and "lvgl", so two pictures follow the
    // title in that order. The same names stand in `makeManifest` and have to agree with these.
    const names = [isDashboardComponent && 'dashboard', isQelGuiComponent && 'qel-gui', isLVGLComponent && 'lvgl'].filter(name => name !== false && name !== undefined);
    return names.map(name => `<text:s/>${makeFrame('fr1', name, `${name}.png`, { width: 7, height: 7 }, 'text:anchor-type="as-char"')}`).join('');
}

/** The headings of properties are one numbered list, so that it can be given numbers. */
function propertiesToODT(context: Context, groups: readonly PropertyGroup[]): string[] {
    const { componentInfo: component } = context;
    // Lives outside the loop over the groups, so that the first property of a group continues the
    // list of the group before. Only the very first heading has nothing to continue.
    let previous: string | undefined;
    // Changes `previous`, so it has to run once for each property, in the order of the document.
    const propertyToODT = (property: DocumentedProperty) => {
        const id = context.getListID();
        const heading = makeItemHeading(id, previous, getPropertyName(property), getPropertyDescription(property));
        previous = id;
        return heading + markdownToODT(context, component.getPropertyDescriptionMarkdown(property.name));
    };
    return groups.flatMap(({ title, properties }) => [`<text:p text:style-name="PropertyGroup">${escapeXml(title)}</text:p>`, ...properties.map(propertyToODT)]);
}

function connectorsToODT<Info>(
    context: Context,
    title: string,
    connectors: readonly Documented<Info>[],
    describe: (connector: Documented<Info>) => string,
    find: (name: string) => HelpEntry | undefined
): string[] {
    // Without connectors the heading is left out as well. This also covers a component whose
    // inputs are all marked as empty one by one.
    if (connectors.length === 0) return [];
    const toODT = (connector: Documented<Info>) =>
        makeItemHeading(context.getListID(), undefined, connector.name, describe(connector)) + markdownToODT(context, find(connector.name));
    return [makeHeading(2, title), ...connectors.map(toODT)];
}

function makeItemHeading(id: string, continued: string | undefined, name: string, kind: string): string {
    // `text:continue-list` refers to the `xml:id` of an earlier list, so ids must be unique within
    // the document.
    const list = `<text:list xml:id="${id}"${continued ? ` text:continue-list="${continued}"` : ''} text:continue-numbering="true" text:style-name="Outline">`;
    // Name and kind are escaped here, because `makeHeading` doesn't do it. `<text:s text:c="4"/>`
    // stands for four spaces, as a run of plain spaces would collapse into one.
    const heading = makeHeading(3, `${escapeXml(name)}<text:s text:c="4"/><text:span text:style-name="T2">${escapeXml(kind)}</text:span>`);
    const [open, close] = ['<text:list-item><text:list>', '</text:list></text:list-item>'];
    // The outer list and the two nested ones put the heading on the third list level, which
    // matches its outline level 3.
    return `${list}${open}${open}<text:list-item>${heading}</text:list-item>${close}${close}</text:list>`;
}

/**
 * The entry `fo` becomes `xmlns:fo` with a name that ends in "xsl-fo-compatible:1.0". The xlink
 * namespace doesn't follow this pattern, so `makeContent` adds it by hand.
 */
const NAMESPACES = Object.entries({
    office: 'office:1.0',
    style: 'style:1.0',
    text: 'text:1.0',
    draw: 'drawing:1.0',
    fo: 'xsl-fo-compatible:1.0',
    svg: 'svg-compatible:1.0'
})
    .map(([prefix, name]) => `xmlns:${prefix}="urn:oasis:names:tc:opendocument:xmlns:${name}"`)
    .join(' ');

/**
 * `body` is inserted as it is and must be well-formed XML. T2 and fr1 are used by the helpers
 * above, so their names have to stay the same in both places. The styles for headings,
 * "PropertyGroup" and "Outline" are not defined here and have to come from the document's other
 * styles.
 */
const makeContent = (body: string) => `<?xml version="1.0" encoding="UTF-8"?>
<office:document-content ${NAMESPACES} xmlns:xlink="http://www.w3.org/1999/xlink" office:version="1.2">
<office:automatic-styles>
<style:style style:name="T1" style:family="text"><style:text-properties fo:font-style="italic"/></style:style>
<style:style style:name="T2" style:family="text"><style:text-properties fo:color="#5a6576" fo:font-size="8pt" fo:font-style="italic" fo:font-weight="normal"/></style:style>
<style:style style:name="fr1" style:family="graphic" style:parent-style-name="Graphics"><style:graphic-properties style:vertical-pos="middle" style:vertical-rel="line"/></style:style>
<style:style style:name="fr2" style:family="graphic" style:parent-style-name="Graphics"><style:graphic-properties style:wrap="none" style:vertical-pos="top" style:vertical-rel="paragraph" style:horizontal-pos="left" style:horizontal-rel="paragraph"/></style:style>
</office:automatic-styles>
<office:body><office:text>${body}</office:text></office:body>
</office:document-content>
`;

const PNG = 'image/png';
const XML = 'text/xml';

function makeManifest(pictures: readonly string[]): string {
    // The fixed entries stand for what the template brings along, and `pictures` adds those of
    // this document: "a.png" is listed as "Pictures/a.png".
    const files: [path: string, type: string][] = [
        ['Thumbnails/thumbnail.png', PNG],
        ['layout-cache', 'application/binary'],
        ['content.xml', XML],
        ['settings.xml', XML],
        ['meta.xml', XML],
        ...['dashboard', 'qel-gui', 'lvgl', 'brivon'].map((name): [string, string] => [`Pictures/${name}.png`, PNG]),
        ...pictures.map((name): [string, string] => [`Pictures/${name}`, PNG]),
        ['styles.xml', XML],
        ['manifest.rdf', 'application/rdf+xml'],
        ['Configurations2/accelerator/current.xml', ''],
        ['Configurations2/', 'application/vnd.sun.xml.ui.configuration']
    ];
    // Paths are escaped because names of pictures may hold characters such as "&", which would
    // break the attribute.
    const entries = files.map(([path, type]) => `<manifest:file-entry manifest:full-path="${escapeXml(path)}" manifest:media-type="${type}"/>`);
    return `<?xml version="1.0" encoding="UTF-8"?>
<manifest:manifest xmlns:manifest="urn:oasis:names:tc:opendocument:xmlns:manifest:1.0" manifest:version="1.2">
<manifest:file-entry manifest:full-path="/" manifest:version="1.2" manifest:media-type="application/vnd.oasis.opendocument.text"/>
${entries.join('\n')}
</manifest:manifest>
`;
}
