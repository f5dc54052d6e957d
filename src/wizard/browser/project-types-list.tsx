/*
 * Shows the entries of the selected folder as a listbox for mouse and keyboard. The list itself
 * takes the focus, and `aria-activedescendant` tells which option is current. Clicks and keys both
 * end in `model.changeType`; the next render marks the new option, and an effect scrolls it into
 * view.
 */
import { observer } from 'mobx-react-lite';
import { type KeyboardEvent, useEffect, useRef } from 'react';
import { isWebAddress } from '../../base/common/web-address.ts';
import { Badge } from '../../ui/browser/badge/badge.tsx';
import { Icon } from '../../ui/browser/icon/icon.tsx';
import { isForLvgl } from '../common/template-files.ts';
import { isGitProject } from './entries.ts';
import type { ProjectTypeEntry } from './project-type-entry.ts';
import type { WizardModel } from './wizard-model.ts';
import { ZoomablePicture } from './zoomable-picture.tsx';

/** Where a key leads from a position; nothing for other keys. */
function positionForKey(key: string, position: number, count: number, page: number): number | undefined {
    // Home and End step by the whole count and rely on the limits below. With 10 items and
    // position 3, End leads to 13, which becomes 9, and Home to -7, which becomes 0.
    const steps: Record<string, number> = { ArrowUp: -1, ArrowDown: 1, PageUp: -page, PageDown: page, Home: -count, End: count };
    const step = steps[key];
    // The count must be at least 1: for an empty list this would give 0, where there is no item.
    // The caller returns before that.
    return step === undefined ? undefined : Math.max(0, Math.min(count - 1, position + step));
}

/** How many items fit into the list. */
function itemsPerPage(list: HTMLElement): number {
    // The list needs at least one child, since the first is measured in either case.
    const [first, second] = list.children as unknown as HTMLElement[];
    // The distance between the tops of two neighbours includes the gap between them, which the
    // height of one item lacks. A single item has no neighbour, so its own height has to do. If
    // the tops are 200 apart, a list 700 high holds 3.
    const height = second ? second.offsetTop - first!.offsetTop : first!.offsetHeight;
    // At least 1, so that the page keys still move when an item is taller than the list.
    return Math.max(1, Math.floor(list.clientHeight / height));
}

/** What the selected folder holds, large enough to choose by its looks. */
export const ProjectTypesList = observer(function ProjectTypesList({ model }: { model: WizardModel }) {
    const { projectTypes, selectedProjectType: selected } = model;
    const list = useRef<HTMLDivElement>(null);
    // Whether a selection has been scrolled to before. The first one is centred; after that the
    // list moves only as far as needed, so it does not jump at each arrow key. As a ref it can
    // change without another render.
    const isShown = useRef(false);
    // Depends on the id alone, so other renders do not undo what the user has scrolled by hand.
    useEffect(() => {
        list.current!.querySelector('[aria-selected="true"]')?.scrollIntoView({ block: isShown.current ? 'nearest' : 'center' });
        isShown.current ||= selected !== undefined;
    }, [selected?.id]);
    const onKeyDown = (event: KeyboardEvent) => {
        // An empty list has nothing to measure or select, and combinations with Ctrl, Alt or Meta
        // are left to others.
        if (projectTypes.length === 0 || event.ctrlKey || event.altKey || event.metaKey) return;
        // While none is selected, the way begins before the first.
        const current = selected ? projectTypes.indexOf(selected) : -1;
        // From -1, ArrowDown leads to 0, and ArrowUp to -2, which is raised to 0 as well.
        const position = positionForKey(event.key, current, projectTypes.length, itemsPerPage(list.current!));
        if (position === undefined) return;
        // Reached only by keys that move the selection, so Tab, Enter and the rest keep their
        // effect. Without this the browser would also scroll the list by itself.
        event.preventDefault();
        event.stopPropagation();
        model.changeType(projectTypes[position]!.id);
    };
    return (
        <div
            ref={list}
            className="wizard-types"
            role="listbox"
            aria-label={model.section === 'templates' ? 'Templates' : 'Examples'}
            aria-activedescendant={selected && `wizard-${projectTypes.indexOf(selected)}`}
            tabIndex={0}
            onKeyDown={onKeyDown}
        >
            {projectTypes.map((entry, index) => (
                <ProjectTypeComponent key={entry.id} id={`wizard-${index}`} entry={entry} model={model} />
            ))}
        </div>
    );
});

/**
 * One option of the list. Its id must keep the form of "wizard-" and the index, because
 * `aria-activedescendant` above is put together in the same way.
 */
const ProjectTypeComponent = observer(function ProjectTypeComponent({ id, entry, model }: { id: string; entry: ProjectTypeEntry; model: WizardModel }) {
    const { image, projectName, keywords, repository } = entry;
    const isSelected = entry.id === model.type;
    // A string is the address of a picture, anything else an icon. Only the picture of the
    // selected example can be zoomed; other pictures are drawn through `Icon` too.
    const isPicture = typeof image === 'string';
    return (
        <div id={id} role="option" aria-selected={isSelected} aria-label={projectName} className="wizard-type" onClick={() => model.changeType(entry.id)}>
            <div className={isPicture ? 'wizard-picture' : 'wizard-picture wizard-picture-icon'}>
                {isPicture && isSelected && model.section === 'examples' ? <ZoomablePicture address={image} name={projectName} /> : image && <Icon icon={image} size={128} />}
            </div>
            <div className="wizard-type-text">
                <h3>
                    {projectName}
                    {isGitProject(entry) && isWebAddress(repository!) && (
                        <a href={repository} title="Project Git Repository">
                            INFO
                        </a>
                    )}
                </h3>
                {keywords?.trim() && (
                    <ul className="wizard-keywords">
                        {keywords
                            .trim()
                            .split(/\s+/)
                            .map((word, index) => (
                                <li key={index}>
                                    <Badge>{word}</Badge>
                                </li>
                            ))}
                    </ul>
                )}
                <Description entry={entry} />
                <ProjectTypeInfo entry={entry} />
            </div>
        </div>
    );
});

const Description = ({ entry: { author, authorLink, description } }: { entry: ProjectTypeEntry }) => (
    <>
        {author && <p className="wizard-author">Created : {authorLink && isWebAddress(authorLink) ? <a href={authorLink}>{author}</a> : author}</p>}
        {description && <p>{description}</p>}
    </>
);

/** What it is for, in a line. */
function ProjectTypeInfo({ entry: { id, projectType, displayWidth, displayHeight } }: { entry: ProjectTypeEntry }) {
    // A pair without a value is dropped before the separators are set, so none stands at the
    // beginning. The resolution needs both sizes: 800 and 480 give "800 x 480", 800 alone gives
    // nothing.
    const pairs = [
        ['Type', projectType],
        ['Resolution', displayWidth && displayHeight && `${displayWidth} x ${displayHeight}`],
        ['LVGL version', isForLvgl(id) && '8.x | 9.x']
    ].filter(([, value]) => value);
    return (
        <p className="wizard-info">
            {pairs.map(([name, value], index) => (
                <span key={name as string}>
                    {index > 0 && ' | '}
                    {name}: <strong>{value}</strong>
                </span>
            ))}
        </p>
    );
}
