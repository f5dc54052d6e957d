const IDENTIFIER = /^(?!\$$)[A-Za-z_$][A-Za-z0-9_]*$/;
const LITERALS = ['true', 'false', 'null'];

/**
 * Whether a text is one name of the expression language: letters, digits and "_", not beginning with a digit.
 * Names of the system itself begin with "$".
 */
export function parseIdentifier(text: unknown): boolean {
    return typeof text === 'string' && IDENTIFIER.test(text) && !LITERALS.includes(text);
}
