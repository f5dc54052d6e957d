/*
 * Draws one colour as a native colour input beside its name and writes the picked value into a
 * theme. A colour holds no value itself: its position in the project's colors is also the position
 * of its value in each theme's colors. An edit step opens at the first change and closes when the
 * input loses focus.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ColorFormat } from '../../../assets/common/colors/color-format.ts';
import type { Color, Theme } from '../../../assets/common/colors/theme.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { EditStep } from '../grid/edit-step.ts';
import { useEditorSession } from '../session/editor-session.ts';
import './color-item.css';

/** A colour in a list, with its value in the chosen theme. All that is tried in one go is one undo step. */
export const ColorItem = observer(function ColorItem({ color, readOnly }: { color: Color; readOnly: boolean }) {
    const { store } = useEditorSession();
    // The initializer function makes the step once per mounted row, so it survives the redraws
    // that each change causes.
    const [step] = useState(() => new EditStep(getProjectStore(color)));
    // A row can vanish while its input has the focus; the cleanup then ends the step in place of
    // the blur.
    useEffect(() => () => step.end(), [step]);
    const { themes, colors } = getProject(color);
    // Falls back to the first theme if the current one isn't in this colour's project. Without any
    // theme the input is disabled, which is what lets change assert that there is one.
    const theme = themes.find(theme => theme === store.currentTheme) ?? themes[0];
    const index = colors.indexOf(color);
    const value = ColorFormat.parse(theme?.colors[index], getProject(color)).getHexString();
    const change = (picked: string) => {
        step.begin();
        // The array is replaced, not altered: at index 1, only the second value differs in the
        // copy that with returns.
        getProjectStore(color).updateObject<Theme>(theme!, { colors: theme!.colors.with(index, picked) });
    };
    return (
        <span className="color-item" title={color.name}>
            <input
                type="color"
                aria-label={color.name}
                value={value}
                disabled={readOnly || !theme}
                onChange={event => change(event.currentTarget.value)}
                onBlur={() => step.end()}
            />
            <span>{color.name}</span>
        </span>
    );
});
