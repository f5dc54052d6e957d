/*
 * Puts the layout parts together in small examples, so that their sizes and places can be judged
 * by eye, and adds labels in a drawing and a popup. The states are functions: loading the module
 * only registers them, and their views are made when they are called.
 */
import { ButtonAction, IconAction } from '../action/actions.tsx';
import { addToGallery } from '../gallery/gallery.ts';
import { Opener } from '../gallery/opener.tsx';
import { showPopup } from '../popover/show-popup.tsx';
import { SvgLabel } from '../svg-label/svg-label.tsx';
import { Body, Header, HorizontalHeaderWithBody, Toolbar, ToolbarHeader, VerticalHeaderWithBody } from './header.tsx';

/**
 * The layouts take the space that their parent gives, so the frame fixes a size, and its border
 * shows how far they reach.
 */
const frame = { width: 480, height: 150, border: '1px solid var(--border)', display: 'flex' };

// In the drawing the lines cross 40 down at 40, 200 and 400 across. These are the points that the
// three labels get, so it shows on which side of its point a label lies. The popup gets the
// current target, which is the element with the handler and not a child of it that was hit.
addToGallery({
    title: 'Headers and labels',
    states: {
        'Toolbar header above a body': () => (
            <div style={frame}>
                <VerticalHeaderWithBody>
                    <ToolbarHeader>
                        <IconAction icon="material:add" title="Add" />
                        <IconAction icon="material:delete" title="Delete" />
                    </ToolbarHeader>
                    <Body tabIndex={0}>
                        <div style={{ padding: 12 }}>The body scrolls.</div>
                    </Body>
                </VerticalHeaderWithBody>
            </div>
        ),
        'Header beside a body, with a toolbar': () => (
            <div style={frame}>
                <HorizontalHeaderWithBody>
                    <Header>
                        <div style={{ padding: 12 }}>Header</div>
                    </Header>
                    <Body>
                        <Toolbar style={{ padding: 12 }}>
                            <ButtonAction text="Run" icon="material:play_arrow" title="Run" />
                            <IconAction icon="material:stop" title="Stop" />
                        </Toolbar>
                    </Body>
                </HorizontalHeaderWithBody>
            </div>
        ),
        'Labels in a drawing, by alignment': () => (
            <svg width="480" height="80" style={{ background: 'var(--bg-sunken)' }}>
                <path d="M40 0V80M200 0V80M400 0V80M0 40H480" stroke="var(--border-strong)" />
                <SvgLabel text="left, top" x={40} y={40} />
                <SvgLabel text="center" x={200} y={40} horizontalAlignment="center" verticalAlignment="center" backgroundColor="#1b7f4b" />
                <SvgLabel text="right, bottom" x={400} y={40} horizontalAlignment="right" verticalAlignment="bottom" border={{ radius: 0 }} />
            </svg>
        ),
        'Popup above its target': () => (
            <Opener text="Popup" onClick={event => showPopup(event.currentTarget, <span>Closes at the next press outside.</span>)} />
        )
    }
});
