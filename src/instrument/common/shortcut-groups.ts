/** The groups after one was renamed, or deleted when there is no new name; the same list when it had none of that name. */
export function changeGroupName(groups: string[], oldName: string, newName?: string): string[] {
    const index = groups.indexOf(oldName);
    if (index < 0) return groups;
    return [...groups.toSpliced(index, 1), ...(newName === undefined ? [] : [newName])];
}
