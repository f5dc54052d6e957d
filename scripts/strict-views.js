// Part of the pages that are built with BRIVON_STRICT_VIEWS=1: a view fails there that reads observable values without
// following them. It would show what was true when it was drawn.
import { configure } from 'mobx';
import * as React from 'react';

const drawing = React.__CLIENT_INTERNALS_DO_NOT_USE_OR_WARN_USERS_THEY_CANNOT_UPGRADE;
const warn = console.warn;

/** Each hook does something of its own while a component is drawn; at other times all of them refuse in the same way. */
const isDrawing = () => Boolean(drawing.H) && drawing.H.useState !== drawing.H.useEffect;

/** What has atoms only for those who follow it counts as read then: the build asks for this there. */
globalThis.isDrawingView = isDrawing;

console.warn = (...texts) => {
    if (!String(texts[0]).includes('outside a reactive context')) warn(...texts);
    else if (isDrawing()) throw new Error(`This view has to be an observer. ${texts[0]}`);
};
configure({ observableRequiresReaction: true, computedRequiresReaction: true });
