const CODES =
    'af ar ar-AE ar-DZ ar-EG ar-MA ar-SA az be bg bn bs ca cs cy da de de-AT de-CH el en-AU en-CA en-GB en-IE en-IL en-IN en-NZ ' +
    'en-SG en-US en-ZA eo es es-AR es-MX es-US et eu fa fi fil fo fr fr-CA fr-CH fy ga gd gl gu he hi hr hu hy id is it it-CH ja ka ' +
    'kk km kn ko ky lb lo lt lv mi mk ml mn mr ms mt my nb ne nl nl-BE nn pa pl pt pt-BR ro ru sd se si sk sl sq sr sr-Latn sv sw ' +
    'ta te tg th tk tr ug uk ur uz uz-Latn vi yo zh-CN zh-HK zh-TW';

/** What the names of some browsers lack. */
const MISSING: Readonly<Record<string, string>> = { se: 'Northern Sami' };

const names = new Intl.DisplayNames('en', { type: 'language', languageDisplay: 'standard' });

/** The locales that the user can choose from: their names by their codes. */
export const LOCALES: Readonly<Record<string, string>> = Object.fromEntries(CODES.split(' ').map(code => [code, MISSING[code] ?? names.of(code) ?? code]));
