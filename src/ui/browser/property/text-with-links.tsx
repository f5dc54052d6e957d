/** A line of help in which links stand as "[the words](https://…)". They open in the browser of the system. */
export function TextWithLinks({ text }: { text: string }) {
    const parts = text.split(/\[([^\]]+)\]\((https:[^)\s]+)\)/);
    return parts.map((part, index) => {
        if (index % 3 === 0) return part;
        return (
            index % 3 === 1 && (
                <a key={index} href={parts[index + 1]} target="_blank" rel="noopener noreferrer">
                    {part}
                </a>
            )
        );
    });
}
