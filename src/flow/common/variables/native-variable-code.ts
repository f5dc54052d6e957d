import { C_LIBRARY, hasMeaningInC } from '../../../base/common/c-names.ts';
import { getName, NamingConvention } from '../../../project/common/project/asset-names.ts';
import { getEnumTypeNameFromType, isEnumType } from '../types/value-type-names.ts';
import type { Variable } from './variable.ts';

/** How C code that a user writes holds a value; it has no form for arrays, structures and the like. */
export const C_TYPES: Readonly<Record<string, string>> = {
    integer: 'int32_t ',
    float: 'float ',
    double: 'double ',
    boolean: 'bool ',
    string: 'const char *'
};

/** The functions get a "value", so what keeps it can't be called that. */
const isTaken = (name: string): boolean => name === 'value' || hasMeaningInC(name) || C_LIBRARY.has(name);

/** The functions by which a device's own code offers a native variable. */
export function makeNativeVariableCode(variable: Variable, language: 'C' | 'C++'): string {
    const name = getName('', variable.name, NamingConvention.UnderscoreLowerCase);
    const kept = isTaken(name) ? `${name}_` : name;
    const type = isEnumType(variable.type) ? `${getEnumTypeNameFromType(variable.type)} ` : (C_TYPES[variable.type] ?? 'void *');
    const isCpp = language === 'C++';
    const isText = variable.type === 'string';
    const linkage = isCpp ? 'extern "C" ' : '';
    const textInclude = isCpp ? '#include <string>' : '#include <string.h>';
    const textDeclaration = isCpp ? `std::string ${kept};` : `char ${kept}[100] = { 0 };`;
    const size = `sizeof(${kept}) / sizeof(char)`;
    const setter = isText && !isCpp ? [`strncpy(${kept}, value, ${size});`, `${kept}[${size} - 1] = 0;`] : [`${kept} = value;`];
    const lines = [
        ...(isText ? [textInclude] : []),
        '#include "vars.h"',
        '',
        isText ? textDeclaration : `${type}${kept};`,
        '',
        `${linkage}${type}get_var_${name}() {`,
        `    return ${kept}${isText && isCpp ? '.c_str()' : ''};`,
        '}',
        '',
        `${linkage}void set_var_${name}(${type}value) {`,
        ...setter.map(line => `    ${line}`),
        '}'
    ];
    return lines.map(line => `${line}\n`).join('');
}
