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

/** The functions by which a device's own code offers a native variable. */
export function makeNativeVariableCode(variable: Variable, language: 'C' | 'C++'): string {
    const name = getName('', variable.name, NamingConvention.UnderscoreLowerCase);
    const type = isEnumType(variable.type) ? `${getEnumTypeNameFromType(variable.type)} ` : (C_TYPES[variable.type] ?? 'void *');
    const isCpp = language === 'C++';
    const isText = variable.type === 'string';
    const linkage = isCpp ? 'extern "C" ' : '';
    const textInclude = isCpp ? '#include <string>' : '#include <string.h>';
    const textDeclaration = isCpp ? `std::string ${name};` : `char ${name}[100] = { 0 };`;
    const size = `sizeof(${name}) / sizeof(char)`;
    const setter = isText && !isCpp ? [`strncpy(${name}, value, ${size});`, `${name}[${size} - 1] = 0;`] : [`${name} = value;`];
    const lines = [
        ...(isText ? [textInclude] : []),
        '#include "vars.h"',
        '',
        isText ? textDeclaration : `${type}${name};`,
        '',
        `${linkage}${type}get_var_${name}() {`,
        `    return ${name}${isText && isCpp ? '.c_str()' : ''};`,
        '}',
        '',
        `${linkage}void set_var_${name}(${type}value) {`,
        ...setter.map(line => `    ${line}`),
        '}'
    ];
    return lines.map(line => `${line}\n`).join('');
}
