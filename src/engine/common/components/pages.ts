/*
 * Carries out the actions that change how pages are shown, and passes an event on to the flow.
 * Fixed numbers are read from the component once, while expressions are evaluated on each run.
 * Most settings go into `engine.context`; for direction and color theme the host is told as well,
 * if it has a function for it. The sequence is sent last, so whatever follows already finds the
 * new setting.
 */
import {
    COMPONENT_TYPE_ON_EVENT_ACTION,
    COMPONENT_TYPE_OVERRIDE_STYLE_ACTION,
    COMPONENT_TYPE_SELECT_LANGUAGE_ACTION,
    COMPONENT_TYPE_SET_COLOR_THEME_ACTION,
    COMPONENT_TYPE_SET_PAGE_DIRECTION_ACTION,
    COMPONENT_TYPE_SHOW_PAGE_ACTION
} from '../../../flow/common/component-type-ids.ts';
import { toText } from '../../../flow/common/expression/dynamic-values.ts';
import { registerComponent } from './registry.ts';

/** Pages are counted from 1. */
registerComponent(COMPONENT_TYPE_SHOW_PAGE_ACTION, (engine, component) => {
    const page = component.data.specific.int16(0);
    return state => {
        // Checked on the run and not while preparing, so a missing page fails only the flow that
        // gets here. Page 1 becomes index 0.
        if (page <= 0) throw new Error('There is no page to show');
        engine.pages.show(page - 1);
        engine.sendSequence(state, component);
    };
});

registerComponent(COMPONENT_TYPE_ON_EVENT_ACTION, (engine, component) => (state, value) => {
    // The value goes to the other outputs first, the sequence comes after them.
    for (let output = 0; output < component.lines.length; output++) if (output !== component.sequenceOutput) engine.send(state, component, output, value);
    engine.sendSequence(state, component);
});

registerComponent(COMPONENT_TYPE_SELECT_LANGUAGE_ACTION, (engine, component) => {
    const evaluate = engine.decodeProperty(component, 0);
    return state => {
        const language = toText(evaluate(state));
        const index = engine.image.languages.findIndex(({ id }) => id === language);
        // An unknown language throws before anything is changed, so the selected one stays.
        if (index < 0) throw new Error(`There is no language "${language}"`);
        engine.context.selectedLanguage = index;
        engine.sendSequence(state, component);
    };
});

registerComponent(COMPONENT_TYPE_SET_PAGE_DIRECTION_ACTION, (engine, component) => {
    const isRTL = component.data.specific.uint8(0) === 1;
    return state => {
        engine.context.isRTL = isRTL;
        engine.host.setDirection?.(isRTL);
        engine.sendSequence(state, component);
    };
});

registerComponent(COMPONENT_TYPE_SET_COLOR_THEME_ACTION, (engine, component) => {
    const evaluate = engine.decodeProperty(component, 0);
    return state => {
        const name = toText(evaluate(state));
        const index = engine.image.themes.findIndex(theme => theme.name === name);
        // An unknown name gives -1, which becomes 0, the first theme. The host still gets the name
        // that was asked for.
        engine.context.selectedTheme = Math.max(index, 0);
        engine.host.setColorTheme?.(name);
        engine.sendSequence(state, component);
    };
});

registerComponent(COMPONENT_TYPE_OVERRIDE_STYLE_ACTION, (engine, component) => {
    const [from, to] = [component.data.specific.int16(0), component.data.specific.int16(2)];
    return state => {
        engine.context.styleOverrides.set(from, to);
        engine.sendSequence(state, component);
    };
});
