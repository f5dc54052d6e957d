const levels = Array.from({ length: 9 }, (_, level) => `<g id="a${level + 1}">${`<use href="#a${level}"/>`.repeat(10)}</g>`);
const drawing = `<svg xmlns="http://www.w3.org/2000/svg"><g id="a0"><circle r="1"/></g>${levels.join('')}</svg>`;

/** The address of a picture that nobody lives to see drawn. */
export const ENDLESS_PICTURE = `data:image/svg+xml;base64,${Buffer.from(drawing).toString('base64')}`;
