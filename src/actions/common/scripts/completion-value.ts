import { parser } from '@lezer/javascript';

const FUNCTIONS = /^(FunctionDeclaration|FunctionExpression|ArrowFunction|MethodDeclaration|ClassBody)$/;

/**
 * The text as the body of a function that answers what the text gives: the value of the expression that was run last, as a console shows
 * it. The lines stay where they are. Throws for one that waits for something: nobody waits for it.
 */
export function toFunctionBody(text: string): string {
    const places: { from: number; to: number }[] = [];
    parser.parse(text).iterate({
        enter: ({ name, node }) => {
            if (name === 'await') throw new Error('"await" is not possible here: the result must be there at once');
            // A method of an object is a property with parameters.
            if (FUNCTIONS.test(name) || (name === 'Property' && node.getChild('ParamList'))) return false;
            if (name !== 'ExpressionStatement') return true;
            const { firstChild, lastChild } = node;
            let last = lastChild;
            while (last && (last.name === ';' || last.name.endsWith('Comment'))) last = last.prevSibling;
            if (firstChild && last) places.push({ from: firstChild.from, to: last.to });
            return true;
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
