/*
 * Shows the badges and marks in the gallery, within lines of text as they are meant to be read.
 */
import { addToGallery } from '../gallery/gallery.ts';
import { AttentionMark, Badge, CountBadge, StateMark } from './badge.tsx';

// The state marks have no label because the word beside them says the same; they are then hidden
// from assistive technology. The last three counts have a title, as nothing beside them tells what
// they count.
addToGallery({
    title: 'Badges',
    states: {
        'Words': () => (
            <p>
                Power supply <Badge>Not installed</Badge> <Badge isGood>Installed</Badge> <Badge isWarning>Paused</Badge>
            </p>
        ),
        'How something is doing': () => (
            <p>
                <StateMark color="green" /> Connected <StateMark color="red" /> Disconnected <StateMark color="gray" /> Not used
            </p>
        ),
        'Counts, and a mark where the user should look': () => (
            <p>
                Templates <CountBadge count={3} /> Extensions <CountBadge count={128} /> Texts <CountBadge count={7} look="danger" title="Missing" /> <CountBadge count={5} look="warning" title="Drafts" />{' '}
                <CountBadge count={67} look="good" title="Complete" /> <AttentionMark title="There are new versions" />
            </p>
        )
    }
});
