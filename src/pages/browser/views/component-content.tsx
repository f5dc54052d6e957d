import type { ReactNode } from 'react';
import type { Component } from '../../common/components/component.ts';
import type { FlowContext } from '../../common/components/flow-context.ts';
import { viewsOf } from './component-views.ts';

interface Props {
    component: Component;
    flowContext: FlowContext;
    width: number;
    height: number;
}

/** What stands inside the element of a component: its view around those of its base classes. */
export function ComponentContent({ component, ...rest }: Props): ReactNode {
    return viewsOf(component).reduceRight<ReactNode>(
        (base, View) => (
            <View component={component} {...rest}>
                {base}
            </View>
        ),
        null
    );
}
