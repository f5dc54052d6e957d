import { parser } from '@lezer/javascript';

const FUNCTIONS = /^(FunctionDeclaration|FunctionExpression|ArrowFunction|MethodDeclaration|ClassBody)$/;

/**
 * The text as the body of a function that answers what the text gives: the value of the expression that was run last, as a console shows
 * it. The lines stay where they are. Throws for one that waits for something: nobody waits for it.
 */
export function toFunctionBody(text: string): string {
    const places: { from: number; to: number }[] = [];
    const tree = parser.parse(text);
    tree.iterate({
        enter: ({ name }) => {
            if (name === 'await') throw new Error('"await" is not possible here: the result must be there at once');
            return !FUNCTIONS.test(name);
        }
    });
    tree.iterate({
        enter: ({ name, node }) => {
            if (FUNCTIONS.test(name)) return false;
            if (name !== 'ExpressionStatement') return true;
            const { firstChild, lastChild } = node;
            let last = lastChild;
            while (last && (last.name === ';' || last.name.endsWith('Comment'))) last = last.prevSibling;
            if (firstChild && last) places.push({ from: firstChild.from, to: last.to });
            return false;
        }
    });
    let body = '';
    let position = 0;
    for (const { from, to } of places) {
        body += `${text.slice(position, from)}$result = (${text.slice(from, to)})`;
        position = to;
    }
    return `let $result; ${body}${text.slice(position)}\nreturn $result;`;
}
