import type { Component } from '../../../pages/common/components/component.ts';
import type { ConnectionLine } from '../../../pages/common/flows/connection-line.ts';
import type { Flow } from '../../../pages/common/flows/flow.ts';
import type { Action } from '../../../pages/common/pages/action.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import type { Code, LiteVariable } from '../values/code.ts';

/* Flows as statements: the program for the device is written from these, and the simulator takes them one by one. */

export type Steps = readonly Step[];

export type Step =
    /** What follows belongs to this component. */
    | { readonly kind: 'component'; readonly component: Component; readonly line?: ConnectionLine }
    | { readonly kind: 'set'; readonly variable: LiteVariable; readonly value: Code }
    | { readonly kind: 'if'; readonly cases: readonly Case[]; readonly otherwise: Steps }
    | { readonly kind: 'for'; readonly counter: Counter; readonly steps: Steps }
    | { readonly kind: 'run'; readonly routine: Routine }
    | { readonly kind: 'continue'; readonly loop: WaitingLoop }
    | { readonly kind: 'wait'; readonly delay: Delay; readonly milliseconds: Code }
    | { readonly kind: 'log'; readonly text: Code }
    | { readonly kind: 'call'; readonly action: LiteAction; readonly values: readonly Code[] }
    | { readonly kind: 'show-page'; readonly page: Page }
    | { readonly kind: 'set-theme'; readonly name: Code };

export interface Case {
    readonly condition: Code;
    readonly steps: Steps;
}

export interface Counter {
    readonly variable: LiteVariable;
    readonly from: Code;
    /** Whether the loop goes on. */
    readonly condition: Code;
    /** What is added to the variable: a number, or an expression. */
    readonly step: number | Code;
    /** The next value of the variable. */
    readonly next: Code;
}

/** Steps to which several ways lead. */
export interface Routine {
    name: string;
    readonly flow: Flow;
    steps: Steps;
    /** How many steps run it. */
    uses: number;
}

/** A loop whose body waits: it goes on whenever the flow comes back to it. */
export interface WaitingLoop {
    readonly name: string;
    readonly flow: Flow;
    readonly counter: Counter;
    steps: Steps;
    done: Steps;
}

export interface Delay {
    readonly name: string;
    readonly flow: Flow;
    steps: Steps;
}

export interface Watch {
    readonly name: string;
    readonly flow: Flow;
    readonly value: Code;
    readonly steps: Steps;
}

export interface LiteAction {
    readonly action: Action;
    readonly name: string;
    readonly isNative: boolean;
    readonly parameters: readonly LiteVariable[];
    readonly locals: readonly LiteVariable[];
    /** Its variables are there longer than a call takes: steps outside of it use them. */
    keepsVariables: boolean;
    /** It does more than one thing, and could spoil the texts that it is given before it comes to use them. */
    copiesTexts: boolean;
    steps: Steps;
}
